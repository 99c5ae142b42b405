import { useEffect, useRef } from 'react';

/** For what ends later: whether the component has left the screen by then. */
export function useHasLeft() {
  const hasLeft = useRef(false);
  useEffect(() => {
    hasLeft.current = false;
    return () => {
      hasLeft.current = true;
    };
  }, []);
  return hasLeft;
}
