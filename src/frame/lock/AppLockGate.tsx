import { type PropsWithChildren, useEffect, useEffectEvent, useRef, useState } from 'react';
import { AppState, type AppStateStatus, Modal, StyleSheet, View } from 'react-native';
import { useSession } from '@/core/session/SessionProvider';
import { ToastHost } from '@/design/feedback/toast';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { displayName } from '../account/person';
import { useDesignFontsSettled } from '../start/designFonts';
import { setLockShown, shouldLockOnResume, useAppLock } from './appLock';
import { LockScreen } from './LockScreen';

const stay = () => {};

/** Keeps the signed-in app behind the phone's own lock: at its start, and after a while in the background. */
export function AppLockGate({ children }: PropsWithChildren) {
  const { color } = useTheme();
  const { status, user, signOut } = useSession();
  const { enabled, loaded } = useAppLock();
  const fontsSettled = useDesignFontsSettled();
  const [isDecided, setIsDecided] = useState(false);
  const [isLocked, setIsLocked] = useState(false);
  const left = useRef<{ at: number; awake: number } | null>(null);
  const signedIn = status === 'signedIn';

  // Decided while drawing, so that the app is never seen before its lock.
  if (!isDecided && loaded && status !== 'booting') {
    setIsDecided(true);
    setIsLocked(enabled && signedIn);
  }
  // The lock goes with the session, not before: signing out takes a while, and the app must not be seen meanwhile.
  if (isLocked && status === 'signedOut') setIsLocked(false);

  const showsLock = isLocked && signedIn && enabled;
  const isCovered = showsLock || (!isDecided && status !== 'signedOut');

  useEffect(() => setLockShown(isCovered), [isCovered]);

  const follow = useEffectEvent((state: AppStateStatus) => {
    if (state === 'background') left.current ??= { at: Date.now(), awake: performance.now() };
    if (state !== 'active' || !left.current) return;
    const { at, awake } = left.current;
    left.current = null;
    const awakeMs = performance.now() - awake;
    if (!shouldLockOnResume({ enabled, signedIn, backgroundedAt: at, now: Date.now(), awakeMs })) return;
    // Said at once: what waited for the app to come back must not slip out before the lock is drawn.
    setLockShown(true);
    setIsLocked(true);
  });
  useEffect(() => {
    const subscription = AppState.addEventListener('change', follow);
    return () => subscription.remove();
  }, []);

  return (
    <View style={styles.fill}>
      <View
        style={styles.fill}
        aria-hidden={isCovered}
        importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
      >
        {children}
      </View>
      {isCovered && (
        <View
          testID="app-lock-cover"
          style={[StyleSheet.absoluteFill, { backgroundColor: color.bgCanvas }]}
        />
      )}
      {/* Open sheets have windows of their own. Only a later window lies above them. */}
      {showsLock && fontsSettled && (
        <Modal animationType="none" statusBarTranslucent navigationBarTranslucent onRequestClose={stay}>
          <View {...DIRECTION.rtl} style={styles.fill}>
            <LockScreen
              userName={displayName(user)}
              onUnlocked={() => setIsLocked(false)}
              onSignOut={signOut}
            />
            <ToastHost />
          </View>
        </Modal>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
