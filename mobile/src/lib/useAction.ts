import { createStore, useStore } from 'zustand';
import { systemAlert } from '@/components/modals/systemAlert';
import { useKeptState } from '@/navigation/useKeptState';
import { extractErrorMessage, notifyError } from '@/toast';
import { hitsShiftedRow, repeatsTap } from './doubleTap';

export type ActionOptions<Input> = {
  /**
   * The id of the open record. Each record has its own progress and error: when another one is
   * opened, the action is free for it and shows nothing of what happens to the first.
   */
  subject?: string | null;
  /**
   * For an action on rows: different rows run side by side, one row is never sent twice, and a
   * double tap on a button of the kit doesn't hit the row that slides under the finger.
   */
  rowId?: (input: Input) => string;
  /** A `useKeptState` key, for a hosted section: a running action is still busy when the user returns. */
  keptAs?: string;
  /** How a failure is reported: a toast by default, or by a function. It is in `error` in any case. */
  report?: 'toast' | 'alert' | 'none' | ((text: string) => void);
  /** "Ошибка" by default. */
  alertTitle?: string;
  /** A string is the fallback of `extractErrorMessage`; a function replaces that rule. */
  errorText?: string | ((error: unknown) => string);
};

export type Action<Input = void, Result = unknown> = {
  /**
   * Does nothing while the same record or row is still running, nor on the second half of a double
   * tap, which a quick response can precede. Where every tap counts, use `useQueuedAction`.
   */
  mutate: (input: Input) => void;
  /** Rejects after the failure has been reported, and when the same record or row is running. */
  mutateAsync: (input: Input) => Promise<Result>;
  isPending: boolean;
  /** The inputs that are running, oldest first: `removeM.running.includes(row.id)`. */
  running: readonly Input[];
  /** The text of the last failure, until the next attempt or `reset`. */
  error: string | null;
  reset: () => void;
};

type Progress<Input> = { running: readonly Input[]; error: string | null };

const IDLE: Progress<never> = { running: [], error: null };

const createRuns = <Input>() => ({
  progress: createStore<Readonly<Record<string, Progress<Input>>>>(() => ({})),
  // A second tap can come before the button has re-rendered as busy.
  locks: new Set<string>(),
});

/** An action that awaits another one must not report the same failure a second time. */
const reported = new WeakSet<Error>();

function reportFailure<Input>(failure: unknown, options: ActionOptions<Input>): string {
  const { report = 'toast', alertTitle = 'Ошибка', errorText = 'Ошибка' } = options;
  const text =
    typeof errorText === 'string' ? extractErrorMessage(failure, errorText) : errorText(failure);
  if (report === 'none') return text;
  if (failure instanceof Error) {
    if (reported.has(failure)) return text;
    reported.add(failure);
    // Forgotten once the rejection has passed through all callers: a retry may throw it again.
    setTimeout(() => reported.delete(failure), 0);
  }
  if (typeof report === 'function') report(text);
  else if (report === 'alert') systemAlert(alertTitle, text);
  else notifyError(text);
  return text;
}

/**
 * The one way to change something on the server. `run` does it all: checks (throw an `Error` with
 * the text for the user), the request, the success message and the refetches.
 *
 * `mutate` belongs to the `subject` it was rendered with, also when a confirmation calls it later.
 */
export function useAction<Input = void, Result = unknown>(
  run: (input: Input) => Promise<Result>,
  options: ActionOptions<Input> = {},
): Action<Input, Result> {
  const subject = options.subject ?? '';
  const [{ progress, locks }] = useKeptState(options.keptAs, createRuns<Input>);
  const progressOf = useStore(progress);

  const lockOf = (input: Input) => JSON.stringify([subject, options.rowId?.(input)]);
  const update = (change: (before: Progress<Input>) => Progress<Input>) =>
    progress.setState((all) => ({ [subject]: change(all[subject] ?? IDLE) }));

  const mutateAsync = (input: Input): Promise<Result> => {
    const lock = lockOf(input);
    if (locks.has(lock)) return Promise.reject(new Error('Предыдущее действие ещё выполняется'));
    locks.add(lock);
    update(({ running }) => ({ running: [...running, input], error: null }));
    const finish = (failureText?: string) => {
      locks.delete(lock);
      update(({ running, error }) => ({
        running: running.filter((other) => !Object.is(other, input)),
        error: failureText ?? error,
      }));
    };
    const attempt = async () => run(input);
    return attempt().then(
      (result) => {
        finish();
        return result;
      },
      (failure: unknown) => {
        finish(reportFailure(failure, options));
        return Promise.reject(failure);
      },
    );
  };
  const mutate = (input: Input) => {
    // Whatever the subject: the first half may have changed it, by closing or emptying its form.
    if (repeatsTap(locks)) return;
    if (options.rowId && hitsShiftedRow(options.rowId(input))) return;
    mutateAsync(input).catch(() => {});
  };
  const reset = () => update(({ running }) => ({ running, error: null }));

  const { running, error } = progressOf[subject] ?? IDLE;
  return { mutate, mutateAsync, isPending: running.length > 0, running, error, reset };
}
