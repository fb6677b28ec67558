import type { QueryKey } from '@tanstack/react-query';
import { listIntegrationSyncRuns } from '@/api/integrations/integrationApi';
import { asItems } from '@/lib/asItems';
import { refresh } from '@/lib/queryClient';
import { useAuthStore } from '@/session/authStore';
import { invalidate } from './invalidate';
import type { Entity } from './keyFamilies';

/** About ten minutes in all. */
const PAUSES_IN_SECONDS = [3, 3, 5, 10, 15, 30, 60, 60, 120, 120, 180];

/**
 * A queued sync changes records only when it ends, and by then the user is often in another module.
 * So this watches the provider's newest run apart from any screen, and then refetches.
 */
export async function refetchAfterSync(
  provider: string,
  entities: readonly Entity[],
  ownKey: QueryKey,
) {
  const { sessionNumber } = useAuthStore.getState();
  for (const seconds of PAUSES_IN_SECONDS) {
    await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
    if (useAuthStore.getState().sessionNumber !== sessionNumber) return;
    const isRunning = await hasUnfinishedRun(provider).catch(() => true);
    if (!isRunning) break;
  }
  for (const entity of entities) void invalidate(entity);
  await refresh(ownKey);
}

async function hasUnfinishedRun(provider: string) {
  const runs = asItems(await listIntegrationSyncRuns(20));
  const status = runs.find((run) => run?.provider?.startsWith(provider))?.status;
  return status === 'queued' || status === 'running';
}
