import { Activity, useEffect, useState } from 'react';
import { ScreenGuard } from '@/shell/ScreenGuard';
import type * as phone from './Rehearsal';

/** A hidden screen can't tell when it is drawn: a device that needs longer has better things to do. */
const REHEARSAL_MS = 5_000;

/**
 * Code that runs for the first time and styles that are still to be made were a quarter of a first
 * opening. React draws what is hidden only while it is idle and runs none of its effects, so this
 * screen asks for nothing. It is thrown away: the one that the user opens begins with what is true then.
 */
export const Rehearsal: typeof phone.Rehearsal = ({ children }) => {
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), REHEARSAL_MS);
    return () => clearTimeout(timer);
  }, []);
  if (isOver) return null;
  return (
    <Activity mode="hidden">
      <ScreenGuard>{children}</ScreenGuard>
    </Activity>
  );
};
