import { fakeBackend } from '@test/fakeBackend';
import { requestOf } from '@test/requestOf';
import {
  confirmBankStatementImport,
  deletePlan,
  fetchCashOrderPdf,
  fetchOperationsRegistryExportBlob,
  getPlan,
  listCounterparties,
  listDeals,
  listOperations,
  listOperationsByItem,
  openCashShift,
} from './moneyApi';

const month = { legalEntityId: 'l1', periodStart: '2026-03-01', periodType: 'month' } as const;
const rows = { rows: [] };

test.each([
  ['GET /money/operations', () => listOperations(), undefined],
  [
    'GET /money/operations?from=2026-01-01&type=income',
    () => listOperations({ type: 'income', from: '2026-01-01' }),
    undefined,
  ],
  ['GET /money/operations/by-item/a%20b?', () => listOperationsByItem('a b'), undefined],
  ['GET /money/deals?', () => listDeals(), undefined],
  ['GET /money/deals?limit=0', () => listDeals({ limit: 0 }), undefined],
  ['GET /money/counterparties', () => listCounterparties(), undefined],
  [
    'GET /money/counterparties?legalEntityId=l1&includeUnbound=1',
    () => listCounterparties('l1', true),
    undefined,
  ],
  [
    'DELETE /money/plans?periodType=month&periodStart=2026-03-01&legalEntityId=l1',
    () => deletePlan(month),
    undefined,
  ],
  ['POST /money/shifts/open', () => openCashShift(), {}],
  [
    'GET /money/reports/operations-registry/export?to=2026-01-31&type=expense&format=xlsx',
    () => fetchOperationsRegistryExportBlob({ format: 'xlsx', type: 'expense', to: '2026-01-31' }),
    undefined,
  ],
  [
    'POST /money/operations/import/confirm?type=income&autoCreateMissing=true',
    () => confirmBankStatementImport(rows, { type: 'income' }),
    rows,
  ],
  [
    'POST /money/operations/import/confirm?type=income&autoCreateMissing=false',
    () => confirmBankStatementImport(rows, { type: 'income', autoCreateMissing: false }),
    rows,
  ],
])('%s', async (request, send, body) => {
  expect(await requestOf(send)).toEqual([request, body]);
});

test('a period without a plan gives null', async () => {
  fakeBackend(() => ({ body: null }));
  expect(await getPlan(month)).toBeNull();
});

test('a cash order comes as bytes, a refusal as an error', async () => {
  fakeBackend(({ path }) => (path.includes('/o1/') ? { body: '%PDF' } : { status: 500 }));
  expect(new TextDecoder().decode(await fetchCashOrderPdf('o1', 'income'))).toBe('%PDF');
  await expect(fetchCashOrderPdf('o2', 'income')).rejects.toMatchObject({ method: 'GET' });
});
