/*
 * Covers the app with a lock and asks the phone to confirm the person, once when the screen mounts
 * and again on a press of the unlock button. The hook owns the question: it runs one attempt at a
 * time, turns the outcome into a call of `onUnlocked` or a note, and frees the buttons when the
 * attempt ends or is given up. The component draws that state and offers signing out as the other
 * way on. It does not hide itself, so its owner has to take it away after either callback.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { AppState, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { BrandLogo } from '../signIn/BrandLogo';
import { fa } from '../start/texts';
import { authenticate, lockSupport, setAppLockEnabled, unlockFailureText } from './appLock';

const TEXTS = {
  prompt: 'باز کردن قفل تجوریکس',
  title: 'اپ قفل است',
  hint: 'با اثر انگشت، چهره یا رمز گوشی باز کنید.',
  unlock: 'باز کردن قفل',
  unlockApp: 'باز کردن قفل اپ',
} as const;

const LOGO_HEIGHT = 56;
/** Whoever comes back with an answer of the phone has it by then. */
const ANSWER_MS = 1000;

/** Asks for the phone's lock at once, and again on demand. It opens on nothing but an answer of the phone. */
function useUnlock(onUnlocked: () => void) {
  // The attempt under way, known by its object identity. A ref and not state, so that a second
  // call sees it at once, before any new render.
  const running = useRef<object | null>(null);
  const [isBusy, setIsBusy] = useState(false);
  const [note, setNote] = useState<string | null>(null);

  // Ends just the attempt it is given. If A was given up and B has begun, a late end of A finds B
  // here and leaves its busy state alone.
  function end(attempt: object | null) {
    if (running.current !== attempt) return;
    running.current = null;
    setIsBusy(false);
  }

  async function unlock() {
    if (running.current) return;
    const attempt = {};
    running.current = attempt;
    setIsBusy(true);
    setNote(null);
    // A plain 'none' is the one answer that skips the question. 'unknown' goes on to ask, so a
    // phone that fails to tell its locks does not open the app by that.
    if ((await lockSupport()) === 'none') {
      await setAppLockEnabled(false);
      onUnlocked();
    } else {
      const result = await authenticate(TEXTS.prompt);
      if (result.success) onUnlocked();
      else setNote(unlockFailureText(result.error));
    }
    end(attempt);
  }

  // Effect events call the functions of the latest render, which lets the effect below keep an
  // empty dependency list and ask once per mount.
  const begin = useEffectEvent(unlock);
  const giveUp = useEffectEvent(end);
  useEffect(() => {
    begin();
    // The app may have been left just as the phone was asked: that question gets no answer.
    let timer: ReturnType<typeof setTimeout>;
    // Every change restarts the wait, and the attempt is taken at the return, so the timer cannot
    // end a later one. Back at 0 ms, away at 400, back at 900: the give-up comes at 1900.
    const subscription = AppState.addEventListener('change', (state) => {
      clearTimeout(timer);
      const attempt = running.current;
      if (state === 'active') timer = setTimeout(() => giveUp(attempt), ANSWER_MS);
    });
    return () => {
      clearTimeout(timer);
      subscription.remove();
    };
  }, []);

  return { unlock, isBusy, note };
}

type LockScreenProps = { userName: string; onUnlocked: () => void; onSignOut: () => void };

export function LockScreen({ userName, onUnlocked, onSignOut }: LockScreenProps) {
  const { color, radius, space } = useTheme();
  const insets = useSafeAreaInsets();
  const { unlock, isBusy, note } = useUnlock(onUnlocked);
  // Not set back here: unlocking stays disabled from the press on sign-out until the screen is
  // gone.
  const [isLeaving, setIsLeaving] = useState(false);
  return (
    <View
      testID="screen-app-lock"
      accessibilityViewIsModal
      style={[
        styles.screen,
        {
          backgroundColor: color.bgCanvas,
          paddingTop: insets.top + space[6],
          paddingBottom: insets.bottom + space[6],
          paddingHorizontal: space[6],
        },
      ]}
    >
      <View style={[styles.top, { gap: space[3] }]}>
        <BrandLogo height={LOGO_HEIGHT} />
        <View
          style={[
            styles.tile,
            { marginTop: space[6], borderRadius: radius.xl, backgroundColor: color.accentSubtle },
          ]}
        >
          <MdiIcon name="fingerprint" size={44} color={color.accentDefault} />
        </View>
        <AppText variant="heading2" accessibilityRole="header">
          {TEXTS.title}
        </AppText>
        {userName !== '' && <AppText tone="secondary">{userName}</AppText>}
        <AppText variant="label" tone="muted" style={styles.centred}>
          {TEXTS.hint}
        </AppText>
      </View>
      <View style={{ gap: space[3] }}>
        {note && (
          <AppText
            testID="app-lock-note"
            variant="label"
            accessibilityRole="alert"
            accessibilityLiveRegion="polite"
            style={[styles.centred, { color: color.statusWarningText }]}
          >
            {note}
          </AppText>
        )}
        <AppButton
          testID="btn-app-unlock"
          title={TEXTS.unlock}
          accessibilityLabel={TEXTS.unlockApp}
          loading={isBusy}
          disabled={isLeaving}
          onPress={unlock}
          icon={(iconColor) => <MdiIcon name="fingerprint" size={20} color={iconColor} />}
        />
        <AppButton
          testID="btn-app-lock-sign-out"
          title={fa.more.signOut}
          variant="secondary"
          loading={isLeaving}
          disabled={isBusy}
          onPress={() => {
            setIsLeaving(true);
            onSignOut();
          }}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'space-between' },
  top: { alignItems: 'center' },
  tile: { width: 80, height: 80, alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
