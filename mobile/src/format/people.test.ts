/*
 * Checks what the staff screens show: dates and moments, names, roles and statuses, SNILS, the
 * order of time logs, and the hours of a timesheet with their tooltip. Many cases concern
 * incomplete or odd data, where a fallback has to appear instead of an error.
 */
import { roleInCompanyRu } from '@/access/companyLabels';
import { formatDateRuShort } from './formatDateRuShort';
import {
  buildTimesheetDayTooltip,
  employeeLabel,
  employeeStatusLabelRu,
  formatDateTimeRu,
  formatSnils,
  formatTimesheetHoursCell,
  getProfileStatusLabel,
  sortTimeLogsNewestFirst,
} from './peopleUtils';

// 23:30 UTC on 10 May is already 11 May in Moscow, yet the day written in the text is shown.
// '2026-13-45' proves that the parts are only rearranged and not checked against a calendar.
test.each([
  ['2026-05-10T23:30:00Z', '10.05.2026'],
  [' 2026-13-45 ', '45.13.2026'],
  ['May 5, 2026 10:00', '05.05.2026'],
  ['нет', '—'],
  ['', '—'],
  [null, '—'],
])('the date %p is shown as %s', (value, shown) => {
  expect(formatDateRuShort(value)).toBe(shown);
});

test('a moment is shown by the device’s clock', () => {
  // The moment is built from local parts, where month 0 is January, so the expected text holds in
  // whatever time zone the tests run.
  expect(formatDateTimeRu(new Date(2026, 0, 5, 7, 8, 9).toISOString())).toBe(
    '05.01.2026, 07:08:09',
  );
  expect(formatDateTimeRu('нет')).toBe('—');
});

// A blank full name, or one that is not text, is passed over for the user's name, then the
// position, then a general word.
test.each([
  [{ payload: { fullName: ' Анна Орлова ' }, user: { name: 'anna' } }, 'Анна Орлова'],
  [{ payload: { fullName: '  ' }, user: { name: 'anna' } }, 'anna'],
  [{ payload: { fullName: 5 }, user: null, position: 'Прораб' }, 'Прораб'],
  [null, 'Сотрудник'],
])('an employee is called by the first name there is: %j', (profile, label) => {
  expect(employeeLabel(profile)).toBe(label);
});

// 'fired' has a label only in the HR card, and an empty status gets a different fallback in each
// place.
test.each([
  [' Active ', 'Активен', 'Активен'],
  ['fired', 'fired', 'Уволен'],
  ['Other', 'Other', 'Other'],
  ['', 'Не указан', '—'],
])('the status %p has a label of its own in the profile and in the HR card', (code, a, b) => {
  expect([getProfileStatusLabel(code), employeeStatusLabelRu(code)]).toEqual([a, b]);
});

test('company labels read codes in any case', () => {
  expect(['OWNER', 'Guest', ''].map(roleInCompanyRu)).toEqual(['владелец', 'Guest', '—']);
});

// A separator appears only once a digit follows it, so '123' has no hyphen yet. Digits after the
// eleventh are dropped.
test.each([
  ['123', '123'],
  ['1234', '123-4'],
  ['1234567', '123-456-7'],
  ['1234567890', '123-456-789 0'],
  ['123 456 789 01 99', '123-456-789 01'],
])('SNILS %s is typed as %s', (typed, shown) => {
  expect(formatSnils(typed)).toBe(shown);
});

test('time logs come newest first, those without a time last', () => {
  // A bare date is read as midnight UTC, so log 3 is later than log 2.
  const logs = [{ id: 1 }, { id: 2, at: '2026-05-01T10:00:00Z' }, { id: 3, at: '2026-05-02' }];
  expect(sortTimeLogsNewestFirst(logs).map((log) => log.id)).toEqual([3, 2, 1]);
  // The list passed in must keep its order, so the sorting may not happen in place.
  expect(logs[0]?.id).toBe(1);
});

// For halves, 7.26 / 0.5 is 14.52, which rounds to 15 and gives 7.5. To whole hours, 7.5 rounds up
// to 8.
test.each([
  [7.26, '7.3', '7.5', '7'],
  [7.04, '7', '7', '7'],
  [7.5, '7.5', '7.5', '8'],
  [0, '0', '0', '0'],
])('%p hours in a timesheet', (finalHours, tenths, halves, whole) => {
  // The 3 approximate hours are a decoy: the cell has to use finalHours when it is there, even
  // when it is 0.
  const day = { status: 'present', finalHours, approxWorkedHours: 3 };
  expect(formatTimesheetHoursCell(day, 'none')).toBe(tenths);
  expect(formatTimesheetHoursCell(day, '0.5')).toBe(halves);
  expect(formatTimesheetHoursCell(day, '1')).toBe(whole);
});

test('the timesheet tells how a day’s hours came about', () => {
  // A day of absence stays empty even if hours are recorded for it.
  expect(formatTimesheetHoursCell({ status: 'absent', finalHours: 8 }, 'none')).toBe('');
  // Without finalHours the total is taken from the approximate 7.26 and shown exactly; the
  // rounding of the view gets its own entry. The manual mark and the comment come last.
  expect(
    buildTimesheetDayTooltip(
      { status: 'present', approxWorkedHours: 7.26, isManual: true, adjustmentComment: 'Отгул' },
      '0.5',
    ),
  ).toBe('Расчёт: 0 ч • Итог: 7.26 ч • Округление вида: 7.5 ч • ручная правка • Отгул');
});
