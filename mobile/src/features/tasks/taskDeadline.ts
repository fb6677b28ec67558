import { formatLocalDateTimeDraft } from '@/components/dateTimeFields';

/** A deadline as the date-time field holds it; empty where there is none to read. */
export function deadlineToLocal(deadlineAt: string | null | undefined): string {
  const date = new Date(deadlineAt || Number.NaN);
  return Number.isNaN(date.getTime()) ? '' : formatLocalDateTimeDraft(date);
}

export function deadlineToServer(local: string): string {
  const date = new Date(local);
  if (Number.isNaN(date.getTime())) throw new Error('Срок не читается. Выберите его заново.');
  return date.toISOString();
}
