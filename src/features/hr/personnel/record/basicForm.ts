import { normalizeMobile } from '@/core/text/digits';
import type { Edit } from '@/core/writes/kinds';
import { BASIC_FIELDS, MOBILE, NATIONAL_CODE } from '../fields';
import type { DetailAccount, Employee } from '../records';
import {
  type Body,
  type FieldChange,
  type FieldErrors,
  type FormValue,
  type FormValues,
  toFormValues,
  toPayload,
  validateFields,
} from '../values';

/** What is known of the person whose national code was typed. */
type Lookup = {
  /** The complete code; empty before there is one. */
  code: string;
  isAnswered: boolean;
  /** Who has an account already. What is typed over it belongs to that person, and goes with the code. */
  account: FormValues | null;
  /** The fields that the account filled. */
  filled: readonly string[];
};

export type BasicForm = {
  /** Null for a new employee. */
  employee: Employee | null;
  /** What the service holds, and of a field that was typed into what it held before. */
  stored: FormValues;
  /** The fields that were typed into since the last save. */
  typed: FormValues;
  lookup: Lookup;
  isSaving: boolean;
  /** Why the last save failed, until something is typed or saved. */
  failure: unknown;
};

export type FormAction =
  | FieldChange
  | { type: 'lookedUp'; account: DetailAccount | null }
  | { type: 'read'; employee: Employee }
  | { type: 'sent' }
  | { type: 'failed'; failure: unknown }
  /** `shown` is what stood in the fields when it was to be saved. */
  | { type: 'saved'; shown: FormValues; employee: Employee | null }
  | { type: 'dropped' };

const NO_LOOKUP: Lookup = { code: '', isAnswered: false, account: null, filled: [] };
const IDENTITY_FIELDS = ['firstName', 'lastName', 'detailCode'] as const;
const LOCKED_CODES: readonly string[] = [NATIONAL_CODE, 'detailCode'];

export const isCompleteNationalCode = (text: string) => /^\d{10}$/.test(text);

export const formOf = (employee: Employee | null): BasicForm => ({
  employee,
  stored: toFormValues(BASIC_FIELDS, employee),
  typed: {},
  lookup: NO_LOOKUP,
  isSaving: false,
  failure: null,
});

export const valuesIn = ({ stored, typed, lookup }: BasicForm): FormValues => ({
  ...stored,
  ...typed,
  ...lookup.account,
});

function lookupFor(last: Lookup, text: string): Lookup {
  const code = isCompleteNationalCode(text) ? text : '';
  if (code === last.code) return last;
  // Who was unknown is typed in by hand, also while the code is being corrected.
  return { ...NO_LOOKUP, code, isAnswered: !code && last.isAnswered && !last.account };
}

function typedInto(form: BasicForm, name: string, value: FormValue): BasicForm {
  const { lookup, typed, employee } = form;
  if (lookup.account && name in lookup.account) {
    return { ...form, lookup: { ...lookup, account: { ...lookup.account, [name]: value } } };
  }
  return {
    ...form,
    typed: { ...typed, [name]: value },
    lookup: name === NATIONAL_CODE && !employee ? lookupFor(lookup, String(value)) : lookup,
  };
}

function answered(form: BasicForm, account: DetailAccount | null): BasicForm {
  const lookup = { ...form.lookup, isAnswered: true };
  if (!account) return { ...form, lookup };
  const found: Record<string, string> = {
    firstName: account.firstName?.trim() ?? '',
    lastName: account.lastName?.trim() ?? '',
    detailCode: String(account.detailCode || ''),
    [MOBILE]: account.mobileNumber ?? '',
  };
  return {
    ...form,
    lookup: {
      ...lookup,
      // What the account lacks stays as it was typed.
      account: Object.fromEntries(
        Object.entries(found).map(([name, text]) => [name, text || (form.typed[name] ?? '')]),
      ),
      filled: IDENTITY_FIELDS.filter((name) => found[name]),
    },
  };
}

const only = (values: FormValues, isKept: (name: string) => boolean): FormValues =>
  Object.fromEntries(Object.entries(values).filter(([name]) => isKept(name)));

export function changeForm(form: BasicForm, action: FormAction): BasicForm {
  switch (action.type) {
    case 'typed':
      return typedInto({ ...form, failure: null }, action.name, action.value);
    case 'lookedUp':
      return answered(form, action.account);
    case 'read': {
      const { employee } = action;
      const held = toFormValues(BASIC_FIELDS, employee);
      const before = only(form.stored, (name) => name in form.typed && form.typed[name] !== held[name]);
      return { ...form, employee, stored: { ...held, ...before } };
    }
    case 'sent':
      return { ...form, isSaving: true };
    case 'failed':
      return { ...form, isSaving: false, failure: action.failure };
    case 'saved':
      return {
        ...form,
        isSaving: false,
        failure: null,
        stored: action.employee ? toFormValues(BASIC_FIELDS, action.employee) : action.shown,
        // Nothing of a created employee may wait for the next one.
        typed: form.employee ? only(form.typed, (name) => form.typed[name] !== action.shown[name]) : {},
      };
    case 'dropped':
      return formOf(form.employee);
  }
}

/** The fields that hold something that the service does not. */
export const unsavedIn = ({ typed, stored }: BasicForm): string[] =>
  Object.keys(typed).filter((name) => typed[name] !== stored[name]);

const HINTS = {
  first: 'ابتدا کدملی را وارد کنید',
  asking: 'در حال استعلام کدملی…',
  known: 'از حساب تفصیلی موجود خوانده شد',
} as const;

export const isLookingUp = ({ lookup }: BasicForm) => !!lookup.code && !lookup.isAnswered;

/** Whether a field can't be typed into, and why. */
export function lockOf({ employee, lookup }: BasicForm, name: string): { locked: boolean; hint?: string } {
  if (employee) return { locked: LOCKED_CODES.includes(name) };
  if (!IDENTITY_FIELDS.some((field) => field === name)) return { locked: false };
  if (!lookup.isAnswered) return { locked: true, hint: lookup.code ? HINTS.asking : HINTS.first };
  return lookup.filled.includes(name) ? { locked: true, hint: HINTS.known } : { locked: false };
}

export function formErrors(form: BasicForm): FieldErrors {
  const values = valuesIn(form);
  // Nobody can mend a locked code, and an amount that nobody touched goes back as it came.
  const checked = BASIC_FIELDS.filter(
    ({ name, kind }) =>
      !form.employee ||
      !(LOCKED_CODES.includes(name) || (kind === 'money' && values[name] === form.stored[name])),
  );
  return validateFields(checked, values);
}

const mobileOf = (text: unknown) => normalizeMobile(String(text ?? '').trim());

/** Employees sign in with their mobile number. */
export const changesSignIn = (form: BasicForm) =>
  !!form.employee?.userId && mobileOf(valuesIn(form)[MOBILE]) !== mobileOf(form.employee[MOBILE]);

const bodyOf = (values: FormValues): Body => ({
  ...toPayload(
    BASIC_FIELDS.filter(({ name }) => name in values),
    values,
  ),
  ...(MOBILE in values && { [MOBILE]: mobileOf(values[MOBILE]) }),
});

/** A new employee as the form has them. */
export const employeeBodyOf = (form: BasicForm): Body => bodyOf(valuesIn(form));

/** What the form changes of an employee. */
export const employeeEditOf = ({ stored, typed }: BasicForm): Edit<Body> => ({
  seen: toPayload(BASIC_FIELDS, stored),
  typed: bodyOf(typed),
});
