import { useEffect } from 'react';
import { ChangedMeanwhileError } from './layOver';

export type GuardedForm<Fields> = { store: object; getChanges: () => Partial<Fields> };

export type Known = { [name: string]: Set<string> | undefined };

/**
 * What the user has seen, sent or was told of, by the form's store. Text whose save fails after its
 * card has closed is back in the next opening, and so is this.
 */
const knownTo = new WeakMap<object, Known>();

/** For typed text that moves to another form: what its user has seen by now moves along. */
export const copyKnown = (store: object): Known =>
  Object.fromEntries(
    Object.entries(knownTo.get(store) ?? {}).map(([name, values]) => [name, new Set(values)]),
  );
export const setKnown = (store: object, known: Known) => void knownTo.set(store, known);

/**
 * For what a save must not replace unseen, such as an hour's work or a signature. `refusals` has a
 * text for each field that is guarded. The first save over a value that somebody else has set since
 * the user began to change it is refused. What somebody has emptied holds nothing to be lost.
 */
export function useOverwriteGuard<Fields extends Record<Name, string>, Name extends string>(
  { store, getChanges }: GuardedForm<Record<NoInfer<Name>, string>>,
  shown: Fields | undefined,
  refusals: Record<Name, (stored: Fields) => string>,
) {
  const names = Object.keys(refusals) as Name[];
  useEffect(() => {
    if (!shown) return;
    const changes = getChanges();
    const known = knownTo.get(store) ?? {};
    knownTo.set(store, known);
    for (const name of names) {
      // Behind typed text a colleague's may arrive unnoticed.
      if (known[name] && changes[name] !== undefined) continue;
      known[name] = (known[name] ?? new Set()).add(shown[name]);
    }
  });
  const add = (values: Partial<Record<Name, string>>) => {
    const changes = getChanges();
    for (const name of names) {
      const value = values[name];
      // What a save of other fields reads and sends back may be a colleague's, and not in sight yet.
      if (value !== undefined && changes[name] !== undefined)
        knownTo.get(store)?.[name]?.add(value);
    }
  };

  return {
    check: (stored: Fields) => {
      const changes = getChanges();
      const unseen = names.filter(
        (name) =>
          stored[name] !== '' &&
          changes[name] !== undefined &&
          changes[name] !== stored[name] &&
          !knownTo.get(store)?.[name]?.has(stored[name]),
      );
      add(stored);
      if (unseen.length > 0) {
        throw new ChangedMeanwhileError(unseen.map((name) => refusals[name](stored)).join('\n'));
      }
    },
    /** Also when the response is lost, these are nobody else's. */
    addSent: add,
  };
}
