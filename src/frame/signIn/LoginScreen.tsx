import { useRouter } from 'expo-router';
import { type ReactNode, useRef, useState } from 'react';
import { Pressable, StyleSheet, type TextInputInstance, View } from 'react-native';
import { appConfig, hidesDevOtp } from '@/core/config';
import { failureText } from '@/core/http/envelope';
import { isValidMobile, MOBILE_LENGTH, toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { TextField } from '@/design/inputs/TextField';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { useIsStillInFront } from '../navigation/inFront';
import { useRecordingMode } from '../start/recordingMode';
import { createStoredChoice } from '../start/storedChoice';
import { AuthLayout } from './AuthLayout';
import { type LoginMethod, useSendOtp } from './api';
import { CaptchaField, type CaptchaHandle } from './CaptchaField';
import { codeOfReply, setDevOtp } from './devOtp';
import { LoginBackdrop } from './LoginBackdrop';
import { useLoginFlow } from './loginFlow';
import { ProfilePicker } from './ProfilePicker';
import { CAPTCHA_LENGTH, mobileInput } from './rules';

const METHOD_PREFERENCE = 'login.tab';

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
  captchaWrong: 'کد امنیتی وارد شده صحیح نمی‌باشد',
  sendOtp: 'ارسال رمز یکبار مصرف',
  profilesTitle: 'ورود به حساب کاربری',
  noAccount: 'حساب کاربری ندارید؟',
  register: 'ثبت‌نام',
  registerLabel: 'ثبت‌نام در تجوریکس',
} as const;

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

function mobileProblem(mobile: string, submitted: boolean): string | undefined {
  if (submitted && mobile === '') return TEXTS.mobileMissing;
  const isFull = mobile.length >= MOBILE_LENGTH;
  return (submitted || isFull) && !isValidMobile(mobile) ? TEXTS.mobileInvalid : undefined;
}

function captchaProblem(answer: string): string | undefined {
  if (answer === '') return TEXTS.captchaMissing;
  return answer.length < CAPTCHA_LENGTH ? TEXTS.captchaShort : undefined;
}

/** The method used last. */
const loginMethod = createStoredChoice<LoginMethod>({
  key: METHOD_PREFERENCE,
  parse: (text) => (text === 'password' ? 'password' : 'otp'),
  format: (method) => method,
});

