/*
 * Fetches the signed-in user's profile together with their companies, settings and module access.
 * The top-level parts are all optional and nullable, so the answer shouldn't be used directly
 * where a complete profile is expected.
 */
import type { CompanySettings } from '@/access/companySettings';
import type { ModuleAccessMap, RoleInCompany } from '@/access/moduleAccess';
import { apiRequest } from '@/lib/apiClient';
import type { UiDisplayPreferences } from '@/uiPreferences/uiDisplayPreferences';

export type ProfileUser = {
  id: string;
  name: string;
  email: string;
  phone?: string | null;
  isSuperadmin?: boolean | null;
};

export type CompanyMembership = {
  id: string;
  name: string;
  roleInCompany: RoleInCompany;
  /**
   * The key is required but may be null, while `currentModuleAccess` may also be absent.
   */
  moduleAccess: ModuleAccessMap | null;
};

/** The profile as the backend sends it; `useAuthProfile` makes it whole. */
export type RawProfile = {
  user?: ProfileUser | null;
  /**
   * May be null or absent, so looking it up in `companies` can find nothing.
   */
  currentCompanyId?: string | null;
  companies?: CompanyMembership[] | null;
  companySettings?: CompanySettings | null;
  currentModuleAccess?: ModuleAccessMap | null;
  uiDisplayPreferences?: UiDisplayPreferences | null;
};

export const getProfile = () => apiRequest<RawProfile>('/auth/profile', 'GET');
