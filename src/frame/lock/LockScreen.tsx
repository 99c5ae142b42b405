import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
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

/** Asks for the phone's lock at once, and again on demand. It opens on nothing but an answer of the phone. */
function useUnlock(onUnlocked: () => void) {
  const isRunning = useRef(false);
  const [isBusy, setIsBusy] = useState(false);
  const [note, setNote] = useState<string | null>(null);

  async function unlock() {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsBusy(true);
    setNote(null);
    if ((await lockSupport()) === 'none') {
      await setAppLockEnabled(false);
      onUnlocked();
    } else {
      const result = await authenticate(TEXTS.prompt);
      if (result.success) onUnlocked();
      else setNote(unlockFailureText(result.error));
    }
    isRunning.current = false;
    setIsBusy(false);
  }

  const begin = useEffectEvent(unlock);
  useEffect(() => {
    begin();
  }, []);

  return { unlock, isBusy, note };
}

type LockScreenProps = { userName: string; onUnlocked: () => void; onSignOut: () => void };

export function LockScreen({ userName, onUnlocked, onSignOut }: LockScreenProps) {
  const { color, radius, space } = useTheme();
  const insets = useSafeAreaInsets();
  const { unlock, isBusy, note } = useUnlock(onUnlocked);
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
