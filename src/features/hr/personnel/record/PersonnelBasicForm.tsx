import { useEffect, useReducer, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { failureText } from '@/core/http/envelope';
import { useKeptValue } from '@/core/keptValue';
import { useShopId } from '@/core/queries';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toastStore';
import { Card } from '@/design/layout/Card';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { lookupDetailCode } from '../api';
import { BASIC_FIELDS, BASIC_SECTIONS } from '../fields';
import { personnelKeys } from '../keys';
import { PersonnelField } from '../PersonnelField';
import { NEW_PERSONNEL_ID } from '../paths';
import { useAddEmployee, useChangeEmployee } from '../queries';
import type { Employee } from '../records';
import { chosenIn, type FieldErrors } from '../values';
import {
  type BasicForm,
  changeForm,
  changesSignIn,
  employeeBodyOf,
  employeeEditOf,
  formErrors,
  formOf,
  isLookingUp,
  isTyped,
  lockOf,
  valuesIn,
} from './basicForm';

const TEXTS = {
  toMend: 'برخی فیلدها را اصلاح کنید.',
  toMendIn: (labels: string[]) => `این فیلدها را اصلاح کنید: ${labels.join('، ')}`,
  newNote:
    'با ورود کدملی، نام و کد تفصیلی از حساب تفصیلی موجود خوانده می‌شود. پس از ثبت، زبانه‌های خانواده، تحصیلات و سوابق فعال می‌شوند.',
  lockedNote: 'کدملی و کد تفصیلی پس از ثبت قابل تغییر نیستند.',
  restored: 'آنچه پیش‌تر نوشته و ثبت نکرده بودید، برگردانده شد.',
  drop: 'کنار گذاشتن نوشته‌ها',
  create: 'ثبت پرسنل',
  save: 'ثبت تغییرات',
  created: 'پرسنل ثبت شد.',
  saved: 'اطلاعات پایه ذخیره شد.',
  signInTitle: 'تغییر شماره ورود',
  signInQuestion:
    'این پرسنل کاربر دارد. با ذخیره، شماره ورود او هم به شماره تازه تغییر می‌کند و باید دوباره وارد شود.',
  confirm: 'ذخیره',
  failed: 'ثبت انجام نشد؛ دوباره تلاش کنید.',
} as const;

/**
 * The form, with what the accounts know of the person whose national code is typed. What was typed waits for whoever
 * leaves the record without saving.
 */
function useBasicForm(employee: Employee | null) {
  const key = personnelKeys.typed(useShopId(), employee?.employeeId ?? NEW_PERSONNEL_ID);
  const kept = useKeptValue<BasicForm | null>(key, null);
  const [isRestored, setIsRestored] = useState(kept.get() !== null);
  const [form, change] = useReducer(changeForm, employee, (read) => kept.get() ?? formOf(read));
  if (employee && employee !== form.employee) change({ type: 'read', employee });
  useEffect(() => kept.set(isTyped(form) ? form : null), [kept, form]);

  const nationalCode = isLookingUp(form) ? form.lookup.code : null;
  useEffect(() => {
    if (!nationalCode) return;
    let isWanted = true;
    lookupDetailCode(nationalCode)
      .catch(() => null)
      .then((account) => {
        if (isWanted) change({ type: 'lookedUp', account });
      });
    return () => {
      isWanted = false;
    };
  }, [nationalCode]);
  function forgetTyped() {
    kept.set(null);
    setIsRestored(false);
  }
  return { form, change, isRestored, forgetTyped };
}

type PersonnelBasicFormProps = {
  /** Null for a new one. */
  employee: Employee | null;
  /** Gets null when the service did not tell who was created. Gives whether the form was left. */
  onCreated: (employee: Employee | null) => boolean;
};

export function PersonnelBasicForm({ employee, onCreated }: PersonnelBasicFormProps) {
  const { space } = useTheme();
  const { form, change, isRestored, forgetTyped } = useBasicForm(employee);
  const [isTried, setIsTried] = useState(false);
  const [asksForSignIn, setAsksForSignIn] = useState(false);
  const adding = useAddEmployee();
  const changing = useChangeEmployee();
  const values = valuesIn(form);
  const errors = isTried ? formErrors(form) : {};
  const isNew = !employee;

  const isSaving = adding.isPending || changing.isPending;
  const failure = adding.error ?? changing.error;

  async function save() {
    // What is typed into a new record from now on would not come along to the created one.
    if (isNew) Keyboard.dismiss();
    const write = employee
      ? changing.mutateAsync({ employeeId: employee.employeeId, ...employeeEditOf(form) })
      : adding.mutateAsync({ values: employeeBodyOf(form) });
    const saved = await write.catch(() => null);
    setAsksForSignIn(false);
    if (!saved) return;
    showToast(isNew ? TEXTS.created : TEXTS.saved);
    forgetTyped();
    if (!isNew) change({ type: 'saved', shown: values, employee: saved.data });
    else if (onCreated(saved.data)) return;
    else change({ type: 'dropped' });
    setIsTried(false);
  }

  function trySaving() {
    setIsTried(true);
    if (Object.keys(formErrors(form)).length) return;
    if (changesSignIn(form)) setAsksForSignIn(true);
    else void save();
  }

  return (
    <View style={[{ gap: space[3] }, isNew && isSaving && styles.untouchable]}>
      {isRestored && isTyped(form) && (
        <>
          <InlineMessage testID="personnel-form-restored" tone="warning" text={TEXTS.restored} />
          <AppButton
            testID="btn-personnel-drop-typed"
            variant="secondary"
            title={TEXTS.drop}
            onPress={() => {
              forgetTyped();
              change({ type: 'dropped' });
            }}
          />
        </>
      )}
      {Object.keys(errors).length > 0 && (
        <InlineMessage testID="personnel-form-errors" tone="danger" text={TEXTS.toMend} />
      )}
      {BASIC_SECTIONS.map(({ title, fields }) => (
        <Card key={title} testID={`card-personnel-${title}`} title={title}>
          {fields.map((spec) => (
            <PersonnelField
              key={spec.name}
              form="personnel"
              spec={spec}
              value={values[spec.name] ?? ''}
              chosenLabel={chosenIn(employee, spec)}
              error={errors[spec.name]}
              onChange={change}
              {...lockOf(form, spec.name)}
            />
          ))}
        </Card>
      ))}
      <AppText variant="caption" tone="muted">
        {isNew ? TEXTS.newNote : TEXTS.lockedNote}
      </AppText>
      <ToMend errors={errors} />
      {/* A toast is gone before somebody has compared what it says with the form. */}
      {failure && (
        <InlineMessage
          testID="personnel-save-error"
          tone="danger"
          text={failureText(failure, TEXTS.failed)}
        />
      )}
      <AppButton
        testID="btn-personnel-save"
        title={isNew ? TEXTS.create : TEXTS.save}
        loading={isSaving || isLookingUp(form)}
        onPress={trySaving}
      />
      <SheetHolder sheet={asksForSignIn}>
        {() => (
          <ConfirmSheet
            testID="sheet-personnel-mobile-confirm"
            confirmTestID="btn-personnel-mobile-confirm"
            cancelTestID="btn-personnel-mobile-cancel"
            title={TEXTS.signInTitle}
            message={TEXTS.signInQuestion}
            confirmLabel={TEXTS.confirm}
            variant="primary"
            onConfirm={save}
            onClose={() => setAsksForSignIn(false)}
          />
        )}
      </SheetHolder>
    </View>
  );
}

/** The form is several screens long: by its button nobody sees the fields that hold it up. */
function ToMend({ errors }: { errors: FieldErrors }) {
  const labels = BASIC_FIELDS.filter(({ name }) => errors[name]).map(({ label }) => label);
  return labels.length > 0 && <InlineMessage tone="danger" text={TEXTS.toMendIn(labels)} />;
}

const styles = StyleSheet.create({ untouchable: { pointerEvents: 'none' } });
