/*
 * Offers notifications in a bottom sheet to a signed-in person who has not chosen yet. Once all
 * conditions hold, a timer shows the sheet, and either button or closing it leads to an answer.
 * Both 'later' and a refusal by the phone are stored as 'off', and a stored answer is what keeps
 * the offer from coming again.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSession } from '@/core/session/SessionProvider';
import { AppText } from '@/design/AppText';
import { showToast } from '@/design/feedback/toast';
import { MdiIcon } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import { useLockShown } from '../lock/appLock';
import { useSheetTurn } from '../update/sheetTurn';
import { enablePush, PUSH_AVAILABLE, setPushChoice, usePushChoice } from './pushChoice';

const TEXTS = {
  title: 'اعلان‌ها',
  offer: 'پیام‌های تازه را حتی وقتی اپ بسته است روی گوشی ببینید.',
  details:
    'اعلان فقط عنوان کوتاه پیام را نشان می‌دهد؛ جزئیات پس از ورود به اپ دیده می‌شود. این انتخاب را هر وقت بخواهید در «تنظیمات» عوض کنید.',
  later: 'فعلاً نه',
  laterLabel: 'فعلاً اعلان‌ها روشن نشود',
  allow: 'روشن کن',
  allowLabel: 'روشن کردن اعلان‌ها',
  postponed: 'هر وقت خواستید، اعلان‌ها را از «تنظیمات» روشن کنید.',
  enabled: 'اعلان‌ها روشن شد.',
  refused: 'اجازهٔ نمایش اعلان داده نشد؛ می‌توانید بعداً از «تنظیمات» روشنش کنید.',
} as const;

const DELAY_MS = 1500;

/** Offers notifications once per installation; `ready` holds when the start of the app is over. */
export function PushPrompt({ ready }: { ready: boolean }) {
  const { color, radius, space } = useTheme();
  const { status } = useSession();
  const { choice, loaded } = usePushChoice();
  const isLockShown = useLockShown();
  // Says that the delay has passed. The sheet also needs the choice to be unset, so an answer
  // given elsewhere takes it away.
  const [isShown, setIsShown] = useState(false);
  const [isEnabling, setIsEnabling] = useState(false);
  const isUnanswered = choice === 'unset';
  // `loaded` matters here: until the stored choice has been read, 'unset' says nothing about what
  // the person answered earlier.
  const isDue = PUSH_AVAILABLE && loaded && isUnanswered && status === 'signedIn' && ready && !isLockShown;

  useEffect(() => {
    if (!isDue) return;
    // A condition that fails stops the timer, and the wait starts from zero afterwards. If the
    // lock appears after 1000 ms, the sheet comes a full 1500 ms after it has gone, not 500.
    const timer = setTimeout(() => setIsShown(true), DELAY_MS);
    return () => clearTimeout(timer);
  }, [isDue]);

  // Serves the 'later' button and the closing of the sheet alike. While enabling runs it does
  // nothing, because the answer is already on its way.
  function postpone() {
    if (isEnabling) return;
    setIsShown(false);
    setPushChoice('off');
    showToast(TEXTS.postponed, 'info');
  }

  async function enable() {
    setIsEnabling(true);
    const isEnabled = await enablePush();
    setIsShown(false);
    if (isEnabled) {
      showToast(TEXTS.enabled);
    } else {
      // Just the refusal is stored here. Without it the choice could stay 'unset' and the offer
      // would be due again at the next start.
      setPushChoice('off');
      showToast(TEXTS.refused, 'warning');
    }
    // Cleared last: until then `postpone` is blocked, so closing the sheet cannot write 'off' over
    // a choice that is being switched on.
    setIsEnabling(false);
  }

  return (
    <BottomSheet
      testID="sheet-push-prompt"
      visible={useSheetTurn(isShown && isUnanswered)}
      title={TEXTS.title}
      onClose={postpone}
      footer={
        <SheetActions
          equal
          primary={{
            testID: 'btn-push-allow',
            title: TEXTS.allow,
            accessibilityLabel: TEXTS.allowLabel,
            loading: isEnabling,
            onPress: enable,
          }}
          secondary={{
            testID: 'btn-push-later',
            title: TEXTS.later,
            accessibilityLabel: TEXTS.laterLabel,
            disabled: isEnabling,
            onPress: postpone,
          }}
        />
      }
    >
      <View style={[styles.body, { gap: space[3] }]}>
        <View style={[styles.tile, { borderRadius: radius.xl, backgroundColor: color.accentSubtle }]}>
          <MdiIcon name="bell-ring-outline" size={28} color={color.accentDefault} />
        </View>
        <AppText variant="label" style={styles.text}>
          {TEXTS.offer}
        </AppText>
        <AppText variant="caption" tone="muted" style={styles.text}>
          {TEXTS.details}
        </AppText>
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  body: { alignItems: 'center' },
  tile: { width: 56, height: 56, alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
