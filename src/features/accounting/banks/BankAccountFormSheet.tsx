/*
 * Adds a bank account or edits an existing one in a single form sheet. `BankAccountFormSheet` owns
 * the form state; `BranchField` and `AccountFields` receive it and report partial changes, which
 * are merged back into it. Each render validates the current form, and saving goes through
 * `useFormSave` to either the create or the edit mutation. A branch can be defined along the way
 * in a nested sheet, after which it is selected in the form.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBanks } from '@/core/lookups/banks';
import type { DomainValue } from '@/core/lookups/domain';
import { toLatinDigits } from '@/core/text/digits';
import { useEdit } from '@/core/writes/useEdit';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { AppButton } from '@/design/feedback/AppButton';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { digitsUpTo } from '@/design/format/money';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { SelectField, type SelectOption } from '@/design/pickers/SelectField';
import { FormSection } from '@/design/sheets/FormSection';
import { FormSheet, useFormSave } from '@/design/sheets/FormSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { SwitchRow } from '@/design/sheets/SwitchRow';
import { useTheme } from '@/design/theme';
import {
  ACCOUNT_NO_MAX_LENGTH,
  type BankAccountForm,
  bankAccountFormErrors,
  bankAccountFormOf,
  CARD_NO_LENGTH,
  emptyBankAccountForm,
  formatCardNo,
  SHEBA_LENGTH,
} from './accounts';
import { BranchFormSheet } from './BranchFormSheet';
import { branchChoices } from './branches';
import {
  useAccountTypes,
  useAllBranches,
  useCreateBankAccount,
  useCurrencies,
  useEditBankAccount,
} from './queries';
import type { BankBranch, OwnerBankAccount } from './records';

const TEXTS = {
  section: 'مشخصات اصلی',
  branch: 'نام شعبه',
  chooseBranch: 'شعبه یا بانک را جستجو کنید',
  bankOf: (name: string) => `بانک: ${name}`,
  missingBranch: 'شعبه در فهرست نیست؟',
  newBranch: 'تعریف شعبه',
  type: 'نوع حساب',
  chooseType: 'انتخاب نوع حساب',
  accountNo: `شماره حساب (حداکثر ${ACCOUNT_NO_MAX_LENGTH} کاراکتر)`,
  cardNo: 'شماره کارت',
  owner: 'نام دارنده حساب',
  currency: 'نوع ارز',
  chooseCurrency: 'انتخاب ارز',
  amount: 'مبلغ اولیه (ریال)',
  day: 'تاریخ افتتاح',
  state: 'وضعیت حساب',
  active: 'فعال',
  inactive: 'غیرفعال',
  payable: 'قابل مشاهده توسط مشتری',
  yes: 'بله',
  no: 'خیر',
  sheba: 'شماره شبا (بدون IR)',
  unchanged: 'تغییری در حساب بانکی داده نشده است.',
  failed: 'ذخیره حساب بانکی انجام نشد؛ دوباره تلاش کنید.',
} as const;
/**
 * Has the same keys as `EDIT`, so the form can pick either object by whether it has a row.
 */
const ADD = {
  title: 'افزودن حساب بانکی',
  save: 'افزودن حساب بانکی',
  done: 'حساب بانکی افزوده شد.',
} as const;
const EDIT = {
  title: 'ویرایش حساب بانکی',
  save: 'ثبت تغییرات',
  done: 'حساب بانکی ویرایش شد.',
} as const;

/**
 * Shared by the card and sheba fields, whose handlers reduce the typed text with `digitsUpTo`.
 */
const DIGITS = { ltr: true, keyboardType: 'number-pad' } as const;

/**
 * The empty default covers a lookup whose data is still undefined, giving a select without
 * options.
 */
const optionsOf = (values: readonly DomainValue[] = []): SelectOption[] =>
  values.map(({ id, meaning }) => ({ value: id, label: meaning }));

type BankAccountFormSheetProps = {
  /** The account as it was when the form opened; left out for a new one. */
  row?: OwnerBankAccount;
  /**
   * Also called after a successful save, not just when the user dismisses the sheet.
   */
  onClose: () => void;
};

