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

// The browser's stand-in has no keyboard to measure.
const metrics = (): KeyboardMetrics | undefined => Keyboard.metrics?.() ?? undefined;

/**
 * Where the on-screen keyboard stands, none while it is hidden: asked of the phone, since a screen that was hidden has
 * heard of nothing. Follows finished movements only.
 */
export const useKeyboard = () => useSyncExternalStore(subscribe, metrics, metrics);

export const useKeyboardHeight = (): number => useKeyboard()?.height ?? 0;
