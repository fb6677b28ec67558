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

type Attempt = {
  /** The ids of what was in the chat. */
  before: readonly string[];
  /** For one without a response: whether it has arrived after all, and nothing has followed it. */
  isNewest?: () => Promise<boolean>;
};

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
  const attempts = useAttempts.getState();
  // The user may have added words to a text that got no response. It must not come twice either.
  const begun = Object.keys(attempts).find(
    (one) => attempts[one]?.isNewest && one !== id && id.startsWith(one),
  );
  if (begun) {
    const isThere = await attempts[begun]?.isNewest?.();
    useAttempts.setState({ [begun]: undefined });
    if (isThere) {
      throw new Error(
        'Начало этого сообщения уже есть в чате: прошлая отправка удалась. Уберите его или отправьте всё снова.',
      );
    }
  }
  const last = attempts[id];
  const isAmong = (messages: readonly One[], before: readonly string[]) =>
    messages.some((one) => !before.includes(one.id) && isIt(one));
  const isShown = last !== undefined && shown !== undefined && isAmong(shown, last.before);
  const isUnanswered = last?.isNewest !== undefined;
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
      const isNewest = async () => isAmong((await read()).slice(-1), before);
      useAttempts.setState({ [id]: { before, isNewest } });
      if (!(await hasArrived().catch(() => false))) throw failure;
    });
  }
  useAttempts.setState({ [id]: { before } });
}
