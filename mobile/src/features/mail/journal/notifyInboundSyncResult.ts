import type { InboundSyncResult } from '@/api/userMailSettingsApi';
import { notifyInfo, notifySuccess } from '@/toast/notify';

/** A silent (background) sync speaks only when it has changed the journal. */
export function notifyInboundSyncResult(result: InboundSyncResult, silent = false) {
  const imported = result.imported ?? 0;
  const skipped = result.skippedUnrelated ?? 0;
  const repaired = result.repairedDuplicates ?? 0;
  if (result.alreadyRunning) {
    if (!silent) notifyInfo('Синхронизация уже выполняется, подождите несколько секунд');
  } else if (imported > 0) {
    const skippedPart = skipped > 0 ? `, пропущено ${skipped} не из переписки` : '';
    const source = result.receiveSource === 'company' ? ' (общий ящик)' : '';
    notifySuccess(`Получено новых писем: ${imported}${skippedPart}${source}`);
  } else if (repaired > 0) {
    const count = repaired === 1 ? '1 письма' : `${repaired} писем`;
    notifySuccess(`Переписка обновлена: восстановлены связи у ${count}`);
  } else if (!silent) {
    notifyInfo(
      skipped > 0 ? `Новых писем нет. Пропущено ${skipped} не из переписки` : 'Новых писем нет',
    );
  }
}
