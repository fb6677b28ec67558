import { useRef } from 'react';
import { type ActionOptions, useAction } from './useAction';

/** An action for quick taps that must all count: each is sent after the one before it has ended. */
export function useQueuedAction<Input>(
  run: (input: Input) => Promise<unknown>,
  options: Omit<ActionOptions<unknown>, 'rowId'> = {},
) {
  const queue = useRef({ taps: 0, last: Promise.resolve() as Promise<unknown> });
  const { mutateAsync, isPending } = useAction(
    ({ input }: { input: Input; tap: number }) => {
      const turn = queue.current.last.then(() => run(input));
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
