import { formatLocalHm, formatLocalYmd } from '@/format/localDate';
import { offeredTime, reminderEditorYmdHmFromDto, reminderTimeZone } from './reminderTimes';

const remindAtUtc = '2025-03-01T21:30:00Z';
const at = new Date(remindAtUtc);
const onThisDevice = { date: formatLocalYmd(at), time: formatLocalHm(at) };

test.each([
  [
    'its own date and time',
    { timezone: 'Asia/Tokyo', localDate: ' 2025-05-05 ', localTime: '18:45:00' },
    { date: '2025-05-05', time: '18:45' },
  ],
  [
    'the instant in its zone',
    { timezone: 'Asia/Novosibirsk' },
    { date: '2025-03-02', time: '04:30' },
  ],
  [
    'the instant in the fall-back zone',
    { timezone: ' ', localDate: '2025-05-05' },
    { date: '2025-03-01', time: '22:30' },
  ],
  ['the device clock where the zone is none', { timezone: 'Mars/Base' }, onThisDevice],
  [
    'no date where nothing can be read',
    { timezone: 'Europe/Moscow', remindAtUtc: 'скоро' },
    { date: '', time: '09:00' },
  ],
])('a stored reminder is edited with %s', (_, stored, shown) => {
  const reminder = { remindAtUtc, fallbackTimeZone: 'Europe/Berlin', ...stored };
  expect(reminderEditorYmdHmFromDto(reminder)).toEqual(shown);
});

test('midnight is 00:00 of the new day', () => {
  const reminder = { remindAtUtc: '2025-03-01T21:00:00Z', timezone: 'Europe/Moscow' };
  expect(reminderEditorYmdHmFromDto({ ...reminder, fallbackTimeZone: 'UTC' })).toEqual({
    date: '2025-03-02',
    time: '00:00',
  });
});

test('a reminder keeps its zone; one without a readable zone gets that of the device', () => {
  const device = Intl.DateTimeFormat().resolvedOptions().timeZone;
  expect(reminderTimeZone({ timezone: 'Asia/Tokyo' })).toBe('Asia/Tokyo');
  expect(reminderTimeZone({ timezone: '' })).toBe(device);
  expect(reminderTimeZone({ timezone: 'Mars/Base' })).toBe(device);
});

test.each([
  ['09:00 on another day', '2025-03-02', 15, '09:00'],
  ['09:00 while it is still to come', '2025-03-01', 8, '09:00'],
  ['the next full hour once it has passed', '2025-03-01', 9, '10:00'],
  ['the last minute in the last hour of the day', '2025-03-01', 23, '23:59'],
])('a new reminder offers %s', (_, date, hour, time) => {
  expect(offeredTime(date, '2025-03-01', hour)).toBe(time);
});
