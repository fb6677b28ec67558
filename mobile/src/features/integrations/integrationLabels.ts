import type { IntegrationSyncRun, SyncReadiness } from '@/api/integrations';
import { formatDateTimeRu } from '@/format/formatDateTimeRu';
import { labelOf } from '@/format/labelOf';
import { reasonOr } from '@/lib/errorTexts';

export type StatusColor = 'brand600' | 'warningText' | 'dangerText' | 'textMuted' | 'textSecondary';

export const errMsg = reasonOr('Ошибка');

export const formatSyncTime = (time: string | null | undefined) =>
  formatDateTimeRu(time, time || '—');

const BANK_STATUSES = {
  draft: 'Черновик',
  active: 'Активно',
  revoked: 'Отозвано',
  error: 'Ошибка',
};

const BANK_COLORS = new Map<string, StatusColor>([
  ['draft', 'warningText'],
  ['active', 'brand600'],
  ['revoked', 'textMuted'],
  ['error', 'dangerText'],
]);

export const bankConnectionStatusLabel = (status: string) => labelOf(BANK_STATUSES, status);

export const bankConnectionStatusColor = (status: string) =>
  BANK_COLORS.get(status) ?? 'textSecondary';

export function bankConnectionReadinessColor(readiness?: SyncReadiness | null): StatusColor {
  if (!readiness) return 'textSecondary';
  if (readiness.ready) return readiness.mode === 'fixture' ? 'warningText' : 'brand600';
  return readiness.reason === 'missing_oauth' ? 'warningText' : 'dangerText';
}

const PROVIDERS = { dry_run: 'Демо (dry-run)', sber_openapi_sync: 'Сбер Open API (синхронизация)' };

export const integrationProviderLabel = (provider: string) => labelOf(PROVIDERS, provider);

const RUN_COLORS = new Map<string, StatusColor>([
  ['running', 'warningText'],
  ['succeeded', 'brand600'],
  ['failed', 'dangerText'],
]);

export const integrationSyncRunStatusColor = (status: string) =>
  RUN_COLORS.get(status) ?? 'textSecondary';

export function formatSyncRunSummary(cursor: IntegrationSyncRun['cursorJson']): string | null {
  if (!cursor || typeof cursor !== 'object') return null;
  if (cursor.demo === true) return 'Демо-прогон';
  const { transactionCount, applied, skippedDuplicate: duplicates, watermarkIso } = cursor;
  const pieces = [
    typeof transactionCount === 'number' && `операций: ${transactionCount}`,
    typeof applied === 'number' && `проведено: ${applied}`,
    typeof duplicates === 'number' && duplicates > 0 && `дубликатов: ${duplicates}`,
    typeof watermarkIso === 'string' && watermarkIso && `watermark: ${watermarkIso.slice(0, 19)}…`,
  ];
  return pieces.filter(Boolean).join(', ') || null;
}

export function formatRunDuration(startedAt?: string | null, finishedAt?: string | null) {
  const ms = Date.parse(finishedAt ?? '') - Date.parse(startedAt ?? '');
  if (Number.isNaN(ms) || ms < 0) return '—';
  const seconds = Math.round(ms / 1000);
  return seconds < 60 ? `${seconds} сек` : `${Math.floor(seconds / 60)} мин ${seconds % 60} сек`;
}
