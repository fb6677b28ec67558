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

function showNext() {
  const { shown, waiting } = useWindows.getState();
  const next = Math.min(...waiting);
  if (Number.isFinite(next)) {
    useWindows.setState({ shown: [...shown, next], waiting: waiting.filter((n) => n !== next) });
  }
}

function ask(number: number) {
  useWindows.setState(({ waiting }) => ({ waiting: [...waiting, number] }));
  queueMicrotask(showNext);
}

function leave(number: number) {
  useWindows.setState(({ shown, waiting }) => ({
    shown: shown.filter((n) => n !== number),
    waiting: waiting.filter((n) => n !== number),
  }));
}

/** True while this window may stand. `open` without `present` keeps its place in the stack. */
export function useWindow(open: boolean, present: boolean) {
  const [number, setNumber] = useState(0);
  if (open && number === 0) setNumber(++lastNumber);
  if (!open && number !== 0) setNumber(0);
  const wanted = open && present && number !== 0;
  useLayoutEffect(() => {
    if (!wanted) return;
    ask(number);
    return () => leave(number);
  }, [wanted, number]);
  const isShown = useWindows(({ shown }) => shown.includes(number));
  const isTop = useWindows(({ shown }) => shown.at(-1) === number);
  return { isShown: wanted && isShown, isTop };
}

export const useTopWindow = () => useWindows(({ shown }) => shown.at(-1) ?? null);
export const hasOpenWindow = () => useWindows.getState().shown.length > 0;
