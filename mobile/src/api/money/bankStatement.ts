import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { query, withQuery } from '@/lib/apiPath';
import type { MultipartForm } from '@/lib/multipart';
import type { OperationType } from './operations';

export type BankStatementPreviewRow = {
  operationDate: string;
  amount: number | string;
  /** Whatever the file held, as a rule a text. */
  description?: unknown;
  /** Set when the row can't be imported. */
  error?: string | null;
  suggestedItemId?: string | null;
};

export type BankStatementPreview = {
  rows?: BankStatementPreviewRow[] | null;
  errors?: string[] | null;
};

export type BankStatementImportRow = {
  operationDate: string;
  amount: number | string;
  description: string | null;
  accountId: string;
  operationType: OperationType;
  itemId: string;
  counterpartyId?: string;
};

export const importBankStatementPreview = (form: MultipartForm, options: { type: OperationType }) =>
  apiPostForm<BankStatementPreview>(
    withQuery('/money/operations/import/preview', query(options, 'type')),
    form,
  );

/** Articles and counterparties that are missing are created unless the caller forbids it. */
export const confirmBankStatementImport = (
  body: { rows: BankStatementImportRow[] },
  { type, autoCreateMissing = true }: { type: OperationType; autoCreateMissing?: boolean },
) =>
  apiRequest(
    withQuery(
      '/money/operations/import/confirm',
      query({ type, autoCreateMissing }, 'type', 'autoCreateMissing'),
    ),
    'POST',
    body,
  );
