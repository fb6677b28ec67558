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

/** What got no response, each with its chat as it was before. */
const useUnanswered = createSessionStore<{ [id: string]: readonly Message[] | undefined }>(
  () => ({}),
);

/**
 * Sends a new message to a chat. A phone often loses the response to one that has arrived: then the
 * chat tells, at once or before the next attempt, and the message isn't sent a second time.
 */
export async function sendOnce<One extends Message>(
  { id, shown, read }: Chat<One>,
  isIt: (message: One) => boolean,
  send: () => Promise<unknown>,
) {
  const unanswered = useUnanswered.getState()[id];
  // Nothing is sent into a chat that can't be read: a lost response could never be looked up.
  const before = unanswered ?? shown ?? (await read());
  const isAmong = (messages: readonly One[]) =>
    messages.some((one) => !before.some((known) => known.id === one.id) && isIt(one));
  const hasArrived = async () => isAmong(await read());
  if (unanswered && shown && isAmong(shown)) {
    // The user can see it, so this may be a new one: a second «Да», or a file of the same name.
    useUnanswered.setState({ [id]: undefined });
    throw new Error(
      'Такое сообщение уже есть в чате: прошлая отправка удалась. Если нужно ещё одно, отправьте его снова.',
    );
  }
  if (!unanswered || !(await hasArrived())) {
    await send().catch(async (failure: unknown) => {
      if (!mayHaveHappened(failure)) throw failure;
      useUnanswered.setState({ [id]: before });
      if (!(await hasArrived().catch(() => false))) throw failure;
    });
  }
  useUnanswered.setState({ [id]: undefined });
}
