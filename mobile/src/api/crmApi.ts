/*
 * Wraps the CRM endpoints for pipelines, stages, contacts and what hangs on a contact: deals, a
 * project, tasks and comments. Ids go through the `path` tag, which escapes them, so a slash
 * inside an id cannot split the URL. Contacts can be read as plain records or as registry rows,
 * which come in filtered pages with a total. The functions keep no state, so after a change the
 * caller has to update or reload what it shows.
 */
import { apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import type { Task, TaskPriority } from './tasksApi';

/**
 * Sort by `orderIndex` before display, since a pipeline does not promise any order.
 */
export type CrmStage = { id: string; name: string; orderIndex: number; color?: string | null };

/** The stages come in any order. */
export type CrmPipeline = { id: string; name: string; isDefault: boolean; stages: CrmStage[] };

/**
 * The plain form, returned by the list, by creation and by an update. It lacks the deal links,
 * counterparty and project of the detail form, so an update's result cannot replace a loaded
 * detail as it stands.
 */
export type CrmContact = {
  id: string;
  name: string;
  phone: string | null;
  email: string | null;
  source: string | null;
  ownerUserId: string | null;
  stageId: string;
  enteredStageAt: string;
};

/**
 * `id` belongs to the link and `dealId` to the deal. Unlinking takes the `dealId`.
 */
export type CrmContactDealLink = {
  id: string;
  dealId: string;
  dealName?: string | null;
  counterpartyName?: string | null;
  statusName?: string | null;
  amount?: string | null;
};

export type CrmContactDetail = CrmContact & {
  counterpartyId: string | null;
  projectId: string | null;
  dealLinks: CrmContactDealLink[];
};

/**
 * Optional fields are left out when unknown; unlike in a patch, null is not accepted here.
 */
type NewCrmContact = {
  name: string;
  phone?: string;
  email?: string;
  source?: string;
  ownerUserId?: string;
  stageId?: string;
};

/**
 * The stage is missing on purpose of the type: it changes through `moveCrmContactStage`, which has
 * its own endpoint. The picked fields keep their null, so a patch may carry null as well as a new
 * value.
 */
type CrmContactPatch = Partial<
  Pick<CrmContactDetail, 'name' | 'phone' | 'email' | 'source' | 'ownerUserId' | 'projectId'>
>;

/**
 * Picked from `Task`, so a change to those fields there reaches this type too.
 */
export type CrmContactTask = Pick<
  Task,
  'id' | 'title' | 'status' | 'priority' | 'deadlineAt' | 'description'
>;

type NewCrmContactTask = {
  title: string;
  assigneeUserId: string;
  description?: string;
  priority: TaskPriority;
  deadlineAt?: string;
};

export type CrmContactComment = {
  id: string;
  body: string;
  createdAt: string;
  createdByUserId: string;
  authorName?: string | null;
};

/**
 * A missing or null figure means there is no value, which is not the same as a zero.
 */
export type CrmContactInsights = {
  inStageDays?: number | null;
  overdueTasks?: number | null;
  linkedDeals?: number | null;
  recommendation?: string | null;
};

export type CrmPersonKind = 'legal' | 'individual';

/**
 * A flat row for display: deal, project, counterparty and stage come as names without their ids.
 * Use the row's `id` to load the contact when those ids are needed.
 */
export type CrmRegistryRow = {
  id: string;
  name: string;
  createdAt: string;
  /** "none", "draft", "sent" or another word. */
  proposalStatusSummary: string | null;
  lastProposalAt: string | null;
  personKind: CrmPersonKind | null;
  phone: string | null;
  email: string | null;
  counterpartyName: string | null;
  dealName: string | null;
  projectName: string | null;
  stageName: string | null;
};

/**
 * A field added here is not sent until its name also joins the key list in
 * `listCrmContactsRegistry`. That list also sets the order in the URL: limit 50, page 0, stage "s"
 * and a text give `q`, `stageId`, `limit`, and no page.
 */
export type CrmRegistryFilter = {
  q?: string;
  lifecycleStatus?: string;
  personKind?: CrmPersonKind;
  stageId?: string;
  proposalFilter?: 'has_sent' | 'has_draft' | 'no_sent';
  page?: number;
  limit?: number;
};

export const listCrmPipelines = () => apiRequest<CrmPipeline[]>('/crm/pipelines', 'GET');

export const createCrmStage = (pipelineId: string, body: { name: string }) =>
  apiRequest<CrmStage>(path`/crm/pipelines/${pipelineId}/stages`, 'POST', body);

export const updateCrmStage = (stageId: string, body: { name: string }) =>
  apiRequest<CrmStage>(path`/crm/stages/${stageId}`, 'PATCH', body);

/** Contacts that are still in the stage move to the other one. */
export const deleteCrmStage = (stageId: string, reassignToStageId?: string) =>
  apiRequest(
    withQuery(path`/crm/stages/${stageId}`, query({ reassignToStageId }, 'reassignToStageId')),
    'DELETE',
  );

export const listCrmContacts = () => apiRequest<CrmContact[]>('/crm/contacts', 'GET');

/** A page or limit of zero means none. */
export const listCrmContactsRegistry = (filters: CrmRegistryFilter = {}) =>
  apiRequest<{ items: CrmRegistryRow[]; total: number }>(
    withQuery(
      '/crm/contacts/registry',
      query(
        { ...filters, page: filters.page || undefined, limit: filters.limit || undefined },
        'q',
        'lifecycleStatus',
        'personKind',
        'stageId',
        'proposalFilter',
        'page',
        'limit',
      ),
    ),
    'GET',
  );

export const createCrmContact = (body: NewCrmContact) =>
  apiRequest<CrmContact>('/crm/contacts', 'POST', body);

export const getCrmContact = (id: string) =>
  apiRequest<CrmContactDetail>(path`/crm/contacts/${id}`, 'GET');

/**
 * Sends just the fields of the patch, so the caller should pass what changed rather than the whole
 * contact.
 */
export const updateCrmContact = (id: string, patch: CrmContactPatch) =>
  apiRequest<CrmContact>(path`/crm/contacts/${id}`, 'PATCH', patch);

export const moveCrmContactStage = (id: string, stageId: string) =>
  apiRequest(path`/crm/contacts/${id}/stage`, 'PATCH', { stageId });

export const linkCrmContactDeal = (id: string, dealId: string) =>
  apiRequest(path`/crm/contacts/${id}/deals`, 'POST', { dealId });

export const unlinkCrmContactDeal = (id: string, dealId: string) =>
  apiRequest(path`/crm/contacts/${id}/deals/${dealId}`, 'DELETE');

/**
 * Sends an empty object as the body, unlike the insights call, which is also a POST but has no
 * body.
 */
export const createCounterpartyFromCrmContact = (id: string) =>
  apiRequest(path`/crm/contacts/${id}/counterparty/create`, 'POST', {});

/**
 * Takes a real id only. A null project fits `updateCrmContact` instead, whose patch includes
 * `projectId`.
 */
export const linkCrmContactProject = (id: string, projectId: string) =>
  apiRequest(path`/crm/contacts/${id}/project`, 'POST', { projectId });

export const listCrmContactTasks = (id: string) =>
  apiRequest<CrmContactTask[]>(path`/crm/contacts/${id}/tasks`, 'GET');

export const createCrmContactTask = (id: string, body: NewCrmContactTask) =>
  apiRequest<CrmContactTask>(path`/crm/contacts/${id}/tasks`, 'POST', body);

export const listCrmContactComments = (id: string) =>
  apiRequest<CrmContactComment[]>(path`/crm/contacts/${id}/comments`, 'GET');

/**
 * The argument is already the JSON object to send, with the text under its own `body` key. The
 * result is untyped, so reload the comments to get the new one with its id.
 */
export const createCrmContactComment = (id: string, body: { body: string }) =>
  apiRequest(path`/crm/contacts/${id}/comments`, 'POST', body);

export const deleteCrmContactComment = (id: string, commentId: string) =>
  apiRequest(path`/crm/contacts/${id}/comments/${commentId}`, 'DELETE');

export const getCrmContactInsights = (id: string) =>
  apiRequest<CrmContactInsights>(path`/crm/contacts/${id}/insights`, 'POST');
