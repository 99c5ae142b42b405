import { useEffect, useState } from 'react';

/** Whether something has been so for longer than that many milliseconds. */
export function useLasts(isOn: boolean, time: number): boolean {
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
