/*
 * Reads company and personal details out of an uploaded file, and applies such details to a stored
 * document. Extraction takes a file and no document id, so it can run before a document exists.
 * Applying takes ids that say where the details come from, and reports which steps ran.
 */
import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';
import { formOfFiles, type PickedFile } from '@/lib/multipart';

/** What the server read from a file. It names some values in more than one way. */
export type ExtractedRequisites = {
  /**
   * A value may sit under any of its spellings, such as `inn` or `INN`, so look at the
   * alternatives before treating it as missing.
   */
  requisites?: {
    name?: string | null;
    orgName?: string | null;
    company?: string | null;
    inn?: string | null;
    INN?: string | null;
    kpp?: string | null;
    ogrn?: string | null;
    legalAddress?: string | null;
    address?: string | null;
    juridicalAddress?: string | null;
    bankName?: string | null;
    bik?: string | null;
    bankAccount?: string | null;
    correspondentAccount?: string | null;
    fullName?: string | null;
    fio?: string | null;
    snils?: string | null;
    passportSeries?: string | null;
    series?: string | null;
    passportNumber?: string | null;
    number?: string | null;
    registrationAddress?: string | null;
    email?: string | null;
  } | null;
};

/**
 * All fields are optional, so the type does not insist on a source; the caller has to supply the
 * ids that fit.
 */
export type RequisitesSource = {
  counterpartyId?: string;
  counterpartyType?: 'client' | 'partner' | 'supplier';
  legalEntityId?: string;
  fallbackCounterpartyName?: string;
  employeeUserId?: string;
};

/**
 * The flags are separate, and several may be true at once. Null or missing means the server did
 * not report that step.
 */
export type RequisitesPipeline = {
  placeholderApplied?: boolean | null;
  ruleBasedApplied?: boolean | null;
  aiFallbackApplied?: boolean | null;
  partiesTailFinalized?: boolean | null;
  aiFallbackReason?: string | null;
};

export type RequisitesApplyResult = { pipeline?: RequisitesPipeline | null };

export const getDocumentRequisites = (documentId: string) =>
  apiRequest(path`/documents/${documentId}/requisites`, 'GET');

export const extractRequisitesFromFile = (file: PickedFile) =>
  apiPostForm<ExtractedRequisites>('/documents/extract-requisites', formOfFiles('file', file));

/**
 * The same function under a second name, so a change to the extraction affects callers of both.
 */
export const extractLegalEntityRequisites = extractRequisitesFromFile;

export const applyDocumentRequisites = (documentId: string, source: RequisitesSource) =>
  apiRequest<RequisitesApplyResult>(
    path`/documents/${documentId}/apply-requisites`,
    'POST',
    source,
  );
