import { useEffect, useEffectEvent, useRef } from 'react';
import { useStore } from 'zustand';
import { changesOf } from './formEdits';
import { type Form, useFormLocked, useRecordForm } from './useRecordForm';

/**
 * For the one-tap choices of a form that is filled in several times in a row, as for wages. On a slow
 * line the next person is tapped while the last entry is still being created. Ignored, that would
 * book the next sum for the person before. Pass the result to these choices in place of the form:
 * what is tapped meanwhile is the next record's, and forgotten when the creation fails.
 */
export function useNextChoices<Fields extends object>(form: Form<Fields>): Form<Fields> {
  const next = useRecordForm({ empty: form.getValues() });
  const isLocked = useFormLocked(form);
  const timesSent = useStore(form.store, (state) => state.timesSent);
  const timesSeen = useRef(timesSent);
  const take = useEffectEvent(() => {
    // Over what the creation has left: it may have taken back the very choice that was tapped again.
    const chosen = changesOf(next.store.getState().edits, form.getValues());
    next.reset();
    if (timesSeen.current !== timesSent && Object.keys(chosen).length > 0) form.set(chosen);
    timesSeen.current = timesSent;
  });
  useEffect(() => {
    if (!isLocked) take();
  }, [isLocked]);
  return isLocked ? next : form;
}
