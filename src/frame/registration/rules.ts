/*
 * Holds the field tables of the registration form and the functions that read them. Role and
 * person kind select the codes in the body, while the kind alone selects which fields exist and
 * how they are judged. Typed text passes cleanInput, the whole form passes validateRegistration,
 * and registrationBody builds what is posted; the three look rules up through registrationRule, so
 * a change in RULES reaches them together.
 */
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { isolated } from '@/design/format/texts';
import { mobileInput } from '../signIn/rules';

export type RegistrationRole = 'seller' | 'buyer';
export type PersonKind = 'individual' | 'legal';

export const ROLE_LABELS = { seller: 'فروشنده', buyer: 'خریدار' } as const satisfies Record<
  RegistrationRole,
  string
>;
export const SHOP_TYPE = { buyer: 1, seller: 2 } as const satisfies Record<RegistrationRole, number>;
export const LEGAL_TYPE = { individual: 1, legal: 2 } as const satisfies Record<PersonKind, number>;

/**
 * The form and field types derive from this object, so a new field starts here, then needs a place
 * in REGISTRATION_FIELDS and a rule for each kind that lists it.
 */
export const EMPTY_REGISTRATION = {
  marketId: '',
  shopName: '',
  firstName: '',
  lastName: '',
  nationalCode: '',
  nationalId: '',
  economicCode: '',
  registeredNumber: '',
  mobileNumber: '',
  tel: '',
  provinceId: '',
  cityId: '',
  postalCode: '',
  address: '',
};

export type RegistrationForm = typeof EMPTY_REGISTRATION;
export type RegistrationField = keyof RegistrationForm;

/** The fields of each kind, in the order in which they are shown and sent. */
export const REGISTRATION_FIELDS = {
  individual: [
    'marketId',
    'firstName',
    'lastName',
    'nationalCode',
    'mobileNumber',
    'tel',
    'provinceId',
    'cityId',
    'postalCode',
    'address',
  ],
  legal: [
    'marketId',
    'shopName',
    'firstName',
    'lastName',
    'nationalId',
    'economicCode',
    'registeredNumber',
    'mobileNumber',
    'tel',
    'provinceId',
    'cityId',
    'postalCode',
    'address',
  ],
} as const satisfies Record<PersonKind, readonly RegistrationField[]>;

export type RegistrationRule = {
  label: string;
  /** Shown when the field is empty; a rule without it makes the field optional. */
  required?: string;
  maxLength?: number;
  /**
   * Tested against the trimmed value in Latin digits. The expressions used here have no g flag, so
   * test() keeps no position between calls.
   */
  pattern?: { test: RegExp; message: string };
  /** Digits only. */
  numeric?: true;
};

/**
 * Sets the maxLength key even when it is undefined. Where digits() is combined with it, digits()
 * has to be spread last, or its limit would be overwritten.
 */
const requiredText = (label: string, maxLength?: number): RegistrationRule => ({
  label,
  required: `${label} الزامی می‌باشد`,
  maxLength,
});

const digits = (maxLength: number, test: RegExp, message: string) =>
  ({ maxLength, numeric: true, pattern: { test, message } }) as const;

/**
 * The leading zero is optional: 9120000005 and 09120000005 both pass.
 */
const MOBILE = digits(11, /^0?9[0-9]{9}$/, `فرمت شماره موبایل: ${isolated('۰۹۱۲ ۱۲۳۴ ۵۶۷')}`);
const NATIONAL_CODE_FORMAT = 'فرمت کد ملی صحیح نمی باشد';

/**
 * tel and postalCode have no required text, so they may stay empty, but a filled one must match
 * its pattern.
 */
const SHARED = {
  marketId: requiredText('بازار'),
  tel: { label: 'شماره تلفن', ...digits(16, /^[0-9]{6,16}$/, 'فرمت شماره تلفن صحیح نمی باشد') },
  provinceId: requiredText('استان'),
  cityId: requiredText('شهر'),
  postalCode: { label: 'کد پستی', ...digits(10, /^[0-9]{10}$/, 'کد پستی معتبر نیست.') },
  address: requiredText('آدرس', 300),
} satisfies Partial<Record<RegistrationField, RegistrationRule>>;