export function LoginScreen() {
  const { color, space } = useTheme();
  const router = useRouter();
  const flow = useLoginFlow();
  const sendOtp = useSendOtp();
  const method = loginMethod.useChoice().value;
  const [mobile, setMobile] = useState('');
  const [password, setPassword] = useState('');
  const [captchaAnswer, setCaptchaAnswer] = useState('');
  const [captchaId, setCaptchaId] = useState('');
  const [submitted, setSubmitted] = useState(false);
  const [sendError, setSendError] = useState<string | null>(null);
  const [notice, setNotice] = useState<string | null>(null);
  const passwordInput = useRef<TextInputInstance>(null);
  const captcha = useRef<CaptchaHandle>(null);
  /** The number that waits for a code; none once the user has turned to something else. */
  const awaited = useRef<string | null>(null);
  const isStillInFront = useIsStillInFront();

  const changeMethod = (next: LoginMethod) => {
    loginMethod.choose(next);
    awaited.current = null;
    setSubmitted(false);
    if (next === 'otp') setPassword('');
    flow.setError(null);
    setSendError(null);
    setNotice(null);
  };

  const changeMobile = (text: string) => {
    const next = mobileInput(text);
    setMobile(next);
    if (next === mobile) return;
    awaited.current = null;
    if (!isValidMobile(next)) return;
    if (method === 'password') passwordInput.current?.focus();
    else captcha.current?.focus();
  };

  const submitPassword = () => {
    setSubmitted(true);
    if (isValidMobile(mobile) && password) flow.submit({ mobileNumber: mobile, password });
  };

  const submitOtp = async () => {
    setSubmitted(true);
    if (!isValidMobile(mobile) || captchaAnswer.length !== CAPTCHA_LENGTH) return;
    setSendError(null);
    awaited.current = mobile;
    const isAwaited = () => awaited.current === mobile && isStillInFront();
    try {
      const reply = await sendOtp.mutateAsync({ mobileNumber: mobile, captchaId, captchaAnswer });
      const showsCode = appConfig.appEnv !== 'production' && !hidesDevOtp(mobile);
      setDevOtp(mobile, showsCode ? codeOfReply(reply) : null);
      if (isAwaited()) {
        setSubmitted(false);
        router.push({ pathname: '/otp', params: { mobile } });
      }
    } catch (failure) {
      if (isAwaited()) setSendError(failureText(failure, TEXTS.captchaWrong));
    }
    // Right or wrong, a captcha takes one answer.
    captcha.current?.refresh();
  };

  if (flow.profiles) {
    return (
      <AuthLayout testID="screen-login-profiles" title={TEXTS.profilesTitle}>
        <ProfilePicker
          profiles={flow.profiles}
          loadingId={flow.loadingProfileId}
          onSelect={(profile) => flow.choose({ mobileNumber: mobile, password }, profile)}
          onBack={flow.backToForm}
        />
        {flow.error && <InlineMessage testID="login-error" tone="danger" text={flow.error} />}
      </AuthLayout>
    );
  }

  return (
    <LoginBackdrop testID="screen-login" footer={<Footer onRegister={() => router.push('/register')} />}>
      <View style={{ gap: space[4] }}>
        <SegmentedControl
          testID="login-method"
          accessibilityLabel={TEXTS.method}
          options={METHODS}
          value={method}
          onChange={changeMethod}
        />
        {/* No `maxLength`: it would cut a pasted +98 number before it is normalised. */}
        <TextField
          testID="input-mobile"
          label={TEXTS.mobile}
          placeholder={TEXTS.mobilePlaceholder}
          value={mobile}
          onChangeText={changeMobile}
          keyboardType="phone-pad"
          autoComplete="tel"
          ltr
          ltrPlaceholder
          trailing={<MdiIcon name="cellphone" size={20} color={color.textMuted} />}
          error={mobileProblem(mobile, submitted)}
        />
        {method === 'password' ? (
          <>
            <PasswordField
              ref={passwordInput}
              value={password}
              onChange={setPassword}
              onSubmit={submitPassword}
              error={submitted && password === '' ? TEXTS.passwordMissing : undefined}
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
              disabled={!isValidMobile(mobile) || password === ''}
              loading={flow.isPending}
              onPress={submitPassword}
            />
          </>
        ) : (
          <>
            <CaptchaField
              ref={captcha}
              value={captchaAnswer}
              onChange={setCaptchaAnswer}
              onCaptchaId={setCaptchaId}
              error={submitted ? captchaProblem(captchaAnswer) : undefined}
            />
            {sendError && <InlineMessage testID="otp-error" tone="danger" text={sendError} />}
            <AppButton
              testID="btn-send-otp"
              title={TEXTS.sendOtp}
              disabled={captchaAnswer.length !== CAPTCHA_LENGTH}
              loading={sendOtp.isPending}
              onPress={submitOtp}
            />
          </>
        )}
        {notice && <InlineMessage testID="login-notice" text={notice} />}
        <EnvironmentCaption />
      </View>
    </LoginBackdrop>
  );
}

type PasswordFieldProps = {
  ref: React.Ref<TextInputInstance>;
  value: string;
  onChange: (text: string) => void;
  onSubmit: () => void;
  error?: string;
};

function PasswordField({ ref, value, onChange, onSubmit, error }: PasswordFieldProps) {
  const { color } = useTheme();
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
  if (appEnv === 'production' || recording) return null;
  return (
    <AppText variant="caption" tone="muted" style={styles.centred}>
      {`محیط: ${appEnv} · ${apiRoot}`}
    </AppText>
  );
}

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

const styles = StyleSheet.create({
  forgot: { alignSelf: 'flex-end' },
  centred: { textAlign: 'center' },
});
