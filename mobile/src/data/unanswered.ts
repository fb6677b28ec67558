import { createSessionStore } from '@/session/sessionStore';
import { storedUnanswered, storeUnanswered } from '@/session/unansweredStorage';
import { watchSession } from '@/session/watchSession';
import { mayHaveHappened } from './writes';

/** By name, what was known when an attempt began that still runs. It isn't unanswered yet. */
const useRunning = createSessionStore<Record<string, number | undefined>>(() => ({}));

/** For handlers: it may have happened, so doing it again may do it a second time. */
export const isUnanswered = (name: string) => unansweredSince(name) > 0;

export const unansweredSince = (name: string) =>
  useRunning.getState()[name] ?? Number(storedUnanswered()[name] ?? 0);

/**
 * Remembers whether the server has answered, until it works. Closing the form, discarding its text
 * or being refused says nothing about the attempt before, which may even be the refusal's reason.
 * Without a name nothing could find it again.
 */
export async function rememberAnswer<Result>(name: string, send: () => Promise<Result>) {
  const sessionEnded = watchSession();
  const remember = (since: number, known?: number) => {
    if (sessionEnded() || !name) return;
    void storeUnanswered({ ...storedUnanswered(), [name]: since || undefined });
    useRunning.setState({ [name]: known });
  };
  // The device has it from the start: a request that hangs ends with the app.
  remember(Date.now(), unansweredSince(name));
  try {
    const result = await send();
    remember(0);
    return result;
  } catch (failure) {
    remember(mayHaveHappened(failure) ? Date.now() : unansweredSince(name));
    throw failure;
  }
}
