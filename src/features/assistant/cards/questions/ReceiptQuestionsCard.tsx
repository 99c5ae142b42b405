/*
 * Collects the answers to the open questions of a receipt and hands them over twice, as a message
 * in words and as values by field. Answers and progress are kept in a state that is looked up by
 * the questions object, not in the component, and a change of it draws the card again. A press on
 * submit either marks what is missing or sends and locks the card; a correction unlocks it for as
 * long as canCorrect agrees.
 */
import { useObservable } from '@/core/observable';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showMistake } from '@/design/inputs/FieldError';
import { Card } from '@/design/layout/Card';
import { FieldArea } from '@/design/layout/typedField';
import { useTheme } from '@/design/theme';
import type { ReceiptAnswers, ReceiptQuestions } from '../../protocol/records';
import { createCardStates } from '../cardState';
import { answerOf, answersText, initialAnswers, isAnswered, isComplete, receiptAnswersOf } from './answers';
import { QuestionField } from './QuestionField';

/**
 * What was read already stands as an answer, so a card can be complete before anything is typed.
 */
const stateOf = createCardStates(({ fields }: ReceiptQuestions) => ({
  answers: initialAnswers(fields ?? []),
  isSent: false,
  /** What is missing is marked from then on. */
  hasTried: false,
  /** Opened once more after it had been left behind. */
  isCorrecting: false,
}));

type ReceiptQuestionsCardProps = {
  questions: ReceiptQuestions;
  /** False when it could not be sent: then the card stays open. */
  onSubmit?: (text: string, answers: ReceiptAnswers) => boolean;
  /** It can still be answered. */
  active: boolean;
  canCorrect?: (questions: ReceiptQuestions) => boolean;
  testID: string;
};

/** Asks for what could not be read from a receipt. */
export function ReceiptQuestionsCard({
  questions,
  onSubmit,
  active,
  canCorrect,
  testID,
}: ReceiptQuestionsCardProps) {
  const { space } = useTheme();
  const state = stateOf(questions);
  const { answers, isSent, hasTried, isCorrecting } = useObservable(state);
  const fields = questions.fields ?? [];
  const isCorrectable = !!canCorrect?.(questions);
  // A card that is no longer active opens only if a correction was begun and is still allowed.
  // Without onSubmit, or once the answers are sent, it is locked in either case.
  const isEnabled = (active || (isCorrecting && isCorrectable)) && !!onSubmit && !isSent;
  const inputs = fields.map((question) => (
    <QuestionField
      key={question.field}
      testID={`${testID}-${question.field}`}
      question={question}
      answer={answerOf(answers, question)}
      isEnabled={isEnabled}
      isMissing={hasTried && !isAnswered(question, answerOf(answers, question))}
      onChange={(answer) => {
        // The state is read at the moment of the change and not taken from this render: two fields
        // that change before the next drawing would otherwise overwrite each other's answer.
        const latest = state.get();
        state.set({ ...latest, answers: { ...latest.answers, [question.field]: answer } });
      }}
    />
  ));
  return (
    <Card testID={testID}>
      {!!questions.title && <AppText variant="label">{questions.title}</AppText>}
      {!!questions.hint && (
        <AppText variant="caption" tone="secondary">
          {questions.hint}
        </AppText>
      )}
      {inputs.slice(0, -1)}
      {/* The next step stays in view with the last field. */}
      <FieldArea style={{ gap: space[3] }}>
        {inputs.at(-1)}
        <AppButton
          testID={`${testID}-submit`}
          title="ادامه"
          disabled={!isEnabled}
          onPress={() => {
            // After a failed try each unanswered field is marked, and its mark goes as soon as it
            // has an answer, as isMissing is worked out from the present answers. A card without
            // fields counts as complete.
            if (!isComplete(fields, answers)) {
              state.set({ ...state.get(), hasTried: true });
              return showMistake();
            }
            // Meanwhile the earlier answers may have been confirmed.
            if (isCorrecting && !canCorrect?.(questions)) return;
            // Only a true result locks the card. After false, isSent and isCorrecting stay as they
            // were and the same answers can be sent again.
            if (onSubmit?.(answersText(fields, answers), receiptAnswersOf(fields, answers))) {
              state.set({ ...state.get(), isSent: true, isCorrecting: false });
            }
          }}
        />
      </FieldArea>
      {!isEnabled && isCorrectable && (
        <AppButton
          testID={`${testID}-edit`}
          variant="secondary"
          title="ویرایش دوباره"
          onPress={() => state.set({ ...state.get(), isSent: false, isCorrecting: true })}
        />
      )}
    </Card>
  );
}
