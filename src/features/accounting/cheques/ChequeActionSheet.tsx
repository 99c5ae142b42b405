/*
 * Asks for what an action on a cheque needs, be it a day, a bank account or just a yes, and sends
 * the move. `CHEQUE_ACTIONS` decides which fields appear, and their values are checked on each
 * render. The save hook runs the write, keeps a failure on the sheet and closes it after success.
 * While the move is running, the fields and buttons are disabled.
 */
import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { onlyOr, SelectField, type SelectOption } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useFormSave } from '@/design/sheets/FormSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useBankAccounts } from '../banks/queries';
import type { OwnerBankAccount } from '../banks/records';
import { useMoveCheque } from './queries';
import type { Cheque, ChequeDirection } from './records';
import {
  bankAccountDetailOf,
  bankAccountTitleOf,
  CHEQUE_ACTIONS,
  type ChequeAction,
  confirmTextOf,
  operationErrors,
} from './rules';

const TEXTS = {
  date: (action: string) => `تاریخ ${action}`,
  bank: 'انتخاب حساب',
  cancel: 'انصراف',
  confirm: (action: string) => `تایید ${action}`,
  done: (action: string) => `${action} انجام شد.`,
  failed: (action: string) => `${action} انجام نشد؛ دوباره تلاش کنید.`,
} as const;

/**
 * An account without a title is listed by its identifier, so that no option is blank. An empty
 * detail becomes undefined.
 */
const accountOptionOf = (account: OwnerBankAccount): SelectOption => ({
  value: account.detailId,
  label: bankAccountTitleOf(account) || account.detailId,
  detail: bankAccountDetailOf(account) || undefined,
});

type ChequeActionSheetProps = {
  /** As it was when the action was chosen. */
  cheque: Cheque;
  direction: ChequeDirection;
  action: ChequeAction;
  onClose: () => void;
};

/** Moves a cheque to another state. */
export function ChequeActionSheet({ cheque, direction, action, onClose }: ChequeActionSheetProps) {
  const { label, date, needsBank = false } = CHEQUE_ACTIONS[action];
  // A required day starts as today, an optional one empty. This is worked out only when the sheet
  // is mounted, so another action on a mounted sheet would keep the old day.
  const [day, setDay] = useState(() => (date === 'required' ? new Date() : null));
  const [chosenBank, setChosenBank] = useState<string | null>(null);
  const change = useMoveCheque();
  // Hooks cannot be called conditionally, so the query is switched off for actions without a bank
  // and sends no request.
  const accounts = useBankAccounts(needsBank);
  const options = (accounts.data ?? []).map(accountOptionOf);
  // Worked out on each render and not kept in state, because the options may arrive after the
  // sheet has opened.
  const bank = needsBank ? onlyOr(chosenBank, options) : null;

  // This hook is the one of `FormSheet`. It takes the values and their mistakes here, whereas the
  // one in banks gets the problem with each save.
  const saving = useFormSave({ bank, day }, operationErrors(action, bank, day));
  const { errors } = saving;

  const confirm = () =>
    saving.save({
      write: () => {
        // The picker knows only the identifier, while the move takes the whole account. An action
        // without a bank passes null.
        const account = accounts.data?.find(({ detailId }) => detailId === bank) ?? null;
        // `mutateAsync` gives a promise that rejects on failure, which lets `save` wait for the
        // end and show what went wrong; `mutate` returns nothing to wait for.
        return change.mutateAsync({ cheque, direction, action, account, day });
      },
      done: TEXTS.done(label),
      failed: TEXTS.failed(label),
      onSaved: onClose,
    });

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
            onPress: () => void confirm(),
          }}
        >
          {saving.problem && (
            <InlineMessage testID="cheque-action-error" tone="danger" text={saving.problem} />
          )}
        </SheetActions>
      }
    >
      <AppText>{confirmTextOf(action, cheque)}</AppText>
      {date && (
        <DateField
          testID="input-cheque-action-date"
          label={TEXTS.date(label)}
          required={date === 'required'}
          error={errors.day}
          value={day}
          disabled={change.isPending}
          onChange={setDay}
        />
      )}
      {needsBank && (
        <SelectField
          testID="select-cheque-bank"
          label={TEXTS.bank}
          required
          query={accounts}
          options={options}
          value={bank}
          error={errors.bank}
          disabled={change.isPending}
          onChange={setChosenBank}
        />
      )}
    </BottomSheet>
  );
}
