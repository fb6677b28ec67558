import { buildRulePayload, EMPTY_RULE_DRAFT, sanitizeDraft } from './categorizationRuleDraft';

const draft = { ...EMPTY_RULE_DRAFT, matchSubstring: ' аренда ', itemId: 'rent' };

test.each([
  [{ matchSubstring: '  ', itemId: '' }, 'Укажите шаблон'],
  [{ itemId: '' }, 'Выберите статью'],
  [{ priority: '-1' }, 'Приоритет'],
  [{ priority: '-' }, 'Приоритет'],
  [{ priority: '1-2' }, 'Приоритет'],
])('%j is refused', (change, text) => {
  expect(() => buildRulePayload({ ...draft, ...change })).toThrow(text);
});

test.each([
  ['', 0],
  ['007', 7],
])('the priority "%s" is sent as %d, and empty choices as null', (priority, sent) => {
  expect(buildRulePayload({ ...draft, priority })).toMatchObject({
    matchSubstring: 'аренда',
    priority: sent,
    legalEntityId: null,
    accountId: null,
  });
});

const accounts = [
  { id: 'shared', name: 'Общий', type: 'bank' as const },
  { id: 'own', name: 'Свой', type: 'bank' as const, legalEntityId: 'a' },
];
const items = [{ id: 'rent', name: 'Аренда', type: 'expense' as const }];

test.each([
  [{ accountId: 'shared', legalEntityId: 'b' }, { accountId: 'shared' }],
  [{ accountId: 'own', legalEntityId: 'a' }, { accountId: 'own' }],
  [{ accountId: 'own', legalEntityId: 'b' }, { accountId: '' }],
  [{ accountId: 'own', legalEntityId: '' }, { accountId: '' }],
  [{ accountId: 'deleted' }, { accountId: '' }],
  [{ directionScope: 'both' as const }, { itemId: 'rent' }],
  [{ directionScope: 'income' as const }, { itemId: '' }],
])('%j leaves %j', (change, left) => {
  expect(sanitizeDraft({ ...draft, ...change }, accounts, items)).toMatchObject(left);
});
