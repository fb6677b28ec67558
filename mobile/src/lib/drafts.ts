import { useState } from 'react';
import { createStore, type StoreApi, useStore } from 'zustand';

/**
 * What a user is filling in. It lives in the screen's record, so that it outlives hidden cards and
 * closed tabs, but outside of React's state: a keystroke redraws only who reads that field.
 */
export type Drafts<Fields> = StoreApi<Fields>;

export const newDrafts = <Fields extends object>(empty: Fields): Drafts<Fields> =>
  createStore<Fields>()(() => empty);

export const useDrafts = <Fields extends object>(empty: Fields) =>
  useState(() => newDrafts(empty))[0];

export const useDraft = <Fields, Name extends keyof Fields>(drafts: Drafts<Fields>, name: Name) =>
  useStore(drafts, (fields) => fields[name]);

/** After a save: what still holds the value that was sent starts anew, what was typed since stays. */
export function forgetSent<Fields extends object>(drafts: Drafts<Fields>, sent: Partial<Fields>) {
  const typed = Object.entries(drafts.getState()).filter(
    ([name, value]) => !(name in sent) || sent[name as keyof Fields] !== value,
  );
  // In place of all fields: one that had no value at first has to be gone, not undefined.
  drafts.setState({ ...drafts.getInitialState(), ...Object.fromEntries(typed) }, true);
}
