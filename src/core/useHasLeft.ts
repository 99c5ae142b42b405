import { useEffect, useRef } from 'react';

/** Tells code that goes on after an `await` whether the component has left the screen meanwhile. */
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
