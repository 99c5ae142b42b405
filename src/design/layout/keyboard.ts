import { useSyncExternalStore } from 'react';
import { Keyboard, type KeyboardMetrics } from 'react-native';

function subscribe(changed: () => void): () => void {
  const subscriptions = [
    Keyboard.addListener('keyboardDidShow', changed),
    Keyboard.addListener('keyboardDidHide', changed),
  ];
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}

// React Native for the browser has no `metrics`: there the keyboard always counts as closed.
const metrics = (): KeyboardMetrics | undefined => Keyboard.metrics?.() ?? undefined;

/**
 * Where the on-screen keyboard stands; undefined while it is closed. Changes when the keyboard has finished moving.
 * The events only say when to read `Keyboard.metrics()` again. A hidden tab gets no events; it reads when it is shown.
 */
export const useKeyboard = () => useSyncExternalStore(subscribe, metrics, metrics);

export const useKeyboardHeight = (): number => useKeyboard()?.height ?? 0;
