import type { CorrespondenceItem } from '@/api/companyMailApi';
import type { Counterparty } from '@/api/money/counterparties';
import { epochMs } from '@/format/epochMs';
import { trimmedText } from '@/format/looseValues';
import type { ComposeContext } from './composeContext';

function validEmail(value: unknown) {
  const text = trimmedText(value);
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text) ? text : undefined;
}

const otherParty = (email: CorrespondenceItem) =>
  email.direction === 'inbound' ? email.fromEmail : email.toEmail;

const timeOf = (email: CorrespondenceItem) => epochMs(email.sentAt ?? email.createdAt);

export const emailFromCounterpartyContactInfo = (contactInfo: Counterparty['contactInfo']) =>
  validEmail(contactInfo?.email);

export const emailFromCounterpartyRow = (counterparty: Counterparty | null | undefined) =>
  emailFromCounterpartyContactInfo(counterparty?.contactInfo);

/** The other party of the newest e-mail that has exactly one. */
export const emailFromCorrespondenceItems = (items: readonly CorrespondenceItem[] = []) =>
  [...items]
    .sort((a, b) => timeOf(b) - timeOf(a))
    .map((email) => validEmail(otherParty(email)))
    .find(Boolean);

export const resolveComposeDefaultTo = (input: {
  explicit?: string | null;
  counterparty?: Counterparty | null;
  correspondenceItems?: readonly CorrespondenceItem[];
}) =>
  validEmail(input.explicit) ??
  emailFromCounterpartyRow(input.counterparty) ??
  emailFromCorrespondenceItems(input.correspondenceItems);

export function buildReplySubject(subject: string | null | undefined) {
  const text = subject?.trim() || 'Без темы';
  return /^re:\s/i.test(text) ? text : `Re: ${text}`;
}

/**
 * A reply is filed where the e-mail is; the host's links fill the gaps. It names no proposal, which the
 * server would attach again.
 */
export const buildReplyContext = (
  email: CorrespondenceItem,
  host: ComposeContext = {},
): ComposeContext => ({
  inReplyToEmailId: email.id,
  defaultTo: otherParty(email)?.trim() ?? '',
  defaultSubject: buildReplySubject(email.subject),
  defaultBodyHtml: '',
  crmContactId: email.crmContactId ?? host.crmContactId,
  counterpartyId: email.counterpartyId ?? host.counterpartyId ?? null,
  dealId: email.dealId ?? host.dealId,
  projectId: email.projectId ?? host.projectId,
});
