import { useCallback, useEffect, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { failureText } from '@/core/http/envelope';
import { useKeptValue } from '@/core/keptValue';
import { useObservable } from '@/core/observable';
import { useShopId } from '@/core/queries';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toastStore';
import { showMistake } from '@/design/inputs/FieldError';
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
  type FormAction,
  formErrors,
  formOf,
  isLookingUp,
  lockOf,
  unsavedIn,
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

const asRead = (form: BasicForm, employee: Employee | null) =>
  employee && employee !== form.employee ? changeForm(form, { type: 'read', employee }) : form;

/**
 * The form, with what the accounts know of the person whose national code is typed. It belongs to the record and not to
 * the screen: what was typed waits for whoever leaves, and a save reaches the form also when it was opened again since.
 */
function useBasicForm(employee: Employee | null) {
  const key = personnelKeys.typed(useShopId(), employee?.employeeId ?? NEW_PERSONNEL_ID);
  const kept = useKeptValue<BasicForm>(key, formOf(employee));
  // The same function from key to key, or each would draw all the fields again.
  const change = useCallback(
    (action: FormAction) => kept.set(changeForm(asRead(kept.get(), employee), action)),
    [kept, employee],
  );
  /** The fields that were found unsaved at the opening, until they are saved or dropped. */
  const [restored, setRestored] = useState(() => {
    const unsaved = unsavedIn(asRead(kept.get(), employee));
    if (!unsaved.length && !kept.get().isSaving) kept.set(formOf(employee));
    return unsaved;
  });
  const form = asRead(useObservable(kept), employee);
  const [found] = useState(form.typed);
  // What is typed on while the last save is under way is new.
  const stillTyped = restored.filter(
    (name) => name in form.typed && (!form.isSaving || form.typed[name] === found[name]),
  );
  if (stillTyped.length < restored.length) setRestored(stillTyped);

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
  }, [change, nationalCode]);
  const isRestored = !form.isSaving && unsavedIn(form).some((name) => restored.includes(name));
  return { form, change, isRestored };
}

type PersonnelBasicFormProps = {
  /** Null for a new one. */
  employee: Employee | null;
  /** Gets null when the service did not tell who was created. Gives whether the form was left. */
  onCreated: (employee: Employee | null) => boolean;
};

export function PersonnelBasicForm({ employee, onCreated }: PersonnelBasicFormProps) {
  const { space } = useTheme();
  const { form, change, isRestored } = useBasicForm(employee);
  const [isTried, setIsTried] = useState(false);
  const [asksForSignIn, setAsksForSignIn] = useState(false);
  const adding = useAddEmployee();
  const changing = useChangeEmployee();
  const values = valuesIn(form);
  const errors = isTried ? formErrors(form) : {};
  const isNew = !employee;

  const { isSaving, failure } = form;

  async function save() {
    // What is typed into a new record from now on would not come along to the created one.
    if (isNew) Keyboard.dismiss();
    change({ type: 'sent' });
    const write = employee
      ? changing.mutateAsync({ employeeId: employee.employeeId, ...employeeEditOf(form) })
      : adding.mutateAsync({ values: employeeBodyOf(form) });
    const saved = await write.catch((error: unknown) => {
      change({ type: 'failed', failure: error });
      return null;
    });
    setAsksForSignIn(false);
    if (!saved) return;
    showToast(isNew ? TEXTS.created : TEXTS.saved);
    change({ type: 'saved', shown: values, employee: saved.data });
    if (isNew && !onCreated(saved.data)) change({ type: 'dropped' });
    setIsTried(false);
  }

  function trySaving() {
    setIsTried(true);
    if (Object.keys(formErrors(form)).length) return showMistake();
    if (changesSignIn(form)) setAsksForSignIn(true);
    else void save();
  }

  return (
    <View style={[{ gap: space[3] }, isNew && isSaving && styles.untouchable]}>
      {isRestored && (
        <>
          <InlineMessage testID="personnel-form-restored" tone="warning" text={TEXTS.restored} />
          <AppButton
            testID="btn-personnel-drop-typed"
            variant="secondary"
            title={TEXTS.drop}
            onPress={() => change({ type: 'dropped' })}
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
      {!!failure && (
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
