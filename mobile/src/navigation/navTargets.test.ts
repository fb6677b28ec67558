import { mobileNavAfterAdvisorConfirm, mobileNavFromWebAppHref } from './mobileNavFromWebAppHref';
import { resolveChronicleMobileTarget } from './resolveChronicleMobileTarget';

test.each([
  [
    'https://x.ru/app/money?from=2026-01-01&to=2026-02-01&periodType=quarter',
    'money',
    { from: '2026-01-01', to: '2026-02-01' },
  ],
  ['/app/tasks/abc', 'tasks', { highlightTaskId: 'abc' }],
  ['tasks/abc', 'tasks', { highlightTaskId: 'abc' }],
  ['/app/tasks/abc?highlight=', 'tasks', undefined],
  ['/app/tasks', 'tasks', undefined],
  ['/app/documents?open=deals-registry&counterpartyId=%20c1%20', 'deals', { counterpartyId: 'c1' }],
  ['/app/documents?open=%20deals-registry', 'documents', undefined],
  ['/app/documents?open=goods-registry', 'inventory', { openSection: 'products' }],
  ['/app/crm/inbox?contactId=x', 'crm', { openCommunicationsInbox: true }],
  ['/app/communications?contact=x&highlightContactId=y', 'crm', { openContactId: 'y' }],
  ['/app/inventory?productId=p&openSection=stock', 'inventory', { highlightProductId: 'p' }],
  ['/app/notifications/settings', 'notificationSettings', undefined],
])('the link %s leads to %s', (href, screen, params) => {
  expect(mobileNavFromWebAppHref(href)).toEqual(params ? { screen, params } : { screen });
});

test.each([
  '/app/ai/settings',
  '/app/notifications',
  '/app/Tasks',
  '/app',
  '',
  '  ',
  'http://',
  '/app/constructor',
])('the link "%s" leads nowhere', (href) => expect(mobileNavFromWebAppHref(href)).toBeNull());

test.each([
  ['TASK', 't1', undefined, { screen: 'tasks', params: { highlightTaskId: 't1' } }],
  ['task', '  ', undefined, { screen: 'tasks' }],
  ['crm_contact', null, { taskId: 't2' }, { screen: 'tasks', params: { highlightTaskId: 't2' } }],
  ['crm_call', null, {}, { screen: 'crm', params: { openCommunicationsInbox: true } }],
  ['proposal', 'p', undefined, { screen: 'crm' }],
  [
    'outbound_email',
    'e1',
    { dealId: 'd1', emailId: 'e2' },
    { screen: 'deals', params: { openDealId: 'd1', highlightEmailId: 'e2' } },
  ],
  [
    'email',
    null,
    { crmContactId: 'c1', dealId: 'd1' },
    { screen: 'crm', params: { openContactId: 'c1' } },
  ],
  ['inbound_email', null, undefined, { screen: 'documents' }],
  ['expense_income_item', 'x', undefined, null],
  [null, null, { documentId: 'd3' }, { screen: 'documents', params: { highlightDocId: 'd3' } }],
])('an event about %s %s %j', (type, id, payload, target) => {
  expect(resolveChronicleMobileTarget(type, id, payload)).toEqual(target);
});

test('a confirmed action leads by its link, else by its entity', () => {
  const entity = { entityType: 'task', entityId: 't1' };
  expect(mobileNavAfterAdvisorConfirm({ ...entity, href: '/app/money' })).toEqual({
    screen: 'money',
  });
  expect(mobileNavAfterAdvisorConfirm({ ...entity, href: '/app/nowhere' })?.screen).toBe('tasks');
  expect(mobileNavAfterAdvisorConfirm({})).toBeNull();
});
