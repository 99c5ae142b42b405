/*
 * Shows the settings in two tabs, account and layout, and mounts them only while the screen has
 * focus. The account tab stacks the profile, with the account switcher between its cards, a link
 * to the password page, switches for app lock, push messages and recording mode where their
 * availability constants allow them, and sign out. The lock and push rows hand each change to a
 * guard that admits one at a time, then tell the result in a toast. No switch here keeps a value
 * of its own: each is given the one its hook reports.
 */
import { useIsFocused, useRouter } from 'expo-router';
import { type ReactNode, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { showToast } from '@/design/feedback/toast';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { ToggleSwitch } from '@/design/inputs/ToggleSwitch';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { links } from '@/platform/links';
import {
  authenticate,
  LOCK_AVAILABLE,
  lockSupport,
  setAppLockEnabled,
  unlockFailureText,
  useAppLock,
} from '../lock/appLock';
import { enablePush, PUSH_AVAILABLE, setPushChoice, usePushChoice } from '../messages/pushChoice';
import { backToMore } from '../navigation/menuRoutes';
import { PASSWORD_ROUTE } from '../password/rules';
import { RECORDING_MODE_AVAILABLE, setRecordingMode, useRecordingMode } from '../start/recordingMode';
import { IconTile } from './IconTile';
import { LayoutSettings } from './LayoutSettings';
import { ProfileDetails } from './ProfileDetails';
import { SignOutRow } from './SignOutRow';
import { SwitchAccountSection } from './SwitchAccountSection';

const TEXTS = {
  title: 'تنظیمات',
  sections: 'بخش تنظیمات',
  security: 'امنیت',
  password: 'تغییر رمز عبور',
  notifications: 'اعلان‌ها',
  recording: 'حالت فیلم‌برداری',
  recordingHint: 'نشانگر محیط توسعه و کد تایید آزمایشی را پنهان می‌کند',
  on: 'روشن',
  off: 'خاموش',
} as const;

const LOCK_TEXTS = {
  label: 'قفل اپ با اثر انگشت',
  hint: 'هنگام باز کردن اپ و پس از ۵ دقیقه در پس‌زمینه؛ با اثر انگشت، چهره یا رمز گوشی باز می‌شود.',
  prompt: 'روشن کردن قفل اپ',
  none: 'روی این گوشی قفل صفحه یا اثر انگشت تعریف نشده است؛ اول آن را در تنظیمات گوشی فعال کنید.',
  enabled: 'قفل اپ روشن شد.',
  disabled: 'قفل اپ خاموش شد.',
} as const;

const PUSH_TEXTS = {
  label: 'اعلان‌های گوشی',
  hint: 'پیام‌های تازه حتی وقتی اپ بسته است روی گوشی نشان داده می‌شود.',
  enabled: 'اعلان‌های گوشی روشن شد.',
  refused: 'اجازهٔ اعلان در تنظیمات گوشی بسته است؛ آن را برای این اپ باز کنید.',
  disabled: 'اعلان‌های گوشی خاموش شد.',
} as const;

const SECTIONS = [
  { value: 'account', label: 'حساب کاربری' },
  { value: 'layout', label: 'چیدمان' },
] as const;
/**
 * Derived from the list above, here 'account' | 'layout', so a new entry widens the type by
 * itself. The choice in Settings must then be extended too, since it shows the layout tab for
 * whatever is not 'account'.
 */
type Section = (typeof SECTIONS)[number]['value'];

export function SettingsScreen() {
  // The tabs keep a screen that was left; each visit begins anew.
  const isVisited = useIsFocused();
  return (
    <>
      <ScreenHeader testID="header-settings" title={TEXTS.title} belowAppHeader onBack={backToMore} />
      <Screen testID="screen-settings" insetTop={false}>
        {isVisited && <Settings />}
      </Screen>
    </>
  );
}

/**
 * The chosen tab lives only as long as this component. Losing focus unmounts it, so the next visit
 * starts on the account tab again.
 */
function Settings() {
  const [section, setSection] = useState<Section>('account');
  return (
    <>
      <SegmentedControl
        testID="settings-tabs"
        accessibilityLabel={TEXTS.sections}
        options={SECTIONS}
        value={section}
        onChange={setSection}
      />
      {section === 'account' ? <AccountSettings /> : <LayoutSettings />}
    </>
  );
}

/**
 * The lock row shares the security card with the password link, which is why it draws its own
 * dividing line. The push title and card appear or vanish together, so no heading is left without
 * content.
 */
function AccountSettings() {
  const { color, space } = useTheme();
  const router = useRouter();
  const isRecording = useRecordingMode();
  return (
    <>
      <ProfileDetails afterIdentity={<SwitchAccountSection testID="btn-settings-switch-account" />} />
      <SectionTitle title={TEXTS.security} />
      <Card testID="card-security">
        <Pressable
          testID="btn-settings-password"
          accessibilityRole="button"
          accessibilityLabel={TEXTS.password}
          onPress={() => router.navigate(PASSWORD_ROUTE)}
          style={({ pressed }) => [styles.row, { gap: space[3] }, pressed && styles.pressed]}
        >
          <IconTile icon="lock-reset" />
          <AppText variant="label" style={styles.text}>
            {TEXTS.password}
          </AppText>
          <MdiIcon name="chevron-left" size={22} color={color.textMuted} />
        </Pressable>
        {LOCK_AVAILABLE && <AppLockRow />}
      </Card>
      {PUSH_AVAILABLE && (
        <>
          <SectionTitle title={TEXTS.notifications} />
          <Card testID="card-notifications">
            <PushRow />
          </Card>
        </>
      )}
      {RECORDING_MODE_AVAILABLE && (
        <Card testID="card-recording-mode" title={TEXTS.recording} subtitle={TEXTS.recordingHint}>
          <View style={styles.row}>
            <AppText variant="label" style={styles.text}>
              {isRecording ? TEXTS.on : TEXTS.off}
            </AppText>
            <ToggleSwitch
              testID="switch-recording-mode"
              accessibilityLabel={TEXTS.recording}
              value={isRecording}
              onValueChange={setRecordingMode}
            />
          </View>
        </Card>
      )}
      <View style={{ marginTop: space[3] }}>
        <SignOutRow testID="btn-settings-sign-out" />
      </View>
    </>
  );
}

export function SectionTitle({ title }: { title: string }) {
  const { space } = useTheme();
  return (
    <AppText variant="heading5" accessibilityRole="header" style={{ marginTop: space[2] }}>
      {title}
    </AppText>
  );
}

/** Runs one change at a time; what is asked for meanwhile is ignored. */
function useOneAtATime() {
  // A ref, not state: it changes at once, so a second tap that comes before the next render
  // already finds it set. State would still hold the old value in that tap's closure.
  const isBusy = useRef(false);
  return async (change: () => Promise<void>) => {
    if (isBusy.current) return;
    // Must be set before the first await; otherwise two calls in quick succession would both pass
    // the check above. For example, switching on opens the unlock prompt, and a tap on the switch
    // while it is open returns without doing anything and is not queued.
    isBusy.current = true;
    // The guard is released whether the change succeeds or rejects, so one failure does not block
    // the switch for good. The rejection itself still reaches the caller, as finally does not
    // swallow it.
    await change().finally(() => {
      isBusy.current = false;
    });
  };
}

/**
 * The switch shows the stored lock state, not the tap. When turning on is refused or cancelled,
 * nothing is stored and the value handed to the switch stays false.
 */
export function AppLockRow() {
  const { color, space } = useTheme();
  const { enabled } = useAppLock();
  const run = useOneAtATime();

  async function enable() {
    // Asked first, because without a screen lock or fingerprint on the phone there is nothing to
    // authenticate with. The person is told to set one up and no prompt opens.
    if ((await lockSupport()) === 'none') {
      showToast(LOCK_TEXTS.none, 'warning');
      return;
    }
    // One successful unlock is required before the lock is stored as on, which proves that the
    // person can get through it. The success toast waits for the write, so it does not appear if
    // storing rejects.
    const result = await authenticate(LOCK_TEXTS.prompt);
    if (result.success) {
      await setAppLockEnabled(true);
      showToast(LOCK_TEXTS.enabled);
      return;
    }
    // The text may be empty for some errors, and then the attempt ends without a toast.
    const text = unlockFailureText(result.error);
    if (text) showToast(text, 'warning');
  }

  async function disable() {
    await setAppLockEnabled(false);
    showToast(LOCK_TEXTS.disabled);
  }

  return (
    <View style={[styles.ruled, { paddingTop: space[3], borderColor: color.borderSubtle }]}>
      <SwitchRow icon="fingerprint" label={LOCK_TEXTS.label} hint={LOCK_TEXTS.hint}>
        <ToggleSwitch
          testID="switch-app-lock"
          accessibilityLabel={LOCK_TEXTS.label}
          value={enabled}
          onValueChange={(on) => run(on ? enable : disable)}
        />
      </SwitchRow>
    </View>
  );
}

/**
 * Any choice other than 'on' shows as off, so a person who has not decided yet sees the same
 * switch position as one who declined.
 */
export function PushRow() {
  const { choice } = usePushChoice();
  const run = useOneAtATime();

  async function enable() {
    // A falsy answer is treated as a refused permission: the toast explains it, then the phone's
    // settings for this app are opened, where the permission can be changed.
    if (await enablePush()) {
      showToast(PUSH_TEXTS.enabled);
      return;
    }
    showToast(PUSH_TEXTS.refused, 'warning');
    // A failure to open the settings is dropped on purpose, since the toast above already says
    // what to do, and a rejection here would otherwise travel out through the one-at-a-time guard.
    await links.openAppSettings().catch(() => {});
  }

  async function disable() {
    await setPushChoice('off');
    showToast(PUSH_TEXTS.disabled);
  }

  return (
    <SwitchRow icon="bell-outline" label={PUSH_TEXTS.label} hint={PUSH_TEXTS.hint}>
      <ToggleSwitch
        testID="switch-push"
        accessibilityLabel={PUSH_TEXTS.label}
        value={choice === 'on'}
        onValueChange={(on) => run(on ? enable : disable)}
      />
    </SwitchRow>
  );
}

type SwitchRowProps = { icon: MdiName; label: string; hint: string; children: ReactNode };

/**
 * The text column takes all the width that icon and control leave, so long hints wrap instead of
 * pushing the control out of the row.
 */
function SwitchRow({ icon, label, hint, children }: SwitchRowProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.row, { gap: space[3] }]}>
      <IconTile icon={icon} />
      <View style={styles.text}>
        <AppText variant="label">{label}</AppText>
        <AppText variant="caption" tone="muted">
          {hint}
        </AppText>
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  text: { flex: 1, minWidth: 0 },
  pressed: { opacity: 0.7 },
  ruled: { borderTopWidth: StyleSheet.hairlineWidth },
});
