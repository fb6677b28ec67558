import { watchSession } from '@/session/watchSession';
import { isEqual } from './isEqual';
import { mayHaveHappened } from './writes';

const LONGEST_JOB_MS = 3 * 60_000;
const READ_EVERY_MS = 5_000;
/** What fails this soon has not reached the server, or shows with the refetch. */
const IMMEDIATE_MS = 1_000;

/**
 * For a long AI job whose end only its response tells. The server goes on when the connection
 * breaks, and would later overwrite what is saved meanwhile. So this waits until `read` returns
 * something new: the action keeps running, and with it the lock on what the job writes.
 */
export async function outlastConnection<Result, Stored>(
  job: () => Promise<Result>,
  read: () => Promise<Stored>,
  longestMs = LONGEST_JOB_MS,
): Promise<Result | Stored> {
  const sessionEnded = watchSession();
  // Without a connection this fails at once, and the job isn't started.
  const before = await read();
  const startedAt = Date.now();
  try {
    return await job();
  } catch (failure) {
    if (!mayHaveHappened(failure) || Date.now() - startedAt < IMMEDIATE_MS) throw failure;
    const lostAt = Date.now();
    while (!sessionEnded()) {
      const stored = await read().catch(() => before);
      if (!isEqual(stored, before)) return stored;
      if (Date.now() - lostAt > longestMs) break;
      await new Promise((resolve) => setTimeout(resolve, READ_EVERY_MS));
    }
    throw failure;
  }
}
