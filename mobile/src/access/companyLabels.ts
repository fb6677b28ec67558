import { labelOf } from '@/format/labelOf';

type Code = string | null | undefined;

const labelsOver = (labels: Readonly<Record<string, string>>) => (code: Code) =>
  code ? labelOf(labels, code.toLowerCase(), code) : '—';

export const roleInCompanyRu = labelsOver({
  owner: 'владелец',
  admin: 'администратор',
  manager: 'руководитель',
  employee: 'сотрудник',
  viewer: 'только чтение',
});

export const invitationStatusRu = labelsOver({
  pending: 'ожидает',
  accepted: 'принято',
  revoked: 'отозвано',
  expired: 'истекло',
});

/** Requests to delete personal data. */
export const deletionRequestStatusRu = labelsOver({
  pending: 'ожидает',
  approved: 'одобрено',
  rejected: 'отклонено',
  executed: 'исполнено',
});
