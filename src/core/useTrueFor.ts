import { useEffect, useState } from 'react';

/** Whether `isOn` has been true without a break for `time` milliseconds. */
export function useTrueFor(isOn: boolean, time: number): boolean {
  const [lasts, setLasts] = useState(false);
  useEffect(() => {
    if (!isOn) return;
    const timer = setTimeout(() => setLasts(true), time);
    return () => {
      clearTimeout(timer);
      setLasts(false);
    };
  }, [isOn, time]);
  return isOn && lasts;
}
