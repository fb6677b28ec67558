import { useQuery } from '@tanstack/react-query';
import { createProposal, getProposal, updateProposal } from '@/api/proposalsApi';
import { useAction } from '@/data/useAction';
import { useRecordForm } from '@/data/useRecordForm';
import { AS_ALERT } from '@/lib/errorTexts';
import { queryClient } from '@/lib/queryClient';
import { proposalQuery, proposalTemplateQuery } from '../proposalQueries';
import { overrideFromJson } from '../templateOverride';
import type { WizardBase } from './useWizardBase';
import { newTitleFields, titleFieldsOf, toTitleBody } from './wizardFields';

export type WizardTitle = ReturnType<typeof useWizardTitle>;

/** The first step, which creates the proposal or saves its title and design. */
export function useWizardTitle(base: WizardBase) {
  const { context, id, record, proposalQ, setStep, goOnWith, keptAs } = base;
  const { crmContactId, dealId, projectId, counterpartyId } = context;
  const templateQ = useQuery(proposalTemplateQuery);
  const empty = newTitleFields(context);

  const newRecord = ['proposal', 'new', crmContactId || dealId || projectId || ''] as const;
  const newForm = useRecordForm({ record: newRecord, keptAs: keptAs('new'), empty });
  const createM = useAction(
    async () => {
      const created = await newForm.submit(async (fields) => {
        const { title, validUntil, templateOverrideJson } = toTitleBody(fields);
        const body = {
          title,
          validUntil: validUntil ?? undefined,
          crmContactId: crmContactId || undefined,
          dealId: dealId || undefined,
          projectId: projectId || undefined,
          counterpartyId: counterpartyId || undefined,
          templateOverrideJson: templateOverrideJson ?? undefined,
        };
        return { ...body, ...(await createProposal(body)) };
      });
      queryClient.setQueryData(proposalQuery(created.id).queryKey, created);
      goOnWith(created.id);
    },
    { ...AS_ALERT, record: newRecord, changes: ['proposal'] },
  );

  const editForm = useRecordForm({
    record,
    keptAs: keptAs('title'),
    query: proposalQ,
    toFields: (proposal) => titleFieldsOf(proposal, context),
    empty,
  });
  const saveM = useAction(
    async () => {
      await editForm.saveAll(
        () => getProposal(id),
        toTitleBody,
        (body) => updateProposal(id, body),
      );
      setStep(2);
    },
    { ...AS_ALERT, record },
  );

  return {
    templateQ,
    form: id ? editForm : newForm,
    nextM: id ? saveM : createM,
    storedOverride: overrideFromJson(proposalQ.data?.templateOverrideJson),
  };
}
