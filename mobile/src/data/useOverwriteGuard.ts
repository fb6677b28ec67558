import { useEffect, useRef, useState } from 'react';
import type { StoreApi } from 'zustand';
import { isSameText } from './formEdits';
import { ChangedMeanwhileError } from './layOver';

type Values = { readonly [name: string]: unknown };

export type GuardedForm = {
  store: Pick<StoreApi<{ sending: object | null }>, 'getState' | 'subscribe'>;
  getChanges: () => object;
};

/** The user is told what somebody else has set, and that a repeated save keeps their own. */
export class OverwriteRefusal extends ChangedMeanwhileError {
  constructor(
    message: string,
    /** By name. What the message has no room for is told by the next refusal. */
    readonly theirs: Values,
  ) {
    super(message);
  }
}

/** What the guarded value is called, in the accusative, or the whole text for the user. */
export type Refusal<Stored> = string | ((stored: Stored) => string);

/** By the names of what the user is changing: what they have seen there, sent or were told of. */
export type Known = { readonly [name: string]: readonly unknown[] };

/** By the form's store: text whose save fails after its card has closed is back in the next opening. */
const knownTo = new WeakMap<object, Known>();

/** For typed text that moves to another form: what its user has seen by now moves along. */
export const getKnown = (store: object): Known => knownTo.get(store) ?? {};
export const setKnown = (store: object, known: Known) => void knownTo.set(store, known);

/** A day, a moment or a number as people write it. */
const inWords = (value: unknown) =>
  String(value)
    .replace(/^(\d{4})-(\d\d)-(\d\d)T?(\d\d:\d\d)?$/, '$3.$2.$1 $4')
    .replace(/^(\d+)\.(\d+)$/, '$1,$2')
    .trim();

/** A toast has six lines, and the last words of a refusal tell what a second save does. */
const TOAST_CHARACTERS = 240;
const QUOTED_CHARACTERS = 120;

/** Most firms have quotes in their name: «ООО „Север“». */
export function quote(value: unknown, length = QUOTED_CHARACTERS) {
  const text = inWords(value).replaceAll(/\n+/g, ' ').replaceAll('«', '„').replaceAll('»', '“');
  const start = text.slice(0, length);
  return `«${start}${start === text ? '' : '…'}»`;
}

/**
 * For what a save must not replace unseen, such as an hour's work, a price or a signature: the first
 * save over a value that somebody else has set since the user began to change it is refused. What
 * somebody has emptied holds nothing to be lost.
 *
 * `useRecordForm` does it for fields with `refusals`. This is for what lies inside a field, or is read
 * in another way. `shownOf` tells what the user has before them until they type.
 */
