import { useMutation } from '@tanstack/react-query';
import { useRef } from 'react';
import { extractErrorMessage, notifyError } from '../toast';

/** A mutation as a screen's record holds it: the same object while nothing about it changes. */
export type Action<Input = void> = {
  mutate: (input: Input) => void;
  isPending: boolean;
  /** What the user reads of the last attempt's failure. */
  error: string | null;
};

/**
 * `run` does everything: its checks, the request, what follows a success, the refetches. Any failure
 * is told to the user, and a second tap while it runs does nothing.
 *
 * `subject` is the record that the action is about. When another one is open, the action is free for
 * it and shows nothing of what happened to the first.
 */
export function useAction<Input = void>(
  run: (input: Input) => Promise<unknown>,
  subject: string | null = null,
): Action<Input> {
  const running = useRef(new Set<string | null>());
  const { mutate, isPending, error, variables } = useMutation({
    mutationFn: ({ input }: { input: Input; subject: string | null }) => run(input),
    // Offline it fails at once: nobody expects it to happen minutes later.
    networkMode: 'always',
    onError: (failure: Error) => notifyError(extractErrorMessage(failure, failure.message)),
    onSettled: (_, __, started) => {
      running.current.delete(started.subject);
    },
  });
  const start = (input: Input) => {
    if (running.current.has(subject)) return;
    running.current.add(subject);
    mutate({ input, subject });
  };
  const isHere = variables?.subject === subject;
  return {
    mutate: start,
    isPending: isPending && isHere,
    error: error && isHere ? extractErrorMessage(error, error.message) : null,
  };
}
