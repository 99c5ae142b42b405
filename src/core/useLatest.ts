import { type RefObject, useInsertionEffect, useRef } from 'react';

/**
 * The value of the latest render, for callbacks that must stay the same function. Set in an insertion effect, the only
 * kind that also runs while the screen is hidden behind another tab.
 */
export function useLatest<T>(value: T): Readonly<RefObject<T>> {
  const latest = useRef(value);
  useInsertionEffect(() => {
    latest.current = value;
  });
  return latest;
}
