import { useReducer, useState } from 'react';
import { showToast } from '@/design/feedback/toastStore';
import { FormSheet, useFormSave } from '@/design/sheets/FormSheet';
import { PersonnelField } from '../PersonnelField';
import { useAddSubRecord, useChangeSubRecord } from '../queries';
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
  const { endpoint, singular, fields } = kind;
  const [shown] = useState(() => valuesOf(fields, row));
  const [values, change] = useReducer(typedInto, shown);
  const [isTried, setIsTried] = useState(false);
  const saving = useFormSave();
  const adding = useAddSubRecord(kind, employeeId);
  const changing = useChangeSubRecord(kind, employeeId);
  const errors = isTried ? errorsOf(fields, values) : {};
  const hasErrors = Object.keys(errors).length > 0;

  function save() {
    setIsTried(true);
    if (Object.keys(errorsOf(fields, values)).length) return;
    const typed = bodyOf(fields, values);
    void saving.save({
      problem: null,
      write: () =>
        row
          ? changing.mutateAsync({ employeeId, id: rowIdOf(kind, row), seen: bodyOf(fields, shown), typed })
          : adding.mutateAsync({ employeeId, values: typed }),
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
      busy={adding.isPending || changing.isPending}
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
