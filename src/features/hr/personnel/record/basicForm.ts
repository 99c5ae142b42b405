import { normalizeMobile } from '@/core/text/digits';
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
  /** What the user has last seen in each field as held by the service. */
  stored: FormValues;
  typed: FormValues;
  lookup: Lookup;
};

type Action =
  | FieldChange
  | { type: 'lookedUp'; account: DetailAccount | null }
  | { type: 'read'; employee: Employee }
  /** `shown` is what stood in the fields when it was to be saved. */
  | { type: 'saved'; shown: FormValues; employee: Employee | null }
  | { type: 'dropped' };

const NO_LOOKUP: Lookup = { code: '', isAnswered: false, account: null, filled: [] };
const IDENTITY_FIELDS = ['firstName', 'lastName', 'detailCode'] as const;
const LOCKED_CODES: readonly string[] = [NATIONAL_CODE, 'detailCode'];

export const isCompleteNationalCode = (text: string) => /^\d{10}$/.test(text);

export function formOf(employee: Employee | null): BasicForm {
  const stored = toFormValues(BASIC_FIELDS, employee);
  return { employee, stored, typed: stored, lookup: NO_LOOKUP };
}

export const valuesIn = ({ typed, lookup }: BasicForm): FormValues => ({ ...typed, ...lookup.account });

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

/**
 * The service holds something new. The fields that still show what was there `before` follow it; others were typed
 * into, over what was there then.
 */
function following(form: BasicForm, before: FormValues, held: FormValues): BasicForm {
  const typed: Record<string, FormValue> = {};
  const stored: Record<string, FormValue> = {};
  for (const { name } of BASIC_FIELDS) {
    const own = form.typed[name] ?? '';
    const now = held[name] ?? '';
    const isTypedInto = own !== before[name] && own !== now;
    typed[name] = isTypedInto ? own : now;
    stored[name] = isTypedInto ? (before[name] ?? '') : now;
  }
  return { ...form, stored, typed };
}

export function changeForm(form: BasicForm, action: Action): BasicForm {
  switch (action.type) {
    case 'typed':
      return typedInto(form, action.name, action.value);
    case 'lookedUp':
      return answered(form, action.account);
    case 'read':
      return {
        ...following(form, form.stored, toFormValues(BASIC_FIELDS, action.employee)),
        employee: action.employee,
      };
    case 'saved':
      return following(
        form,
        action.shown,
        action.employee ? toFormValues(BASIC_FIELDS, action.employee) : action.shown,
      );
    case 'dropped':
      return formOf(form.employee);
  }
}

/** Whether it holds something that the service does not. */
export const isTyped = (form: BasicForm) =>
  BASIC_FIELDS.some(({ name }) => form.typed[name] !== form.stored[name]);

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

const mobileIn = (values: FormValues) => normalizeMobile(String(values[MOBILE] ?? '').trim());

/** Employees sign in with their mobile number. */
export const changesSignIn = (form: BasicForm) =>
  !!form.employee?.userId && mobileIn(valuesIn(form)) !== mobileIn(form.stored);

/** The form as it is sent. */
export function employeeBodyOf(form: BasicForm): Body {
  const values = valuesIn(form);
  const isMobileTyped = !form.employee || values[MOBILE] !== form.stored[MOBILE];
  return { ...toPayload(BASIC_FIELDS, values), ...(isMobileTyped && { [MOBILE]: mobileIn(values) }) };
}

/** What the user saw before typing. */
export const seenBodyOf = ({ stored }: BasicForm): Body => toPayload(BASIC_FIELDS, stored);
