import { createSessionStore } from '@/session/sessionStore';
import { mayHaveHappened } from './writes';

type Message = { id: string };

type Chat<One extends Message> = {
  /** Names the chat and the message in it, so that another one sent in between changes nothing. */
  id: string;
  /** The chat as it is shown, if it has loaded. */
  shown: readonly One[] | undefined;
  /** Its newest messages. */
  read: () => Promise<readonly One[]>;
};

/** `before` has the ids of what was in the chat. */
type Attempt = { before: readonly string[]; isAnswered: boolean };

/** The last attempt to send each message. */
const useAttempts = createSessionStore<{ [id: string]: Attempt | undefined }>(() => ({}));

/**
 * Sends a new message to a chat. A phone often loses the response to one that has arrived: then the
 * chat tells, at once or before the next attempt, and the message isn't sent a second time.
 */
export async function sendOnce<One extends Message>(
  { id, shown, read }: Chat<One>,
  isIt: (message: One) => boolean,
  send: () => Promise<unknown>,
) {
  const last = useAttempts.getState()[id];
  const isAmong = (messages: readonly One[], before: readonly string[]) =>
    messages.some((one) => !before.includes(one.id) && isIt(one));
  const isShown = last !== undefined && shown !== undefined && isAmong(shown, last.before);
  const isUnanswered = last?.isAnswered === false;
  if (isUnanswered && isShown) {
    // The user can see it, so this may be a new one: a second «Да», or a file of the same name.
    useAttempts.setState({ [id]: undefined });
    throw new Error(
      'Такое сообщение уже есть в чате: прошлая отправка удалась. Если нужно ещё одно, отправьте его снова.',
    );
  }
  // A first «Да» that the chat doesn't show yet must not be taken for the second one.
  const isUpToDate = last === undefined || isShown;
  // Nothing is sent into a chat that can't be read: a lost response could never be looked up.
  const before = isUnanswered
    ? last.before
    : ((isUpToDate && shown) || (await read())).map((one) => one.id);
  const hasArrived = async () => isAmong(await read(), before);
  if (!isUnanswered || !(await hasArrived())) {
    await send().catch(async (failure: unknown) => {
      if (!mayHaveHappened(failure)) throw failure;
      useAttempts.setState({ [id]: { before, isAnswered: false } });
      if (!(await hasArrived().catch(() => false))) throw failure;
    });
  }
  useAttempts.setState({ [id]: { before, isAnswered: true } });
}
