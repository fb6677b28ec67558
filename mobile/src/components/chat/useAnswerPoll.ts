import { asItems } from '@/lib/asItems';
import { usePollInterval } from '@/navigation/usePollInterval';

const POLL_MS = 5_000;

type Messages = { items?: { role: string }[] | null };

/**
 * The `refetchInterval` of an assistant's messages. An AI thinks long enough for a phone to lose its
 * connection, and the answer to the last question then comes without a response.
 */
export function useAnswerPoll(isOpen: boolean) {
  const interval = usePollInterval(POLL_MS, isOpen);
  return ({ state }: { state: { data?: Messages } }) =>
    asItems(state.data).at(-1)?.role === 'user' && interval;
}
