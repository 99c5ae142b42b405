import { normalizeMobile, toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { isAlike } from '@/core/writes/same';
import { formatJalaliDate, parseServerDate, toServerDate } from '@/design/format/dates';
import { amountOfText, digitsOnly, formatMoneyInput, wholeRialProblem } from '@/design/format/money';
import { type FieldSpec, MOBILE } from './fields';

/** Texts as they stand in the fields, days as the server takes them, and the states of switches. */
export type FormValue = string | boolean;
export type FormValues = Readonly<Record<string, FormValue>>;
export type FieldChange = { type: 'typed'; name: string; value: FormValue };
export type FieldErrors = Readonly<Record<string, string>>;
export type Body = Record<string, string | number | boolean | null>;

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/** A server day, whatever follows it. */
const DAY = /^\d{4}-\d{2}-\d{2}/;
const MOBILE_PATTERN = /^(?:\+98|98|0098|0)?(?:90|91|92|93|99)\d{8}$/;

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

export const fullNameOf = ({ firstName, lastName }: { firstName?: unknown; lastName?: unknown }) =>
  `${firstName ?? ''} ${lastName ?? ''}`.trim();

/** What a field makes of the text that was typed into it. */
export function readTyped({ kind, name, maxLength }: FieldSpec, text: string): string {
  switch (kind) {
    case 'code':
      return toLatinDigits(text);
    case 'digits': {
      const digits = digitsOnly(text);
      if (maxLength === undefined || digits.length <= maxLength) return digits;
      // A pasted number with the country's long prefix would lose its last digit.
      return (name === MOBILE ? normalizeMobile(digits) : digits).slice(0, maxLength);
    }
    case 'decimal':
      return readDecimal(text).slice(0, maxLength);
    default:
      return text;
  }
}

/** Every mark counts as the decimal point: grades are too small for groups of thousands. */
function readDecimal(text: string): string {
  const [whole = '', ...rest] = toLatinDigits(text)
    .replace(/[٫/,،]/g, '.')
    .replace(/[^0-9.]/g, '')
    .split('.');
  return rest.length ? `${whole}.${rest.join('')}` : whole;
}

export function toFormValues(
  specs: readonly FieldSpec[],
  record: Record<string, unknown> | null,
): FormValues {
  const storedIn = ({ name, kind }: FieldSpec): FormValue => {
    const stored = record?.[name];
    if (kind === 'switch') return stored === true;
    if (kind === 'date') return (typeof stored === 'string' && DAY.exec(stored)?.[0]) || '';
    return String(stored ?? '');
  };
  return Object.fromEntries(specs.map((spec) => [spec.name, storedIn(spec)]));
}

export function toPayload(specs: readonly FieldSpec[], values: FormValues): Body {
  const sentOf = ({ name, kind, keepEmpty, numeric }: FieldSpec) => {
    if (kind === 'switch') return values[name] === true;
    const text = trimmed(values[name]);
    if (!text) return keepEmpty ? '' : null;
    return numeric ? amountOfText(toLatinDigits(text)) : text;
  };
  return Object.fromEntries(specs.map((spec) => [spec.name, sentOf(spec)]));
}

/** Whether a stored record holds what was sent, as far as the service tells it. */
export function holdsBody(specs: readonly FieldSpec[], record: Record<string, unknown>, body: Body): boolean {
  const told = specs.filter(({ name }) => name in record);
  const stored = toPayload(told, toFormValues(told, record));
  return told.length > 0 && told.every(({ name }) => isAlike(stored[name] || null, body[name] || null));
}

function validateField(spec: FieldSpec, value: FormValue | undefined): string | undefined {
  const { name, label, kind, required, exactLength, maxLength } = spec;
  if (kind === 'switch') return undefined;
  const text = trimmed(value);
  if (!text) return required ? `${label} را وارد کنید` : undefined;
  if (name === MOBILE) {
    return MOBILE_PATTERN.test(toLatinDigits(text)) ? undefined : `${label} معتبر نیست`;
  }
  if (exactLength !== undefined && text.length !== exactLength) {
    return `${label} باید ${toPersianDigits(exactLength)} رقم باشد`;
  }
  if (maxLength !== undefined && text.length > maxLength) {
    return `${label} حداکثر ${toPersianDigits(maxLength)} نویسه است`;
  }
  if (kind === 'email' && !EMAIL.test(text)) return `${label} معتبر نیست`;
  if (kind === 'decimal' && amountOfText(text) === null) return `${label} عدد معتبر نیست`;
  return kind === 'money' ? wholeRialProblem(text) : undefined;
}

/** What is wrong with a form, by field. Days compare as texts. */
export function validateFields(
  specs: readonly FieldSpec[],
  values: FormValues,
  today = toServerDate(new Date()),
): FieldErrors {
  return Object.fromEntries(
    specs.flatMap((spec) => {
      const value = values[spec.name];
      const isInFuture = spec.pastOnly && typeof value === 'string' && value > today;
      const problem =
        validateField(spec, value) ?? (isInFuture ? `${spec.label} نمی‌تواند در آینده باشد` : undefined);
      return problem ? [[spec.name, problem]] : [];
    }),
  );
}

export const dayOf = (value: FormValue | undefined) => parseServerDate(trimmed(value));

/** What the record itself calls the choice that it holds. Another choice has its name from the list. */
export const chosenIn = (record: Record<string, unknown> | null, { namedIn }: FieldSpec) =>
  namedIn && record?.[namedIn] ? String(record[namedIn]) : undefined;

/** The name of a choice, where its list was read. */
export type NameChoice = (spec: FieldSpec, id: string) => string | undefined;

/** What a field holds, as the form shows it. */
export function wordsOf(
  spec: FieldSpec,
  values: Body,
  record: Record<string, unknown>,
  nameChoice: NameChoice,
): string {
  const value = values[spec.name] ?? '';
  const text = String(value);
  switch (spec.kind) {
    case 'switch':
      return value ? 'بله' : 'خیر';
    case 'select':
      return text && (chosenIn(record, spec) ?? nameChoice(spec, text) ?? 'گزینه‌ای دیگر');
    case 'date':
      return formatJalaliDate(text);
    case 'money':
      return formatMoneyInput(text);
    default:
      return toPersianDigits(text);
  }
}