export function useOverwriteGuard<Stored extends object>(
  { store, getChanges }: GuardedForm,
  shownOf: (name: string) => unknown,
  refusalOf: (name: string) => Refusal<Stored> | undefined,
) {
  const isGuarded = (name: string) => refusalOf(name) !== undefined;
  const changedNames = () =>
    Object.entries(getChanges()).flatMap(([name, value]) => (value === undefined ? [] : [name]));
  /**
   * What was changed when the running saves began, with the fields that the form sends. The rows of a
   * list share a form, and each is sent by itself. By the form's store: the next record may be open by
   * the time that a save is checked.
   */
  const [runningIn] = useState(
    () => new WeakMap<object, { sending: object; names: readonly string[] }>(),
  );
  /** Also what is being sent: the old text, typed back meanwhile, must not hide or make a colleague's. */
  const typedNames = (only?: readonly PropertyKey[]) =>
    [...new Set([...changedNames(), ...(runningIn.get(store)?.names ?? [])])].filter(
      (name) => isGuarded(name) && (!only || only.includes(name)),
    );
  const note = (names: readonly string[], valuesOf: (name: string) => readonly unknown[]) => {
    const others = Object.entries(getKnown(store)).filter(([name]) => !isGuarded(name));
    const own = names.map((name) => [name, valuesOf(name)]);
    knownTo.set(store, Object.fromEntries([...others, ...own]));
  };
  // Behind typed text a colleague's may arrive unnoticed: only what is shown at the first change counts.
  const noteShown = () => {
    const { sending } = store.getState();
    const { sending: before = {}, names = [] } = runningIn.get(store) ?? {};
    const begins = Object.keys(sending ?? {}).some((one) => !(one in before));
    if (!sending) runningIn.delete(store);
    else runningIn.set(store, { sending, names: begins ? [...names, ...changedNames()] : names });
    note(typedNames(), (name) => getKnown(store)[name] ?? [shownOf(name)]);
  };
  const onChange = useRef(noteShown);
  useEffect(() => {
    onChange.current = noteShown;
  });
  useEffect(() => {
    onChange.current();
    return store.subscribe(() => onChange.current());
  }, [store]);

  const learn = (names: readonly string[], valuesOf: (name: string) => readonly unknown[]) => {
    const learnt = names.map((name) => [name, valuesOf(name)]);
    knownTo.set(store, { ...getKnown(store), ...Object.fromEntries(learnt) });
  };
  const knownWith = (values: Values) => (name: string) => [
    ...(getKnown(store)[name] ?? []),
    values[name],
  ];

  return {
    /** Before a change: what has arrived behind a dialog, over these values, nobody has seen. */
    noteCovered: (shown: object) => {
      const names = Object.keys(shown).filter(isGuarded);
      learn(names, (name) => getKnown(store)[name] ?? [(shown as Values)[name]]);
    },
    /** The guarded names that a save sends. `check` takes them from before it has read the record. */
    typedNames,
    check: (record: Stored, typed = typedNames(), repeated = 'останется ваш вариант') => {
      const [stored, changes] = [record as Values, getChanges() as Values];
      const names = typed.filter((name) => name in stored);
      const known = getKnown(store);
      const refusalText = (refused: readonly string[]) => {
        const length = Math.floor(QUOTED_CHARACTERS / refused.length);
        const [texts, values]: [string[], string[]] = [[], []];
        for (const name of refused) {
          const refusal = refusalOf(name);
          if (typeof refusal === 'function') texts.push(refusal(record));
          else values.push(`${refusal}: ${quote(stored[name], length)}`);
        }
        if (values.length > 0) {
          const list = values.join(', ');
          texts.push(`Кто-то уже изменил ${list}. Если повторить, ${repeated}.`);
        }
        return texts.join('\n');
      };
      const unseen = names.filter((name) =>
        [changes[name], '', null, ...(known[name] ?? [shownOf(name)])].every(
          (value) => !isSameText(value, stored[name]),
        ),
      );
      const told = unseen.filter(
        (_, at) => at === 0 || refusalText(unseen.slice(0, at + 1)).length <= TOAST_CHARACTERS,
      );
      // The next save is told of the others.
      learn(
        names.filter((name) => told.includes(name) || !unseen.includes(name)),
        knownWith(stored),
      );
      if (told.length > 0) {
        const theirs = Object.fromEntries(unseen.map((name) => [name, stored[name]]));
        throw new OverwriteRefusal(refusalText(told), theirs);
      }
    },
    /**
     * Makes the request that sends these values. They are nobody else's, also when the response is lost.
     * After a success they take the place of all that was known before: only somebody else can bring
     * that back. `storedOf` reads from the response how the server has written them.
     */
    send: async <Result>(
      sent: object,
      request: () => Promise<Result>,
      storedOf: (result: Result) => object | undefined = () => undefined,
    ) => {
      const values = sent as Values;
      const names = typedNames().filter((name) => values[name] !== undefined);
      learn(names, knownWith(values));
      const result = await request();
      const stored = storedOf(result) as Values | undefined;
      learn(names, (name) => {
        if (stored) return [values[name], stored[name]];
        // The server may keep what can't be emptied.
        return values[name] ? [values[name]] : knownWith(values)(name);
      });
      return result;
    },
  };
}
