import { HR_REGISTRY_DOC_TYPES } from '@/format/documentTypeLabels';

export const PEOPLE_DOCS_PAGE_SIZE = 200;

export const HR_DOC_TYPES = HR_REGISTRY_DOC_TYPES;

export const EMPLOYEE_STATUS_CHOICES = [
  { id: 'active', label: 'Активен' },
  { id: 'on_leave', label: 'В отпуске' },
  { id: 'dismissed', label: 'Уволен' },
] as const;
