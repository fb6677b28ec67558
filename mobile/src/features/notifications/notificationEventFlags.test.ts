import { mergeEventFlagsDto } from './notificationEventFlags';

const all = {
  tasks: true,
  mail: true,
  reminders: true,
  ai: true,
  money: true,
  integrations: true,
  communications: true,
};

test.each([
  [null, all],
  [{ tasks: false }, { ...all, tasks: false }],
  [
    { mail: 0, ai: 1, other: '' },
    { ...all, mail: false, other: false },
  ],
])('the received flags %j are completed', (received, merged) => {
  expect(mergeEventFlagsDto(received)).toEqual(merged);
});
