/*
 * Checks which method, URL and body some of the CRM calls produce, without looking at their
 * results.
 */
import { requestOf } from '@test/requestOf';
import {
  createCounterpartyFromCrmContact,
  deleteCrmStage,
  getCrmContactInsights,
  listCrmContactsRegistry,
} from './crmApi';

// Columns are the expected request, the call and the expected body. The rows pin down that a zero
// page is dropped, that ids are escaped as one path segment, and that only the counterparty call
// sends an empty object.
test.each([
  ['GET /crm/contacts/registry', () => listCrmContactsRegistry(), undefined],
  [
    'GET /crm/contacts/registry?q=%D0%90%D0%BD%D0%BD%D0%B0&stageId=s&limit=50',
    () => listCrmContactsRegistry({ limit: 50, page: 0, stageId: 's', q: 'Анна' }),
    undefined,
  ],
  ['DELETE /crm/stages/1', () => deleteCrmStage('1'), undefined],
  ['DELETE /crm/stages/1?reassignToStageId=a+b', () => deleteCrmStage('1', 'a b'), undefined],
  ['POST /crm/contacts/a%2F%20b/insights', () => getCrmContactInsights('a/ b'), undefined],
  ['POST /crm/contacts/1/counterparty/create', () => createCounterpartyFromCrmContact('1'), {}],
])('%s', async (request, send, body) => {
  expect(await requestOf(send)).toEqual([request, body]);
});
