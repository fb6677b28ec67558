import type { AdvisorDialog } from '@/api/advisorApi';
import { formatLocalDateRu } from '@/format/localDate';
import { trimmedText } from '@/format/looseValues';

export const NEW_DIALOG_LABEL = '— новый диалог —';

/** The server gives untitled dialogs the advisor's own name, which would tell them apart by nothing. */
export function advisorDialogName({ id, title }: AdvisorDialog) {
  const name = trimmedText(title);
  return ['', 'Tavrix', 'Советник'].includes(name) ? `Диалог ${id.slice(0, 8)}…` : name;
}

export function advisorDialogLabel(dialog: AdvisorDialog) {
  const created = new Date(dialog.createdAt ?? '');
  const name = advisorDialogName(dialog);
  return Number.isNaN(created.getTime()) ? name : `${name} · ${formatLocalDateRu(created)}`;
}
