import { useEffect, useEffectEvent } from 'react';
import { isSameText, pick } from '@/data/formEdits';
import { ChangedMeanwhileError } from '@/data/layOver';
import type { Form } from '@/data/useRecordForm';

/** By the form's store, which outlasts a change of the tab as the typed password does. */
const typedFor = new WeakMap<object, object>();

/**
 * A password belongs to what stood in `owners` when the user began to type it, or to what they have
 * typed there. The returned check refuses one save when somebody else has changed them since: a
 * refetch may have brought that unnoticed.
 */
export function useTypedPassword<Fields extends object>(
  form: Form<Fields>,
  password: keyof Fields,
  owners: readonly (keyof Fields)[],
) {
  const { store } = form;
  /** `typed` since: the old server too, typed back, is in sight without being a change. */
  const noteOwners = useEffectEvent((typed: Partial<Fields>) => {
    const values = form.getValues();
    const before = typedFor.get(store);
    if (!values[password]) typedFor.delete(store);
    else typedFor.set(store, before ? { ...before, ...typed } : values);
  });
  useEffect(() => {
    noteOwners({});
    return store.subscribe(({ edits }, { edits: last }) =>
      noteOwners(pick(edits, (one) => edits[one] !== last[one])),
    );
  }, [store]);

  return (fields: Fields) => {
    if (!fields[password]) return;
    const changes = form.getChanges();
    const before = typedFor.get(store) as Fields | undefined;
    // Sent now, or told: the next save knows them.
    typedFor.set(store, fields);
    const isKnown = (one: keyof Fields) => one in changes || isSameText(fields[one], before?.[one]);
    if (!owners.every(isKnown)) throw new ChangedMeanwhileError();
  };
}
