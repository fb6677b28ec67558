import type { CategorizationRule, CategorizationRulePayload } from '@/api/integrations';
import { badRequest } from '../../core/errors';
import { apiType, resource } from '../../core/resource';
import { Collection } from '../../core/store';
import { accounts, items } from '../money/records';

export const rules = new Collection<CategorizationRulePayload>();

/** Higher priority first; at equal priority a legal entity's own rule before a general one. */
const inOrderOfUse = (a: CategorizationRulePayload, b: CategorizationRulePayload) =>
  b.priority - a.priority || Number(!!b.legalEntityId) - Number(!!a.legalEntityId);

type Payment = { type: 'income' | 'expense'; purpose: string; legalEntityId: string };

export const ruleFor = (company: { id: string }, { type, purpose, legalEntityId }: Payment) =>
  rules
    .of(company)
    .all()
    .sort(inOrderOfUse)
    .find(
      (rule) =>
        (rule.directionScope === 'both' || rule.directionScope === type) &&
        (!rule.legalEntityId || rule.legalEntityId === legalEntityId) &&
        (rule.matchMode === 'regex'
          ? new RegExp(rule.matchSubstring, 'i').test(purpose)
          : purpose.toLowerCase().includes(rule.matchSubstring.toLowerCase())),
    );

export const ruleResource = resource(
  rules,
  apiType<CategorizationRule>(),
)({
  path: '/money/categorization-rules',
  module: 'finance',
  entityType: null,
  listShape: 'list',
  sort: inOrderOfUse,
  required: { matchSubstring: 'Укажите шаблон.', itemId: 'Выберите статью.' },
  defaults: () => ({
    matchMode: 'contains',
    legalEntityId: null,
    accountId: null,
    priority: 0,
    directionScope: 'expense',
  }),
  accept: (patch, { company }, before) => {
    const { matchMode, matchSubstring = '', itemId, accountId } = { ...before, ...patch };
    if (!items.of(company).get(itemId)) throw badRequest('Статья не найдена.');
    if (accountId && !accounts.of(company).get(accountId)) throw badRequest('Счёт не найден.');
    try {
      if (matchMode === 'regex') new RegExp(matchSubstring, 'i');
    } catch {
      throw badRequest('Шаблон не читается: проверьте скобки и спецсимволы.');
    }
    return patch;
  },
});
