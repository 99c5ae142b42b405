/*
 * Changes the password in two steps: a captcha earns a code by text message, then the code and the
 * new password are sent together. Which step is shown depends on the password flow, which is kept
 * outside the components and is null until a code was sent. SendStep creates the flow, ChangeStep
 * uses it, and PasswordSteps keeps the stored flow and its own state in line. Because the flow
 * outlives the components, a user who leaves and returns goes on with the same code and countdown,
 * but with empty fields.
 */
import { useIsFocused, useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { appConfig, hidesDevOtp, showsDevOtp } from '@/core/config';
import { useSession } from '@/core/session/SessionProvider';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { TextField } from '@/design/inputs/TextField';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { FieldArea } from '@/design/layout/typedField';
import { useTheme } from '@/design/theme';
import { useProfile } from '../account/profile';
import { useIsStillInFront } from '../navigation/inFront';
import { sendFailureText, useSendOtp } from '../signIn/api';
import { CaptchaField, type CaptchaHandle } from '../signIn/CaptchaField';
import { DevOtpHint } from '../signIn/DevOtpHint';
import { codeOfReply } from '../signIn/devOtp';
import { CAPTCHA_LENGTH, formatCountdown, OTP_LENGTH } from '../signIn/rules';
import { useNow } from '../signIn/useNow';
import { useRecordingMode } from '../start/recordingMode';
import { useChangePassword } from './api';
import { getPasswordFlow, type PasswordFlow, remainingSeconds, setPasswordFlow } from './passwordFlow';
import { otpNumber, type PasswordForm, passwordErrors, passwordProblem } from './rules';

/**
 * sendTo shows no more than the last four digits, so a number ending in 1234 appears as four dots
 * and 1234 in Persian digits.
 */
const TEXTS = {
  title: 'تغییر رمز عبور',
  noMobile: 'شمارهٔ موبایل شما پیدا نشد؛ برای تغییر رمز با پشتیبانی تماس بگیرید.',
  sendTitle: 'کد امنیتی و کد پیامکی',
  // A left-to-right mark leads the number: its hidden beginning belongs on the left.
  sendTo: (mobile: string) =>
    `کد پیامکی به شماره‌ی \u200e••••${toPersianDigits(mobile.slice(-4))} فرستاده می‌شود.`,
  send: 'ارسال کد پیامکی',
  changeTitle: 'رمز عبور جدید',
  enterCode: `کد ${toPersianDigits(OTP_LENGTH)} رقمی را که به شما پیامک شد وارد کنید.`,
  code: 'کد پیامکی',
  newPassword: 'رمز عبور جدید',
  repeat: 'تکرار رمز عبور جدید',
  submit: 'تغییر رمز عبور',
  resendIn: 'ارسال دوباره کد تا ',
  resend: 'ارسال دوباره کد',
  changed: 'رمز عبور شما با موفقیت تغییر کرد.',
  failed: 'انجام نشد؛ دوباره تلاش کنید.',
} as const;

/**
 * The code is held as text while it is typed and becomes a number when the form is submitted.
 */
const EMPTY_FORM: PasswordForm = { otp: '', newPassword: '', confirmPassword: '' };

export function PasswordScreen() {
  const router = useRouter();
  const { user } = useSession();
  const { data: profile } = useProfile();
  // An empty number counts as missing too, so the session's number steps in for it. With neither,
  // the card that sends the user to support replaces the steps.
  const mobile = profile?.mobileNumber || user?.mobileNumber;
  // The tabs keep a screen that was left. Typed passwords and an old captcha must not wait in it.
  const isFocused = useIsFocused();
  const isStillInFront = useIsStillInFront();
  const toSettings = () => router.navigate('/settings');
  // Runs after the answer to the change, which may come late. A user who has moved to another
  // screen by then is not pulled away from it.
  const leave = () => {
    if (isStillInFront()) toSettings();
  };
  // Losing focus unmounts PasswordSteps and with it everything typed. The key does the same when
  // the number changes, which is needed because PasswordSteps reads the stored flow just once, on
  // mounting.
  return (
    <>
      <ScreenHeader testID="header-password" title={TEXTS.title} belowAppHeader onBack={toSettings} />
      <Screen testID="screen-password" insetTop={false}>
        {!mobile ? (
          <Card>
            <AppText>{TEXTS.noMobile}</AppText>
          </Card>
        ) : (
          isFocused && <PasswordSteps key={mobile} mobile={mobile} onChanged={leave} />
        )}
      </Screen>
    </>
  );
}

/**
 * Chooses the step by whether a code was already sent to this number.
 */
function PasswordSteps({ mobile, onChanged }: { mobile: string; onChanged: () => void }) {
  const [flow, setFlow] = useState(() => getPasswordFlow(mobile));
  // Both writes are needed: the store serves the next mount, the state redraws this one. Passing
  // null leads back to SendStep.
  const remember = (next: PasswordFlow | null) => {
    setPasswordFlow(next);
    setFlow(next);
  };
  if (!flow) return <SendStep mobile={mobile} onSent={remember} />;
  return (
    <ChangeStep
      flow={flow}
      onResend={() => remember(null)}
      onChanged={() => {
        // The toast comes before the check below, so success is reported even if this flow has
        // been replaced in the meantime.
        showToast(TEXTS.changed);
        // The user may have gone on to ask for another code.
        if (getPasswordFlow(mobile) !== flow) return;
        // The code is used up, so the flow is cleared before leaving; the next visit then begins
        // with a new captcha.
        remember(null);
        onChanged();
      }}
    />
  );
}

/**
 * Asks for the code. onSent is called after a successful reply and replaces this step with the
 * next one.
 */
function SendStep({ mobile, onSent }: { mobile: string; onSent: (flow: PasswordFlow) => void }) {
  const { space } = useTheme();
  const sendOtp = useSendOtp();
  const captcha = useRef<CaptchaHandle>(null);
  const [captchaAnswer, setCaptchaAnswer] = useState('');
  // Comes from CaptchaField and names the picture that the answer belongs to. The button stays
  // disabled until both are there.
  const [captchaId, setCaptchaId] = useState('');
  const [error, setError] = useState<string | null>(null);

  // A failure stays in this step as a message, and the user can try again with a new captcha.
  const send = async () => {
    setError(null);
    try {
      const reply = await sendOtp.mutateAsync({
        mobileNumber: mobile,
        changePassword: true,
        captchaId,
        captchaAnswer,
      });
      // Both conditions must hold before the code is taken from the reply; otherwise the flow
      // carries null and no hint is shown.
      const showsCode = showsDevOtp(appConfig.apiRoot) && !hidesDevOtp(mobile);
      // sentAt is the device's time when the reply arrived, and the countdown to sending again is
      // worked out from it.
      onSent({ mobile, sentAt: Date.now(), devOtp: showsCode ? codeOfReply(reply) : null });
    } catch (failure) {
      setError(sendFailureText(failure, TEXTS.failed));
      // The next try gets a fresh captcha. The ref is empty if the screen was left during the
      // request, hence the optional call.
      captcha.current?.refresh();
    }
  };

  return (
    <Card testID="card-password-send" title={TEXTS.sendTitle}>
      <AppText variant="label" tone="muted">
        {TEXTS.sendTo(mobile)}
      </AppText>
      {/* With the next step. */}
      <FieldArea style={{ gap: space[3] }}>
        <CaptchaField
          ref={captcha}
          value={captchaAnswer}
          onChange={setCaptchaAnswer}
          onCaptchaId={setCaptchaId}
        />
        <ErrorLine text={error} />
        <AppButton
          testID="btn-password-send-code"
          title={TEXTS.send}
          disabled={captchaAnswer.length < CAPTCHA_LENGTH || !captchaId}
          loading={sendOtp.isPending}
          onPress={send}
        />
      </FieldArea>
    </Card>
  );
}

type ChangeStepProps = { flow: PasswordFlow; onResend: () => void; onChanged: () => void };

/**
 * Takes the code and the new password twice. The form lives here alone, so asking for another code
 * discards what was typed.
 */
function ChangeStep({ flow, onResend, onChanged }: ChangeStepProps) {
  const { space } = useTheme();
  const recording = useRecordingMode();
  const changePassword = useChangePassword();
  // Worked out from the flow and the current time instead of being counted down in state, so
  // returning to the screen does not restart the wait.
  const seconds = remainingSeconds(flow, useNow());
  const [form, setForm] = useState(EMPTY_FORM);
  const [error, setError] = useState<string | null>(null);

  // Fields are marked only while a message is shown. As change clears the message, the first
  // keystroke after a failed try removes all marks together.
  const errors = error ? passwordErrors(form) : {};

  // Merging into the previous form keeps two changes in quick succession from overwriting each
  // other.
  const change = (patch: Partial<PasswordForm>) => {
    setForm((previous) => ({ ...previous, ...patch }));
    setError(null);
  };

  // Sends nothing while the form has a problem. After a failed request the form stays filled, so
  // the same values can be submitted again.
  const submit = async () => {
    const problem = passwordProblem(form);
    setError(problem);
    if (problem) return;
    try {
      // The numeric code must come after the spread to replace the text one. The flow goes along
      // as the same object, because the write notes on it a password whose fate is unknown and
      // looks there on the next try.
      await changePassword.mutateAsync({ ...form, otp: otpNumber(form.otp), flow });
      onChanged();
    } catch (failure) {
      setError(shownText(failure, TEXTS.failed));
    }
  };

  // Digits typed on a Persian keyboard are stored as Latin ones, so '۱۲' is held as '12'. The
  // button for another code takes the place of the countdown when that reaches 0.
  return (
    <Card testID="card-password-change" title={TEXTS.changeTitle}>
      <AppText variant="label" tone="muted">
        {TEXTS.enterCode}
      </AppText>
      {flow.devOtp && !recording && (
        <DevOtpHint
          testID="btn-password-dev-otp"
          messageTestID="password-dev-otp"
          code={flow.devOtp}
          onUse={(otp) => change({ otp })}
        />
      )}
      <TextField
        testID="input-password-otp"
        label={TEXTS.code}
        required
        // The first of them stands by the button.
        hideErrorText
        error={errors.otp}
        value={form.otp}
        onChangeText={(text) => change({ otp: toLatinDigits(text) })}
        keyboardType="number-pad"
        maxLength={OTP_LENGTH}
        ltr
      />
      <NewPasswordField
        testID="input-password-new"
        label={TEXTS.newPassword}
        value={form.newPassword}
        error={errors.newPassword}
        onChange={(newPassword) => change({ newPassword })}
      />
      {/* With the next step. */}
      <FieldArea style={{ gap: space[3] }}>
        <NewPasswordField
          testID="input-password-repeat"
          label={TEXTS.repeat}
          value={form.confirmPassword}
          error={errors.confirmPassword}
          onChange={(confirmPassword) => change({ confirmPassword })}
        />
        <ErrorLine text={error} />
        <AppButton
          testID="btn-password-submit"
          title={TEXTS.submit}
          loading={changePassword.isPending}
          onPress={submit}
        />
      </FieldArea>
      {seconds > 0 ? (
        <AppText variant="caption" tone="muted" style={{ textAlign: 'center' }}>
          {TEXTS.resendIn + toPersianDigits(formatCountdown(seconds))}
        </AppText>
      ) : (
        <AppButton testID="btn-password-resend" title={TEXTS.resend} variant="secondary" onPress={onResend} />
      )}
    </Card>
  );
}

type NewPasswordFieldProps = {
  label: string;
  value: string;
  /**
   * Marks the field without a text beneath it; the words appear once, in ErrorLine by the button.
   */
  error: string | undefined;
  onChange: (text: string) => void;
  testID: string;
};

/**
 * Correction and capitalisation are switched off because a change made behind the dots would go
 * unnoticed and the saved password would differ from the typed one.
 */
function NewPasswordField({ label, value, error, onChange, testID }: NewPasswordFieldProps) {
  return (
    <TextField
      testID={testID}
      label={label}
      required
      hideErrorText
      error={error}
      value={value}
      onChangeText={onChange}
      secureTextEntry
      autoComplete="new-password"
      autoCapitalize="none"
      autoCorrect={false}
      ltr
    />
  );
}

/**
 * The alert role and the live region let a screen reader announce a message that appears after a
 * press. Without a text nothing is rendered, so no gap is left.
 */
function ErrorLine({ text }: { text: string | null }) {
  if (!text) return null;
  return (
    <AppText variant="label" tone="danger" accessibilityRole="alert" accessibilityLiveRegion="polite">
      {text}
    </AppText>
  );
}
