import { useRef, useState } from 'react';
import { createQueue } from '@/lib/createQueue';
import { watchSession } from '@/session/watchSession';
import { type ActionOptions, useAction } from './useAction';

/** An action for quick taps that must all count: each is sent after the one before it has ended. */
export function useQueuedAction<Input>(
  run: (input: Input) => Promise<unknown>,
  options: Omit<ActionOptions<unknown>, 'rowId'> = {},
) {
  const [enqueue] = useState(createQueue);
  const taps = useRef(0);
  const { mutateAsync, isPending } = useAction(
    ({ input }: { input: Input; tap: number }) => {
      const sessionEnded = watchSession();
      return enqueue(() => {
        // A tap that waited in line must not be sent with the next user's or company's token.
        if (sessionEnded()) throw new Error('Сеанс завершён.');
        return run(input);
      });
    },
    { ...options, rowId: ({ tap }) => String(tap) },
  );
  const mutate = (input: Input) => {
    taps.current += 1;
    mutateAsync({ input, tap: taps.current }).catch(() => undefined);
  };
  return { mutate, isPending };
}
