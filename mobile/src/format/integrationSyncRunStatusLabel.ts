/*
 * Gives the Russian label of a run's status, or the unknown status itself.
 */
import { labelOf } from './labelOf';

const LABELS = {
  queued: 'В очереди',
  running: 'Выполняется',
  succeeded: 'Успешно',
  failed: 'Ошибка',
};

export const integrationSyncRunStatusLabel = (status: string) => labelOf(LABELS, status);
