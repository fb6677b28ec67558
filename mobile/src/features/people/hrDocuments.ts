import { type Document, listDocuments } from '@/api/documentsApi';
import type { StaffingUnit } from '@/api/peopleApi';
import { normalizeCode } from '@/format/looseValues';
import { allPages } from '@/lib/allPages';
import { HR_DOC_TYPES, PEOPLE_DOCS_PAGE_SIZE } from './peopleConstants';

export const listAllPeopleDocumentsPages = () => allPages(PEOPLE_DOCS_PAGE_SIZE, listDocuments);

const lower = (value: unknown) => String(value ?? '').toLowerCase();

function isReusable({ id, type, title, payload }: Document, namedByUnits: Set<string>) {
  if (!HR_DOC_TYPES.has(normalizeCode(type)) || lower(payload?.employeeUserId).trim()) {
    return false;
  }
  return (
    payload?.reusableTemplate === true ||
    lower(title).includes('(копия)') ||
    namedByUnits.has(String(id)) ||
    lower(payload?.source).trim() !== 'employee_scan_upload'
  );
}

/** Sorts the company's documents into what the staffing form and the employee card offer. */
export function classifyHrDocuments(documents: Document[], units: StaffingUnit[]) {
  const ofType = (pattern: RegExp) => documents.filter(({ type }) => pattern.test(lower(type)));
  const namedByUnits = new Set(
    units.flatMap((unit) =>
      [
        unit.instructionDocumentId,
        unit.laborContractDocumentId,
        unit.internalRulesDocumentId,
        unit.regulationDocumentId,
      ].map(String),
    ),
  );
  const hrDocsByEmployee = new Map<string, Document[]>();
  for (const document of documents) {
    const userId = String(document.payload?.employeeUserId ?? '');
    if (userId) hrDocsByEmployee.set(userId, [...(hrDocsByEmployee.get(userId) ?? []), document]);
  }
  return {
    reusableHrCopyDocs: documents.filter((document) => isReusable(document, namedByUnits)),
    hrInstructionDocs: ofType(/job|instruction/).filter(
      ({ type }) => !lower(type).includes('hr_misc'),
    ),
    hrLaborContractDocs: ofType(/employment_contract|hr_contract|labor/),
    hrInternalRulesDocs: ofType(/internal_rules|^rules$/),
    hrRegulationDocs: ofType(/regulation|^instructions$/),
    hrDocsByEmployee,
  };
}

export const documentChoices = (documents: Document[]) =>
  documents.map(({ id, title }) => ({ id: String(id), label: title || String(id) }));
