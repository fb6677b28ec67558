/*
 * Pins the requests of the project, report and dashboard calls, mostly how their filters turn into
 * a query.
 */
import { requestOf } from '@test/requestOf';
import { getDashboard } from './dashboardApi';
import { listProjects, listProjectsRegistry } from './projectsApi';
import { downloadReport, fetchReport } from './reportsApi';

// A limit of 0 stays in the URL, `includeArchived` shows up when true and drops out when false,
// and empty dashboard filters leave the bare path. The report `crm_funnel` is spelled `crm-funnel`
// in its URL.
test.each([
  ['GET /projects', () => listProjects(), undefined],
  [
    'GET /projects?limit=0&offset=0&memberUserId=u',
    () => listProjects({ memberUserId: 'u', offset: 0, limit: 0, includeArchived: false }),
    undefined,
  ],
  [
    'GET /projects/registry?includeArchived=true&limit=200',
    () => listProjectsRegistry({ limit: 200, includeArchived: true }),
    undefined,
  ],
  ['GET /reports/crm-funnel', () => fetchReport('crm_funnel'), undefined],
  ['GET /reports/crm-funnel.xlsx', () => downloadReport('crm_funnel', 'xlsx'), undefined],
  [
    'GET /reports/finance.pdf?from=2026-05-01&to=2026-05-31',
    () => downloadReport('finance', 'pdf', '2026-05-01', '2026-05-31'),
    undefined,
  ],
  ['GET /dashboard', () => getDashboard({ from: '', to: '', legalEntityId: '' }), undefined],
])('%s', async (request, send, body) => {
  // Compares method and URL as one string, so a change in the order of filters fails too.
  expect(await requestOf(send)).toEqual([request, body]);
});
