import { createSessionStore } from '@/session/sessionStore';
import { watchSession } from '@/session/watchSession';
import { mayHaveHappened } from './writes';

/** By name, what got no response at the last attempt that could have worked. */
const useUnanswered = createSessionStore<Record<string, boolean>>(() => ({}));

/** For handlers: it may have happened, so doing it again may do it a second time. */
export const isUnanswered = (name: string) => useUnanswered.getState()[name] === true;

/**
 * Remembers whether the server has answered, until it works. Closing the form, discarding its text
 * or being refused says nothing about the attempt before, which may even be the refusal's reason.
 */
export async function rememberAnswer<Result>(name: string, send: () => Promise<Result>) {
  const sessionEnded = watchSession();
  const remember = (isLost: boolean) => {
    if (!sessionEnded()) useUnanswered.setState({ [name]: isLost });
  };
  try {
    const result = await send();
    remember(false);
    return result;
  } catch (failure) {
    if (mayHaveHappened(failure)) remember(true);
    throw failure;
  }
}
