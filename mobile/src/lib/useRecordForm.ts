import { replaceEqualDeep } from '@tanstack/react-query';
import { useEffect } from 'react';
import { createStore, type StoreApi, useStore } from 'zustand';
import { useKeptState } from '@/navigation/useKeptState';

type FormState<Fields> = {
  /** The fields that the user has touched. */
  edits: Partial<Fields>;
  /** What the last save sent. It stands in for the record until a newer response arrives. */
  saved: { values: Partial<Fields>; at: number } | null;
};

type SubmitOptions<Fields> = {
  /**
   * The fields that are emptied after a success, unless the user has changed them meanwhile. By
   * default all fields of a create form, and none of a record's form (name its passwords here).
   */
  clear?: readonly (keyof Fields)[];
};

/** Pass it to the fields of `components/fields/FormFields`; read it with `useFormValue`. */
export type Form<Fields> = {
  /** False until this record has loaded. A create form is always loaded. */
  isLoaded: boolean;
  set: (patch: Partial<Fields>) => void;
  /** Drops the user's edits: all of them, or those of the named fields. */
  reset: (names?: readonly (keyof Fields)[]) => void;
  /** For handlers. While rendering use `useFormValue`, which subscribes. */
  getValues: () => Fields;
  /** For handlers: the fields that differ from the record. */
  getChanges: () => Partial<Fields>;
  /**
   * Call it inside an action. `send` checks the values and makes the request; refetch after
   * `submit` has resolved, not inside `send`. `changes` holds the fields that differ from the record.
   */
  submit: <Result>(
    send: (values: Fields, changes: Partial<Fields>) => Promise<Result>,
    options?: SubmitOptions<Fields>,
  ) => Promise<Result>;
  /** For the hooks of this file. */
  store: StoreApi<FormState<Fields>>;
  baseOf: (state: FormState<Fields>) => Fields;
};

type Options<Fields, Data> = {
  /** The record's id. Edits are dropped when it changes, and never reach another record. */
  key?: string | null;
  /** The values of a create form, and of a record's form until it has loaded. May be computed. */
  empty: Fields;
  /**
   * A `useKeptState` key, for a form that has to live inside a modal or a `KeptTab`. A kept form
   * holds each record's edits until they are saved or reset, also over a change of `key`.
   */
  keptAs?: string;
} & (
  | {
      /** The record's query. For a row of a list: `{ data: row, dataUpdatedAt }` of that list. */
      query: { data: Data | undefined; dataUpdatedAt: number; isPlaceholderData?: boolean };
      toFields: (data: Data) => Fields;
    }
  | { query?: undefined; toFields?: undefined }
);

const namesOf = <Fields extends object>(fields: Fields) => Object.keys(fields) as (keyof Fields)[];

const isEqual = (a: unknown, b: unknown) => Object.is(replaceEqualDeep(a, b), a);

function pick<Fields>(fields: Partial<Fields>, keeps: (name: keyof Fields) => boolean) {
  const entries = Object.entries(fields).filter(([name]) => keeps(name as keyof Fields));
  return Object.fromEntries(entries) as Partial<Fields>;
}

const changesOf = <Fields>(edits: Partial<Fields>, base: Fields) =>
  pick(edits, (name) => !isEqual(edits[name], base[name]));

/** One store per record, so that a save that ends late touches only its own. */
function createStores<Fields>() {
  const stores = new Map<string, StoreApi<FormState<Fields>>>();
  return (key: string) => {
    const store =
      stores.get(key) ?? createStore<FormState<Fields>>()(() => ({ edits: {}, saved: null }));
    stores.set(key, store);
    return store;
  };
}

/**
 * The one way to hold a form: over a server record (`query` and `toFields`), or for a new one.
 * Untouched fields follow the record, so a refetch never overwrites typing. The values live outside
 * React's state: a keystroke re-renders its own field, not the component that calls this hook.
 */
export function useRecordForm<Fields extends object, Data = never>({
  key,
  empty,
  keptAs,
  query,
  toFields,
}: Options<Fields, Data>): Form<Fields> {
  const [storeOf] = useKeptState(keptAs, createStores<Fields>);
  const store = storeOf(key ?? '');
  useEffect(() => {
    if (!keptAs) return () => store.setState({ edits: {} });
  }, [store, keptAs]);

  const hasRecord = query !== undefined;
  // Placeholder data may belong to the record that was open before.
  const data = query?.isPlaceholderData ? undefined : query?.data;
  const loadedAt = query?.dataUpdatedAt ?? 0;
  const isLoaded = !hasRecord || data !== undefined;
  const record = toFields && data !== undefined ? toFields(data) : empty;

  const baseOf = ({ saved }: FormState<Fields>) =>
    saved && loadedAt < saved.at ? { ...record, ...saved.values } : record;
  const getValues = () => ({ ...baseOf(store.getState()), ...store.getState().edits });
  const getChanges = () => changesOf(store.getState().edits, baseOf(store.getState()));

  const set = (patch: Partial<Fields>) =>
    store.setState(({ edits }) => ({ edits: { ...edits, ...patch } }));
  const reset: Form<Fields>['reset'] = (names) =>
    store.setState(({ edits }) => ({
      // `onPress={form.reset}` passes an event.
      edits: Array.isArray(names) ? pick(edits, (name) => !names.includes(name)) : {},
    }));

  const submit: Form<Fields>['submit'] = async (send, options) => {
    // Saving now would overwrite the record with values that the user has never seen.
    if (!isLoaded) throw new Error('Данные ещё не загружены');
    const values = getValues();
    const result = await send(values, getChanges());
    const clear = options?.clear ?? (hasRecord ? [] : namesOf(values));
    store.setState(({ edits }) => ({
      edits: pick(
        edits,
        (name) => !isEqual(edits[name], values[name]) || !(hasRecord || clear.includes(name)),
      ),
      saved: hasRecord
        ? { values: pick<Fields>(values, (name) => !clear.includes(name)), at: Date.now() }
        : null,
    }));
    return result;
  };

  return { isLoaded, set, reset, getValues, getChanges, submit, store, baseOf };
}

/** Re-renders when the result changes, so `select` must return a primitive or a field as it is. */
export const useFormSelector = <Fields, Selected>(
  { store, baseOf }: Form<Fields>,
  select: (values: Fields) => Selected,
) => useStore(store, (state) => select({ ...baseOf(state), ...state.edits }));

export const useFormValue = <Fields, Name extends keyof Fields>(form: Form<Fields>, name: Name) =>
  useFormSelector(form, (values) => values[name]);

/** Whether there is something to save. */
export const useFormChanged = <Fields>({ store, baseOf }: Form<Fields>) =>
  useStore(store, (state) => Object.keys(changesOf(state.edits, baseOf(state))).length > 0);
