import { type ComponentType, memo } from 'react';

/** The props of a part: `s` is the screen's record, as far as the part reads it. */
export type PartProps<State, Reads extends readonly (keyof State)[]> = {
  s: Pick<State, Reads[number]>;
};

/**
 * A part of a screen. It gets the whole record, names the fields that it reads, and is drawn again
 * only when one of those has changed:
 *
 *   const READS = ['total', 'setPage'] as const;
 *   export const Pages = recordPart(READS, PagesPart);
 *   function PagesPart({ s }: PartProps<MyScreenState, typeof READS>) { … }
 */
export const recordPart = <Props extends { s: object }>(
  reads: readonly (keyof Props['s'])[],
  Part: ComponentType<Props>,
) =>
  memo(Part, (before, after) => {
    const isSame = (name: string) => {
      if (name !== 's') return before[name as keyof Props] === after[name as keyof Props];
      return reads.every((field) => before.s[field as never] === after.s[field as never]);
    };
    return Object.keys(after).every(isSame);
  });
