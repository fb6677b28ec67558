import { useQuery } from '@tanstack/react-query';
import { useRef } from 'react';
import {
  createProposal,
  getProposal,
  listProposals,
  type Proposal,
  type ProposalTemplateOverride,
  updateProposal,
} from '@/api/proposalsApi';
import { createOnce } from '@/data/createOnce';
import { isEqual } from '@/data/isEqual';
import { useAction } from '@/data/useAction';
import { useOverwriteGuard } from '@/data/useOverwriteGuard';
import { useRecordForm } from '@/data/useRecordForm';
import { mayHaveHappened } from '@/data/writes';
import { allPages } from '@/lib/allPages';
import { AS_ALERT } from '@/lib/errorTexts';
import { queryClient } from '@/lib/queryClient';
import { notifyInfo } from '@/toast';
import { proposalQuery, proposalTemplateQuery } from '../proposalQueries';
import {
  overrideFromJson,
  overrideTextsOf,
  TEMPLATE_REFUSALS,
  type TemplateTexts,
} from '../templateOverride';
import { useDropUnchanged } from './useDropUnchanged';
import type { WizardBase } from './useWizardBase';
import { followsCompany, newTitleFields, titleFieldsOf, toTitleBody } from './wizardFields';

const REFUSALS = { title: 'название предложения', validUntil: 'срок действия' };

type TitleBody = ReturnType<typeof toTitleBody>;

/** What may have arrived, and the proposals that were there before. */
type Attempt = { sent: TitleBody[]; listed: Proposal[] };

/** The texts that the user has changed, and with them those that were stored. */
type PutAside = Record<'typed' | 'all', ProposalTemplateOverride>;

/**
 * The title alone doesn't tell: a colleague's may have the same, which is proposed to everyone. One
 * that has been sent or cancelled since can't be changed any more.
 */
function isMadeBy({ sent, listed }: Attempt, proposal: Proposal) {
  const stored = toTitleBody(titleFieldsOf(proposal, {}), proposal);
  return (
    sent.some((body) => isEqual(body, stored)) &&
    !proposal.sections?.length &&
    proposal.status !== 'sent' &&
    proposal.status !== 'cancelled' &&
    !listed.some(({ id }) => id === proposal.id)
  );
}

export type WizardTitle = ReturnType<typeof useWizardTitle>;

/** The first step, which creates the proposal or saves its title and design. */
export function useWizardTitle(base: WizardBase) {
  const { context, id, record, proposalQ, setStep, goOnWith, keptAs, isOpen } = base;
  const { crmContactId, dealId, projectId, counterpartyId } = context;
  const templateQ = useQuery(proposalTemplateQuery);
  const empty = newTitleFields(context);

  const newRecord = ['proposal', 'new', crmContactId || dealId || projectId || ''] as const;
  const newForm = useRecordForm({ record: newRecord, keptAs: keptAs('new'), empty });
  const attempt = useRef<Attempt>(null);
  const createM = useAction(
    async () => {
      const created = await newForm.submit(async (fields) => {
        const titleBody = toTitleBody(fields);
        const { title, validUntil, templateOverrideJson } = titleBody;
        // All of them, because the new one may come last.
        const { items: listed } = await allPages(20, ({ limit, offset }) =>
          listProposals({ crmContactId, dealId, projectId, limit, page: offset / limit + 1 }),
        );
        // The response of the last attempt may have been lost, and the wizard covers the list where
        // the user would see its proposal.
        const last = attempt.current;
        const made = last && listed.find((one) => isMadeBy(last, one));
        if (made) {
          // That response may be lost too.
          attempt.current = { ...last, sent: [...last.sent, titleBody] };
          await updateProposal(made.id, titleBody);
          return { ...made, ...titleBody };
        }
        attempt.current = { sent: [titleBody], listed };
        const body = {
          title,
          validUntil: validUntil ?? undefined,
          crmContactId: crmContactId || undefined,
          dealId: dealId || undefined,
          projectId: projectId || undefined,
          counterpartyId: counterpartyId || undefined,
          templateOverrideJson: templateOverrideJson ?? undefined,
        };
        const response = await createProposal(body).catch((failure: unknown) => {
          // After a refusal, a new one of that title is a colleague's.
          if (!mayHaveHappened(failure)) attempt.current = null;
          throw failure;
        });
        return { ...body, ...response };
      });
      queryClient.setQueryData(proposalQuery(created.id).queryKey, created);
      goOnWith(created.id);
      // A wizard that has been opened since empties now, and the user would type the title again.
      if (!isOpen()) notifyInfo(`Предложение «${created.title}» создано`);
    },
    { ...AS_ALERT, record: newRecord, changes: ['proposal'] },
  );

  const editForm = useRecordForm({
    record,
    keptAs: keptAs('title'),
    query: proposalQ,
    toFields: (proposal) => titleFieldsOf(proposal, context),
    empty,
    refusals: REFUSALS,
  });
  const storedOverride = overrideFromJson(proposalQ.data?.templateOverrideJson);
  useDropUnchanged(
    proposalQ.data && storedOverride,
    () => editForm.getValues().override,
    (override) => editForm.set({ override }),
  );
  const guard = useOverwriteGuard<TemplateTexts>(
    {
      store: editForm.store,
      getChanges: () => {
        const { useCompanyTemplate, override = {} } = editForm.getChanges();
        // The company's template takes the place of all texts.
        return useCompanyTemplate ? overrideTextsOf(null) : override;
      },
    },
    (name) => storedOverride[name as keyof TemplateTexts],
    (name) => TEMPLATE_REFUSALS[name as keyof TemplateTexts],
  );
  const saveM = useAction(
    async () => {
      await editForm.saveAll(
        async () => {
          const stored = await getProposal(id);
          guard.check(overrideTextsOf(stored.templateOverrideJson));
          return stored;
        },
        toTitleBody,
        (body) =>
          guard.send(overrideTextsOf(body.templateOverrideJson), () => updateProposal(id, body)),
      );
      setStep(2);
    },
    { ...AS_ALERT, record },
  );

  const form = id ? editForm : newForm;
  /** Until the company's template was chosen, for a change of mind, also after that has been saved. */
  const putAside = useRef<PutAside>({ typed: {}, all: {} });
  const chooseTemplate = (ofCompany: boolean) => {
    const { useCompanyTemplate, override } = form.getValues();
    if (ofCompany === followsCompany({ useCompanyTemplate, override })) return;
    if (ofCompany) putAside.current = { typed: override, all: { ...storedOverride, ...override } };
    // A choice of the company's template that got no response may have dropped the stored texts.
    const mayBeGone = form.store.getState().unanswered?.useCompanyTemplate === true;
    const isStored = !mayBeGone && Object.keys(storedOverride).length > 0;
    const own = isStored ? putAside.current.typed : putAside.current.all;
    form.set({ useCompanyTemplate: ofCompany, override: ofCompany ? {} : own });
    // In the form again, where the user may delete them.
    if (!ofCompany) putAside.current = { typed: {}, all: {} };
  };

  const nextM = id ? saveM : createM;
  return {
    templateQ,
    form,
    /** The step is left when the save ends, so what is typed meanwhile would stay unsaved. */
    isSaving: nextM.isPending,
    next: () => {
      // An attempt of an earlier opening can't be told from other proposals any more.
      if (id || attempt.current) nextM.mutate();
      else createOnce(newForm, nextM.mutate);
    },
    storedOverride,
    chooseTemplate,
  };
}
