import type { IntegrationSyncRun } from '@/api/integrations';
import { jobState } from '../../core/jobs';
import { Collection, type Stored } from '../../core/store';

/** A run stores its outcome from the start; the response reveals it once the run has finished. */
export type SyncRun = {
  /** "dry_run", "sber_openapi_sync", "marketplace_wb", "marketplace_ozon", "onec_commerceml". */
  provider: string;
  cursorJson: NonNullable<IntegrationSyncRun['cursorJson']> | null;
  error: { code: string; message: string } | null;
  /** False for work that was done within its request. */
  isQueued: boolean;
};

/** The runs of all providers. */
export const syncRuns = new Collection<SyncRun>();

export const addSyncRun = (
  company: { id: string },
  run: Partial<SyncRun> & { provider: string; createdAt?: string },
) => syncRuns.of(company).insert({ cursorJson: null, error: null, isQueued: true, ...run });

export function viewOfSyncRun(run: Stored<SyncRun>): IntegrationSyncRun {
  const steps = run.isQueued ? { queued: 500, running: 1_500 } : { queued: 0, running: 0 };
  const { status, finishedAt } = jobState(run.createdAt, steps, run.error ? 'failed' : 'succeeded');
  const outcome = finishedAt ? run : null;
  return {
    id: run.id,
    provider: run.provider,
    status,
    startedAt: status === 'queued' ? null : run.createdAt,
    finishedAt,
    cursorJson: outcome?.cursorJson ?? null,
    errorCode: outcome?.error?.code ?? null,
    errorMessage: outcome?.error?.message ?? null,
  };
}
