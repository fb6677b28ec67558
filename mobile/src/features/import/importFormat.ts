import type { ImportParseOutcome, ImportParseResponse, ImportSessionStatus } from '@/api/importApi';
import { labelOf } from '@/format/labelOf';

const STEP_LABELS = {
  session: 'Создание сессии',
  upload: 'Загрузка файла',
  analyze: 'Анализ',
  map: 'Сопоставление полей',
  preview: 'Предпросмотр',
  commit: 'Проведение',
  result: 'Результат',
};

export type ImportWizardStep = keyof typeof STEP_LABELS;

export const WIZARD_STEPS = Object.keys(STEP_LABELS) as ImportWizardStep[];

export const formatWizardStep = (step: ImportWizardStep) => STEP_LABELS[step];

const STATUS_LABELS: Record<ImportSessionStatus, string> = {
  draft: 'Черновик',
  files_received: 'Файл получен',
  uploaded: 'Файл загружен',
  parsed: 'Проверен',
  analyzed: 'Проанализирован',
  mapped: 'Сопоставление готово',
  preview_ready: 'Предпросмотр готов',
  awaiting_user: 'Ожидание подтверждения',
  committing: 'Проведение',
  committed: 'Завершено',
  commit_failed: 'Ошибка проведения',
  rolled_back: 'Откат выполнен',
};

export const formatImportSessionStatus = (status?: string | null) =>
  status ? labelOf(STATUS_LABELS, status) : '...';

export function normalizeParseOutcome(
  value: ImportParseResponse | null | undefined,
): ImportParseOutcome | null {
  if (!value || typeof value !== 'object') return null;
  const rows = Array.isArray(value.rows) ? value.rows : [];
  const errors = Array.isArray(value.errors) ? value.errors : [];
  const { templateVersion = '', kind = '' } = value;
  const isEmpty = rows.length === 0 && errors.length === 0 && !kind && !templateVersion;
  return isEmpty ? null : { templateVersion, kind, rows, errors };
}
