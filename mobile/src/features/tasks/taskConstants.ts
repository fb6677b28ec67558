import type { Document } from '@/api/documentsApi';
import type { EmployeeProfile } from '@/api/peopleApi';
import type {
  Task,
  TaskEvaluationPayload,
  TaskInstructionCompliance,
  TaskParticipant,
  TaskPriority,
  TaskStatus,
} from '@/api/tasksApi';
import { HR_DOCUMENT_TYPE_OPTIONS } from '@/format/documentTypeLabels';
import { labelOf } from '@/format/labelOf';
import { formatLocalYmd } from '@/format/localDate';
import { isRecord, normalizeCode } from '@/format/looseValues';
import { formatDateTimeRu, INSTRUCTION_STATUS_LABELS } from '@/format/peopleUtils';

export const TASK_PAGE_SIZE = 30;

export const TASK_STATUS_LABELS: Readonly<Record<TaskStatus, string>> = {
  new: 'Новая',
  in_progress: 'В работе',
  waiting: 'Непрочитанные',
  done: 'Сделано',
  failed: 'Провалено',
};

export const TASK_PRIORITY_LABELS: Readonly<Record<TaskPriority, string>> = {
  low: 'Низкий',
  normal: 'Нормальный',
  high: 'Высокий',
  urgent: 'Срочный',
};

const TASK_PARTICIPANT_ROLE_LABELS: Readonly<Record<string, string>> = {
  creator: 'Постановщик',
  assignee: 'Исполнитель',
  observer: 'Наблюдатель',
};

export const participantLabel = ({ userName, role }: TaskParticipant) =>
  `${userName || 'Сотрудник'} • ${labelOf(TASK_PARTICIPANT_ROLE_LABELS, role)}`;

/** A lower rank sorts first. */
export const STATUS_SORT_ORDER: Readonly<Record<string, number>> = {
  new: 0,
  in_progress: 1,
  waiting: 2,
  done: 3,
  failed: 4,
};

export const PRIORITY_SORT_ORDER: Readonly<Record<string, number>> = {
  urgent: 0,
  high: 1,
  normal: 2,
  low: 3,
};

/** The documents that can be the basis of a task: HR documents. */
const TASK_CREATE_DOC_TYPES: ReadonlySet<string> = new Set(
  HR_DOCUMENT_TYPE_OPTIONS.map(({ value }) => value),
);

export const isTaskBasisDocument = ({ type }: Pick<Document, 'type'>) =>
  TASK_CREATE_DOC_TYPES.has((type ?? '').toLowerCase());

type Badge = { bg: string; color: string };

const OTHER_BADGE: Badge = { bg: '#64748b', color: '#ffffff' };
const STATUS_BADGES: Readonly<Record<string, Badge>> = {
  new: { bg: '#2563eb', color: '#ffffff' },
  in_progress: { bg: '#d97706', color: '#ffffff' },
  waiting: { bg: '#2d5487', color: '#ffffff' },
  done: { bg: '#16a34a', color: '#ffffff' },
  failed: { bg: '#dc2626', color: '#ffffff' },
};

export function getTaskStatusBadgePalette(status?: string | null): Badge {
  const code = normalizeCode(status);
  return (Object.hasOwn(STATUS_BADGES, code) && STATUS_BADGES[code]) || OTHER_BADGE;
}

export const getTaskStatusLabel = (status?: string | null) =>
  status ? labelOf(TASK_STATUS_LABELS, status) : 'Без статуса';

export const getTaskPriorityLabel = (priority?: string | null) =>
  priority ? labelOf(TASK_PRIORITY_LABELS, priority) : '—';

type Closable = { status?: string | null };

export const isTaskClosed = (task: Closable | null | undefined) =>
  task?.status === 'done' || task?.status === 'failed';

/** A deadline lasts until the end of its local day. Take `today` from `useToday`. */
export function isTaskOverdue(
  task: Pick<Task, 'deadlineAt' | 'status'> | null | undefined,
  today: string,
) {
  if (!task?.deadlineAt || isTaskClosed(task)) return false;
  const deadline = new Date(task.deadlineAt);
  return !Number.isNaN(deadline.getTime()) && formatLocalYmd(deadline) < today;
}

/** One line; what is cut off ends in "…". */
export function truncatePreview(text: string, max: number): string {
  const line = text.replace(/\s+/g, ' ').trim();
  return line.length > max ? `${line.slice(0, max).trimEnd()}…` : line;
}

export function formatEmployeeOptionLabel(profile: EmployeeProfile): string {
  const name = String(profile.user?.name || profile.userName || '').trim();
  const position = (profile.position ?? '').trim();
  return [name || 'Сотрудник', position].filter(Boolean).join(' - ');
}

export function formatEvalEventTypeTitle(eventType: string): string {
  if (eventType === 'task_done') return 'Задача выполнена';
  if (eventType === 'task_failed') return 'Задача провалена';
  const status = /^task_(.*)$/s.exec(eventType)?.[1];
  return status === undefined ? eventType : `Событие задачи: ${getTaskStatusLabel(status)}`;
}

const isGiven = (value: unknown) => value !== undefined && value !== null && value !== '';

function formatInstructionComplianceSummary(compliance: TaskInstructionCompliance): string | null {
  const {
    instructionAcknowledgementStatus: status,
    instructionCurrentVersion: current,
    instructionAcknowledgedVersion: acknowledged,
    instructionAcknowledgedAt: at,
  } = compliance;
  const label = typeof status === 'string' ? labelOf(INSTRUCTION_STATUS_LABELS, status) : '';
  const versions = [
    ...(isGiven(current) ? [`актуальная v${current}`] : []),
    ...(isGiven(acknowledged) ? [`подтверждена v${acknowledged}`] : []),
  ].join(', ');
  const main = [label, versions && `(${versions})`].filter(Boolean).join(' ');
  const when =
    at && !Number.isNaN(Date.parse(at)) ? `, подтверждение: ${formatDateTimeRu(at)}` : '';
  return main || when ? `Инструкция: ${main}${when}`.trim() : null;
}

/** Why and how a task was closed, line by line. Fields of an unexpected type are left out. */
export function formatTaskEvaluationPayloadLines(
  payload: TaskEvaluationPayload | null | undefined,
): string[] {
  if (!payload || typeof payload !== 'object') return [];
  const { reason, status, prevStatus, deadlineAt, overdueByDeadline, reworkCount } = payload;
  const { instructionCompliance: compliance } = payload;
  const comment = String(reason ?? '').trim();
  const lines = [
    comment && `Комментарий: ${comment}`,
    typeof status === 'string' && `Итоговый статус: ${getTaskStatusLabel(status)}`,
    typeof prevStatus === 'string' && `Было: ${getTaskStatusLabel(prevStatus)}`,
    deadlineAt && `Срок задачи: ${formatDateTimeRu(deadlineAt)}`,
    overdueByDeadline === true && 'По дедлайну: на момент закрытия была просрочка',
    overdueByDeadline === false && 'По дедлайну: просрочки не было (или срок не задан)',
    typeof reworkCount === 'number' && reworkCount > 0 && `Учтённые переделки: ${reworkCount}`,
    isRecord(compliance) && formatInstructionComplianceSummary(compliance),
  ];
  return lines.filter((line): line is string => Boolean(line));
}
