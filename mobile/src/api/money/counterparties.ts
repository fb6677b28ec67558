import type { LegalEntityBankDetails } from '@/api/legalEntitiesApi';
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type CounterpartyType = 'client' | 'supplier' | 'partner';

export type CounterpartyBankDetails = LegalEntityBankDetails & {
  kpp?: string | null;
  ogrn?: string | null;
};

export type CounterpartyContactInfo = {
  phone?: string | null;
  email?: string | null;
  contactPerson?: string | null;
  passportSeries?: string | null;
  passportNumber?: string | null;
  passportIssuedBy?: string | null;
  passportIssuedAt?: string | null;
  /** The lead source of the CRM contact from which the counterparty was made. */
  source?: string | null;

  /** The contact person in older records. */
  person?: string | null;
};

export type Counterparty = {
  id: string;
  name: string;
  /** Lists may hold further kinds, which screens leave out. */
  type: CounterpartyType;
  inn?: string | null;
  /** The legal and the actual address in one text. */
  legalAddress?: string | null;
  /** Null when it is bound to none of the company's legal entities. */
  legalEntityId?: string | null;
  bankDetails?: CounterpartyBankDetails | null;
  contactInfo?: CounterpartyContactInfo | null;
};

/** `includeUnbound` adds the counterparties that belong to no legal entity. */
export const listCounterparties = (legalEntityId?: string, includeUnbound = false) =>
  apiRequest<Counterparty[] | { items: Counterparty[] }>(
    withQuery(
      '/money/counterparties',
      query(
        { legalEntityId, includeUnbound: includeUnbound ? 1 : undefined },
        'legalEntityId',
        'includeUnbound',
      ),
    ),
    'GET',
  );

export const createCounterparty = (counterparty: Omit<Counterparty, 'id'>) =>
  apiRequest<Counterparty>('/money/counterparties', 'POST', counterparty);

export const getCounterparty = (counterpartyId: string) =>
  apiRequest<Counterparty>(path`/money/counterparties/${counterpartyId}`, 'GET');

export const updateCounterparty = (
  counterpartyId: string,
  counterparty: Omit<Counterparty, 'id'>,
) => apiRequest(path`/money/counterparties/${counterpartyId}`, 'PATCH', counterparty);

export const deleteCounterparty = (counterpartyId: string) =>
  apiRequest(path`/money/counterparties/${counterpartyId}`, 'DELETE');
