/*
 * Lets a user sign in by password or ask for a one-time code. State and submitting live in
 * useLoginForm; the components here lay it out, decide when a field error is shown and pass
 * presses and text back to it. When the flow holds profiles, the choice among them replaces the
 * whole form. The parts for the two methods receive the same form object and read their own
 * section of it.
 */
import { useRouter } from 'expo-router';
import { type ReactNode, type Ref, useState } from 'react';
import { Pressable, StyleSheet, type TextInputInstance, View } from 'react-native';
import { appConfig } from '@/core/config';
import { isValidMobile, MOBILE_LENGTH, toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { TextField } from '@/design/inputs/TextField';
import { FieldArea } from '@/design/layout/typedField';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { useRecordingMode } from '../start/recordingMode';
import type { LoginMethod } from './api';
import { CaptchaField } from './CaptchaField';
import { LoginBackdrop } from './LoginBackdrop';
import { ProfileChoice } from './ProfilePicker';
import { CAPTCHA_LENGTH } from './rules';
import { useLoginForm } from './useLoginForm';

const TEXTS = {
  method: 'روش ورود',
  mobile: 'شماره موبایل',
  mobilePlaceholder: '۰۹۱۲ ۳۴۵ ۶۷۸۹',
  mobileMissing: 'شماره موبایل را وارد کنید',
  mobileInvalid: 'شماره موبایل معتبر نمی‌باشد',
  password: 'رمز عبور',
  passwordPlaceholder: 'رمز عبور خود را وارد کنید',
  passwordMissing: 'رمز عبور را وارد کنید',
  showPassword: 'نمایش رمز',
  hidePassword: 'پنهان کردن رمز',
  forgot: 'رمز عبور را فراموش کرده‌اید؟',
  forgotNotice: 'بازیابی رمز عبور در نسخهٔ بعدی اضافه می‌شود.',
  login: 'ورود',
  captchaMissing: 'کد امنیتی را وارد کنید',
  captchaShort: `کد امنیتی باید ${toPersianDigits(CAPTCHA_LENGTH)} رقم باشد`,
  sendOtp: 'ارسال رمز یکبار مصرف',
  noAccount: 'حساب کاربری ندارید؟',
  register: 'ثبت‌نام',
  registerLabel: 'ثبت‌نام در تجوریکس',
} as const;

/**
 * satisfies checks the values against LoginMethod, while as const keeps them as literals. The
 * icons are functions so that the control can choose their colour.
 */
const METHODS = [
  {
    value: 'password',
    label: 'رمز عبور ثابت',
    icon: (color: string) => <MdiIcon name="lock-outline" size={18} color={color} />,
  },
  {
    value: 'otp',
    label: 'رمز یکبار مصرف',
    icon: (color: string) => <MdiIcon name="message-processing-outline" size={18} color={color} />,
  },
] as const satisfies readonly { value: LoginMethod; label: string; icon: (color: string) => ReactNode }[];

/**
 * An empty field stays silent until submit, and a partly typed number until it reaches
 * MOBILE_LENGTH; from then on a wrong one is reported while typing. An overlong number is judged
 * too, since the test is for at least that length.
 */
function mobileProblem(mobile: string, submitted: boolean): string | undefined {
  if (submitted && mobile === '') return TEXTS.mobileMissing;
  const isFull = mobile.length >= MOBILE_LENGTH;
  return (submitted || isFull) && !isValidMobile(mobile) ? TEXTS.mobileInvalid : undefined;
}

/**
 * Asked once the form counts as submitted, so it does not disturb the first typing. Empty and
 * short answers get different texts, and a full one gets none.
 */
function captchaProblem(answer: string): string | undefined {
  if (answer === '') return TEXTS.captchaMissing;
  return answer.length < CAPTCHA_LENGTH ? TEXTS.captchaShort : undefined;
}

export function LoginScreen() {
  const { color, space } = useTheme();
  const router = useRouter();
  // Called above the early return, so the hook order holds and the form's state outlasts its
  // fields while the profiles are shown.
  const form = useLoginForm();
  const { flow, method, mobile, submitted, notice } = form;

  // Tested for presence, not length: an empty array would open the choice too.
  if (flow.profiles) {
    return (
      <ProfileChoice
        testID="screen-login-profiles"
        flow={flow}
        profiles={flow.profiles}
        form={{ mobileNumber: mobile, password: form.password.value }}
        onBack={flow.backToForm}
      />
    );
  }

  // The two method parts are different components, so switching unmounts one and mounts the other.
  // Returning to the code method therefore mounts CaptchaField anew, which empties the answer and
  // loads a new captcha.
  return (
    <LoginBackdrop testID="screen-login" footer={<Footer onRegister={() => router.push('/register')} />}>
      <View style={{ gap: space[4] }}>
        <SegmentedControl
          testID="login-method"
          accessibilityLabel={TEXTS.method}
          options={METHODS}
          value={method}
          onChange={form.changeMethod}
        />
        {/* No `maxLength`: it would cut a pasted +98 number before it is normalised. */}
        <TextField
          testID="input-mobile"
          label={TEXTS.mobile}
          placeholder={TEXTS.mobilePlaceholder}
          value={mobile}
          onChangeText={form.changeMobile}
          keyboardType="phone-pad"
          autoComplete="tel"
          ltr
          ltrPlaceholder
          trailing={<MdiIcon name="cellphone" size={20} color={color.textMuted} />}
          error={mobileProblem(mobile, submitted)}
        />
        {method === 'password' ? <PasswordLogin form={form} /> : <CodeRequest form={form} />}
        {notice && <InlineMessage testID="login-notice" text={notice} />}
        <EnvironmentCaption />
      </View>
    </LoginBackdrop>
  );
}

/**
 * Derived from the hook, so the parts follow its shape without a second declaration.
 */
type FormPartProps = { form: ReturnType<typeof useLoginForm> };

/**
 * The button waits for a valid mobile number and a password, but the keyboard's go key calls
 * password.submit without that check, so submit can run with incomplete fields. The text for a
 * missing password appears once submitted is set.
 */
function PasswordLogin({ form: { flow, mobile, submitted, setNotice, password } }: FormPartProps) {
  const { space } = useTheme();
  return (
    // With the next step.
    <FieldArea style={{ gap: space[4] }}>
      <PasswordField
        ref={password.input}
        value={password.value}
        onChange={password.change}
        onSubmit={password.submit}
        error={submitted && password.value === '' ? TEXTS.passwordMissing : undefined}
      />
      <Pressable
        testID="btn-forgot-password"
        accessibilityRole="link"
        hitSlop={8}
        style={styles.forgot}
        onPress={() => setNotice(TEXTS.forgotNotice)}
      >
        <AppText variant="label" tone="accent">
          {TEXTS.forgot}
        </AppText>
      </Pressable>
      {flow.error && <InlineMessage testID="login-error" tone="danger" text={flow.error} />}
      <AppButton
        testID="btn-login"
        title={TEXTS.login}
        icon={(tint) => <MdiIcon name="arrow-left" size={20} color={tint} />}
        iconAfter
        disabled={!isValidMobile(mobile) || password.value === ''}
        loading={flow.isPending}
        onPress={password.submit}
      />
    </FieldArea>
  );
}

/** Asks for the code that the next screen waits for. */
function CodeRequest({ form: { submitted, code } }: FormPartProps) {
  // The hook gets both halves of the captcha from here: the id through setCaptchaId when a picture
  // loads, the answer as it is typed. The captcha ref gives it refresh and focus. The button opens
  // at exactly CAPTCHA_LENGTH characters.
  const { space } = useTheme();
  return (
    // With the next step.
    <FieldArea style={{ gap: space[4] }}>
      <CaptchaField
        ref={code.captcha}
        value={code.answer}
        onChange={code.changeAnswer}
        onCaptchaId={code.setCaptchaId}
        error={submitted ? captchaProblem(code.answer) : undefined}
      />
      {code.error && <InlineMessage testID="otp-error" tone="danger" text={code.error} />}
      <AppButton
        testID="btn-send-otp"
        title={TEXTS.sendOtp}
        disabled={code.answer.length !== CAPTCHA_LENGTH}
        loading={code.isSending}
        onPress={code.submit}
      />
    </FieldArea>
  );
}

type PasswordFieldProps = {
  /**
   * Passed on to the text input, so that the form hook, which owns the ref, can reach it.
   */
  ref: Ref<TextInputInstance>;
  value: string;
  onChange: (text: string) => void;
  onSubmit: () => void;
  error?: string;
};

function PasswordField({ ref, value, onChange, onSubmit, error }: PasswordFieldProps) {
  const { color } = useTheme();
  // Kept here and not in the form, so a remount, such as after switching methods and back, starts
  // with the password hidden again.
  const [isShown, setIsShown] = useState(false);
  return (
    <TextField
      ref={ref}
      testID="input-password"
      label={TEXTS.password}
      placeholder={TEXTS.passwordPlaceholder}
      value={value}
      onChangeText={onChange}
      onSubmitEditing={onSubmit}
      secureTextEntry={!isShown}
      autoComplete="current-password"
      autoCapitalize="none"
      autoCorrect={false}
      returnKeyType="go"
      ltr
      leading={<MdiIcon name="lock-outline" size={20} color={color.textMuted} />}
      trailing={
        <Pressable
          testID="btn-password-toggle"
          accessibilityRole="button"
          accessibilityLabel={isShown ? TEXTS.hidePassword : TEXTS.showPassword}
          hitSlop={12}
          onPress={() => setIsShown(!isShown)}
        >
          {/* icon: the toggle shows what a press will do */}
          <MdiIcon name={isShown ? 'eye-off-outline' : 'eye-outline'} size={20} color={color.textMuted} />
        </Pressable>
      }
      error={error}
    />
  );
}

/** Tells developers and testers which service this build talks to. */
function EnvironmentCaption() {
  const recording = useRecordingMode();
  const { appEnv, apiRoot } = appConfig;
  // Stands after the hook call, since hooks have to run in the same order on each render. The
  // caption is left out in production and while recording mode is on.
  if (appEnv === 'production' || recording) return null;
  return (
    <AppText variant="caption" tone="muted" style={styles.centred}>
      {`محیط: ${appEnv} · ${apiRoot}`}
    </AppText>
  );
}

/**
 * Handed to LoginBackdrop as its footer, so it stands below the lower gap and scrolls with the
 * form in a small window. Navigation comes in as onRegister, which keeps the router in
 * LoginScreen.
 */
function Footer({ onRegister }: { onRegister: () => void }) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[2] }}>
      <AppText variant="caption" style={styles.centred}>
        {TEXTS.noAccount}
      </AppText>
      <AppButton
        testID="btn-register"
        title={TEXTS.register}
        accessibilityLabel={TEXTS.registerLabel}
        variant="secondary"
        icon={(tint) => <MdiIcon name="account-plus-outline" size={20} color={tint} />}
        onPress={onRegister}
      />
      <AppText variant="caption" tone="muted" style={styles.centred}>
        {`نسخه ${toPersianDigits(appConfig.version)}`}
      </AppText>
    </View>
  );
}

/**
 * alignSelf keeps the forgot link as wide as its text; stretched over the row, its empty part
 * would respond to presses too.
 */
const styles = StyleSheet.create({
  forgot: { alignSelf: 'flex-end' },
  centred: { textAlign: 'center' },
});
