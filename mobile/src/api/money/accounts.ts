import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type MoneyAccountType = 'cash' | 'bank';

export type MoneyAccount = {
  id: string;
  name: string;
  type: MoneyAccountType;
  /** Empty for roubles. */
  currency?: string | null;
  isDefault?: boolean | null;
  legalEntityId?: string | null;
};

type NewMoneyAccount = {
  name: string;
  type: MoneyAccountType;
  isDefault: boolean;
  legalEntityId: string;
};

export const listAccounts = (legalEntityId?: string) =>
  apiRequest<MoneyAccount[] | { items: MoneyAccount[] }>(
    withQuery('/money/accounts', query({ legalEntityId }, 'legalEntityId')),
    'GET',
  );

export const createAccount = (account: NewMoneyAccount) =>
  apiRequest<MoneyAccount>('/money/accounts', 'POST', account);

export const updateAccount = (
  accountId: string,
  patch: { name?: string; currency?: string; isDefault?: boolean },
) => apiRequest(path`/money/accounts/${accountId}`, 'PATCH', patch);

/** Refused while the account has operations. */
export const deleteAccount = (accountId: string) =>
  apiRequest(path`/money/accounts/${accountId}`, 'DELETE');
