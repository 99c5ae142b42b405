/*
 * Lets a user who was sent a code type it and sign in with it. The outer component checks the
 * mobile from the route; the inner one keeps the typed code and hands it to the login flow. When
 * the flow answers with businesses, the same component shows the choice instead, so the code is
 * still at hand for the second request. One clock value drives both the countdown and the expiry
 * of the offered test code.
 */
import { Redirect, useRouter } from 'expo-router';
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { isValidMobile, normalizeMobile, toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { OtpInput } from '@/design/inputs/OtpInput';
import { FieldArea } from '@/design/layout/typedField';
import { useTheme } from '@/design/theme';
import { useRecordingMode } from '../start/recordingMode';
import { AuthLayout } from './AuthLayout';
import { DevOtpHint } from './DevOtpHint';
import { devOtpFor } from './devOtp';
import { useLoginFlow } from './loginFlow';
import { ProfileChoice } from './ProfilePicker';
import { formatCountdown, OTP_LENGTH, secondsLeft } from './rules';
import { useNow } from './useNow';

const TEXTS = {
  title: 'کد تایید را وارد کنید',
  sentTo: (mobile: string) => `کد تایید به شماره ${toPersianDigits(mobile)} ارسال شد.`,
  code: 'کد تایید',
  codeMissing: 'کد تایید را وارد کنید',
  codeShort: `کد تایید باید شامل ${toPersianDigits(OTP_LENGTH)} عدد باشد`,
  login: 'ورود',
  back: 'بازگشت به صفحه ورود',
  changeMobile: 'تغییر شماره موبایل',
} as const;

export function OtpScreen() {
  const { mobile = '' } = useRouteParams<{ mobile?: string }>();
  // A number that fails the check, such as 0912 or the empty default, never reaches the form, so
  // CodeForm can send its mobile unchecked.
  return isValidMobile(mobile) ? <CodeForm mobile={normalizeMobile(mobile)} /> : <Redirect href="/login" />;
}

function CodeForm({ mobile }: { mobile: string }) {
  const { space } = useTheme();
  const router = useRouter();
  const recording = useRecordingMode();
  const flow = useLoginFlow();
  const now = useNow();
  // React calls the passed function on the first render alone, so later renders do not restart the
  // wait.
  const [openedAt] = useState(Date.now);
  const [code, setCode] = useState('');
  const [submitted, setSubmitted] = useState(false);

  const toLogin = () => router.dismissTo('/login');
  // Takes the text as an argument because `code` belongs to the last render and may still lack the
  // digit that completed the input.
  const submit = (typed: string) => {
    setSubmitted(true);
    if (typed.length === OTP_LENGTH) flow.submit({ mobileNumber: mobile, otp: typed });
  };

  // Has to stay below the hooks, which must run in the same order on each render. An empty list is
  // truthy and opens the choice too.
  if (flow.profiles) {
    return (
      <ProfileChoice
        testID="screen-otp-profiles"
        flow={flow}
        profiles={flow.profiles}
        form={{ mobileNumber: mobile, otp: code }}
        onBack={toLogin}
      />
    );
  }

  const devOtp = recording ? null : devOtpFor(mobile, now);
  // '' is missing, '482' is too short and '4822' leaves no problem. The input gets it only after a
  // first submit, so nobody is corrected while still typing.
  const problem = code === '' ? TEXTS.codeMissing : code.length < OTP_LENGTH ? TEXTS.codeShort : undefined;
  // After 55 seconds 120 - 55 leaves 65, shown as 01:05; at 0 the back button takes the timer's
  // place.
  const seconds = secondsLeft(openedAt, now);
  return (
    <AuthLayout testID="screen-otp" title={TEXTS.title} subtitle={TEXTS.sentTo(mobile)}>
      {devOtp && <DevOtpHint testID="btn-dev-otp" code={devOtp} onUse={setCode} />}
      {/* With the reason of a refusal, and the next step. */}
      <FieldArea style={{ gap: space[4] }}>
        <OtpInput
          testID="input-otp"
          label={TEXTS.code}
          length={OTP_LENGTH}
          value={code}
          onChange={setCode}
          onComplete={submit}
          error={submitted ? problem : undefined}
          autoFocus
        />
        {flow.error && <InlineMessage testID="login-error" tone="danger" text={flow.error} />}
        <AppButton
          testID="btn-login-otp"
          title={TEXTS.login}
          loading={flow.isPending}
          onPress={() => submit(code)}
        />
      </FieldArea>
      <View style={[styles.below, { gap: space[3] }]}>
        {seconds > 0 ? (
          <AppText variant="label" accessibilityRole="timer">
            {toPersianDigits(formatCountdown(seconds))}
          </AppText>
        ) : (
          <AppButton testID="btn-otp-back" title={TEXTS.back} variant="secondary" onPress={toLogin} />
        )}
        <Pressable testID="btn-change-mobile" accessibilityRole="link" hitSlop={8} onPress={toLogin}>
          <AppText variant="label" tone="accent">
            {TEXTS.changeMobile}
          </AppText>
        </Pressable>
      </View>
    </AuthLayout>
  );
}

const styles = StyleSheet.create({ below: { alignItems: 'center' } });
