/*
 * Reads and changes who reports to whom and the positions of the staffing table. An edge joins two
 * users by their ids, while a position has an id of its own that `deleteStaffingUnit` takes.
 */
import { apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';

export type OrgEdge = { id: string; managerUserId: string; subordinateUserId: string };

/** A position of the staffing table. */
export type StaffingUnit = {
  id: string;
  title: string;
  slotsCount?: number | null;
  /**
   * May come as a string, so convert it before adding: '1000' + 1 gives '10001'.
   */
  salaryAmount?: number | string | null;
  shiftPattern?: string | null;
  legalEntityId?: string | null;
  instructionDocumentId?: string | null;
  laborContractDocumentId?: string | null;
  internalRulesDocumentId?: string | null;
  regulationDocumentId?: string | null;
  assignedUserId?: string | null;
};

/**
 * The caller names the edge by its two users; the type doesn't accept an id.
 */
export const upsertOrgEdge = (edge: Omit<OrgEdge, 'id'>) =>
  apiRequest('/people/org-chart/edges', 'POST', edge);

export const listSubordinates = (userId: string) =>
  apiRequest<OrgEdge[]>(path`/people/org-chart/subordinates/${userId}`, 'GET');

export const listStaffingUnits = () => apiRequest<StaffingUnit[]>('/people/staffing-units', 'GET');

/** Without an `id` it makes a new position; what is left out stays as it is. */
export const upsertStaffingUnit = (unit: Partial<StaffingUnit>) =>
  apiRequest<StaffingUnit>('/people/staffing-units', 'POST', unit);

export const deleteStaffingUnit = (unitId: string) =>
  apiRequest(path`/people/staffing-units/${unitId}`, 'DELETE');

/**
 * Both ids travel in the body; the URL names neither the employee nor the document.
 */
export const applyStaffingDocumentToEmployee = (request: { userId: string; documentId: string }) =>
  apiRequest('/people/staffing-units/apply-document', 'POST', request);
