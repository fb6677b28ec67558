import type {
  MessengerChannel,
  MessengerMessage,
  MessengerThread,
  TelephonyCall,
} from '@/api/commApi';
import { Collection } from '../../core/store';
import { crmContacts } from '../crm/records';

/** Threads and calls without a contact make up the inbox. */
type Bound = { crmContactId: string | null };

export type Thread = Omit<MessengerThread, 'id'> & Bound;
type ThreadMessage = Omit<MessengerMessage, 'id' | 'createdAt'> & { threadId: string };
export type Call = Omit<TelephonyCall, 'id' | 'createdAt'> &
  Bound & { transcriptText: string | null };

export const threads = new Collection<Thread>();
export const threadMessages = new Collection<ThreadMessage>();
export const calls = new Collection<Call>();
export const bindCodes = new Collection<{ code: string; crmContactId: string }>();

export const COMPANY_PHONE = '+74951204567';

/** "+7 916 204-18-33" and "8 (916) 2041833" both give "+79162041833". */
export const toE164 = (phone: string) =>
  `+${phone.replace(/\D/g, '').replace(/^8(?=\d{10}$)/, '7')}`;

type Chat = Partial<Thread> & { channel: MessengerChannel; externalChatId: string };

/** The thread of an outside chat, created when it is the first contact with that chat. */
export const threadOf = (company: { id: string }, chat: Chat) =>
  threads
    .of(company)
    .where('externalChatId', chat.externalChatId)
    .find(({ channel }) => channel === chat.channel) ??
  threads.of(company).insert({
    externalDisplayName: null,
    externalUsername: null,
    unreadCount: 0,
    lastInboundAt: null,
    crmContactId: null,
    ...chat,
  });

export function receiveMessage(
  company: { id: string },
  chat: Chat,
  body: string,
  createdAt?: string,
) {
  const thread = threadOf(company, chat);
  const message = threadMessages.of(company).insert({
    threadId: thread.id,
    direction: 'inbound',
    body,
    attachments: [],
    deliveryStatus: 'delivered',
    createdAt,
  });
  // "/start <code>" binds the chat to the contact for whom the code was made, once.
  const code = bindCodes.of(company).find('code', /^\/start (\S+)$/.exec(body)?.[1] ?? '');
  if (code) bindCodes.of(company).remove(code.id);
  threads.of(company).update(thread.id, {
    unreadCount: thread.unreadCount + 1,
    lastInboundAt: message.createdAt,
    crmContactId: code?.crmContactId,
  });
  return message;
}

type IncomingCall = {
  from: string;
  durationSec: number;
  transcriptText?: string | null;
  createdAt?: string;
};

/** Logs an incoming call under the contact with that number. A call of no duration was missed. */
export function receiveCall(
  company: { id: string },
  { from, durationSec, transcriptText = null, createdAt }: IncomingCall,
) {
  const fromE164 = toE164(from);
  const contact = crmContacts
    .of(company)
    .all()
    .find(({ phone }) => phone && toE164(phone) === fromE164);
  return calls.of(company).insert({
    direction: 'inbound',
    status: durationSec > 0 ? 'completed' : 'missed',
    durationSec: durationSec > 0 ? durationSec : null,
    fromE164,
    toE164: COMPANY_PHONE,
    failReason: null,
    startedAt: createdAt ?? new Date().toISOString(),
    crmContactId: contact?.id ?? null,
    transcriptText,
    createdAt,
  });
}
