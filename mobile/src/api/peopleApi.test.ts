/*
 * Pins the method, URL and body that the people calls send, going through the `peopleApi` and
 * `peopleMeApi` entry points. A row holds the expected request line, a function that makes the
 * call and the expected body. The request line doubles as the name of the test.
 */
import { requestOf } from '@test/requestOf';
import {
  applyEvaluationPreset,
  exportPayrollRegister,
  getAppealsAnalytics,
  listCompanyAppeals,
  patchTimesheetAdjustment,
  removeMemberFromCompany,
  runEvaluationForUser,
} from './peopleApi';
import {
  createMyTimeLog,
  getMyTimesheetSummary,
  listMyTargetFacts,
  updateAppeal,
} from './peopleMeApi';

/**
 * Spread last into the export filters, yet `from` and `to` lead the URL: the order of the query
 * doesn't follow the order of the object's keys.
 */
const may = { from: '2026-05-01', to: '2026-05-31' };
/**
 * Serves as both argument and expected body, so the two nulls have to be sent as null, not
 * dropped.
 */
const noHours = { manualHours: null, comment: null };

// An offset of 0 stays in the query, an empty `userIds` list drops out, and `['a', 'b']` becomes
// `a%2Cb`. An undefined body means that none is sent, which differs from the `{}` of a removal.
test.each([
  ['GET /people/company-appeals?', () => listCompanyAppeals(), undefined],
  [
    'GET /people/company-appeals?limit=50&offset=0',
    () => listCompanyAppeals({ offset: 0, limit: 50 }),
    undefined,
  ],
  ['GET /people/appeals-analytics', () => getAppealsAnalytics(), undefined],
  [
    'GET /people/payroll-register/export?from=2026-05-01&to=2026-05-31&format=csv',
    () => exportPayrollRegister({ format: 'csv', userIds: [], ...may }),
    undefined,
  ],
  [
    'GET /people/payroll-register/export?from=2026-05-01&to=2026-05-31&userIds=a%2Cb&format=csv',
    () => exportPayrollRegister({ format: 'csv', userIds: ['a', 'b'], ...may }),
    undefined,
  ],
  [
    'PATCH /people/timesheet-adjustments/u%2F1/2026-05-10',
    () => patchTimesheetAdjustment('u/1', '2026-05-10', noHours),
    noHours,
  ],
  ['POST /people/evaluation-presets/sales/apply', () => applyEvaluationPreset('sales'), undefined],
  ['POST /people/evaluation/run/u', () => runEvaluationForUser('u'), undefined],
  ['POST /people/members/u/remove', () => removeMemberFromCompany('u'), {}],
  [
    'GET /people/me/timesheet-summary?to=2026-05-31',
    () => getMyTimesheetSummary(undefined, may.to),
    undefined,
  ],
  [
    'GET /people/me/employee-target-facts?metric=revenue&to=2026-05-31',
    () => listMyTargetFacts('revenue', undefined, may.to),
    undefined,
  ],
  [
    'PATCH /people/appeals/1',
    () => updateAppeal('1', { status: 'reviewed', resultComment: '' }),
    { status: 'reviewed', resultComment: null },
  ],
  [
    'POST /people/me/time-logs',
    () => createMyTimeLog({ eventType: 'check_in', source: 'mobile_no_geolocation' }),
    { eventType: 'check_in', source: 'mobile_no_geolocation' },
  ],
])('%s', async (request, send, body) => {
  // The call is passed as a function, so the request is made inside `requestOf` and not while the
  // table is being built.
  expect(await requestOf(send)).toEqual([request, body]);
});
