import type {
  CategorizationDirectionScope,
  CategorizationMatchMode,
  CategorizationRule,
  CategorizationRulePayload,
} from '@/api/integrations';
import type { MoneyAccount } from '@/api/money/accounts';
import type { MoneyItem } from '@/api/money/items';

/** An empty id is no choice; the priority is the text as typed. */
export type CategorizationRuleDraft = {
  matchSubstring: string;
  matchMode: CategorizationMatchMode;
  legalEntityId: string;
  accountId: string;
  itemId: string;
  priority: string;
  directionScope: CategorizationDirectionScope;
};

export const EMPTY_RULE_DRAFT: CategorizationRuleDraft = {
  matchSubstring: '',
  matchMode: 'contains',
  legalEntityId: '',
  accountId: '',
  itemId: '',
  priority: '0',
  directionScope: 'expense',
};

export const MATCH_MODE_LABEL = { contains: 'Содержит', regex: 'По шаблону' };

export const DIRECTION_SCOPE_LABEL = {
  expense: 'Только расход',
  income: 'Только приход',
  both: 'Оба направления',
};

export const ALL_LEGAL_ENTITIES = 'Все юрлица';
export const CONNECTION_ACCOUNT = 'Счёт из настроек подключения';

export const accountMatchesLegalEntity = (account: MoneyAccount, legalEntityId: string) =>
  !account.legalEntityId || account.legalEntityId === legalEntityId;

export const itemMatchesDirection = (item: MoneyItem, direction: CategorizationDirectionScope) =>
  direction === 'both' || item.type === direction;

export const itemLabel = ({ name, type }: MoneyItem, withDirection: boolean) =>
  withDirection ? `${name} (${type === 'income' ? 'приход' : 'расход'})` : name;

/** Empties an account or article that is gone, or no longer fits the other choices. */
export function sanitizeDraft(
  draft: CategorizationRuleDraft,
  accounts: readonly MoneyAccount[],
  items: readonly MoneyItem[],
): CategorizationRuleDraft {
  const account = accounts.find(({ id }) => id === draft.accountId);
  const item = items.find(({ id }) => id === draft.itemId);
  return {
    ...draft,
    accountId: account && accountMatchesLegalEntity(account, draft.legalEntityId) ? account.id : '',
    itemId: item && itemMatchesDirection(item, draft.directionScope) ? item.id : '',
  };
}

export const ruleToDraft = (
  rule: CategorizationRule,
  accounts: readonly MoneyAccount[],
  items: readonly MoneyItem[],
) =>
  sanitizeDraft(
    {
      matchSubstring: rule.matchSubstring,
      matchMode: rule.matchMode,
      legalEntityId: rule.legalEntityId ?? '',
      accountId: rule.accountId ?? '',
      itemId: rule.itemId,
      priority: String(rule.priority ?? 0),
      directionScope: rule.directionScope,
    },
    accounts,
    items,
  );

/** Throws the text for the user when the draft can't be saved. */
export function buildRulePayload(draft: CategorizationRuleDraft): CategorizationRulePayload {
  const matchSubstring = draft.matchSubstring.trim();
  if (!matchSubstring) throw new Error('Укажите шаблон назначения платежа.');
  if (!draft.itemId) throw new Error('Выберите статью ДДС.');
  const priority = Number(draft.priority);
  if (!Number.isInteger(priority) || priority < 0) {
    throw new Error('Приоритет должен быть целым числом 0 или больше.');
  }
  return {
    ...draft,
    matchSubstring,
    priority,
    legalEntityId: draft.legalEntityId || null,
    accountId: draft.accountId || null,
  };
}
