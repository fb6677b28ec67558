import { useEffect, useRef } from 'react';

/** For an action that outlives its component and must then leave the host alone. */
export function useIsMounted() {
  const mounted = useRef(false);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);
  return () => mounted.current;
}
