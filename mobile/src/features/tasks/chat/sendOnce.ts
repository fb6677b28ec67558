import { listMessages, type TaskMessage } from '@/api/tasksApi';
import { mayHaveHappened } from '@/data/writes';
import { createSessionStore } from '@/session/sessionStore';

/** The last chat in which a message got no response, as it was before that message. */
const useUnanswered = createSessionStore<{
  chat: { taskId: string; before: readonly TaskMessage[] } | null;
}>(() => ({ chat: null }));

/**
 * Sends a new message to a chat. A phone often loses the response to one that has arrived: then the
 * chat tells, at once or before the next attempt, and the message isn't sent a second time.
 */
export async function sendOnce(
  taskId: string,
  /** The chat as it is shown, if it has loaded. */
  shown: readonly TaskMessage[] | undefined,
  isIt: (message: TaskMessage) => boolean,
  send: () => Promise<unknown>,
) {
  const { chat } = useUnanswered.getState();
  const unanswered = chat?.taskId === taskId ? chat : null;
  const before = unanswered?.before ?? shown;
  const hasArrived = async () => {
    const { items } = await listMessages(taskId, { limit: 20, tail: true });
    return items.some((one) => !before?.some(({ id }) => id === one.id) && isIt(one));
  };
  if (!unanswered || !(await hasArrived())) {
    await send().catch(async (failure: unknown) => {
      if (!before || !mayHaveHappened(failure)) throw failure;
      useUnanswered.setState({ chat: { taskId, before } });
      if (!(await hasArrived().catch(() => false))) throw failure;
    });
  }
  useUnanswered.setState({ chat: null });
}
