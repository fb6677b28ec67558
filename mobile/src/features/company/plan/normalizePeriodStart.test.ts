import { normalizePeriodStart } from './normalizePeriodStart';

test.each([
  ['day', '2025-03-12T23:30:00.000Z', '2025-03-12'],
  ['week', '2025-03-02', '2025-02-24'],
  ['week', '2025-03-03', '2025-03-03'],
  ['week', '2025-01-01', '2024-12-30'],
  ['month', '2025-03-31', '2025-03-01'],
  ['year', '2025-12-31', '2025-01-01'],
] as const)('the %s of %s starts on %s', (type, date, start) => {
  expect(normalizePeriodStart(type, date)).toBe(start);
});
