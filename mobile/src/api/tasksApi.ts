import { apiPostForm, apiRequest } from '@/lib/apiClient';
import { path, query, withQuery } from '@/lib/apiPath';
import { formOfFiles, type PickedFile } from '@/lib/multipart';
import type { InstructionStatus } from './peopleApi';

export type TaskStatus = 'new' | 'in_progress' | 'waiting' | 'done' | 'failed';
export type TaskPriority = 'low' | 'normal' | 'high' | 'urgent';
export type TaskParticipantRole = 'creator' | 'assignee' | 'observer';

export type Task = {
  id: string;
  title: string;
  description?: string | null;
  status: TaskStatus;
  priority: TaskPriority;
  deadlineAt?: string | null;
  updatedAt: string;
  projectId?: string | null;
  counterpartyId?: string | null;
  /** "ai" for a task that the assistant created. */
  source?: string | null;
  hasUnreadMessages?: boolean | null;
};

/** `total` counts the matching tasks of all pages. */
export type TaskPage = { items: Task[]; total?: number | null };

export type TaskSummary = {
  active: number;
  urgent: number;
  unread: number;
  overdue: number;
  done: number;
  failed: number;
};

type TaskScope = { mine?: boolean; projectId?: string; noProject?: boolean };

type TaskFilter = TaskScope & {
  status?: TaskStatus;
  unreadOnly?: boolean;
  limit?: number;
  offset?: number;
};

type NewTask = {
  title: string;
  assigneeUserId: string;
  /** Further assignees, without the main one. */
  additionalAssigneeUserIds?: string[];
  description?: string;
  priority?: TaskPriority;
  deadlineAt?: string;
  documentId?: string;
  operationId?: string;
  projectId?: string;
  counterpartyId?: string;
};

type TaskPatch = {
  title?: string;
  description?: string | null;
  counterpartyId?: string | null;
  projectId?: string | null;
  deadlineAt?: string | null;
  status?: TaskStatus;
  reworkCount?: number;
  reason?: string;
};

export type TaskParticipant = {
  userId: string;
  userName?: string | null;
  role: TaskParticipantRole;
};

/** How well the assignee knew the job instruction when the task was closed. */
export type TaskInstructionCompliance = {
  instructionAcknowledgementStatus?: InstructionStatus | null;
  instructionCurrentVersion?: number | string | null;
  instructionAcknowledgedVersion?: number | string | null;
  instructionAcknowledgedAt?: string | null;
};

export type TaskEvaluationPayload = {
  reason?: string | null;
  status?: TaskStatus | null;
  prevStatus?: TaskStatus | null;
  deadlineAt?: string | null;
  /** Whether the task was overdue when it was closed. */
  overdueByDeadline?: boolean | null;
  reworkCount?: number | null;
  instructionCompliance?: TaskInstructionCompliance | null;
};

export type TaskEvaluationImpact = {
  id?: string | null;
  /** "task_" and what happened, or the task status that it came to. */
  eventType: string;
  subjectUserName?: string | null;
  createdAt: string;
  payload?: TaskEvaluationPayload | null;
};

/** The task's place in the processes of the company. */
export type TaskProcessContext = {
  nextStepHint?: string | null;
  linkedDocument?: {
    title: string;
    type: string;
    status: string;
    version?: number | string | null;
  } | null;
  linkedOperation?: {
    type: 'income' | 'expense';
    amount: number | string;
    currency?: string | null;
    operationDate: string;
    comment?: string | null;
  } | null;
  participants?: TaskParticipant[] | null;
  evaluationImpact?: TaskEvaluationImpact[] | null;
};

export type TaskAttachment = {
  /** "voice", "image" or another word. */
  kind?: string | null;
  /** An absolute URL, often one that expires, or a path on the backend. */
  url?: string | null;
  /** Stays the same while `url` changes. */
  fileKey?: string | null;
  fileName?: string | null;
  fileMime?: string | null;
  fileSize?: number | null;
  durationMs?: number | null;
};

export type TaskMessageReader = { name?: string | null; readAt: string };

export type TaskMessage = {
  id: string;
  userId: string;
  userName?: string | null;
  /** Empty for a message that carries only files. */
  body: string;
  createdAt: string;
  editedAt?: string | null;
  replyTo?: { body: string; userName?: string | null } | null;
  readByOthers?: boolean | null;
  readBy?: TaskMessageReader[] | null;
  payload?: { attachments?: TaskAttachment[] | null } | null;
};

