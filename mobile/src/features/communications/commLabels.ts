import type {
  MessengerChannel,
  MessengerMessage,
  MessengerThread,
  TelephonyCall,
} from '@/api/commApi';
import { dotted } from '@/format/dotted';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';
import { twoDigits } from '@/format/localDate';

export const channelLabel = (channel: MessengerChannel) => (channel === 'max' ? 'MAX' : 'Telegram');

export const threadLabel = (thread: MessengerThread) =>
  thread.externalDisplayName || thread.externalUsername || thread.externalChatId || '';

const MAX_DELIVERY_STATUSES = new Map([
  ['delivered', 'получено'],
  ['sent', 'отправлено'],
  ['queued', 'в очереди'],
  ['failed', 'ошибка'],
]);

export const formatDeliveryStatus = (channel: MessengerChannel, status?: string | null) =>
  (channel === 'max' ? MAX_DELIVERY_STATUSES.get(status ?? '') : undefined) ?? status ?? '';

/** `isNote` marks a text that stands in for a message that can't be shown. */
export function messageText(channel: MessengerChannel, message: MessengerMessage) {
  if (message.clientDeletedAt) return { text: 'удалено у клиента', isNote: true };
  if (message.body) return { text: message.body, isNote: false };
  const attachments = message.attachments ?? [];
  if (attachments.length === 0) return { text: '—', isNote: false };
  return channel === 'max' && !attachments.some(({ companyFileId }) => companyFileId)
    ? { text: 'вложение (файл недоступен для копирования)', isNote: true }
    : { text: `[вложение: ${attachments[0]?.kind || 'file'}]`, isNote: false };
}

export const formatCallDuration = (seconds: number | null | undefined) =>
  typeof seconds === 'number' ? `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}` : '—';

export const callHeadline = (call: TelephonyCall) =>
  dotted(formatDateTimeRu(call.startedAt ?? call.createdAt), call.direction, call.status);

export const callParties = (call: TelephonyCall) =>
  dotted(`${call.fromE164 || '?'} → ${call.toE164 || '?'}`, call.failReason);
