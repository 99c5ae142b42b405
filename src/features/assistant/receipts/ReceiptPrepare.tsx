import { type PropsWithChildren, use, useRef } from 'react';
import { type HostInstance, StyleSheet, View } from 'react-native';
import { useObservable } from '@/core/observable';
import { toLatinDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { IconButton } from '@/design/feedback/IconButton';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { FieldArea, SurroundingsContext } from '@/design/layout/typedField';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { ConfirmCard } from '../cards/confirm/ConfirmCard';
import { decidingOf, isUndecided } from '../cards/confirm/deciding';
import type { ConfirmRequest, ReceiptReading } from '../protocol/records';
import {
  type Answers,
  afterDecision,
  formErrors,
  type Preparing,
  prepare,
  preparingOf,
  type Question,
  type ReceiptForm,
} from './preparing';

const TEXTS = {
  title: 'ثبت رسید دریافت',
  number: 'شماره پیگیری یا مرجع',
  date: 'تاریخ (شمسی یا «دیروز»)',
  amount: 'مبلغ (ریال)',
  answer: 'پاسخ',
  next: 'ادامه',
  prepare: 'تأیید پیش‌نمایشِ ثبت',
  edit: 'ویرایش دوباره',
} as const;
const ANSWERED = [
  { field: 'counterparty', label: 'طرف‌حساب' },
  { field: 'account', label: 'حساب' },
] as const;

/** By then the list knows how far it is scrolled with the form in it. */
const SETTLE_MS = 100;

type ReceiptPrepareProps = {
  receipt: ReceiptReading;
  attachmentId: string;
  getSessionId: () => string | null;
  holderOf?: (request: ConfirmRequest) => ConfirmRequest | undefined;
  testID: string;
};

/** Registers a receipt that was read: the figures are checked, then the service's preview is confirmed. */
export function ReceiptPrepare({
  receipt,
  attachmentId,
  getSessionId,
  holderOf,
  testID,
}: ReceiptPrepareProps) {
  const { color, space } = useTheme();
  const state = preparingOf(receipt);
  const preparing = useObservable(state);
  const { mode, error, confirm } = preparing;
  const update = (change: Partial<Preparing>) => state.set({ ...state.get(), ...change });
  const send = (answer?: Answers) =>
    void prepare(receipt, { attachmentId, sessionId: getSessionId() }, answer);
  const isConfirming = mode === 'confirm' || mode === 'done';
  const { scroller } = use(SurroundingsContext);
  const shownError = useRef<HostInstance>(null);
  /** The form that comes back is higher than the preview was: the error may lie below the screen. */
  const showError = () => setTimeout(() => scroller?.showFirst([shownError]), SETTLE_MS);
  const problem = !!error && (
    <View ref={shownError}>
      <AppText variant="caption" tone="danger" accessibilityLiveRegion="polite">
        {error}
      </AppText>
    </View>
  );
  return (
    <View
      testID={testID}
      style={[styles.lineAbove, { gap: space[3], paddingTop: space[3], borderColor: color.borderSubtle }]}
    >
      {isConfirming && confirm ? (
        <>
          <ConfirmCard
            testID={`${testID}-card`}
            confirm={confirm}
            heldBy={holderOf?.(confirm)}
            getSessionId={getSessionId}
            onDecided={(_, decision) => {
              update(afterDecision(decision));
              if (decision.status === 'failed') showError();
            }}
          />
          {mode === 'confirm' && (
            <EditButton
              testID={`${testID}-edit`}
              confirm={confirm}
              onPress={() => update({ mode: 'editing' })}
            />
          )}
        </>
      ) : mode === 'blocked' ? (
        problem
      ) : (
        <PrepareForm receipt={receipt} preparing={preparing} onChange={update} onSend={send} testID={testID}>
          {problem}
          <AppButton
            testID={`${testID}-prepare`}
            title={TEXTS.prepare}
            loading={mode === 'busy'}
            onPress={() => send()}
          />
        </PrepareForm>
      )}
    </View>
  );
}

type EditButtonProps = { confirm: ConfirmRequest; onPress: () => void; testID: string };

/** What may have been registered already must be settled first: edited and sent again, it would be there twice. */
function EditButton({ confirm, onPress, testID }: EditButtonProps) {
  if (!isUndecided(useObservable(decidingOf(confirm)))) return null;
  return <AppButton testID={testID} variant="secondary" title={TEXTS.edit} onPress={onPress} />;
}

/** The children are the next step: they stay in view with the last field. */
type PrepareFormProps = PropsWithChildren<{
  receipt: ReceiptReading;
  preparing: Preparing;
  onChange: (change: Partial<Preparing>) => void;
  onSend: (answer: Answers) => void;
  testID: string;
}>;

function PrepareForm({ receipt, preparing, onChange, onSend, testID, children }: PrepareFormProps) {
  const { space } = useTheme();
  const { mode, form, answers, question, freeAnswer, hasTried } = preparing;
  const errors = formErrors(form, receipt);
  /** Whoever has not come to an empty field yet has made no mistake. */
  const errorOf = (field: keyof ReceiptForm) => (hasTried || form[field].trim() ? errors[field] : undefined);
  const isEditable = mode !== 'busy';
  const asked = mode === 'question' && question;
  const setField = (change: Partial<ReceiptForm>) => onChange({ form: { ...form, ...change } });
  return (
    <>
      <AppText variant="label">{TEXTS.title}</AppText>
      <TextField
        testID={`${testID}-number`}
        label={TEXTS.number}
        required
        error={errorOf('number')}
        ltr
        value={form.number}
        onChangeText={(text) => setField({ number: toLatinDigits(text) })}
        editable={isEditable}
      />
      <TextField
        testID={`${testID}-date`}
        label={TEXTS.date}
        required
        error={errorOf('date')}
        ltr
        value={form.date}
        onChangeText={(text) => setField({ date: toLatinDigits(text) })}
        editable={isEditable}
      />
      <FieldArea style={{ gap: space[3] }}>
        <MoneyField
          testID={`${testID}-amount`}
          label={TEXTS.amount}
          required
          error={errorOf('amount')}
          value={form.amount}
          onChange={(amount) => setField({ amount })}
          editable={isEditable}
        />
        {ANSWERED.map(({ field, label }) => {
          const answer = answers[field];
          return (
            answer && (
              <FactRow key={field} label={label} value={answer.label}>
                <IconButton
                  testID={`${testID}-forget-${field}`}
                  icon="close"
                  label={`پاک کردن ${label}`}
                  disabled={!isEditable}
                  onPress={() => onChange({ answers: { ...answers, [field]: undefined } })}
                />
              </FactRow>
            )
          );
        })}
        {!asked && children}
      </FieldArea>
      {asked && (
        <>
          <QuestionPart
            question={asked}
            freeAnswer={freeAnswer}
            onType={(text) => onChange({ freeAnswer: text })}
            onSend={onSend}
            testID={testID}
          />
          {children}
        </>
      )}
    </>
  );
}

type QuestionPartProps = {
  question: Question;
  freeAnswer: string;
  onType: (text: string) => void;
  onSend: (answer: Answers) => void;
  testID: string;
};

function QuestionPart({ question, freeAnswer, onType, onSend, testID }: QuestionPartProps) {
  const { space } = useTheme();
  const { field, text, options } = question;
  const typed = freeAnswer.trim();
  return (
    <FieldArea testID={`${testID}-question`} style={{ gap: space[2] }}>
      <AppText accessibilityLiveRegion="polite">{text}</AppText>
      {options.map(
        (option) =>
          !!option.id && (
            <AppButton
              key={option.id}
              testID={`${testID}-option-${option.id}`}
              variant="secondary"
              title={option.label}
              onPress={() => onSend({ [field]: option })}
            />
          ),
      )}
      {options.length === 0 && (
        <>
          <TextField
            testID={`${testID}-free`}
            label={TEXTS.answer}
            required
            value={freeAnswer}
            onChangeText={onType}
          />
          <AppButton
            testID={`${testID}-free-send`}
            variant="secondary"
            title={TEXTS.next}
            disabled={!typed}
            onPress={() => onSend({ [field]: { id: typed, label: typed } })}
          />
        </>
      )}
    </FieldArea>
  );
}

const styles = StyleSheet.create({ lineAbove: { borderTopWidth: 1 } });
