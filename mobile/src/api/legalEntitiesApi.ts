import { apiRequest } from '@/lib/apiClient';

/** The keys after the empty line stand only in older records. */
export type LegalEntityAddress = {
  kpp?: string;
  legalAddress?: string;
  factAddress?: string;
  authorizedPerson?: string;
  authorityBasis?: string;

  directorName?: string;
  signerName?: string;
  ceoName?: string;
  basisDocument?: string;
  signerBasis?: string;
};

export type LegalEntityBankDetails = {
  bankName?: string;
  bik?: string;
  settlementAccount?: string;
  correspondentAccount?: string;

  /** The two accounts in older records. */
  rs?: string;
  ks?: string;
};

export type LegalEntity = {
  id: string;
  name: string;
  inn?: string | null;
  ogrn?: string | null;
  legalAddress?: LegalEntityAddress | null;
  bankDetails?: LegalEntityBankDetails | null;
};

export const listLegalEntities = () =>
  apiRequest<LegalEntity[]>('/companies/legal-entities', 'GET');
