import type { CorrespondenceItem } from '@/api/companyMailApi';
import { dotted } from '@/format/dotted';
import { formatLocalHm, twoDigits } from '@/format/localDate';

export function mailSnippetFromHtml(html: string | null | undefined, maxLength = 100) {
  const text = (html ?? '')
    .replace(/<br\s*\/?>|<\/p>/gi, ' ')
    // An unclosed tag is matched once and put back, not searched again from each later "<".
    .replace(/<[^>]*(>|$)/g, (tag, closing) => (closing ? '' : tag))
    .replace(/&nbsp;/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  return text.length > maxLength ? `${text.slice(0, maxLength)}…` : text;
}

type Parties = Pick<
  CorrespondenceItem,
  'direction' | 'fromEmail' | 'toEmail' | 'authorName' | 'mailboxUserName'
>;

export function formatMailPartiesLine(email: Parties) {
  const isInbound = email.direction === 'inbound';
  const from = email.fromEmail || (isInbound ? '' : '—');
  const mailbox = isInbound && email.mailboxUserName && `ящик ${email.mailboxUserName}`;
  return dotted(`${from} → ${email.toEmail ?? ''}`, email.authorName, mailbox);
}

/** DD.MM, HH:MM */
export function formatMailRowDate(sentAt: string | null | undefined, createdAt: string) {
  const date = new Date(sentAt ?? createdAt);
  if (Number.isNaN(date.getTime())) return '—';
  return `${twoDigits(date.getDate())}.${twoDigits(date.getMonth() + 1)}, ${formatLocalHm(date)}`;
}

const KB = 1024;
const MB = KB * KB;

export function formatBytes(bytes: number) {
  if (bytes < KB) return `${bytes} Б`;
  return bytes < MB ? `${(bytes / KB).toFixed(1)} КБ` : `${(bytes / MB).toFixed(1)} МБ`;
}
