/*
 * Adds a branch or edits an existing one, depending on whether a branch is passed in. The fields
 * write into typed, and form is typed with the only available bank filled in; checks, change
 * tracking and saving all work on form. useFormSave receives the form with its errors, and its
 * save gets the write to run and the texts to show. After a save the caller is told first and the
 * sheet is closed second.
 */
import { useState } from 'react';
import { useBanks } from '@/core/lookups/banks';
import { toLatinDigits } from '@/core/text/digits';
import { useEdit } from '@/core/writes/useEdit';
import { Skeleton } from '@/design/feedback/Skeleton';
import { TextField } from '@/design/inputs/TextField';
import { SelectField } from '@/design/pickers/SelectField';
import { FormSheet, useFormSave } from '@/design/sheets/FormSheet';
import { SwitchRow } from '@/design/sheets/SwitchRow';
import { type BranchForm, branchFormErrors, branchFormOf, emptyBranchForm } from './branches';
import { useCreateBranch, useEditBranch } from './queries';
import type { BankBranch } from './records';

const TEXTS = {
  bank: 'انتخاب بانک',
  name: 'نام شعبه',
  code: 'کد شعبه',
  address: 'آدرس شعبه',
  state: 'وضعیت شعبه',
  active: 'فعال',
  inactive: 'غیرفعال',
  unchanged: 'تغییری در شعبه داده نشده است.',
  failed: 'ذخیره شعبه انجام نشد؛ دوباره تلاش کنید.',
} as const;
const ADD = { title: 'تعریف شعبه', save: 'افزودن شعبه', done: 'شعبه تعریف شد.' } as const;
const EDIT = { title: 'ویرایش شعبه', save: 'ثبت تغییرات', done: 'شعبه ویرایش شد.' } as const;

type BranchFormSheetProps = {
  /** Left out for a new branch. */
  branch?: BankBranch;
  /** The bank of a new branch, where it is settled. */
  bankNameId?: string;
  /** Without a branch when the service doesn't say what it has saved. */
  onSaved?: (branch?: BankBranch) => void;
  /**
   * Runs when the user closes the sheet and also after a successful save, so a caller need not
   * close it from onSaved.
   */
  onClose: () => void;
};

export function BranchFormSheet({ branch, bankNameId, onSaved, onClose }: BranchFormSheetProps) {
  // Taken once, on the first render, and left alone afterwards: it is the baseline that changes
  // are measured against. A new branch or bankNameId prop on a mounted sheet does not reset the
  // form.
  const [seen] = useState(() => (branch ? branchFormOf(branch) : emptyBranchForm(bankNameId)));
  const [typed, setTyped] = useState(seen);
  const banks = useBanks();
  const create = useCreateBranch();
  const edit = useEditBranch();
  const busy = create.isPending || edit.isPending;
  // An existing branch stays with its bank, and a bank chosen by the caller is settled too. In
  // both cases the bank field is disabled.
  const isBankLocked = !!branch || !!bankNameId;
  const texts = branch ? EDIT : ADD;
  // Merges into the latest state rather than the rendered one, so two changes made before the next
  // render are both kept.
  const change = (part: Partial<BranchForm>) => setTyped((last) => ({ ...last, ...part }));

  // With exactly one bank loaded and the field not locked, that bank is the choice; with two or
  // more, or while the banks are still loading, this is undefined.
  const onlyBank = banks.data?.length === 1 && !isBankLocked ? banks.data[0]?.bankNameId : undefined;
  // Filled in on render instead of stored, because the banks may arrive after the first render.
  // Clearing the field when there is only one bank sets typed to an empty id, and the same bank
  // comes back here.
  const form = { ...typed, bankNameId: typed.bankNameId || (onlyBank ?? '') };
  const changes = useEdit(seen, form);
  const saving = useFormSave(form, branchFormErrors(form));
  const { errors } = saving;

  // A new branch always counts as changed. An edit needs at least one key in changes.typed,
  // otherwise nothing differs from the baseline.
  const save = () =>
    saving.save({
      isChanged: !branch || Object.keys(changes.typed).length > 0,
      // The stored branch is spread first and the changes over it, so its untouched fields travel
      // along.
      write: () => (branch ? edit.mutateAsync({ ...branch, ...changes }) : create.mutateAsync(form)),
      done: texts.done,
      failed: TEXTS.failed,
      // The reply may be empty or partial. Without an id the caller gets undefined; with an id but
      // no name or bank, those two are taken from the form, so a reply of just an id still gives a
      // branch that can be shown and selected.
      onSaved(saved) {
        const { bankBranchId } = saved ?? {};
        onSaved?.(
          bankBranchId
            ? {
                ...saved,
                bankBranchId,
                bankNameId: saved?.bankNameId || form.bankNameId,
                branchName: saved?.branchName || form.branchName,
              }
            : undefined,
        );
        onClose();
      },
    });

  // The switch is not given a disabled state, so its handler checks busy itself; without that
  // check the form could change while a save is under way.
  return (
    <FormSheet
      name="bank-branch"
      title={texts.title}
      saveTitle={texts.save}
      unchangedText={TEXTS.unchanged}
      saving={saving}
      busy={busy}
      onSave={() => void save()}
      onClose={onClose}
    >
      {banks.isLoading ? (
        <Skeleton height={48} />
      ) : (
        <SelectField
          testID="select-bank-branch-bank"
          label={TEXTS.bank}
          placeholder={TEXTS.bank}
          required
          query={banks}
          options={(banks.data ?? []).map((bank) => ({
            value: bank.bankNameId,
            label: bank.bankName ?? '',
          }))}
          value={form.bankNameId}
          error={errors.bankNameId}
          disabled={isBankLocked || busy}
          onChange={(chosen) => change({ bankNameId: chosen ?? '' })}
        />
      )}
      <TextField
        testID="input-bank-branch-name"
        label={TEXTS.name}
        required
        editable={!busy}
        value={typed.branchName}
        error={errors.branchName}
        onChangeText={(branchName) => change({ branchName })}
      />
      <TextField
        testID="input-bank-branch-no"
        label={TEXTS.code}
        required
        ltr
        editable={!busy}
        value={typed.branchNo}
        error={errors.branchNo}
        onChangeText={(text) => change({ branchNo: toLatinDigits(text) })}
      />
      <TextField
        testID="input-bank-branch-address"
        label={TEXTS.address}
        required
        multiline
        editable={!busy}
        value={typed.address}
        error={errors.address}
        onChangeText={(address) => change({ address })}
      />
      <SwitchRow
        testID="switch-bank-branch-active"
        label={TEXTS.state}
        stateLabel={typed.isActive ? TEXTS.active : TEXTS.inactive}
        value={typed.isActive}
        onValueChange={(isActive) => !busy && change({ isActive })}
      />
    </FormSheet>
  );
}
