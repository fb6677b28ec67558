import { useEffect, useEffectEvent } from 'react';
import { syncUserMailInbound } from '@/api/userMailSettingsApi';
import { usePollInterval } from '@/navigation/usePollInterval';
import { notifyInboundSyncResult } from './notifyInboundSyncResult';

const DEFAULT_MAIL_POLL_INTERVAL_SEC = 90;
const MIN_MAIL_POLL_INTERVAL_SEC = 30;

export const resolveMailPollIntervalMs = (seconds?: number | null) =>
  Math.max(MIN_MAIL_POLL_INTERVAL_SEC, seconds ?? DEFAULT_MAIL_POLL_INTERVAL_SEC) * 1000;

type Options = {
  enabled: boolean;
  canFetchInbound: boolean;
  imapPollIntervalSec?: number | null;
  syncMailboxUserId?: string;
  /** A manual sync is running. */
  syncPending: boolean;
  onAfterSync: () => Promise<unknown>;
};

/** Has the server pull new mail at the company's interval, while the screen is focused. */
export function useCorrespondenceMailPoll({
  enabled,
  canFetchInbound,
  imapPollIntervalSec,
  syncMailboxUserId,
  syncPending,
  onAfterSync,
}: Options) {
  const interval = usePollInterval(resolveMailPollIntervalMs(imapPollIntervalSec));
  const period = enabled && canFetchInbound && interval;

  const tick = useEffectEvent(async (mailboxUserId?: string) => {
    if (syncPending) return;
    notifyInboundSyncResult(await syncUserMailInbound({ mailboxUserId }), true);
    await onAfterSync();
  });

  useEffect(() => {
    if (!period) return;
    // A failure stays silent: the next tick tries again.
    const timer = setInterval(() => tick(syncMailboxUserId).catch(() => {}), period);
    return () => clearInterval(timer);
  }, [period, syncMailboxUserId]);
}
