import { createSessionStore } from '@/session/sessionStore';
import { mayHaveHappened } from './writes';

type Message = { id: string };

type Chat<One extends Message> = {
  id: string;
  /** The chat as it is shown, if it has loaded. */
  shown: readonly One[] | undefined;
  /** Its newest messages. */
  read: () => Promise<readonly One[]>;
};

/** The last chat in which a message got no response, as it was before that message. */
const useUnanswered = createSessionStore<{
  chat: { id: string; before: readonly Message[] } | null;
}>(() => ({ chat: null }));

/**
 * Sends a new message to a chat. A phone often loses the response to one that has arrived: then the
 * chat tells, at once or before the next attempt, and the message isn't sent a second time.
 */
export async function sendOnce<One extends Message>(
  { id: chatId, shown, read }: Chat<One>,
  isIt: (message: One) => boolean,
  send: () => Promise<unknown>,
) {
  const { chat } = useUnanswered.getState();
  const unanswered = chat?.id === chatId ? chat : null;
  const before = unanswered?.before ?? shown;
  const isAmong = (messages: readonly One[]) =>
    messages.some((one) => !before?.some(({ id }) => id === one.id) && isIt(one));
  const hasArrived = async () => isAmong(await read());
  if (unanswered && shown && isAmong(shown)) {
    // The user can see it, so this may be a new one: a second «Да», or a file of the same name.
    useUnanswered.setState({ chat: null });
    throw new Error(
      'Такое сообщение уже есть в чате: прошлая отправка удалась. Если нужно ещё одно, отправьте его снова.',
    );
  }
  if (!unanswered || !(await hasArrived())) {
    await send().catch(async (failure: unknown) => {
      if (!before || !mayHaveHappened(failure)) throw failure;
      useUnanswered.setState({ chat: { id: chatId, before } });
      if (!(await hasArrived().catch(() => false))) throw failure;
    });
  }
  useUnanswered.setState({ chat: null });
}
