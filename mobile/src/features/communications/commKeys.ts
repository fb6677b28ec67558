import type { MessengerChannel } from '@/api/commApi';

export const commKeys = {
  threadsOf: (contactId: string) => ['comm-threads', contactId],
  threads: (contactId: string, channel: MessengerChannel) => ['comm-threads', contactId, channel],
  /** Of every contact: a bound thread is nobody's candidate any more. */
  allCandidates: ['comm-bind-candidates'],
  candidates: (contactId: string, channel: MessengerChannel) => [
    'comm-bind-candidates',
    contactId,
    channel,
  ],
  messages: (threadId: string) => ['comm-messages', threadId],
  inbox: ['comm-inbox'],
  calls: (contactId: string) => ['telephony-calls', contactId],
  call: (callId: string) => ['telephony-call', callId],
  callInbox: ['telephony-inbox'],
  reviews: (contactId: string) => ['negotiation-reviews', contactId],
  review: (contactId: string, reviewId: string) => ['negotiation-review', contactId, reviewId],
  connection: (channel: MessengerChannel) => [`${channel}-connection`],
  settings: ['comm-settings'],
  telephonySettings: ['telephony-settings'],
  telephonyUsage: ['telephony-usage'],
  availableNumbers: ['telephony-available'],
};

/** The queries that change when a thread is bound to this contact. */
export const keysOfBoundThread = (contactId: string) => [
  commKeys.threadsOf(contactId),
  commKeys.allCandidates,
  commKeys.inbox,
];
