/*
 * Connects the toast store to the screen. The host subscribes to the store, draws whatever toast
 * is current in the colours of its tone, and starts the timer that asks the store to drop it. The
 * store doesn't depend on the host, so a toast raised before mounting is found in the first
 * snapshot, and its time counts from when it is shown.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { READABLE_MS } from '@/core/writes/failures';
import { AppText } from '../AppText';
import { toneColors, useTheme } from '../theme';
import { currentToast, expireToast, subscribeToToast } from './toastStore';

export { showToast } from './toastStore';

/** Draws the toast; mounted once near the root, above the screens. Touches fall through it. */
export function ToastHost() {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const toast = useSyncExternalStore(subscribeToToast, currentToast, currentToast);

  // Depends on the toast object, not its text: `showToast` builds a new object each time, so a
  // repeated message restarts the clock. The cleanup stops the old timer, and the id keeps an old
  // one from removing a newer toast.
  useEffect(() => {
    if (!toast) return;
    const timer = setTimeout(() => expireToast(toast.id), READABLE_MS);
    return () => clearTimeout(timer);
  }, [toast]);

  const colors = toast && toneColors(theme, toast.tone);
  // The outer layer is rendered even with no toast, so the live region is already in place when a
  // text arrives.
  return (
    <View
      testID="toast-host"
      accessibilityLiveRegion="polite"
      style={[styles.layer, { top: insets.top + theme.space[2], start: theme.space[4], end: theme.space[4] }]}
    >
      {toast && colors && (
        <View
          style={[
            styles.box,
            {
              paddingHorizontal: theme.space[4],
              paddingVertical: theme.space[3],
              borderRadius: theme.radius.md,
              borderColor: colors.border,
              backgroundColor: colors.bg,
              boxShadow: theme.component.cardShadow,
            },
          ]}
        >
          <AppText variant="label" style={[styles.text, { color: colors.fg }]}>
            {toast.text}
          </AppText>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', zIndex: 1000, alignItems: 'center', pointerEvents: 'none' },
  box: { maxWidth: 520, borderWidth: 1 },
  text: { textAlign: 'center' },
});
