/*
 * Reads and changes employee profiles, roles, project lists and company access over HTTP. The
 * calls address a person by `userId`, and the ones that return a profile or an access record pass
 * it through `byUserId`, so `id` and `userId` can be used alike afterwards. Role, project and
 * removal calls return the answer untouched. Ids in a URL go through the `path` tag, which escapes
 * them.
 */
import type { ModuleAccessMap, RoleInCompany } from '@/access/moduleAccess';
import { apiRequest } from '@/lib/apiClient';
import { path } from '@/lib/apiPath';
import { getList } from '../lists';

/** "fired" means the same as "dismissed". */
export type EmployeeStatus = 'active' | 'inactive' | 'on_leave' | 'dismissed' | 'fired';

export type EmployeeCard = {
  fullName?: string | null;
  phone?: string | null;
  snils?: string | null;
  inn?: string | null;
  passportSeries?: string | null;
  passportNumber?: string | null;
  passportIssuedBy?: string | null;
  passportIssuedAt?: string | null;
  registrationAddress?: string | null;
  questionnaireText?: string | null;
  employerLegalEntityId?: string | null;
  source?: string | null;
  scanFileNames?: string[] | null;
  staffingUnitId?: string | null;
  cardDeletedAt?: string | null;
  cardDeletedBy?: string | null;
};

export type EmployeeProfile = {
  /** The same as `userId`. */
  id?: string;
  userId: string;
  userName?: string | null;
  user?: { name?: string | null; email?: string | null } | null;
  position?: string | null;
  status?: EmployeeStatus | null;
  /**
   * `EmployeeProfileChange` leaves it out, so `upsertEmployeeProfile` can't change the role;
   * `updateEmployeeRole` and `patchMemberAccess` do.
   */
  roleInCompany?: RoleInCompany | null;
  hiredAt?: string | null;
  jobDescriptionDocumentId?: string | null;
  payload?: EmployeeCard | null;
};

/** Creates or updates the profile of `userId`; what is left out stays as it is. */
export type EmployeeProfileChange = Pick<EmployeeProfile, 'userId'> &
  Partial<Pick<EmployeeProfile, 'position' | 'status' | 'jobDescriptionDocumentId' | 'payload'>> & {
    /**
     * A profile that is read has the address under `user.email`; a change takes it at the top
     * level.
     */
    email?: string;
  };

export type MemberAccess = {
  /** The same as `userId`. */
  id?: string;
  userId: string;
  roleInCompany: RoleInCompany;
  moduleAccess?: ModuleAccessMap | null;
  moduleAccessMeansFull?: boolean | null;
  canManageCompanySettings?: boolean | null;
};

/** An employee is known by the user's id everywhere, so what the server calls `id` is replaced by it. */
const byUserId = <Row extends { userId?: string }>(row: Row): Row =>
  row?.userId ? { ...row, id: String(row.userId) } : row;

/**
 * A row `{ id: 'p7', userId: 'u1' }` comes out with the id 'u1'; a row with an empty or absent
 * `userId` keeps its own id.
 */
export const listEmployeeProfiles = () =>
  getList<EmployeeProfile>('/people/employee-profiles').then((profiles) => profiles.map(byUserId));

/**
 * The answer is typed as partial, so callers can't count on getting the whole profile back. A null
 * answer passes through `byUserId` unchanged.
 */
export const upsertEmployeeProfile = (profile: EmployeeProfileChange) =>
  apiRequest<Partial<EmployeeProfile>>('/people/employee-profiles', 'POST', profile).then(byUserId);

export const updateEmployeeRole = (userId: string, roleInCompany: RoleInCompany) =>
  apiRequest(path`/people/employee-profiles/${userId}/role`, 'PATCH', { roleInCompany });

export const patchEmployeeProjects = (userId: string, projectIds: string[]) =>
  apiRequest(path`/people/employee-profiles/${userId}/projects`, 'PATCH', { projectIds });

export const getMemberAccess = (userId: string) =>
  apiRequest<MemberAccess>(path`/people/members/${userId}/access`, 'GET').then(byUserId);

/**
 * The role is required even when just the module access changes, so pass the current one along.
 */
export const patchMemberAccess = (
  userId: string,
  access: { roleInCompany: RoleInCompany; moduleAccess?: ModuleAccessMap },
) =>
  apiRequest<MemberAccess>(path`/people/members/${userId}/access`, 'PATCH', access).then(byUserId);

/**
 * Without a second argument the body is `{}`, so `revokeSessions` is left out rather than sent as
 * false.
 */
export const removeMemberFromCompany = (userId: string, body: { revokeSessions?: boolean } = {}) =>
  apiRequest(path`/people/members/${userId}/remove`, 'POST', body);
