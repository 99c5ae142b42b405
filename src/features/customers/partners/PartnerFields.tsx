/*
 * Draws a partner form from a table of field descriptions, so forms differ by their tables and not
 * by their markup. Each field becomes a choice section, a check row or a text input, and every
 * edit leaves through change as a part with a single key. The form object stays with the caller.
 * ListChoice is a ready control for the choices a caller passes in.
 */
import type { ComponentProps, ReactNode } from 'react';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { TextField, type TextFieldProps } from '@/design/inputs/TextField';
import { type ChoiceOption, SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FormSection } from '@/design/sheets/FormSection';
import { type FieldErrors, isRequired, type PartnerField } from './fields';

/**
 * Keyed by every kind except check and choice, so a new text-like kind does not compile until it
 * has an entry here.
 */
const INPUTS: Readonly<Record<Exclude<PartnerField['kind'], 'check' | 'choice'>, Partial<TextFieldProps>>> = {
  text: {},
  textarea: { multiline: true, numberOfLines: 3 },
  number: { ltr: true, keyboardType: 'number-pad' },
  decimal: { ltr: true, keyboardType: 'decimal-pad' },
  phone: { ltr: true, keyboardType: 'phone-pad' },
};

type PartnerFieldsProps<Form> = {
  fields: readonly PartnerField[];
  form: Form;
  change: (part: Partial<Form>) => void;
  errors: FieldErrors;
  /** All of them are, whatever their own rules say. */
  required?: boolean;
  /**
   * Asked for text inputs only; check rows and choices have to be held back by the caller.
   */
  isLocked?: (field: PartnerField) => boolean;
  /** What is chosen from lists that the form knows. A field without one is not shown. */
  choices?: { [Name in keyof Form]?: ReactNode };
};

/** The inputs of a table of fields, in its order. */
export const PartnerFields = <Form extends object>({
  fields,
  form,
  change,
  errors,
  required: areRequired = false,
  isLocked,
  choices,
}: PartnerFieldsProps<Form>) =>
  fields.map((field) => {
    const { name, testID, label, kind, unit, typed } = field;
    const key = name as keyof Form;
    // Text inputs show String(value), so the form needs a string for each such field, empty when
    // there is none: null would appear as a word.
    const value: unknown = form[key];
    const write = (next: string | boolean) => change({ [name]: next } as Partial<Form>);
    // The form-wide flag can only add the mark, not remove it from a field that is required by its
    // own rule.
    const required = areRequired || isRequired(field);
    const error = errors[name];
    if (kind === 'choice') {
      // Any falsy node hides the whole section with its title, so a caller can pass false while it
      // has nothing to offer.
      const choice = choices?.[key];
      return (
        choice && (
          <FormSection key={name} title={label} required={required} error={error}>
            {choice}
          </FormSection>
        )
      );
    }
    if (kind === 'check') {
      return <CheckRow key={name} testID={testID} label={label} checked={value === true} onChange={write} />;
    }
    return (
      <TextField
        key={name}
        testID={testID}
        {...INPUTS[kind]}
        label={label}
        required={required}
        error={error}
        editable={!isLocked?.(field)}
        value={String(value)}
        onChangeText={(text) => write(typed ? typed(text) : text)}
        trailing={unit && <AppText tone="muted">{unit}</AppText>}
      />
    );
  });

type ListChoiceProps = Pick<
  ComponentProps<typeof SearchableChoiceList>,
  'testID' | 'searchPlaceholder' | 'listTitle' | 'emptyText'
> & {
  /**
   * While the query loads a skeleton stands in; a finished query without data gives an empty list.
   */
  query: { data: readonly ChoiceOption[] | undefined; isLoading: boolean };
  /**
   * The empty string means nothing chosen, and is turned into an empty selection for the list.
   */
  value: string;
  onChange: (value: string) => void;
};

/** One of a list with a search; empty when what was chosen is taken back. */
export function ListChoice({ query: { data, isLoading }, value, onChange, ...list }: ListChoiceProps) {
  if (isLoading) return <Skeleton height={44} />;
  return (
    <SearchableChoiceList
      {...list}
      mode="single"
      options={data ?? []}
      selected={value ? [value] : []}
      onChange={([chosen = '']) => onChange(chosen)}
    />
  );
}
