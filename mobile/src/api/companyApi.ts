import type { CompanySettings } from '@/access/companySettings';
import type { ModuleAccessMap, RoleInCompany } from '@/access/moduleAccess';
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import type { SessionTokens } from '@/session/authStore';
import type { LegalEntity } from './legalEntitiesApi';

export type Company = {
  id: string;
  name: string;
  roleInCompany: RoleInCompany;
  createdAt?: string | null;
  updatedAt?: string | null;
  settings?: CompanySettings | null;
};

export type InvitationStatus = 'pending' | 'accepted' | 'revoked' | 'expired';

export type CompanyInvitation = {
  id: string;
  email: string;
  roleInCompany: RoleInCompany;
  status: InvitationStatus;
  expiresAt: string;
  /** Only in the response to the creation. */
  token?: string | null;
};

type NewInvitation = {
  email: string;
  roleInCompany: RoleInCompany;
  moduleAccess?: ModuleAccessMap;
};

export const listCompanies = () => apiRequest<Company[]>('/companies', 'GET');

export const getCompany = (companyId: string) =>
  apiRequest<Company>(path`/companies/${companyId}`, 'GET');

/** `settings` replaces the whole stored object, so it has to hold the keys that stay. */
export const updateCompany = (
  companyId: string,
  patch: { name?: string; settings?: CompanySettings },
) => apiRequest(path`/companies/${companyId}`, 'PATCH', patch);

/** Without a new refresh token the old one stays in use. */
export const switchCompany = (companyId: string) =>
  apiRequest<Pick<SessionTokens, 'accessToken'> & Partial<SessionTokens>>(
    '/auth/switch-company',
    'POST',
    { companyId },
  );

export const createLegalEntity = (body: Omit<LegalEntity, 'id'>) =>
  apiRequest('/companies/legal-entities', 'POST', body);

export const updateLegalEntity = (id: string, patch: Partial<Omit<LegalEntity, 'id'>>) =>
  apiRequest(path`/companies/legal-entities/${id}`, 'PATCH', patch);

export const deleteLegalEntity = (id: string) =>
  apiRequest(path`/companies/legal-entities/${id}`, 'DELETE');

export const createInvitation = (body: NewInvitation) =>
  apiRequest<Pick<CompanyInvitation, 'id' | 'token'>>('/companies/invitations', 'POST', body);

export const listInvitations = (status?: InvitationStatus) =>
  apiRequest<CompanyInvitation[]>(
    withQuery('/companies/invitations', query({ status }, 'status')),
    'GET',
  );

export const revokeInvitation = (id: string) =>
  apiRequest(path`/companies/invitations/${id}/revoke`, 'POST');

export const acceptInvitation = (token: string) =>
  apiRequest('/companies/invitations/accept', 'POST', { token });
