/*
 * Shows one form sheet for adding or changing a row of any kind, with its inputs drawn from the
 * field specs of that kind. The row becomes form values once, typing replaces them one field at a
 * time, and each render turns them into a request body. Saving validates first, then adds or
 * changes depending on whether a row was given, and closes the sheet only after success. After a
 * failure the typed values stay in place.
 */
import { use, useReducer, useState } from 'react';
import { shownText } from '@/core/writes/failures';
import { useEdit } from '@/core/writes/useEdit';
import { showToast } from '@/design/feedback/toastStore';
import { showMistake } from '@/design/inputs/FieldError';
import { useAnswerTo } from '@/design/inputs/useAnswerTo';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import { SheetOpenContext } from '@/design/sheets/SheetHolder';
import { PersonnelField } from '../PersonnelField';
import { useAddSubRecord, useChangeSubRecord } from '../queries';
import type { SubRecord } from '../records';
import {
  chosenIn,
  type FieldChange,
  type FormValues,
  toFormValues,
  toPayload,
  validateFields,
} from '../values';
import { rowIdOf, type SubRecordKind } from './kinds';

const TEXTS = {
  add: (singular: string) => `افزودن ${singular}`,
  edit: (singular: string) => `ویرایش ${singular}`,
  save: 'ثبت',
  added: (singular: string) => `${singular} افزوده شد.`,
  edited: (singular: string) => `${singular} ویرایش شد.`,
  toMend: 'برخی فیلدها را اصلاح کنید.',
  failed: 'ثبت انجام نشد؛ دوباره تلاش کنید.',
} as const;

/**
 * The action is just what a field reports, so the dispatch function can be given to each input as
 * its `onChange`.
 */
const typedInto = (values: FormValues, { name, value }: FieldChange): FormValues => ({
  ...values,
  [name]: value,
});

type SubRecordFormSheetProps = {
  kind: SubRecordKind;
  employeeId: string;
  /** Null for a new one. */
  row: SubRecord | null;
  onClose: () => void;
};

export function SubRecordFormSheet({ kind, employeeId, row, onClose }: SubRecordFormSheetProps) {
  const { endpoint, singular, fields } = kind;
  // Read once at mount: a list fetched again may hand in a newer `row`, and that must neither
  // overwrite what is being typed nor move the starting point given to `useEdit`.
  const [shown] = useState(() => toFormValues(fields, row));
  const [values, change] = useReducer(typedInto, shown);
  const sent = toPayload(fields, values);
  const changes = useEdit(toPayload(fields, shown), sent);
  const [isTried, setIsTried] = useState(false);
  const adding = useAddSubRecord(kind, employeeId);
  const changing = useChangeSubRecord(kind, employeeId);
  const isBusy = adding.isPending || changing.isPending;
  // Empty until the first press of save, so a fresh form isn't full of complaints. From then on it
  // is worked out at each render, and an error goes as soon as its field is mended.
  const errors = isTried ? validateFields(fields, values) : {};
  const hasErrors = Object.keys(errors).length > 0;
  const failure = useAnswerTo(values, adding.error ?? changing.error);
  // Whoever has closed the sheet is told by a toast.
  const reason = use(SheetOpenContext) && failure ? shownText(failure, TEXTS.failed) : null;

  async function save() {
    setIsTried(true);
    // Validates anew instead of reading `errors`: on the first try this closure still holds the
    // empty object, as `setIsTried` shows only in the next render.
    if (Object.keys(validateFields(fields, values)).length) return showMistake();
    const write = row
      ? changing.mutateAsync({ employeeId, id: rowIdOf(kind, row), ...changes })
      : adding.mutateAsync({ employeeId, values: sent });
    // A rejection becomes `false` and ends here; the footer learns of it from the `error` of the
    // mutation.
    const isSaved = await write.then(
      () => true,
      () => false,
    );
    if (!isSaved) return;
    showToast((row ? TEXTS.edited : TEXTS.added)(singular));
    onClose();
  }

  return (
    <BottomSheet
      visible
      testID={`sheet-${endpoint}-form`}
      title={(row ? TEXTS.edit : TEXTS.add)(singular)}
      onClose={onClose}
      footer={
        <SaveFooter
          testID={`btn-${endpoint}-save`}
          title={TEXTS.save}
          problem={hasErrors ? TEXTS.toMend : reason}
          problemTestID={`${endpoint}-form-error`}
          busy={isBusy}
          onSave={save}
        />
      }
    >
      {fields.map((spec) => (
        <PersonnelField
          key={spec.name}
          form={endpoint}
          spec={spec}
          value={values[spec.name] ?? ''}
          chosenLabel={chosenIn(row, spec)}
          error={errors[spec.name]}
          locked={isBusy}
          onChange={change}
        />
      ))}
    </BottomSheet>
  );
}
