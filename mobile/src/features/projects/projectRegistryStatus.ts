import type { ProjectRegistryStatus } from '@/api/projectsApi';
import { labelOptions } from '@/components/fields/namedOptions';
import { labelOf } from '@/format/labelOf';
import { normalizeCode } from '@/format/looseValues';

const LABELS: Record<ProjectRegistryStatus, string> = {
  active: 'Активный',
  on_hold: 'На паузе',
  completed: 'Завершён',
};

const COLORS: Record<ProjectRegistryStatus, string> = {
  active: '#3b82f6',
  on_hold: '#f59e0b',
  completed: '#10b981',
};

export const PROJECT_STATUS_OPTIONS = labelOptions(LABELS);

/** A project without a status is an active one. */
export const projectRegistryStatusKey = (value: unknown) => normalizeCode(value) || 'active';

export const projectRegistryStatusLabelRu = (value: unknown) =>
  labelOf(LABELS, projectRegistryStatusKey(value), LABELS.active);

export const projectRegistryStatusColor = (value: unknown) =>
  labelOf(COLORS, projectRegistryStatusKey(value), '#64748b');
