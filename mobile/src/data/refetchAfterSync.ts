import type { QueryKey } from '@tanstack/react-query';
import { listIntegrationSyncRuns } from '@/api/integrations/integrationApi';
import { asItems } from '@/lib/asItems';
import { refresh } from '@/lib/queryClient';
import { watchSession } from '@/session/watchSession';
import { invalidate } from './invalidate';
import type { Entity } from './keyFamilies';

/** About ten minutes in all. */
const PAUSES_IN_SECONDS = [3, 3, 5, 10, 15, 30, 60, 60, 120, 120, 180];

/** Whether a run's provider code belongs to this source. */
const IS_RUN_OF = {
  sber: (code: string) => code === 'sber_openapi_sync',
  onec: (code: string) => code === 'onec_commerceml',
  // The backend promises no code for МойСклад, so its runs are those of nobody else.
  moysklad: (code: string) => !/^(dry_run|sber_|onec_|marketplace_)/.test(code),
};

type Source = keyof typeof IS_RUN_OF;

const newestWatch = new Map<Source, object>();

/**
 * A queued sync changes records only when it ends, and by then the user is often in another module.
 * So this watches the source's newest run apart from any screen, and then refetches. A later call
 * for the same source takes over.
 */
export async function refetchAfterSync(
  source: Source,
  entities: readonly Entity[],
  ownKey: QueryKey,
) {
  const sessionEnded = watchSession();
  const watch = {};
  newestWatch.set(source, watch);
  for (const seconds of PAUSES_IN_SECONDS) {
    await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
    if (sessionEnded() || newestWatch.get(source) !== watch) return;
    const isRunning = await hasUnfinishedRun(source).catch(() => true);
    if (!isRunning) break;
  }
  void invalidate(...entities);
  await refresh(ownKey);
}

async function hasUnfinishedRun(source: Source) {
  const runs = asItems(await listIntegrationSyncRuns(20));
  const status = runs.find((run) => run?.provider && IS_RUN_OF[source](run.provider))?.status;
  return status === 'queued' || status === 'running';
}