export function BankAccountFormSheet({ row, onClose }: BankAccountFormSheetProps) {
  // Computed on the first render only and never set again. It is the baseline for detecting
  // changes, so a later change of `row` does not shift what counts as edited.
  const [seen] = useState(() => (row ? bankAccountFormOf(row) : emptyBankAccountForm()));
  const [form, setForm] = useState(seen);
  const changes = useEdit(seen, form);
  const create = useCreateBankAccount();
  const edit = useEditBankAccount();
  // Either mutation in flight locks the inputs and is passed to the sheet.
  const busy = create.isPending || edit.isPending;
  const texts = row ? EDIT : ADD;
  // Undefined for a new account, so validation gets stored values to compare with only while
  // editing.
  const stored = row && seen;
  // Errors are derived from the form on each render and not kept in state, so they cannot lag
  // behind what was typed.
  const saving = useFormSave(form, bankAccountFormErrors(form, stored));
  const { errors } = saving;
  // Merges into the latest state rather than the rendered `form`, so two changes made before the
  // next render both survive.
  const change = (part: Partial<BankAccountForm>) => setForm((last) => ({ ...last, ...part }));

  // A new account always counts as changed, while an edit needs at least one key in
  // `changes.typed`; otherwise the sheet has `unchangedText` to show.
  const save = () =>
    saving.save({
      isChanged: !row || Object.keys(changes.typed).length > 0,
      // An edit lays the changes over the whole row, so row fields that the form does not show are
      // still sent. A new account sends the form as it is.
      write: () => (row ? edit.mutateAsync({ ...row, ...changes }) : create.mutateAsync(form)),
      done: texts.done,
      failed: TEXTS.failed,
      onSaved: onClose,
    });

  return (
    <FormSheet
      name="bank-account"
      title={texts.title}
      saveTitle={texts.save}
      unchangedText={TEXTS.unchanged}
      saving={saving}
      busy={busy}
      onSave={() => void save()}
      onClose={onClose}
    >
      <FormSection title={TEXTS.section}>
        <BranchField
          row={row}
          form={form}
          onChange={change}
          busy={busy}
          error={errors.bankBranchId ?? errors.bankNameId}
        />
      </FormSection>
      <AccountFields form={form} onChange={change} busy={busy} errors={errors} />
    </FormSheet>
  );
}

type AccountFieldsProps = {
  form: BankAccountForm;
  /**
   * Values are normalised before they get here: digits become Latin in the account number, card
   * and sheba digits are cut to their lengths, and a cleared select or date becomes an empty
   * string. The card number is grouped by `formatCardNo` for display only; the form keeps the bare
   * digits.
   */
  onChange: (part: Partial<BankAccountForm>) => void;
  /**
   * The two switches are given no disabled state; their handlers drop the change while this is
   * true.
   */
  busy: boolean;
  errors: ReturnType<typeof bankAccountFormErrors>;
};

function AccountFields({ form, onChange, busy, errors }: AccountFieldsProps) {
  // The selects get the query itself as well as the options made from its data.
  const types = useAccountTypes();
  const currencies = useCurrencies();
  return (
    <>
      <SelectField
        testID="select-bank-account-type"
        label={TEXTS.type}
        placeholder={TEXTS.chooseType}
        required
        query={types}
        options={optionsOf(types.data)}
        value={form.bankAccountType}
        error={errors.bankAccountType}
        disabled={busy}
        onChange={(bankAccountType) => onChange({ bankAccountType: bankAccountType ?? '' })}
      />
      <TextField
        testID="input-bank-account-no"
        label={TEXTS.accountNo}
        required
        ltr
        editable={!busy}
        value={form.accountNo}
        error={errors.accountNo}
        onChangeText={(text) => onChange({ accountNo: toLatinDigits(text) })}
      />
      <TextField
        {...DIGITS}
        testID="input-bank-account-card"
        label={TEXTS.cardNo}
        editable={!busy}
        value={formatCardNo(form.cardNo)}
        error={errors.cardNo}
        onChangeText={(text) => onChange({ cardNo: digitsUpTo(CARD_NO_LENGTH, text) })}
      />
      <TextField
        testID="input-bank-account-owner"
        label={TEXTS.owner}
        required
        editable={!busy}
        value={form.bankAccountOwnerName}
        error={errors.bankAccountOwnerName}
        onChangeText={(bankAccountOwnerName) => onChange({ bankAccountOwnerName })}
      />
      <SelectField
        testID="select-bank-account-currency"
        label={TEXTS.currency}
        placeholder={TEXTS.chooseCurrency}
        required
        query={currencies}
        options={optionsOf(currencies.data)}
        value={form.currency}
        error={errors.currency}
        disabled={busy}
        onChange={(currency) => onChange({ currency: currency ?? '' })}
      />
      <MoneyField
        signed
        testID="input-bank-account-amount"
        label={TEXTS.amount}
        required
        editable={!busy}
        value={form.initiateAmount}
        onChange={(initiateAmount) => onChange({ initiateAmount })}
        error={errors.initiateAmount}
      />
      <DateField
        testID="input-bank-account-date"
        label={TEXTS.day}
        required
        value={parseServerDate(form.initiateDay)}
        error={errors.initiateDay}
        disabled={busy}
        onChange={(day) => onChange({ initiateDay: day ? toServerDate(day) : '' })}
      />
      <SwitchRow
        testID="switch-bank-account-active"
        label={TEXTS.state}
        stateLabel={form.isActive ? TEXTS.active : TEXTS.inactive}
        value={form.isActive === true}
        onValueChange={(isActive) => !busy && onChange({ isActive })}
      />
      <SwitchRow
        testID="switch-bank-account-payable"
        label={TEXTS.payable}
        stateLabel={form.isPayable ? TEXTS.yes : TEXTS.no}
        value={form.isPayable === true}
        onValueChange={(isPayable) => !busy && onChange({ isPayable })}
      />
      <TextField
        {...DIGITS}
        testID="input-bank-account-sheba"
        label={TEXTS.sheba}
        required
        editable={!busy}
        value={form.sheba}
        error={errors.sheba}
        onChangeText={(text) => onChange({ sheba: digitsUpTo(SHEBA_LENGTH, text) })}
        trailing={<AppText tone="muted">IR</AppText>}
      />
    </>
  );
}

