import type { OnecSyncMode } from '@/api/onecApi';
import { labelOf } from '@/format/labelOf';

const BATCH_STATUSES = {
  uploaded: 'Загружен',
  parsed: 'Проверен',
  applied: 'Применен',
  failed: 'Ошибка',
};

export const onecBatchStatusLabel = (status: string) => labelOf(BATCH_STATUSES, status);

export const SYNC_MODE_LABELS: Record<OnecSyncMode, string> = {
  delta: 'Обновить изменения',
  full: 'Полная синхронизация',
};
