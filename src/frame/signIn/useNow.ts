import { useEffect, useState } from 'react';

/** Twice a second, so that no second of a countdown is skipped. */
const TICK_MS = 500;

/**
 * The current time, for countdowns. They are worked out from it and not counted down, because the timers of an
 * app in the background stand still.
 */
export function useNow(): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), TICK_MS);
    return () => clearInterval(timer);
  }, []);
  return now;
}