type BranchFieldProps = {
  row?: OwnerBankAccount;
  form: BankAccountForm;
  /**
   * Branch and bank travel together, because changing one alone could pair a branch with another
   * bank.
   */
  onChange: (part: Pick<BankAccountForm, 'bankBranchId' | 'bankNameId'>) => void;
  busy: boolean;
  /**
   * The bank has no input of its own, so its error is shown here when the branch has none.
   */
  error: string | undefined;
};

/** The branch gives the bank, and can be defined here when it is missing. */
function BranchField({ row, form, onChange, busy, error }: BranchFieldProps) {
  const { space } = useTheme();
  const banks = useBanks();
  const branches = useAllBranches();
  const [isAdding, setIsAdding] = useState(false);
  // Keeps a branch just defined here, so its name can be shown even while the fetched list lacks
  // it.
  const [added, setAdded] = useState<BankBranch | null>(null);

  // The first match wins: the fetched list, then the new branch, then the row. With the row last,
  // an edited account shows its branch name before the list has loaded.
  const known = [...(branches.data ?? []), ...(added ? [added] : []), ...(row ? [row] : [])];
  const nameOf = (id: string) =>
    known.find(({ bankBranchId }) => bankBranchId === id)?.branchName ?? undefined;
  // Falls back to the row's bank while the list is loading or lacks it. A new account has no such
  // fallback, and then no hint appears.
  const bankName =
    banks.data?.find(({ bankNameId }) => bankNameId === form.bankNameId)?.bankName ?? row?.bankName;
  // Holds only lists whose first load failed. A failed refresh that still has earlier data does
  // not put the field in its failed state.
  const missing = [banks, branches].filter((list) => list.isLoadingError);
  // If the branch names no bank, an edit keeps the bank in the form, while a new account clears it
  // so that the bank of an earlier choice does not linger.
  const choose = ({ bankBranchId, bankNameId }: BankBranch) =>
    onChange({ bankBranchId, bankNameId: bankNameId || (row ? form.bankNameId : '') });

  return (
    <>
      <SelectField
        testID="select-bank-account-branch"
        label={TEXTS.branch}
        placeholder={TEXTS.chooseBranch}
        required
        // An account stays with its bank.
        options={branchChoices(branches.data ?? [], banks.data ?? [], row?.bankNameId)}
        value={form.bankBranchId}
        error={error}
        valueLabel={nameOf(form.bankBranchId)}
        hint={form.bankBranchId && bankName ? TEXTS.bankOf(bankName) : undefined}
        loading={banks.isLoading || branches.isLoading}
        failed={missing.length > 0}
        onRetry={() => {
          // Refetches just what failed: if the banks loaded and the branches did not, only the
          // branches are requested again.
          for (const list of missing) list.refetch();
        }}
        disabled={busy}
        onChange={(id) => {
          // The select reports only an id, so the branch is looked up again to obtain its bank. A
          // cleared or unknown id finds nothing and leaves the form as it was.
          const branch = branches.data?.find(({ bankBranchId }) => bankBranchId === id);
          if (branch) choose(branch);
        }}
      />
      <View style={[styles.missing, { gap: space[2] }]}>
        <AppText variant="caption" tone="muted" style={styles.question}>
          {TEXTS.missingBranch}
        </AppText>
        <AppButton
          testID="btn-bank-account-new-branch"
          variant="secondary"
          title={TEXTS.newBranch}
          disabled={busy}
          onPress={() => setIsAdding(true)}
        />
      </View>
      <SheetHolder sheet={isAdding}>
        {() => (
          <BranchFormSheet
            bankNameId={row ? form.bankNameId : undefined}
            onSaved={(branch) => {
              // The sheet can report a save without a branch; the current selection then stays.
              if (!branch) return;
              setAdded(branch);
              // Selects the new branch through the same path as a pick from the list, so the bank
              // rule in `choose` applies here too.
              choose(branch);
            }}
            onClose={() => setIsAdding(false)}
          />
        )}
      </SheetHolder>
    </>
  );
}

const styles = StyleSheet.create({
  missing: { flexDirection: 'row', alignItems: 'center' },
  question: { flex: 1 },
});
