/*
 * Lists, reads and changes projects and their members. The plain list and the registry return the
 * same kind of page and share their paging and archive filters; the plain list can also be
 * narrowed to one member. Members are managed under the project's own URL and are not part of the
 * `Project` record.
 */
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';

export type ProjectRegistryStatus = 'active' | 'on_hold' | 'completed';

/** One record for pickers, registry rows and the card; each carries what its screen needs. */
export type Project = {
  id: string;
  name: string;
  title?: string | null;
  description?: string | null;
  archivedAt?: string | null;
  legalEntityId?: string | null;
  counterpartyId?: string | null;
  deadlineAt?: string | null;
  registryStatus?: ProjectRegistryStatus | null;
  /**
   * Amounts may be read as strings, so convert them before arithmetic; `ProjectPatch` takes just a
   * number or null.
   */
  totalAmount?: number | string | null;
  paidAmount?: number | string | null;
  remainingAmount?: number | string | null;
  allowedAccountIds?: string[] | null;
  createdAt?: string | null;
};

/**
 * The total may be null or absent, so paging can't rely on it alone.
 */
export type ProjectPage = { items: Project[]; total?: number | null };

export type ProjectMember = {
  /**
   * Not the user's id: `removeProjectMember` needs `userId`, and passing this one would put the
   * wrong id in the URL.
   */
  id: string;
  userId: string;
  user?: { name?: string | null; email?: string | null } | null;
};

type ProjectRegistryFilter = {
  includeArchived?: boolean;
  limit?: number;
  offset?: number;
};

/**
 * Differs from the record in two places: the total can't be written as a string, and archiving is
 * the flag `archived`, where the record has the time `archivedAt`. The paid and remaining amounts
 * can't be patched.
 */
export type ProjectPatch = Partial<
  Pick<
    Project,
    | 'name'
    | 'description'
    | 'legalEntityId'
    | 'counterpartyId'
    | 'deadlineAt'
    | 'registryStatus'
    | 'allowedAccountIds'
  >
> & { totalAmount?: number | null; archived?: boolean };

/**
 * `|| undefined` turns false into undefined, so the archive filter is sent when true and otherwise
 * left out. It has to follow the spread, or the original false would win.
 */
export const listProjects = (filter: ProjectRegistryFilter & { memberUserId?: string } = {}) =>
  apiRequest<ProjectPage>(
    withQuery(
      '/projects',
      query(
        { ...filter, includeArchived: filter.includeArchived || undefined },
        'includeArchived',
        'limit',
        'offset',
        'memberUserId',
      ),
    ),
    'GET',
  );

/**
 * Treats the archive filter as `listProjects` does: `{ limit: 200, includeArchived: true }` gives
 * `?includeArchived=true&limit=200`. It has no filter by member.
 */
export const listProjectsRegistry = (filter: ProjectRegistryFilter = {}) =>
  apiRequest<ProjectPage>(
    withQuery(
      '/projects/registry',
      query(
        { ...filter, includeArchived: filter.includeArchived || undefined },
        'includeArchived',
        'limit',
        'offset',
      ),
    ),
    'GET',
  );

export const getProject = (projectId: string) =>
  apiRequest<Project>(path`/projects/${projectId}`, 'GET');

/**
 * A legal entity is required on creation, though a project that is read may have none.
 */
export const createProject = (project: {
  name: string;
  legalEntityId: string;
  counterpartyId?: string;
}) => apiRequest<Project>('/projects', 'POST', project);

export const patchProject = (projectId: string, patch: ProjectPatch) =>
  apiRequest(path`/projects/${projectId}`, 'PATCH', patch);

export const deleteProject = (projectId: string) =>
  apiRequest(path`/projects/${projectId}`, 'DELETE');

export const listProjectMembers = (projectId: string) =>
  apiRequest<ProjectMember[]>(path`/projects/${projectId}/members`, 'GET');

/**
 * The user goes in the body here, but in the URL on removal.
 */
export const addProjectMember = (projectId: string, member: { userId: string }) =>
  apiRequest(path`/projects/${projectId}/members`, 'POST', member);

export const removeProjectMember = (projectId: string, userId: string) =>
  apiRequest(path`/projects/${projectId}/members/${userId}`, 'DELETE');
