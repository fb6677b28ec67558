import { asItems } from '@/lib/asItems';
import { usePollInterval } from '@/navigation/usePollInterval';
import type { ChatStore } from './chatStore';

const POLL_MS = 5_000;
const LONGEST_ANSWER_MS = 3 * 60_000;

type Messages = { items?: { role: string }[] | null };

/**
 * The `refetchInterval` of an assistant's messages. An AI thinks long enough for a phone to lose its
 * connection, and the answer to the last question then comes without a response.
 */
export function useAnswerPoll(chat: ChatStore) {
  const interval = usePollInterval(POLL_MS);
  return ({ state }: { state: { data?: Messages } }) => {
    // An older question was never answered, or its answer has been deleted.
    const isRecent = Date.now() - chat.getState().askedAt < LONGEST_ANSWER_MS;
    return isRecent && asItems(state.data).at(-1)?.role === 'user' && interval;
  };
}
