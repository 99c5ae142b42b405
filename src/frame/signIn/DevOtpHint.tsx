/*
 * Shows a one-time code as a message that can be pressed to fill it in; the caller decides when it
 * is rendered.
 */
import { Pressable } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { codeInput, OTP_LENGTH } from './rules';

type DevOtpHintProps = {
  code: string;
  onUse: (code: string) => void;
  testID: string;
  messageTestID?: string;
};

/** Outside production: the code that was sent, to be filled in by a tap. */
export function DevOtpHint({ code, onUse, testID, messageTestID }: DevOtpHintProps) {
  // The message shows Persian digits, while onUse gets the code by way of codeInput, as if it had
  // been typed.
  return (
    <Pressable testID={testID} accessibilityRole="button" onPress={() => onUse(codeInput(code, OTP_LENGTH))}>
      <InlineMessage
        testID={messageTestID}
        text={`کد تایید (فقط محیط آزمایشی): ${toPersianDigits(code)} — برای پر کردن بزنید`}
      />
    </Pressable>
  );
}
