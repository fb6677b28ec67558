import { createQueue } from '@/lib/createQueue';
import { watchSession } from '@/session/watchSession';

const SAVE_AFTER_MS = 400;

/**
 * Sends only the last of a quick series of saves, one request after another, and none once the
 * session has changed: it would go out with the next user's or company's token.
 */
export function createPrefsSaver() {
  let waiting: (() => void) | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const enqueue = createQueue();

  const flush = () => {
    clearTimeout(timer);
    waiting?.();
    waiting = null;
  };
  const schedule = (save: () => Promise<unknown>) => {
    const sessionEnded = watchSession();
    waiting = () => {
      // A change that fails stays on the screen and on the device; it isn't worth a message.
      enqueue(() => (sessionEnded() ? undefined : save())).catch(() => {});
    };
    clearTimeout(timer);
    timer = setTimeout(flush, SAVE_AFTER_MS);
  };
  return { schedule, flush };
}
