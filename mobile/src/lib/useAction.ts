import { useRef, useState } from 'react';
import { extractErrorMessage, notifyError } from '@/toast';

type Progress = {
  isPending: boolean;
  /** What the user reads of the last attempt's failure. */
  error: string | null;
};

const AT_REST: Progress = { isPending: false, error: null };

/** Something that a user can do, as a screen's record holds it. */
export type Action<Input = void> = Progress & { mutate: (input: Input) => void };

/**
 * `run` does everything: its checks, the request, what follows a success, the refetches. Any failure
 * is told to the user, and a second tap while it runs does nothing.
 *
 * `subject` is the record that the action is about. Each has a progress of its own: when another one
 * is open, the action is free for it and shows nothing of what happens to the first. `mutate` stays
 * with the record that was open when it was drawn, also when it is called later.
 */
export function useAction<Input = void>(
  run: (input: Input) => Promise<unknown>,
  subject: string | null = null,
): Action<Input> {
  const key = subject ?? '';
  const [progressOf, setProgress] = useState<Readonly<Record<string, Progress>>>({});
  const running = useRef(new Set<string>());

  const mutate = (input: Input) => {
    // A second tap may come before the button is drawn as busy.
    if (running.current.has(key)) return;
    running.current.add(key);
    const tell = (progress: Progress) => setProgress((all) => ({ ...all, [key]: progress }));
    const end = (error: string | null) => {
      running.current.delete(key);
      tell({ isPending: false, error });
      if (error) notifyError(error);
    };
    tell({ isPending: true, error: null });
    const attempt = async () => run(input);
    attempt().then(
      () => end(null),
      (failure: Error) => end(extractErrorMessage(failure, String(failure))),
    );
  };

  const { isPending, error } = progressOf[key] ?? AT_REST;
  return { mutate, isPending, error };
}
