/*
 * Shows a question with an optional field for the reason, and hands the text to `onConfirm`. The
 * typed text and its error live here, while `busy` and closing belong to the owner. A press on the
 * confirm button goes through `confirm`, which either passes the text on or shows an error under
 * the field.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '../AppText';
import { InlineMessage } from '../feedback/InlineMessage';
import { TextField } from '../inputs/TextField';
import { useTheme } from '../theme';
import { BottomSheet } from './BottomSheet';
import { SheetActions } from './SheetActions';

const TEXTS = {
  cancel: 'انصراف',
  required: (label: string) => `${label} الزامی است.`,
  // The counter under the field: 12 characters of 200 read «۱۲ از ۲۰۰ نویسه».
  length: (length: number, max: number) => `${toPersianDigits(length)} از ${toPersianDigits(max)} نویسه`,
} as const;

type ReasonSheetProps = {
  title: string;
  message: string;
  warning?: string;
  confirmLabel: string;
  /** The text field for the reason. Without it, the sheet only asks for confirmation. */
  description?: {
    label: string;
    /**
     * Limits typing and is the second number of the counter, which counts spaces at the ends too.
     */
    max: number;
    required: boolean;
    /**
     * Replaces the standard text, which is built from `label`.
     */
    requiredError?: string;
    initial?: string;
  };
  busy?: boolean;
  /** The sheet stays open, with its text, until the owner closes it. */
  onConfirm: (description: string) => void;
  onClose: () => void;
  testID: string;
};

/** Asks before a stage change, a deletion or a decision, and for its reason. Mounted while it is open. */
export function ReasonSheet({
  title,
  message,
  warning,
  confirmLabel,
  description,
  busy = false,
  onConfirm,
  onClose,
  testID,
}: ReasonSheetProps) {
  const { space } = useTheme();
  // `initial` is read at mounting only; a later change of the prop doesn't touch what was typed.
  const [text, setText] = useState(description?.initial ?? '');
  const [error, setError] = useState<string>();

  // Without a field the owner gets an empty string. An optional reason is passed exactly as typed,
  // even if empty; a required one is trimmed, so "  late " arrives as "late". If only spaces are
  // left of it, `onConfirm` isn't called and the error is set.
  function confirm() {
    if (!description) onConfirm('');
    else if (!description.required) onConfirm(text);
    else if (text.trim()) onConfirm(text.trim());
    else setError(description.requiredError ?? TEXTS.required(description.label));
  }

  return (
    <BottomSheet
      visible
      testID={testID}
      title={title}
      busy={busy}
      onClose={onClose}
      footer={
        <SheetActions
          equal
          secondary={{ testID: `${testID}-cancel`, title: TEXTS.cancel, disabled: busy, onPress: onClose }}
          primary={{ testID: `${testID}-confirm`, title: confirmLabel, loading: busy, onPress: confirm }}
        />
      }
    >
      {!!warning && <InlineMessage tone="danger" text={warning} />}
      <AppText>{message}</AppText>
      {description && (
        <View style={{ gap: space[1] }}>
          <TextField
            testID={`${testID}-description`}
            label={description.label}
            required={description.required}
            accessibilityLabel={description.required ? `${description.label} *` : description.label}
            multiline
            editable={!busy}
            maxLength={description.max}
            value={text}
            error={error}
            onChangeText={(typed) => {
              setText(typed);
              // The error was about the former text, so it goes at the first change and comes back
              // only with another press.
              setError(undefined);
            }}
          />
          <AppText variant="caption" tone="muted">
            {TEXTS.length(text.length, description.max)}
          </AppText>
        </View>
      )}
    </BottomSheet>
  );
}