/** The oldest message first. `total` counts the whole chat. */
export type TaskMessagePage = { items: TaskMessage[]; total?: number | null };

export const listTasks = ({ mine, noProject, unreadOnly, ...filter }: TaskFilter = {}) =>
  apiRequest<TaskPage>(
    withQuery(
      '/tasks',
      query(
        {
          ...filter,
          mine: mine || undefined,
          noProject: noProject || undefined,
          unreadOnly: unreadOnly ? 1 : undefined,
        },
        'status',
        'mine',
        'projectId',
        'noProject',
        'unreadOnly',
        'limit',
        'offset',
      ),
    ),
    'GET',
  );

export const getTasksSummary = ({ mine, projectId, noProject }: TaskScope = {}) =>
  apiRequest<TaskSummary>(
    withQuery(
      '/tasks/summary',
      query(
        { mine: mine || undefined, projectId, noProject: noProject || undefined },
        'mine',
        'projectId',
        'noProject',
      ),
    ),
    'GET',
  );

export const getTask = (taskId: string) => apiRequest<Task>(path`/tasks/${taskId}`, 'GET');

export const createTask = (task: NewTask) => apiRequest<Task>('/tasks', 'POST', task);

export const updateTask = (taskId: string, patch: TaskPatch) =>
  apiRequest(path`/tasks/${taskId}`, 'PATCH', patch);

export const deleteTask = (taskId: string) => apiRequest(path`/tasks/${taskId}`, 'DELETE');

export const getTaskProcessContext = (taskId: string) =>
  apiRequest<TaskProcessContext>(path`/tasks/${taskId}/process-context`, 'GET');

export const addParticipant = (
  taskId: string,
  participant: { userId: string; role: TaskParticipantRole },
) => apiRequest(path`/tasks/${taskId}/participants`, 'POST', participant);

export const removeParticipant = (taskId: string, userId: string) =>
  apiRequest(path`/tasks/${taskId}/participants/${userId}`, 'DELETE');

/** Deletes the tasks that the assistant created. */
export const bulkDeleteAiTasks = () => apiRequest('/tasks/bulk-delete-ai', 'POST');

/** Without a target the tasks leave their projects. */
export const bulkReassignProjectTasks = (request: {
  taskIds: string[];
  targetProjectId: string | null;
}) => apiRequest<{ updated: number }>('/tasks/bulk-reassign-project', 'POST', request);

/** `tail` requests the newest messages; without it `offset` counts from the first one. */
export const listMessages = (
  taskId: string,
  { tail, ...page }: { limit?: number; offset?: number; tail?: boolean } = {},
) =>
  apiRequest<TaskMessagePage>(
    withQuery(
      path`/tasks/${taskId}/messages`,
      query({ ...page, tail: tail || undefined }, 'limit', 'offset', 'tail'),
    ),
    'GET',
  );

export const createMessage = (
  taskId: string,
  body: string,
  options: { replyToMessageId?: string } = {},
) => apiRequest(path`/tasks/${taskId}/messages`, 'POST', { body, ...options });

export const editTaskMessage = (taskId: string, messageId: string, body: string) =>
  apiRequest(path`/tasks/${taskId}/messages/${messageId}`, 'PATCH', { body });

export const deleteTaskMessage = (taskId: string, messageId: string) =>
  apiRequest(path`/tasks/${taskId}/messages/${messageId}`, 'DELETE');

export const markTaskMessagesRead = (taskId: string) =>
  apiRequest(path`/tasks/${taskId}/messages/read`, 'POST', {});

export function uploadMessageFile(
  taskId: string,
  file: PickedFile,
  { kind, durationMs }: { kind?: 'voice'; durationMs?: number } = {},
) {
  const form = formOfFiles('file', file);
  if (durationMs !== undefined) form.append('durationMs', String(Math.round(durationMs)));
  return apiPostForm(
    withQuery(path`/tasks/${taskId}/messages/file`, query({ kind }, 'kind')),
    form,
  );
}

/** One message with all the files. */
export const uploadMessageFiles = (taskId: string, files: PickedFile[]) =>
  apiPostForm(path`/tasks/${taskId}/messages/files`, formOfFiles('files', ...files));

export const uploadVoiceMessage = (taskId: string, file: PickedFile, durationMs: number) =>
  uploadMessageFile(taskId, file, { kind: 'voice', durationMs });
