import { storedUnanswered, storeUnanswered } from '@/session/unansweredStorage';
import { watchSession } from '@/session/watchSession';
import { mayHaveHappened } from './writes';

/** For handlers: it may have happened, so doing it again may do it a second time. */
export const isUnanswered = (name: string) => unansweredSince(name) > 0;

export const unansweredSince = (name: string) => Number(storedUnanswered()[name] ?? 0);

/**
 * Remembers whether the server has answered, until it works. Closing the form, discarding its text
 * or being refused says nothing about the attempt before, which may even be the refusal's reason.
 * Without a name nothing could find it again.
 */
export async function rememberAnswer<Result>(name: string, send: () => Promise<Result>) {
  const sessionEnded = watchSession();
  const remember = (since?: number) => {
    if (sessionEnded() || !name || (!since && !isUnanswered(name))) return;
    void storeUnanswered({ ...storedUnanswered(), [name]: since });
  };
  try {
    const result = await send();
    remember();
    return result;
  } catch (failure) {
    if (mayHaveHappened(failure)) remember(Date.now());
    throw failure;
  }
}
