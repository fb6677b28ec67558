import { formatLocalDateTimeDraft } from '@/components/dateTimeFields';

/** A deadline as the date-time field holds it; empty when it is absent or unreadable. */
export function deadlineToLocal(deadlineAt: string | null | undefined): string {
  const date = new Date(deadlineAt || Number.NaN);
  return Number.isNaN(date.getTime()) ? '' : formatLocalDateTimeDraft(date);
}

export function deadlineToServer(local: string): string | undefined {
  if (!local) return undefined;
  const date = new Date(local);
  if (Number.isNaN(date.getTime())) throw new Error('Срок не читается. Выберите его заново.');
  return date.toISOString();
}
