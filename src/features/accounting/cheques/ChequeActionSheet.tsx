import { useState } from 'react';
import { failureText } from '@/core/envelope';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { SelectField } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { sayDone } from '../write';
import { useBankAccounts, useChangeChequeState } from './queries';
import type { Cheque } from './records';
import {
  bankAccountDetailOf,
  bankAccountTitleOf,
  buildOperationBody,
  CHEQUE_ACTIONS,
  type ChequeAction,
  confirmTextOf,
  operationProblem,
} from './rules';

const TEXTS = {
  date: (action: string) => `تاریخ ${action}`,
  bank: 'انتخاب حساب',
  cancel: 'انصراف',
  confirm: (action: string) => `تایید ${action}`,
  done: (action: string) => `${action} انجام شد.`,
  failed: (action: string) => `${action} انجام نشد؛ دوباره تلاش کنید.`,
} as const;

type ChequeActionSheetProps = { cheque: Cheque; action: ChequeAction; onClose: () => void };

/** Moves a cheque to another state. */
export function ChequeActionSheet({ cheque, action, onClose }: ChequeActionSheetProps) {
  const { label, date, needsBank = false } = CHEQUE_ACTIONS[action];
  const [day, setDay] = useState(() => (date === 'required' ? new Date() : null));
  const [chosenBank, setChosenBank] = useState<string | null>(null);
  const [problem, setProblem] = useState<string | null>(null);
  const change = useChangeChequeState();
  const accounts = useBankAccounts(needsBank);
  const [first, ...others] = accounts.data ?? [];
  const bank = chosenBank ?? (first && !others.length ? first.detailId : null);

  function confirm() {
    const found = operationProblem(action, bank, day);
    setProblem(found);
    if (found) return;
    change.mutate(buildOperationBody(action, cheque, bank, day), {
      onSuccess: (result) => {
        sayDone(result, TEXTS.done(label));
        onClose();
      },
      onError: (error) => setProblem(failureText(error, TEXTS.failed(label))),
    });
  }

  return (
    <BottomSheet
      visible
      testID="sheet-cheque-action"
      title={label}
      onClose={onClose}
      busy={change.isPending}
      footer={
        <SheetActions
          secondary={{
            testID: 'btn-cheque-action-cancel',
            title: TEXTS.cancel,
            disabled: change.isPending,
            onPress: onClose,
          }}
          primary={{
            testID: 'btn-cheque-action-confirm',
            title: label,
            accessibilityLabel: TEXTS.confirm(label),
            loading: change.isPending,
            onPress: confirm,
          }}
        >
          {problem && <InlineMessage testID="cheque-action-error" tone="danger" text={problem} />}
        </SheetActions>
      }
    >
      <AppText>{confirmTextOf(action, cheque)}</AppText>
      {date && (
        <DateField
          testID="input-cheque-action-date"
          label={TEXTS.date(label) + (date === 'required' ? ' *' : '')}
          accessibilityLabel={TEXTS.date(label)}
          value={day}
          onChange={setDay}
        />
      )}
      {needsBank && (
        <SelectField
          testID="select-cheque-bank"
          label={TEXTS.bank}
          required
          options={(accounts.data ?? []).map((account) => ({
            value: account.detailId,
            label: bankAccountTitleOf(account) || account.detailId,
            detail: bankAccountDetailOf(account) || undefined,
          }))}
          value={bank}
          onChange={setChosenBank}
          loading={accounts.isLoading}
          failed={accounts.isError && !accounts.data}
          onRetry={() => void accounts.refetch()}
        />
      )}
    </BottomSheet>
  );
}
