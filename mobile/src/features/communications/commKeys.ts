import type { MessengerChannel } from '@/api/commApi';

export const commKeys = {
  threads: (contactId: string, channel: MessengerChannel) => ['comm-threads', contactId, channel],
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
