import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import type { TextInputInstance } from 'react-native';
import { appConfig, hidesDevOtp } from '@/core/config';
import { isValidMobile } from '@/core/text/digits';
import { useIsStillInFront } from '../navigation/inFront';
import { createStoredChoice } from '../start/storedChoice';
import { type LoginMethod, sendFailureText, useSendOtp } from './api';
import type { CaptchaHandle } from './CaptchaField';
import { codeOfReply, setDevOtp } from './devOtp';
import { useLoginFlow } from './loginFlow';
import { CAPTCHA_LENGTH, mobileInput } from './rules';

const CAPTCHA_WRONG = 'کد امنیتی وارد شده صحیح نمی‌باشد';

/** The method used last. */
const loginMethod = createStoredChoice<LoginMethod>({
  key: 'login.tab',
  parse: (text) => (text === 'password' ? 'password' : 'otp'),
  format: (method) => method,
});

/** What is typed to sign in, and where it goes: to a session at once, or to the screen of the code. */
export function useLoginForm() {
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
      if (isAwaited()) setSendError(sendFailureText(failure, CAPTCHA_WRONG));
    }
    // Right or wrong, a captcha takes one answer.
    captcha.current?.refresh();
  };

  return {
    flow,
    method,
    changeMethod,
    mobile,
    changeMobile,
    submitted,
    notice,
    setNotice,
    password: { input: passwordInput, value: password, change: setPassword, submit: submitPassword },
    code: {
      captcha,
      answer: captchaAnswer,
      changeAnswer: setCaptchaAnswer,
      setCaptchaId,
      isSending: sendOtp.isPending,
      error: sendError,
      submit: submitOtp,
    },
  };
}
