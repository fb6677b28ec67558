import { createSessionStore } from '@/session/sessionStore';
import { watchSession } from '@/session/watchSession';
import { mayHaveHappened } from './writes';

/** By name, when the last attempt that could have worked got no response; 0 if it got one. */
const useUnanswered = createSessionStore<Record<string, number>>(() => ({}));

/** For handlers: it may have happened, so doing it again may do it a second time. */
export const isUnanswered = (name: string) => unansweredSince(name) > 0;

export const unansweredSince = (name: string) => useUnanswered.getState()[name] ?? 0;

/**
 * Remembers whether the server has answered, until it works. Closing the form, discarding its text
 * or being refused says nothing about the attempt before, which may even be the refusal's reason.
 */
export async function rememberAnswer<Result>(name: string, send: () => Promise<Result>) {
  const sessionEnded = watchSession();
  const remember = (since: number) => {
    if (!sessionEnded()) useUnanswered.setState({ [name]: since });
  };
  try {
    const result = await send();
    remember(0);
    return result;
  } catch (failure) {
    if (mayHaveHappened(failure)) remember(Date.now());
    throw failure;
  }
}
