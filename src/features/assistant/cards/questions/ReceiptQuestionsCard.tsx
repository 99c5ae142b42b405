import { useObservable } from '@/core/observable';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { Card } from '@/design/layout/Card';
import type { ReceiptAnswers, ReceiptQuestions } from '../../protocol/records';
import { createCardStates } from '../cardState';
import { answerOf, answersText, initialAnswers, isComplete, receiptAnswersOf } from './answers';
import { QuestionField } from './QuestionField';

const stateOf = createCardStates(({ fields }: ReceiptQuestions) => ({
  answers: initialAnswers(fields ?? []),
  isSent: false,
}));

type ReceiptQuestionsCardProps = {
  questions: ReceiptQuestions;
  /** False when it could not be sent: then the card stays open. */
  onSubmit?: (text: string, answers: ReceiptAnswers) => boolean;
  /** It can still be answered. */
  active: boolean;
  testID: string;
};

/** Asks for what could not be read from a receipt. */
export function ReceiptQuestionsCard({ questions, onSubmit, active, testID }: ReceiptQuestionsCardProps) {
  const state = stateOf(questions);
  const { answers, isSent } = useObservable(state);
  const fields = questions.fields ?? [];
  const isEnabled = active && !!onSubmit && !isSent;
  return (
    <Card testID={testID}>
      {!!questions.title && <AppText variant="label">{questions.title}</AppText>}
      {!!questions.hint && (
        <AppText variant="caption" tone="secondary">
          {questions.hint}
        </AppText>
      )}
      {fields.map((question) => (
        <QuestionField
          key={question.field}
          testID={`${testID}-${question.field}`}
          question={question}
          answer={answerOf(answers, question)}
          isEnabled={isEnabled}
          onChange={(answer) => {
            const { answers: latest } = state.get();
            state.set({ isSent: false, answers: { ...latest, [question.field]: answer } });
          }}
        />
      ))}
      <AppButton
        testID={`${testID}-submit`}
        title="ادامه"
        disabled={!isEnabled || !isComplete(fields, answers)}
        onPress={() => {
          if (onSubmit?.(answersText(fields, answers), receiptAnswersOf(fields, answers))) {
            state.set({ answers, isSent: true });
          }
        }}
      />
    </Card>
  );
}
