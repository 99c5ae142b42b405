import { useReducer, useState } from 'react';
import { showToast } from '@/design/feedback/toastStore';
import { FormSheet, useFormSave } from '@/design/sheets/FormSheet';
import { PersonnelField } from '../PersonnelField';
import { useSaveSubRecord } from '../queries';
import type { SubRecord } from '../records';
import { bodyOf, chosenIn, errorsOf, type FieldChange, type FormValues, valuesOf } from '../values';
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
  const { endpoint, singular, fields, idField } = kind;
  const [values, change] = useReducer(typedInto, null, () => valuesOf(fields, row));
  const [isTried, setIsTried] = useState(false);
  const saving = useFormSave();
  const write = useSaveSubRecord(kind, employeeId);
  const errors = isTried ? errorsOf(fields, values) : {};
  const hasErrors = Object.keys(errors).length > 0;

  function save() {
    setIsTried(true);
    if (Object.keys(errorsOf(fields, values)).length) return;
    const body = { ...bodyOf(fields, values), employeeId, ...(row && { [idField]: rowIdOf(kind, row) }) };
    void saving.save({
      problem: null,
      write: () => write.mutateAsync(body),
      failed: TEXTS.failed,
      onSaved: () => {
        showToast((row ? TEXTS.edited : TEXTS.added)(singular));
        onClose();
      },
    });
  }

  return (
    <FormSheet
      name={endpoint}
      title={(row ? TEXTS.edit : TEXTS.add)(singular)}
      saveTitle={TEXTS.save}
      saving={hasErrors ? { problem: TEXTS.toMend, isUnchanged: false } : saving}
      busy={write.isPending}
      onSave={save}
      onClose={onClose}
    >
      {fields.map((spec) => (
        <PersonnelField
          key={spec.name}
          form={endpoint}
          spec={spec}
          value={values[spec.name] ?? ''}
          chosenLabel={chosenIn(row, spec)}
          error={errors[spec.name]}
          onChange={change}
        />
      ))}
    </FormSheet>
  );
}
