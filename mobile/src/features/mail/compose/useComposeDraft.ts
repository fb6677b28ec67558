import {
  type EmailTemplate,
  type OutboundEmail,
  type StagedEmailAttachment,
  sendOutboundEmail,
} from '@/api/companyMailApi';
import { isEqual } from '@/data/isEqual';
import { useList } from '@/data/useList';
import { useFormChanged, useFormValue, useRecordForm } from '@/data/useRecordForm';
import { useKeptState } from '@/navigation/useKeptState';
import type { ComposeContext } from '../composeContext';
import { emailTemplatesQuery } from '../mailQueries';
import { bodyToHtml } from './bodyToHtml';

const NO_ATTACHMENTS: readonly StagedEmailAttachment[] = [];
const NO_TEXTS = { subject: '', bodyHtml: '' };

const textsOf = (template: EmailTemplate) => ({
  subject: template.subjectTemplate ?? '',
  bodyHtml: template.bodyHtmlTemplate ?? '',
});

/** An e-mail whose sending has failed is found again only where it was written. */
function recordOf(context: ComposeContext) {
  const { crmContactId, dealId, projectId, proposalId, inReplyToEmailId } = context;
  const owners = [crmContactId, dealId, projectId];
  const owner = owners.some(Boolean) ? owners : [context.counterpartyId];
  const ids = [...owner, proposalId, inReplyToEmailId].map((id) => id ?? '');
  return ['email', 'draft', ...ids] as const;
}

export type ComposeDraft = ReturnType<typeof useComposeDraft>;

/**
 * The texts of the e-mail. A subject or body that is empty in the form stands for the chosen
 * template's text, so a template never has to overwrite anything.
 */
export function useComposeDraft(draftId: string, context: ComposeContext) {
  const defaultTo = context.defaultTo?.trim() ?? '';
  const [addressee, setAddressee] = useKeptState(`${draftId}/to`, () => ({
    to: defaultTo,
    counterpartyId: context.counterpartyId,
  }));
  const templates = useList(emailTemplatesQuery);
  const [suggested, suggest] = useKeptState<EmailTemplate | null>(
    `${draftId}/template`,
    () => null,
  );
  const forProposal = context.proposalId
    ? (templates.items.find(({ kind }) => kind === 'kp_send') ?? templates.items[0] ?? null)
    : null;
  // While the list is being read again, its text may be that of an earlier e-mail.
  if (!suggested && forProposal && !templates.query.isFetching) suggest(forProposal);
  const record = recordOf(context);
  const form = useRecordForm({
    record,
    keptAs: `${draftId}/fields`,
    empty: {
      to: addressee.to,
      cc: '',
      subject: context.defaultSubject ?? '',
      bodyHtml: context.defaultBodyHtml ?? '',
      includeSignature: true,
      // The whole template: the author has read its text, which a colleague may change or delete.
      template: suggested ?? forProposal,
      attachments: NO_ATTACHMENTS,
    },
  });
  const template = useFormValue(form, 'template');
  const listed = templates.items.find(({ id }) => id === template?.id);
  const templateTexts = template && !context.defaultBodyHtml ? textsOf(template) : NO_TEXTS;

  // The journal derives the default recipient from its newest e-mail, which a poll can change, and a
  // colleague may give the project another client. An e-mail that is being written keeps the client
  // that it was begun for, and the recipient that its author has seen. What is missing may come late.
  const isBegun = useFormChanged(form);
  const { counterpartyId } = context;
  const isForAnother = addressee.counterpartyId && addressee.counterpartyId !== counterpartyId;
  const to = isBegun ? addressee.to || defaultTo : defaultTo || (isForAnother ? '' : addressee.to);
  const current = { to, counterpartyId };
  if (!(isBegun && isForAnother) && !isEqual(current, addressee)) setAddressee(current);

  const chooseTemplate = (id: string) => {
    const { subject, bodyHtml } = form.getValues();
    if (subject === templateTexts.subject) form.set({ subject: '' });
    if (bodyHtml === templateTexts.bodyHtml) form.set({ bodyHtml: '' });
    form.set({ template: templates.items.find((one) => one.id === id) ?? null });
  };

  const toRequest = (): OutboundEmail => {
    const { to, cc, subject, bodyHtml, includeSignature, attachments } = form.getValues();
    return {
      to: to.trim(),
      cc: cc.trim() || null,
      subject: (subject || templateTexts.subject).trim(),
      bodyHtml: bodyToHtml((bodyHtml || templateTexts.bodyHtml).trim()),
      templateId: listed?.id,
      crmContactId: context.crmContactId || null,
      counterpartyId: addressee.counterpartyId || null,
      dealId: context.dealId || undefined,
      projectId: context.projectId || undefined,
      proposalId: context.proposalId || undefined,
      inReplyToEmailId: context.inReplyToEmailId || undefined,
      includeDefaultSignature: includeSignature,
      attachmentStorageKeys: attachments.map(({ storageKey }) => storageKey),
    };
  };

  const send = () => {
    // All of it, because untouched fields may start with something else in the next opening.
    form.set({
      ...form.getValues(),
      // One that was deleted leaves its texts. As a choice it would hold up the e-mail.
      template: template && { ...template, id: listed?.id ?? '' },
    });
    return form.submit(() => sendOutboundEmail(toRequest()));
  };

  return {
    record,
    form,
    templates,
    templateId: listed?.id ?? null,
    templateTexts,
    chooseTemplate,
    send,
  };
}
