import { listMessages, type TaskMessage } from '@/api/tasksApi';
import { mayHaveHappened } from '@/data/writes';

/**
 * Sends a new message to a chat. A phone often loses the response to one that has arrived: then the
 * chat tells, and the user isn't asked to send it a second time.
 */
export async function sendOnce(
  taskId: string,
  /** The chat as it was before, if it had loaded. */
  before: readonly TaskMessage[] | undefined,
  isIt: (message: TaskMessage) => boolean,
  send: () => Promise<unknown>,
) {
  await send().catch(async (failure: unknown) => {
    if (!before || !mayHaveHappened(failure)) throw failure;
    const { items } = await listMessages(taskId, { limit: 20, tail: true }).catch(() => {
      throw failure;
    });
    const isNew = ({ id }: TaskMessage) => !before.some((known) => known.id === id);
    if (!items.some((message) => isNew(message) && isIt(message))) throw failure;
  });
}
