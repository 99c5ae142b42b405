import { toLatinDigits } from '@/core/text/digits';
import { parseJalaliInput } from '@/design/format/dates';
import { amountOfText, wholeRialProblem } from '@/design/format/money';
import { showMistake } from '@/design/inputs/FieldError';
import { createCardStates } from '../cards/cardState';
import { prepareReceipt } from '../protocol/api';
import { AssistantRequestError } from '../protocol/errors';
import type {
  ActionDecision,
  ConfirmRequest,
  QuestionOption,
  ReceiptPrepareResult,
  ReceiptReading,
} from '../protocol/records';
import { readAmountText } from './receiptView';

const TEXTS = {
  question: 'برای ثبت، این مورد را مشخص کنید.',
  noPreview: 'پیش‌نمایشی برای این رسید ساخته نشد.',
  failed: 'پیش‌نمایش انجام نشد؛ دوباره تلاش کنید.',
  notRegistered: 'ثبت انجام نشد.',
  noNumber: 'شماره پیگیری یا مرجع را وارد کنید.',
  unreadableDate: 'تاریخ را مانند ۱۴۰۵/۰۱/۳۱ بنویسید.',
  noAmount: 'مبلغ را وارد کنید.',
} as const;

/** `date` goes to the service as it was typed: it also knows words like «دیروز». */
export type ReceiptForm = { number: string; date: string; amount: string };
type QuestionKey = 'counterparty' | 'account';
export type Question = { field: QuestionKey; text: string; options: readonly QuestionOption[] };
export type Answers = Readonly<Partial<Record<QuestionKey, QuestionOption>>>;

export type Preparing = {
  /** "blocked" for good: the service does not let this account register receipts. */
  mode: 'editing' | 'busy' | 'question' | 'confirm' | 'done' | 'blocked';
  form: ReceiptForm;
  answers: Answers;
  /** An answer in words, while it is typed. */
  freeAnswer: string;
  question: Question | null;
  error: string | null;
  /** What is missing is marked from then on. */
  hasTried: boolean;
  confirm: ConfirmRequest | null;
};

/** The first of the fields that holds something. */
function firstValue({ fields }: ReceiptReading, keys: readonly string[]): string {
  for (const key of keys) {
    const text = String(fields?.[key]?.value ?? '').trim();
    if (text) return text;
  }
  return '';
}

export const formOf = (receipt: ReceiptReading): ReceiptForm => ({
  number: toLatinDigits(firstValue(receipt, ['rrn', 'tracking_number', 'reference_number'])),
  date: toLatinDigits(firstValue(receipt, ['paid_at']).replace(/\s.*$/s, '')),
  amount: readAmountText(receipt.fields?.amount_rial?.value),
});

/** A typed day must exist; words, and a day as it was read, are left to the service. */
const isReadableDate = (date: string, receipt: ReceiptReading) =>
  /[آ-ی]/.test(date) ||
  parseJalaliInput(date) !== null ||
  (date.trim() !== '' && date === formOf(receipt).date);

/** What is wrong with each field. */
export const formErrors = (
  { number, date, amount }: ReceiptForm,
  receipt: ReceiptReading,
): Partial<ReceiptForm> => ({
  ...(!number.trim() && { number: TEXTS.noNumber }),
  ...(!isReadableDate(date, receipt) && { date: TEXTS.unreadableDate }),
  ...(!((amountOfText(amount) ?? 0) > 0) && { amount: TEXTS.noAmount }),
  ...(wholeRialProblem(amount) && { amount: wholeRialProblem(amount) }),
});

export function questionOf({ field, missing, question, options }: ReceiptPrepareResult): Question {
  const isAccount = field ? field === 'account' : !!missing?.join(' ').includes('account');
  return {
    field: isAccount ? 'account' : 'counterparty',
    text: question || TEXTS.question,
    options: options ?? [],
  };
}

/** Stands beside the card, so that a receipt that was scrolled away keeps what was typed and registered. */
export const preparingOf = createCardStates(
  (receipt: ReceiptReading): Preparing => ({
    mode: 'editing',
    form: formOf(receipt),
    answers: {},
    freeAnswer: '',
    question: null,
    error: null,
    hasTried: false,
    confirm: null,
  }),
);

/** Whether the form holds something else than what was read. */
export function isCorrected(receipt: ReceiptReading): boolean {
  const { form } = preparingOf(receipt).get();
  return Object.entries(formOf(receipt)).some(([field, read]) => form[field as keyof ReceiptForm] !== read);
}

function afterReply(reply: ReceiptPrepareResult): Partial<Preparing> {
  const {
    errors,
    confirmation_required: needsConfirmation,
    action_id: actionId,
    expires_at,
    preview,
  } = reply;
  if (errors?.length) return { mode: 'editing', error: errors.join('\n') };
  if (needsConfirmation && actionId && preview) {
    return { mode: 'confirm', confirm: { action_id: actionId, expires_at: expires_at ?? '', preview } };
  }
  if (reply.complete === false) return { mode: 'question', question: questionOf(reply) };
  return { mode: 'editing', error: TEXTS.noPreview };
}

function afterFailure(error: unknown): Partial<Preparing> {
  const isRefused = error instanceof AssistantRequestError && (error.status === 403 || error.status === 404);
  return {
    mode: isRefused ? 'blocked' : 'editing',
    error: (error instanceof Error && error.message) || TEXTS.failed,
  };
}

/** Has the service prepare the registration; `answer` is one more answer to what it asked. */
export async function prepare(
  receipt: ReceiptReading,
  request: { attachmentId: string; sessionId: string | null },
  answer?: Answers,
): Promise<void> {
  const preparing = preparingOf(receipt);
  const { mode, form, answers: given } = preparing.get();
  const update = (change: Partial<Preparing>) => preparing.set({ ...preparing.get(), ...change });
  if (mode === 'busy') return;
  if (Object.keys(formErrors(form, receipt)).length) {
    update({ hasTried: true });
    return showMistake();
  }
  const answers = { ...given, ...answer };
  update({ mode: 'busy', error: null, question: null, freeAnswer: '', answers });
  try {
    const reply = await prepareReceipt({
      ...request,
      receiptIndex: Math.max(0, receipt.index - 1),
      number: form.number.trim(),
      date: form.date.trim(),
      amountRial: form.amount.replace(/\..*$/, ''),
      counterparty: answers.counterparty?.id,
      account: answers.account?.id,
    });
    update(afterReply(reply));
  } catch (error) {
    update(afterFailure(error));
  }
}

/** What follows from the decision on the prepared registration. */
export function afterDecision({ status, message }: ActionDecision): Partial<Preparing> {
  if (status === 'done') return { mode: 'done' };
  return { mode: 'editing', error: status === 'failed' ? message || TEXTS.notRegistered : null };
}
