import { queryOptions, useQuery } from '@tanstack/react-query';
import { type CompanySettings, getDefaultLegalEntityId } from '@/access/companySettings';
import type { ModuleAccessMap, RoleInCompany } from '@/access/moduleAccess';
import {
  type CompanyMembership,
  getProfile,
  type ProfileUser,
  type RawProfile,
} from '@/api/profileApi';
import type { UiDisplayPreferences } from '@/uiPreferences/uiDisplayPreferences';

export type AuthProfile = {
  user: ProfileUser | null;
  currentCompanyId: string | null;
  companySettings: CompanySettings | null;
  companies: CompanyMembership[];
  /** Empty when the company has none. */
  defaultLegalEntityId: string;
  roleInCompany: RoleInCompany | null;
  currentModuleAccess: ModuleAccessMap | null;
  isOwner: boolean;
  isOwnerOrAdmin: boolean;
  isManagerOrAbove: boolean;
  uiDisplayPreferences: UiDisplayPreferences | null;
};

export function normalizeProfile(raw: RawProfile | null | undefined): AuthProfile | null {
  if (!raw || typeof raw !== 'object') return null;
  const companies = raw.companies ?? [];
  const currentCompanyId = raw.currentCompanyId ?? null;
  const membership = currentCompanyId
    ? companies.find((company) => company.id === currentCompanyId)
    : undefined;
  const role = membership?.roleInCompany ?? null;
  const companySettings = raw.companySettings ?? null;
  return {
    user: raw.user ?? null,
    currentCompanyId,
    companySettings,
    companies,
    defaultLegalEntityId: getDefaultLegalEntityId(companySettings),
    roleInCompany: role,
    currentModuleAccess: raw.currentModuleAccess ?? membership?.moduleAccess ?? null,
    isOwner: role === 'owner',
    isOwnerOrAdmin: role === 'owner' || role === 'admin',
    isManagerOrAbove: role === 'owner' || role === 'admin' || role === 'manager',
    uiDisplayPreferences: raw.uiDisplayPreferences ?? null,
  };
}

export const PROFILE_KEY = ['profile'] as const;
export const profileQuery = queryOptions({
  queryKey: PROFILE_KEY,
  queryFn: getProfile,
  staleTime: 60_000,
});

/** Who is signed in, in which company and with which rights. */
export function useAuthProfile() {
  // `select` runs again only when the response changes, so the profile keeps its identity.
  const { data, isLoading, error } = useQuery({ ...profileQuery, select: normalizeProfile });
  return { profile: data ?? null, isLoading, error };
}
