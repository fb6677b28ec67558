import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';
import { formOfFiles, type PickedFile } from '@/lib/multipart';

/** What the server read from a file. It names some values in more than one way. */
export type ExtractedRequisites = {
  requisites?: {
    name?: string;
    orgName?: string;
    company?: string;
    inn?: string;
    INN?: string;
    kpp?: string;
    ogrn?: string;
    legalAddress?: string;
    address?: string;
    juridicalAddress?: string;
    bankName?: string;
    bik?: string;
    bankAccount?: string;
    correspondentAccount?: string;
    fullName?: string;
    fio?: string;
    snils?: string;
    passportSeries?: string;
    series?: string;
    passportNumber?: string;
    number?: string;
    registrationAddress?: string;
    email?: string;
  };
};

export type RequisitesSource = {
  counterpartyId?: string;
  counterpartyType?: 'client' | 'partner' | 'supplier';
  legalEntityId?: string;
  fallbackCounterpartyName?: string;
  employeeUserId?: string;
};

export type RequisitesPipeline = {
  placeholderApplied?: boolean;
  ruleBasedApplied?: boolean;
  aiFallbackApplied?: boolean;
  partiesTailFinalized?: boolean;
  aiFallbackReason?: string | null;
};

export type RequisitesApplyResult = { pipeline?: RequisitesPipeline };

export const getDocumentRequisites = (documentId: string) =>
  apiRequest(path`/documents/${documentId}/requisites`, 'GET');

export const extractRequisitesFromFile = (file: PickedFile) =>
  apiPostForm<ExtractedRequisites>('/documents/extract-requisites', formOfFiles('file', file));

export const extractLegalEntityRequisites = extractRequisitesFromFile;

export const applyDocumentRequisites = (documentId: string, source: RequisitesSource) =>
  apiRequest<RequisitesApplyResult>(
    path`/documents/${documentId}/apply-requisites`,
    'POST',
    source,
  );
