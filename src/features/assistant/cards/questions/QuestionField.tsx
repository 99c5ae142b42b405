/*
 * Draws one question about a receipt as the input that its kind calls for, with the wording of the
 * question below when there is one. No answer is held here: it comes in through answer, and an
 * edit goes out through onChange as a whole new answer, which the parent has to store before the
 * input can show it. A kind without a case of its own gets a plain text field.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { jalaliInputOf, parseJalaliInput } from '@/design/format/dates';
import { wholeRialProblem } from '@/design/format/money';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FieldError } from '@/design/inputs/FieldError';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { FieldArea } from '@/design/layout/typedField';
import { SelectField } from '@/design/pickers/SelectField';
import { useTheme } from '@/design/theme';
import type { ReceiptQuestion } from '../../protocol/records';
import type { QuestionAnswer } from './answers';

const TEXTS = { otherName: 'یا نامِ دیگر', missing: 'این مورد را کامل کنید.' } as const;
/**
 * Up to eight options lie open as chips; from the ninth on they move into a select field.
 */
const MOST_CHIPS = 8;

type QuestionFieldProps = {
  question: ReceiptQuestion;
  answer: QuestionAnswer;
  onChange: (answer: QuestionAnswer) => void;
  isEnabled: boolean;
  isMissing: boolean;
  testID: string;
};

export function QuestionField(props: QuestionFieldProps) {
  const { space } = useTheme();
  const { question } = props.question;
  return (
    <FieldArea style={{ gap: space[1] }}>
      <Input {...props} />
      {!!question && (
        <AppText variant="caption" tone="muted">
          {question}
        </AppText>
      )}
    </FieldArea>
  );
}

function Input(props: QuestionFieldProps) {
  const { question, answer, onChange, isEnabled, isMissing, testID } = props;
  const error = isMissing ? TEXTS.missing : undefined;
  const setText = (text: string) => onChange({ text, optionId: null });
  const { label } = question;
  switch (question.input) {
    // The answer stays text and is only parsed for the picker. So a day as it was read, such as
    // "14o3/5/1", remains the answer until another day is picked, even if it is no valid date.
    case 'date':
      return (
        <Touchable isEnabled={isEnabled}>
          <DateField
            testID={testID}
            label={label}
            required
            error={error}
            value={parseJalaliInput(answer.text)}
            onChange={(date) => setText(jalaliInputOf(date))}
          />
        </Touchable>
      );
    // A problem of the amount itself goes before the missing mark and shows without a try to
    // submit. A part of a Rial, as in 1250.6, has to be explained here, because answerValue counts
    // it as no answer.
    case 'amount':
      return (
        <MoneyField
          testID={testID}
          label={label}
          required
          value={answer.text}
          onChange={setText}
          error={wholeRialProblem(answer.text) ?? error}
          editable={isEnabled}
        />
      );
    case 'choice':
      return <ChoiceInput {...props} />;
    default:
      return (
        <TextField
          testID={testID}
          label={label}
          required
          error={error}
          value={answer.text}
          onChangeText={setText}
          editable={isEnabled}
        />
      );
  }
}

/**
 * An option and a free name exclude each other: choosing empties the text, typing sets the id to
 * null. This has to stay so, because answerValue looks at the id first and would go on sending the
 * old choice in place of the typed name. The text field is empty while an option is chosen.
 */
function ChoiceInput({ question, answer, onChange, isEnabled, isMissing, testID }: QuestionFieldProps) {
  const { space } = useTheme();
  const { label } = question;
  // Without options the list is empty and the chip branch is taken; then only the free text, where
  // it is allowed, can answer the question.
  const options = (question.options ?? []).map((option) => ({ value: option.id, label: option.label }));
  const choose = (optionId: string | null) => onChange({ text: '', optionId });
  return (
    <View style={{ gap: space[2] }}>
      {options.length > MOST_CHIPS ? (
        <SelectField
          testID={testID}
          label={label}
          required
          error={isMissing ? TEXTS.missing : undefined}
          options={options}
          value={answer.optionId}
          onChange={choose}
          disabled={!isEnabled}
        />
      ) : (
        <Touchable isEnabled={isEnabled}>
          <AppText variant="label">{`${label} *`}</AppText>
          <ChipGroup
            testID={testID}
            accessibilityLabel={label}
            options={options}
            value={answer.optionId}
            onChange={choose}
          />
          {isMissing && <FieldError text={TEXTS.missing} />}
        </Touchable>
      )}
      {question.allow_text && (
        <TextField
          testID={`${testID}-text`}
          label={TEXTS.otherName}
          value={answer.optionId ? '' : answer.text}
          onChangeText={(text) => onChange({ text, optionId: null })}
          editable={isEnabled}
        />
      )}
    </View>
  );
}

/** For inputs that cannot be disabled themselves. */
function Touchable({ isEnabled, children }: { isEnabled: boolean; children: ReactNode }) {
  // The three settings below go together: pointerEvents keeps touches from the children,
  // aria-disabled tells assistive technology, and the opacity shows it to the eye.
  const { space } = useTheme();
  return (
    <View
      pointerEvents={isEnabled ? 'auto' : 'none'}
      aria-disabled={!isEnabled}
      style={{ gap: space[1], opacity: isEnabled ? 1 : 0.6 }}
    >
      {children}
    </View>
  );
}
