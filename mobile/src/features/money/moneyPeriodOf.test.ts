import { act, renderHook } from '@testing-library/react-native';
import { moneyPeriodOf } from './moneyPeriodOf';
import { useMoneyPeriod } from './state/useMoneyFilters';

test.each([
  ['2026-05-14', { today: '2026-05-14', week: '2026-05-07', month: '2026-04-14' }],
  // A day that the month before does not have runs over into the next one.
  ['2026-03-31', { today: '2026-03-31', week: '2026-03-24', month: '2026-03-03' }],
  ['2028-03-31', { today: '2028-03-31', week: '2028-03-24', month: '2028-03-02' }],
  ['2026-05-31', { today: '2026-05-31', week: '2026-05-24', month: '2026-05-01' }],
  ['2026-01-05', { today: '2026-01-05', week: '2025-12-29', month: '2025-12-05' }],
])('on %s the periods start on %j and end that day', (to, starts) => {
  // A minute after midnight on the device, still the day before in UTC east of it.
  const now = new Date(`${to}T00:01:00`);
  for (const [preset, from] of Object.entries({ ...starts, year: `${to.slice(0, 4)}-01-01` })) {
    expect(moneyPeriodOf(preset as keyof typeof starts, now)).toEqual({ from, to });
  }
});

test('a chosen week moves on with the day', () => {
  jest.useFakeTimers({ now: new Date('2026-05-14T12:00') });
  const { result } = renderHook(useMoneyPeriod);
  act(() => result.current.applyMoneyPresetWeek());
  act(() => jest.advanceTimersByTime(12 * 3_600_000));
  expect(result.current).toMatchObject({ from: '2026-05-08', to: '2026-05-15' });
});
