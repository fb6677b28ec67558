import { useLayoutEffect, useState } from 'react';
import { create } from 'zustand';

/**
 * The modal windows on screen, lowest first. The platform stacks windows in the order in which they
 * appear, so two that come back together (their screen is in front again) must not appear in the
 * same commit: each waits until those opened before it stand.
 */
const useWindows = create<{ shown: number[]; waiting: number[] }>(() => ({
  shown: [],
  waiting: [],
}));

let lastNumber = 0;
const nextNumber = () => ++lastNumber;

/** The window that has been let in and does not stand yet. */
let coming = 0;

function letNextIn() {
  const { shown, waiting } = useWindows.getState();
  if (coming !== 0 || waiting.length === 0) return;
  coming = Math.min(...waiting);
  useWindows.setState({ shown: [...shown, coming], waiting: waiting.filter((n) => n !== coming) });
}

function ask(number: number) {
  useWindows.setState(({ waiting }) => ({ waiting: [...waiting, number] }));
  queueMicrotask(letNextIn);
}

/** It stands, or is wanted no longer. */
function settle(number: number) {
  if (coming !== number) return;
  coming = 0;
  letNextIn();
}

function leave(number: number) {
  useWindows.setState(({ shown, waiting }) => ({
    shown: shown.filter((n) => n !== number),
    waiting: waiting.filter((n) => n !== number),
  }));
  settle(number);
}

/** True while this window may stand. `open` without `present` keeps its place in the stack. */
export function useWindow(open: boolean, present: boolean) {
  const [number, setNumber] = useState(0);
  if (open && number === 0) setNumber(nextNumber());
  if (!open && number !== 0) setNumber(0);
  const wanted = open && present && number !== 0;
  useLayoutEffect(() => {
    if (!wanted) return;
    ask(number);
    return () => leave(number);
  }, [wanted, number]);
  const isShown = useWindows(({ shown }) => shown.includes(number));
  const isTop = useWindows(({ shown }) => shown.at(-1) === number);
  useLayoutEffect(() => {
    if (isShown) settle(number);
  }, [isShown, number]);
  return { isShown: wanted && isShown, isTop };
}

export const useTopWindow = () => useWindows(({ shown }) => shown.at(-1) ?? null);
export const hasOpenWindow = () => useWindows.getState().shown.length > 0;