const RULES: Record<PersonKind, Partial<Record<RegistrationField, RegistrationRule>>> = {
  individual: {
    ...SHARED,
    firstName: requiredText('نام', 50),
    lastName: requiredText('نام خانوادگی', 50),
    nationalCode: { ...requiredText('کد ملی'), ...digits(10, /^[0-9]{10}$/, NATIONAL_CODE_FORMAT) },
    mobileNumber: { ...requiredText('شماره موبایل'), ...MOBILE },
  },
  legal: {
    ...SHARED,
    shopName: requiredText('نام شرکت', 50),
    firstName: requiredText('نام مدیر', 50),
    lastName: requiredText('نام خانوادگی مدیر', 50),
    nationalId: { ...requiredText('کد ملی'), ...digits(15, /^[0-9]{10,15}$/, NATIONAL_CODE_FORMAT) },
    economicCode: {
      ...requiredText('کد اقتصادی'),
      ...digits(15, /^[0-9]{10,15}$/, 'فرمت کد اقتصادی صحیح نمی باشد'),
    },
    registeredNumber: {
      ...requiredText('شماره ثبت'),
      ...digits(10, /^[0-9]{3,10}$/, 'فرمت شماره ثبت صحیح نمی باشد'),
    },
    mobileNumber: { label: 'شماره موبایل', required: 'شماره موبایل را وارد کنید', ...MOBILE },
  },
};

export function registrationRule(kind: PersonKind, field: RegistrationField): RegistrationRule {
  const rule = RULES[kind][field];
  // The tables are Partial, so the types allow a listed field to have no rule; this makes such a
  // gap fail at once and by name.
  if (!rule) throw new Error(`No rule for ${field} (${kind})`);
  return rule;
}

/** What a field keeps of the typed text. */
export function cleanInput(kind: PersonKind, field: RegistrationField, text: string): string {
  const { numeric, maxLength } = registrationRule(kind, field);
  // Conversion comes before the strip, because \D matches Persian digits too: '۱۲-۳۴ab' becomes
  // '12-34ab', then '1234'.
  const cleaned = numeric ? toLatinDigits(text).replace(/\D/g, '') : text;
  if (!maxLength || cleaned.length <= maxLength) return cleaned;
  // Only a number with its country code is too long; cutting that would make another number of it.
  return field === 'mobileNumber' ? mobileInput(text) : cleaned.slice(0, maxLength);
}

function problemOf({ required, maxLength, pattern }: RegistrationRule, typed: string): string | undefined {
  const value = typed.trim();
  // Emptiness is settled first: an optional field has no required text, so it returns undefined
  // here and an empty value never meets the pattern. Length goes next, so an overlong value is
  // reported for its length.
  if (value === '') return required;
  if (maxLength && value.length > maxLength) return `حداکثر ${toPersianDigits(maxLength)} کاراکتر`;
  return pattern && !pattern.test.test(toLatinDigits(value)) ? pattern.message : undefined;
}

type RegistrationProblems = Partial<Record<RegistrationField, string>>;

/**
 * A field without a problem gets no key, so an empty object means that the form passed.
 */
export function validateRegistration(kind: PersonKind, form: RegistrationForm): RegistrationProblems {
  const problems: RegistrationProblems = {};
  for (const field of REGISTRATION_FIELDS[kind]) {
    const problem = problemOf(registrationRule(kind, field), form[field]);
    if (problem) problems[field] = problem;
  }
  return problems;
}

export type RegistrationBody = { legalType: number; shopType: number } & Partial<RegistrationForm>;

export function registrationBody(
  role: RegistrationRole,
  kind: PersonKind,
  form: RegistrationForm,
): RegistrationBody {
  const body: RegistrationBody = { legalType: LEGAL_TYPE[kind], shopType: SHOP_TYPE[role] };
  for (const field of REGISTRATION_FIELDS[kind]) {
    // Trimmed as in problemOf, so that what is sent is what was judged. Numeric fields turn Latin,
    // '۰۰۱۲۳۴۵۶۷۸' going out as '0012345678', while an address keeps its digits as typed. Empty
    // optional fields are sent as empty strings.
    const value = form[field].trim();
    body[field] = registrationRule(kind, field).numeric ? toLatinDigits(value) : value;
  }
  return body;
}
