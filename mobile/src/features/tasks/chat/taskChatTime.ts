import type { TaskMessage } from '@/api/tasksApi';
import { formatLocalHm, formatLocalYmd, twoDigits } from '@/format/localDate';

const timeOf = (value: string | null | undefined) => {
  const date = new Date(value ?? '');
  return Number.isNaN(date.getTime()) ? null : date;
};

/** The time, and before it the day when that is not today. */
export function formatChatTime(
  createdAt: string | null | undefined,
  today = formatLocalYmd(new Date()),
): string {
  const date = timeOf(createdAt);
  if (!date) return '';
  const time = formatLocalHm(date);
  return formatLocalYmd(date) === today
    ? time
    : `${twoDigits(date.getDate())}.${twoDigits(date.getMonth() + 1)} ${time}`;
}

export const isReadByOthers = ({ readByOthers, readBy }: TaskMessage) =>
  readByOthers === true || (Array.isArray(readBy) && readBy.length > 0);

export function formatMessageReadReceipt({ readBy, readByOthers }: TaskMessage): string {
  const readers = Array.isArray(readBy) ? readBy : [];
  if (readers.length === 0) return readByOthers ? 'Прочитано' : 'Доставлено';
  const labels = readers.map(({ name, readAt }) => {
    const time = timeOf(readAt);
    return `${name?.trim() || 'Участник'}${time ? ` · ${formatLocalHm(time)}` : ''}`;
  });
  return `Прочитали: ${labels.join(', ')}`;
}
