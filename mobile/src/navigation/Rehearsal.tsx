import type { ReactNode } from 'react';

/**
 * For a screen that is to be drawn ahead, unseen. Not on the phone: its code is compiled already,
 * Android makes real views for what is hidden, and a hidden list draws no rows there.
 */
export const Rehearsal = (_: { children: ReactNode }): ReactNode => null;
