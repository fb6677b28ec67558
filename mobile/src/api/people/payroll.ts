import { apiGetBlob, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type PayrollEntryType = 'accrual' | 'payment' | 'bonus' | 'fine';

export type PayrollEntry = {
  id: string;
  userId?: string | null;
  type: PayrollEntryType;
  at: string;
  accruedAmount?: number | string | null;
  paidAmount?: number | string | null;
  currency?: string | null;
  comment?: string | null;
};

type NewPayrollEntry = {
  userId: string;
  type: PayrollEntryType;
  at: string;
  accruedAmount: number;
  paidAmount: number;
  comment?: string;
};

export type PayrollRegisterRequest = {
  from: string;
  to: string;
  /** Nobody chosen means no choice: the server decides who is in the register. */
  userIds: string[];
  format: 'csv' | 'pdf' | 'docx' | 'xlsx';
};

export const listPayrollEntriesForUser = (userId: string, from?: string, to?: string) =>
  apiRequest<PayrollEntry[]>(
    withQuery(path`/people/payroll-entries/${userId}`, query({ from, to }, 'from', 'to')),
    'GET',
  );

export const createPayrollEntry = (entry: NewPayrollEntry) =>
  apiRequest('/people/payroll-entries', 'POST', entry);

export const exportPayrollRegister = (request: PayrollRegisterRequest) =>
  apiGetBlob(
    withQuery(
      '/people/payroll-register/export',
      query({ ...request, userIds: request.userIds.join(',') }, 'from', 'to', 'userIds', 'format'),
    ),
  );
