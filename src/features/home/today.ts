import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';
import { MINUTE_MS } from '@/core/queries';
import { type ServerDate, toServerDate } from '@/design/format/dates';

const readToday = () => toServerDate(new Date());

/** A day ends while the app is open, or sleeps in the background: it comes back in the morning. */
function followDay(onChange: () => void) {
  const timer = setInterval(onChange, MINUTE_MS);
  const subscription = AppState.addEventListener('change', onChange);
  return () => {
    clearInterval(timer);
    subscription.remove();
  };
}

/** The day that it is now. */
export const useToday = (): ServerDate => useSyncExternalStore(followDay, readToday, readToday);
