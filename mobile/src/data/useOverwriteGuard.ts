import { useEffect, useRef } from 'react';
import { ChangedMeanwhileError } from './layOver';

/**
 * For what a save must not replace unseen, such as an hour's work or a signature. `refusals` has a
 * text for each field that is guarded. The first save over a value that somebody else has set since
 * the user began to change it is refused. What somebody has emptied holds nothing to be lost.
 */
export function useOverwriteGuard<Fields extends Record<Name, string>, Name extends string>(
  id: string,
  shown: Fields | undefined,
  getChanges: () => Partial<Record<NoInfer<Name>, string>>,
  refusals: Record<Name, (stored: Fields) => string>,
) {
  const names = Object.keys(refusals) as Name[];
  // What the user began from, what they have sent, and what they were told of. By record, because
  // the next one may be open before a save has read its own.
  type Known = Partial<Record<Name, Set<string>>>;
  const known = useRef<{ [id: string]: Known }>({});
  useEffect(() => {
    if (!shown) return;
    const changes = getChanges();
    const values: Known = known.current[id] ?? {};
    known.current[id] = values;
    for (const name of names) {
      // Back on a record that is still being saved, the user goes on from what they have sent.
      if (values[name] && changes[name] !== undefined) continue;
      values[name] = new Set([shown[name]]);
    }
  });
  const add = (values: Partial<Record<Name, string>>) => {
    for (const name of names) {
      const value = values[name];
      if (value !== undefined) known.current[id]?.[name]?.add(value);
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
          !known.current[id]?.[name]?.has(stored[name]),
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
