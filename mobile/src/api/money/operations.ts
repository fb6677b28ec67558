import { apiGetBlob, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type OperationType = 'income' | 'expense';

export type MoneyOperation = {
  id: string;
  type: OperationType;
  amount: number | string;
  currency?: string | null;
  accountId: string;
  itemId?: string | null;
  counterpartyId?: string | null;
  legalEntityId?: string | null;
  projectId?: string | null;
  /** A time or a day: the first ten characters are the date. */
  operationDate: string;
  createdAt?: string | null;
  comment?: string | null;
  /** A ready display text, where the backend has one. */
  label?: string | null;
  title?: string | null;
  description?: string | null;
  /** "ai" for an operation that the assistant recorded. */
  source?: string | null;
  userId?: string | null;
  cashShiftId?: string | null;
};

type OperationPeriod = { from?: string; to?: string; legalEntityId?: string };

type OperationFilter = OperationPeriod & {
  accountId?: string;
  counterpartyId?: string;
  type?: OperationType;
  projectId?: string;
};

type NewMoneyOperation = {
  type: OperationType;
  amount: number;
  accountId: string;
  itemId: string;
  /** Midnight UTC of the chosen day. */
  operationDate: string;
  counterpartyId: string | null;
  legalEntityId?: string;
  comment: string | null;
  projectId: string | null;
};

/** Only managers may send more than the first three. */
type MoneyOperationPatch = {
  amount?: number;
  /** YYYY-MM-DD. */
  operationDate?: string;
  comment?: string | null;
  itemId?: string;
  accountId?: string;
  counterpartyId?: string | null;
  legalEntityId?: string | null;
  projectId?: string | null;
};

type OperationList = MoneyOperation[] | { items: MoneyOperation[] };

export const listOperations = (filter: OperationFilter = {}) =>
  apiRequest<OperationList>(
    withQuery(
      '/money/operations',
      query(
        filter,
        'from',
        'to',
        'accountId',
        'counterpartyId',
        'legalEntityId',
        'type',
        'projectId',
      ),
    ),
    'GET',
  );

export const listOperationsByItem = (itemId: string, filter: OperationPeriod = {}) =>
  apiRequest<OperationList>(
    `${path`/money/operations/by-item/${itemId}`}?${query(filter, 'from', 'to', 'legalEntityId')}`,
    'GET',
  );

export const createOperation = (operation: NewMoneyOperation) =>
  apiRequest<MoneyOperation>('/money/operations', 'POST', operation);

export const updateMoneyOperation = (operationId: string, patch: MoneyOperationPatch) =>
  apiRequest(path`/money/operations/${operationId}`, 'PATCH', patch);

export const deleteMoneyOperation = (operationId: string) =>
  apiRequest(path`/money/operations/${operationId}`, 'DELETE');

/** The cash receipt order of an income, the cash expense order of an expense. */
export const fetchCashOrderPdf = (operationId: string, type: OperationType) =>
  apiGetBlob(path`/money/operations/${operationId}/cash-order?type=${type}`);

export const fetchOperationsRegistryExportBlob = (
  filter: OperationPeriod & { type?: OperationType; format: 'pdf' | 'xlsx' | 'docx' },
) =>
  apiGetBlob(
    withQuery(
      '/money/reports/operations-registry/export',
      query(filter, 'from', 'to', 'legalEntityId', 'type', 'format'),
    ),
  );
