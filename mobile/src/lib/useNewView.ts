import { useLayoutEffect, useRef } from 'react';
import { noteNewView } from './doubleTap';

/** For what is replaced in place, as the steps of a wizard are: a double tap on "Далее" skips none. */
export function useNewView(shown: string | number | boolean) {
  const before = useRef(shown);
  useLayoutEffect(() => {
    if (before.current !== shown) noteNewView();
    before.current = shown;
  }, [shown]);
}
