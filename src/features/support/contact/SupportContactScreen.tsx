/*
 * Offers the support phone numbers as rows that start a call, and below them a button to the
 * support tickets. `Contact` holds the one piece of state, whether the last call failed to open,
 * while `PhoneRow` only draws a number and reports a press. The numbers come from
 * `SUPPORT_PHONES`; the call uses `tel`, and what is shown and spoken uses `display`.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { links } from '@/platform/links';
import { SUPPORT_PHONES, type SupportPhone } from './phones';

const TEXTS = {
  title: 'ارتباط با پشتیبانی',
  intro: 'در صورتی که به راهنمایی نیاز دارید، با شماره‌های زیر تماس بگیرید.',
  call: 'تماس',
  // The spoken label holds the number, as the visible word for a call is the same in each row.
  callNumber: (number: string) => `تماس با شماره ${number}`,
  failed: 'تماس از این دستگاه ممکن نیست؛ شماره را یادداشت کنید.',
  tickets: 'درخواست‌های پشتیبانی',
  ticketsLabel: 'رفتن به درخواست‌های پشتیبانی',
} as const;

/**
 * One id for the frame and for the screen within it, so both are found under the same name.
 */
const SCREEN = 'screen-support-contact';

export const SupportContactScreen = () => (
  <MenuScreen title={TEXTS.title} headerTestID="header-support-contact" screenTestID={SCREEN}>
    <Contact />
  </MenuScreen>
);

function Contact() {
  const router = useRouter();
  // One flag for all the numbers: the message stands once, below the rows, and does not say which
  // call failed.
  const [failed, setFailed] = useState(false);

  // The flag is cleared first, so a message from an earlier call does not stay while another
  // number is tried. The `catch` turns a link that cannot be opened into that message; without it
  // the rejection would go unhandled.
  function call({ tel }: SupportPhone) {
    setFailed(false);
    links.open(tel).catch(() => setFailed(true));
  }

  // With no numbers the whole card goes, its introduction and error included, and the button to
  // the tickets remains. `display` is the key of a row, so no two phones may share it.
  return (
    <Screen testID={SCREEN} insetTop={false}>
      {SUPPORT_PHONES.length > 0 && (
        <Card testID="support-contact-card">
          <AppText>{TEXTS.intro}</AppText>
          {SUPPORT_PHONES.map((phone) => (
            <PhoneRow key={phone.display} phone={phone} onPress={() => call(phone)} />
          ))}
          {failed && <InlineMessage testID="support-contact-error" tone="danger" text={TEXTS.failed} />}
        </Card>
      )}
      <AppButton
        testID="btn-support-contact-tickets"
        variant="secondary"
        title={TEXTS.tickets}
        accessibilityLabel={TEXTS.ticketsLabel}
        onPress={() => router.navigate('/support-tickets')}
      />
    </Screen>
  );
}

type PhoneRowProps = { phone: SupportPhone; onPress: () => void };

/**
 * The shown number also ends the row's test id, so changing how it is written changes that id. The
 * style is a function because the background depends on whether the row is being pressed.
 */
function PhoneRow({ phone: { display }, onPress }: PhoneRowProps) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <Pressable
      testID={`btn-support-call-${display}`}
      accessibilityRole="button"
      accessibilityLabel={TEXTS.callNumber(display)}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        {
          gap: space[3],
          minHeight: controlHeight.lg,
          paddingHorizontal: space[3],
          borderRadius: radius.md,
          borderColor: color.borderSubtle,
          backgroundColor: pressed ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      <MdiIcon name="phone" size={20} color={color.accentDefault} />
      <View style={styles.number}>
        <AppText {...{ dir: 'ltr' }} variant="label" selectable style={styles.digits}>
          {display}
        </AppText>
      </View>
      <AppText variant="caption" tone="accent">
        {TEXTS.call}
      </AppText>
    </Pressable>
  );
}

/**
 * The number takes the free width, which moves the word for the call to the far end of the row,
 * while `flex-start` keeps the digits next to the icon.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  number: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
  digits: { fontVariant: ['tabular-nums'] },
});
