import type { EmailTemplate, OutboundEmail } from '@/api/companyMailApi';
import { useList } from '@/data/useList';
import { useFormChanged, useRecordForm } from '@/data/useRecordForm';
import { useKeptState } from '@/navigation/useKeptState';
import type { ComposeContext } from '../composeContext';
import { emailTemplatesQuery } from '../mailQueries';
import { bodyToHtml } from './bodyToHtml';

const NO_TEXTS = { subject: '', bodyHtml: '' };

const textsOf = (template: EmailTemplate) => ({
  subject: template.subjectTemplate ?? '',
  bodyHtml: template.bodyHtmlTemplate ?? '',
});

export type ComposeDraft = ReturnType<typeof useComposeDraft>;

/**
 * The texts of the e-mail. A subject or body that is empty in the form stands for the chosen
 * template's text, so a template never has to overwrite anything.
 */
export function useComposeDraft(draftId: string, context: ComposeContext, hasAttachments: boolean) {
  const defaultTo = context.defaultTo?.trim() ?? '';
  const [prefilledTo, setPrefilledTo] = useKeptState(`${draftId}/to`, () => defaultTo);
  const form = useRecordForm({
    keptAs: `${draftId}/texts`,
    empty: {
      to: prefilledTo,
      cc: '',
      subject: context.defaultSubject ?? '',
      bodyHtml: context.defaultBodyHtml ?? '',
      includeSignature: true,
    },
  });

  const templates = useList(emailTemplatesQuery);
  // The whole template is kept, so that its text stays when it leaves the list.
  const [chosen, setChosen] = useKeptState<EmailTemplate | null>(`${draftId}/template`, () => null);
  const forProposal = templates.items.find(({ kind }) => kind === 'kp_send') ?? templates.items[0];
  if (!chosen && context.proposalId && forProposal) setChosen(forProposal);
  const listed = templates.items.find(({ id }) => id === chosen?.id);
  const template = listed ?? chosen;
  const templateTexts = template && !context.defaultBodyHtml ? textsOf(template) : NO_TEXTS;

  // The journal derives the default recipient from its newest e-mail, which a poll can change.
  // An e-mail that is being written keeps the recipient that its author has seen.
  const hasOwnTemplate = chosen !== null && !context.proposalId;
  const isBegun = useFormChanged(form) || hasAttachments || hasOwnTemplate;
  if (defaultTo && defaultTo !== prefilledTo && !(isBegun && prefilledTo)) {
    setPrefilledTo(defaultTo);
  }

  const chooseTemplate = (id: string) => {
    const { subject, bodyHtml } = form.getValues();
    if (subject === templateTexts.subject) form.set({ subject: '' });
    if (bodyHtml === templateTexts.bodyHtml) form.set({ bodyHtml: '' });
    setChosen(templates.items.find((one) => one.id === id) ?? null);
  };

  const toRequest = (attachmentStorageKeys: string[]): OutboundEmail => {
    const { to, cc, subject, bodyHtml, includeSignature } = form.getValues();
    return {
      to: to.trim(),
      cc: cc.trim() || null,
      subject: (subject || templateTexts.subject).trim(),
      bodyHtml: bodyToHtml((bodyHtml || templateTexts.bodyHtml).trim()),
      templateId: listed?.id,
      crmContactId: context.crmContactId || null,
      counterpartyId: context.counterpartyId || null,
      dealId: context.dealId || undefined,
      projectId: context.projectId || undefined,
      proposalId: context.proposalId || undefined,
      inReplyToEmailId: context.inReplyToEmailId || undefined,
      includeDefaultSignature: includeSignature,
      attachmentStorageKeys,
    };
  };

  return {
    form,
    templates,
    templateId: listed?.id ?? null,
    templateTexts,
    chooseTemplate,
    toRequest,
  };
}
