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
  /** For one without a response: its id in the chat, if it has arrived after all. */
  lookUp?: () => Promise<string | undefined>;
};

/** The last attempt to send each message. */
const useAttempts = createSessionStore<{ [id: string]: Attempt | undefined }>(() => ({}));

/**
 * What a composer keeps of its text once `sent` has left it: what was typed behind that meanwhile.
 * «Давайте» is another text than «Да», and stays whole.
 */
export function withoutSent(text: string, sent: string) {
  const start = sent.trimEnd();
  const rest = text.slice(start.length);
  return text.startsWith(start) && !/^[\wа-яё]/i.test(rest) ? rest.trimStart() : text;
}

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
  const begun = Object.keys(attempts).find(
    (one) => attempts[one]?.lookUp && one !== id && withoutSent(id, one) !== id,
  );
  if (begun) {
    const arrived = await attempts[begun]?.lookUp?.();
    useAttempts.setState({ [begun]: undefined });
    if (arrived && !shown?.some((one) => one.id === arrived)) {
      throw new Error(
        'Начало этого сообщения уже есть в чате: прошлая отправка удалась. Уберите его или отправьте всё снова.',
      );
    }
  }
  const last = attempts[id];
  const findIn = (messages: readonly One[], before: readonly string[]) =>
    messages.find((one) => !before.includes(one.id) && isIt(one))?.id;
  const isShown = last !== undefined && shown !== undefined && findIn(shown, last.before);
  const isUnanswered = last?.lookUp !== undefined;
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
  const lookUp = async () => findIn(await read(), before);
  if (!isUnanswered || !(await lookUp())) {
    await send().catch(async (failure: unknown) => {
      if (!mayHaveHappened(failure)) throw failure;
      useAttempts.setState({ [id]: { before, lookUp } });
      if (!(await lookUp().catch(() => undefined))) throw failure;
    });
  }
  useAttempts.setState({ [id]: { before } });
}
