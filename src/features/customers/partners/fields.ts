import { toPersianDigits } from '@/core/text/digits';
import { amountOfText, digitsOnly } from '@/design/format/money';

/** All that there is to say about one field of a customer or supplier. */
export type PartnerField = {
  /** Its key in the record, in the form and in what is sent. */
  name: string;
  testID: string;
  label: string;
  /** How it is typed and shown. The form itself draws what is chosen from a list. */
  kind: 'text' | 'textarea' | 'number' | 'decimal' | 'phone' | 'check' | 'choice';
  /** Stands behind the input, and is no part of the value. */
  unit?: string;
  /** Stands in place of the unit, directly behind the value, where that is read. */
  sign?: string;
  /** Part of who the partner is: typed once, never changed. */
  isFixed?: true;
  /** What it makes of the text that is typed into it. */
  typed?: (text: string) => string;
  /** What is wrong with its text. */
  rule?: (text: string, label: string) => string | null;
  /** Its text as the service keeps it: another way to write the same is no change. */
  kept?: (text: string) => string;
  /** Its text as it is sent, besides blanks around it. */
  sent?: (text: string) => string;
  /** It is a number in the record. */
  isNumber?: true;
  /** Without a value it is sent as an empty text. */
  keepsEmpty?: true;
  /** Without a value it is not sent for a new partner. */
  leftOut?: true;
};

type SentFor<Field extends PartnerField> = Field extends { kind: 'check' }
  ? boolean
  : (Field extends { isNumber: true } ? number : string) | null;

/** What the service is sent of the fields. */
type BodyOf<Fields extends PartnerField> = { [Field in Fields as Field['name']]?: SentFor<Field> };
/** What the service sends of them: any may be missing. */
export type RecordOf<Fields extends PartnerField> = {
  [Field in Fields as Field['name']]?: SentFor<Field> | null;
};
/** The fields as they stand in the form: texts, and the states of boxes. */
export type FormOf<Fields extends PartnerField> = {
  [Field in Fields as Field['name']]: Field extends { kind: 'check' } ? boolean : string;
};

// Rules

export const given =
  (problem: string) =>
  (text: string): string | null =>
    text.trim() ? null : problem;

export const hasDigits =
  (count: number) =>
  (text: string, label: string): string | null =>
    digitsOnly(text).length === count ? null : `${label} باید ${toPersianDigits(count)} رقم باشد.`;

/** Whether the form isn't taken without it. */
export const isRequired = ({ rule, label }: PartnerField): boolean => !!rule?.('', label);

/** What is wrong with each field, by its name. */
export type FieldErrors = Readonly<Record<string, string>>;

export function errorsIn(fields: readonly PartnerField[], form: object): FieldErrors {
  const values = form as Readonly<Record<string, string | boolean>>;
  return Object.fromEntries(
    fields.flatMap(({ name, label, rule }) => {
      const problem = rule?.(String(values[name]), label);
      return problem ? [[name, problem]] : [];
    }),
  );
}

// From the record to the form and back

/** The fields whose values are texts in the record. */
export const textNamesOf = <Field extends PartnerField>(fields: readonly Field[]) =>
  fields
    .filter(({ kind, isNumber }) => kind !== 'check' && !isNumber)
    .map(({ name }) => name as Field['name']);

export function formOf<Field extends PartnerField>(fields: readonly Field[], record: object): FormOf<Field> {
  const stored = record as Readonly<Record<string, unknown>>;
  return Object.fromEntries(
    fields.map(({ name, kind }) => [
      name,
      kind === 'check' ? stored[name] === true : String(stored[name] ?? ''),
    ]),
  ) as FormOf<Field>;
}

export const keptForm = <Form extends object>(fields: readonly PartnerField[], form: Form): Form => ({
  ...form,
  ...Object.fromEntries(
    fields.flatMap(({ name, kept }) => (kept ? [[name, kept(String(form[name as keyof Form]))]] : [])),
  ),
});

function sentOf({ kept, sent, isNumber, keepsEmpty }: PartnerField, value: unknown) {
  if (typeof value !== 'string') return value;
  const own = kept ? kept(value) : value;
  const text = (sent ? sent(own) : own).trim();
  if (isNumber) return amountOfText(text);
  return text || (keepsEmpty ? '' : null);
}

/** The fields as they are sent. */
export const bodyOf = <Field extends PartnerField>(fields: readonly Field[], form: object): BodyOf<Field> =>
  Object.fromEntries(
    fields.map((field) => [field.name, sentOf(field, form[field.name as keyof typeof form])]),
  ) as BodyOf<Field>;

/** What the fields are called, for whoever is told that somebody else has changed them. */
export const labelsOf = <Field extends PartnerField>(fields: readonly Field[]) =>
  Object.fromEntries(fields.map(({ name, label }) => [name, label])) as Record<Field['name'], string>;
