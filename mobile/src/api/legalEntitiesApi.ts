/*
 * Reads the legal entities with their addresses, signatories and bank details. Current and older
 * keys are passed on as they come, so a reader has to look at both.
 */
import { apiRequest } from '@/lib/apiClient';

/** The keys after the empty line appear only in older records. */
export type LegalEntityAddress = {
  kpp?: string | null;
  legalAddress?: string | null;
  factAddress?: string | null;
  authorizedPerson?: string | null;
  authorityBasis?: string | null;

  directorName?: string | null;
  signerName?: string | null;
  ceoName?: string | null;
  basisDocument?: string | null;
  signerBasis?: string | null;
};

export type LegalEntityBankDetails = {
  bankName?: string | null;
  bik?: string | null;
  settlementAccount?: string | null;
  correspondentAccount?: string | null;

  /** The two accounts in older records. */
  rs?: string | null;
  ks?: string | null;
};

/**
 * The address text sits one level down, at legalAddress.legalAddress, and either level may be
 * null.
 */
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
