import { useRef } from 'react';
import { useAuthStore } from '@/session/authStore';
import { type ActionOptions, useAction } from './useAction';

/** An action for quick taps that must all count: each is sent after the one before it has ended. */
export function useQueuedAction<Input>(
  run: (input: Input) => Promise<unknown>,
  options: Omit<ActionOptions<unknown>, 'rowId'> = {},
) {
  const queue = useRef({ taps: 0, last: Promise.resolve() as Promise<unknown> });
  const { mutateAsync, isPending } = useAction(
    ({ input }: { input: Input; tap: number }) => {
      const { sessionNumber } = useAuthStore.getState();
      const turn = queue.current.last.then(() => {
        // A tap that waited in line must not be sent with the next user's or company's token.
        if (useAuthStore.getState().sessionNumber === sessionNumber) return run(input);
        throw new Error('Сеанс завершён.');
      });
      queue.current.last = turn.catch(() => undefined);
      return turn;
    },
    { ...options, rowId: ({ tap }) => String(tap) },
  );
  const mutate = (input: Input) => {
    queue.current.taps += 1;
    mutateAsync({ input, tap: queue.current.taps }).catch(() => undefined);
  };
  return { mutate, isPending };
}
