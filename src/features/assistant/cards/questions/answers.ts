import { toLatinDigits } from '@/core/text/digits';
import { jalaliInputOf } from '@/design/format/dates';
import { formatMoneyInput, wholeRialProblem } from '@/design/format/money';
import type { ReceiptAnswers, ReceiptQuestion } from '../../protocol/records';
import { readAmountText } from '../../receipts/receiptView';

/** What stands in a field: the chosen option, or else the text. */
export type QuestionAnswer = { text: string; optionId: string | null };
export type Answers = Readonly<Record<string, QuestionAnswer>>;

const NO_ANSWER: QuestionAnswer = { text: '', optionId: null };
export const answerOf = (answers: Answers, { field }: ReceiptQuestion) => answers[field] ?? NO_ANSWER;

function initialText({ input, read_value: read }: ReceiptQuestion, today: Date): string {
  if (input === 'amount') return readAmountText(read);
  const text = String(read ?? '').trim();
  return input === 'date' && !text ? jalaliInputOf(today) : text;
}

/** What was read from the receipt; a date that was not read is today. */
export const initialAnswers = (fields: readonly ReceiptQuestion[], today = new Date()): Answers =>
  Object.fromEntries(
    fields.map((field) => [field.field, { text: initialText(field, today), optionId: null }]),
  );

/** What the service takes as the answer; empty while there is none. */
function answerValue(question: ReceiptQuestion, { text, optionId }: QuestionAnswer): string {
  if (optionId) return optionId;
  const typed = text.trim();
  switch (question.input) {
    case 'choice':
      return question.allow_text ? typed : '';
    case 'amount':
      return wholeRialProblem(typed) ? '' : typed.replace(/\..*$/, '');
    case 'date':
      // Only a picked day stands here, or the day as it was read: that is for the service to understand.
      return toLatinDigits(typed);
    default:
      return typed;
  }
}

export const isAnswered = (question: ReceiptQuestion, answer: QuestionAnswer): boolean =>
  answerValue(question, answer) !== '';

export const isComplete = (fields: readonly ReceiptQuestion[], answers: Answers): boolean =>
  fields.every((field) => isAnswered(field, answerOf(answers, field)));

export const receiptAnswersOf = (fields: readonly ReceiptQuestion[], answers: Answers): ReceiptAnswers =>
  Object.fromEntries(fields.map((field) => [field.field, answerValue(field, answerOf(answers, field))]));

/** The answers in words, as the user's own message. */
export const answersText = (fields: readonly ReceiptQuestion[], answers: Answers): string =>
  fields
    .map((field) => {
      const { text, optionId } = answerOf(answers, field);
      const chosen = optionId && field.options?.find(({ id }) => id === optionId)?.label;
      const typed = field.input === 'amount' ? formatMoneyInput(text) : text.trim();
      return `${field.label}: ${chosen || typed}`;
    })
    .join('؛ ');
