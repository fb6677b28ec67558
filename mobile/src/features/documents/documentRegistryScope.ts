import type { Document, DocumentRegistryScope } from '@/api/documentsApi';
import { HR_REGISTRY_DOC_TYPES } from '@/format/documentTypeLabels';
import { normalizeCode } from '@/format/looseValues';

type Filed = Partial<Pick<Document, 'type' | 'title' | 'counterpartyId' | 'payload'>>;

const isSet = (value: unknown) => String(value ?? '').trim() !== '';

export const isHrRegistryDocType = (type: unknown) =>
  HR_REGISTRY_DOC_TYPES.has(normalizeCode(type));

export const isEmployeeScanDoc = ({ type, payload }: Filed) =>
  normalizeCode(type) === 'employee_scan' ||
  normalizeCode(payload?.source) === 'employee_scan_upload';

export const isEmployeeScopedDoc = (document: Filed) =>
  isHrRegistryDocType(document.type) || isEmployeeScanDoc(document);

/** Every document but an employee's scan belongs to exactly one scope. */
export function matchRegistryScope(document: Filed, scope: DocumentRegistryScope) {
  if (isEmployeeScanDoc(document)) return false;
  if (isHrRegistryDocType(document.type)) return scope === 'hr';
  const hasCounterparty = isSet(document.counterpartyId ?? document.payload?.counterpartyId);
  return scope === (hasCounterparty ? 'counterparty' : 'general');
}

export function isReusableCounterpartyCopyCandidate({
  type,
  title,
  counterpartyId,
  payload,
}: Filed) {
  if (!isSet(type) || isHrRegistryDocType(type)) return false;
  if ([payload?.employeeUserId, counterpartyId, payload?.counterpartyId].some(isSet)) return false;
  return payload?.reusableTemplate === true || normalizeCode(title).includes('(копия)');
}
