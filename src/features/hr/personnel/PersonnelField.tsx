/*
 * Draws one field of a personnel form, choosing the input by the kind in its spec. Values come in
 * from the form and every edit goes back through onChange as a typed change with the field's name,
 * so nothing is stored here. Switches, selects, dates and money have inputs of their own; the
 * remaining kinds share a text input that differs only by the settings in a table.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { toServerDate } from '@/design/format/dates';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField, type TextFieldProps } from '@/design/inputs/TextField';
import { ToggleSwitch } from '@/design/inputs/ToggleSwitch';
import { SelectField } from '@/design/pickers/SelectField';
import { useTheme } from '@/design/theme';
import { usePersonnelChoices } from './choices';
import type { FieldKind, FieldSpec } from './fields';
import { dayOf, type FieldChange, type FormValue, readTyped } from './values';

/**
 * Stands in for the name of a chosen value when the record gives none.
 */
const CHOSEN = 'گزینهٔ ثبت‌شده';

type PersonnelFieldProps = {
  /** The identifier of the field begins with it. */
  form: string;
  spec: FieldSpec;
  value: FormValue;
  /** Must stay the same function: a long form redraws only the field that is typed into. */
  onChange: (change: FieldChange) => void;
  error?: string;
  locked?: boolean;
  hint?: string;
  /** The record's own name for what is chosen. */
  chosenLabel?: string;
};

/** The input of one field, by its kind. */
export const PersonnelField = memo(function PersonnelField({
  form,
  spec,
  value,
  onChange,
  error,
  locked = false,
  hint,
  chosenLabel,
}: PersonnelFieldProps) {
  const { name, label, kind, required } = spec;
  // Form 'staff' and field 'email' give 'staff-email'; a hint below the input adds '-hint' to
  // that.
  const testID = `${form}-${name}`;
  // A value that is not text, such as a switch's boolean, reads as empty here; the switch looks at
  // the value itself.
  const text = typeof value === 'string' ? value : '';
  // Every input reports through this, so a locked field drops the edit even where the input, like
  // the switch and the select, isn't told that it is locked.
  const change = (next: FormValue) => !locked && onChange({ type: 'typed', name, value: next });

  if (kind === 'switch') {
    return (
      <View style={styles.switch}>
        <AppText variant="label" style={styles.label}>
          {label}
        </AppText>
        <ToggleSwitch
          testID={testID}
          accessibilityLabel={label}
          value={value === true}
          onValueChange={change}
        />
      </View>
    );
  }
  if (kind === 'select') {
    return <Choice {...{ testID, spec, error, chosenLabel }} value={text} onChange={change} />;
  }
  // The form holds the day as the service writes it, while the calendar works with a day of its
  // own: it is converted on the way in and out, and clearing it gives an empty text.
  if (kind === 'date') {
    return (
      <DateField
        testID={testID}
        label={label}
        required={required}
        value={dayOf(text)}
        error={error}
        disabled={locked}
        onChange={(day) => change(day ? toServerDate(day) : '')}
      />
    );
  }
  // Shared by the money input and the typed ones, which take the same basic props.
  const field = {
    testID,
    label,
    required,
    error,
    editable: !locked,
  };
  // Has to return before the table is read, which has no row for money. The typed kinds alone go
  // on to pass their text through readTyped, and only a textarea is given a maximum length.
  if (kind === 'money') return <MoneyField {...field} value={text} onChange={change} />;
  return (
    <TypedField
      {...field}
      {...INPUTS[kind]}
      maxLength={kind === 'textarea' ? spec.maxLength : undefined}
      // Before a number that runs left to right.
      trailing={spec.prefix && <AppText tone="muted">{spec.prefix}</AppText>}
      value={text}
      onChangeText={(typed) => change(readTyped(spec, typed))}
      hint={hint}
    />
  );
});

/**
 * A kind added to FieldKind lands here unless it is excluded, and the table below then fails to
 * compile until it has a row.
 */
type TypedKind = Exclude<FieldKind, 'switch' | 'select' | 'date' | 'money'>;

const INPUTS: Readonly<Record<TypedKind, Partial<TextFieldProps>>> = {
  text: {},
  code: {},
  digits: { ltr: true, keyboardType: 'number-pad' },
  decimal: { ltr: true, keyboardType: 'decimal-pad' },
  email: { ltr: true, keyboardType: 'email-address' },
  textarea: { multiline: true, numberOfLines: 3 },
};

/**
 * The hint is taken out of the props and drawn beneath the input, and only when it isn't empty.
 */
function TypedField({ hint, ...field }: TextFieldProps & { hint?: string }) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[1] }}>
      <TextField autoCapitalize="none" {...field} />
      {!!hint && (
        <AppText variant="caption" tone="muted" testID={`${field.testID}-hint`}>
          {hint}
        </AppText>
      )}
    </View>
  );
}

type ChoiceProps = {
  testID: string;
  spec: FieldSpec;
  value: string;
  onChange: (value: string) => void;
  error?: string;
  chosenLabel?: string;
};

/**
 * A component of its own because it calls a hook for its list: called within the select branch
 * above, that hook would run for some kinds only, which the rules of hooks forbid.
 */
function Choice({ testID, spec, value, onChange, error, chosenLabel }: ChoiceProps) {
  // The form knows an empty text where the picker knows null, so the value is turned one way going
  // in and the other coming out. Only a field that isn't required can be cleared.
  const { label, required, helper, options = '' } = spec;
  return (
    <SelectField
      testID={testID}
      label={label}
      required={required}
      clearable={!required}
      query={usePersonnelChoices(options)}
      value={value || null}
      // What is offered no more, or not read yet, is chosen all the same.
      valueLabel={value && (chosenLabel || CHOSEN)}
      hint={helper}
      error={error}
      onChange={(chosen) => onChange(chosen ?? '')}
    />
  );
}

const styles = StyleSheet.create({
  switch: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  label: { flex: 1 },
});
