import { toLatinDigits } from '@/core/text/digits';
import { digitsOnly, digitsUpTo } from '@/design/format/money';
import { mobileInput } from '@/frame/signIn/rules';
import { given, hasDigits, type PartnerField } from '../fields';

const isFixed = true;
const keepsEmpty = true;
const leftOut = true;

/** A code of so many digits. */
const code = (digits: number) =>
  ({
    kind: 'number',
    typed: (text: string) => digitsUpTo(digits, text),
    rule: hasDigits(digits),
    kept: digitsOnly,
  }) as const;

const isMobile = (text: string) =>
  /^09\d{9}$/.test(digitsOnly(text)) ? null : 'شماره موبایل معتبر نیست (۱۱ رقم، با ۰۹).';

/**
 * What is kept about a customer. A new field is a line here: the record, the form, its rules, what is sent and what is
 * told of somebody else's change follow it.
 */
export const BUYER_FIELDS = {
  private: [
    {
      name: 'firstName',
      testID: 'input-buyer-first',
      label: 'نام',
      kind: 'text',
      isFixed,
      keepsEmpty,
      rule: given('نام را وارد کنید.'),
    },
    {
      name: 'lastName',
      testID: 'input-buyer-last',
      label: 'نام خانوادگی',
      kind: 'text',
      isFixed,
      keepsEmpty,
      rule: given('نام خانوادگی را وارد کنید.'),
    },
    { name: 'nationalCode', testID: 'input-buyer-national-code', label: 'کد ملی', ...code(10), isFixed },
  ],
  legal: [
    {
      name: 'shopName',
      testID: 'input-buyer-shop',
      label: 'نام شرکت',
      kind: 'text',
      isFixed,
      rule: given('نام شرکت را وارد کنید.'),
    },
    { name: 'nationalId', testID: 'input-buyer-national-id', label: 'شناسه ملی', ...code(11), isFixed },
    { name: 'registeredNumber', testID: 'input-buyer-registered', label: 'شماره ثبت', ...code(10) },
    { name: 'economicCode', testID: 'input-buyer-economic', label: 'کد اقتصادی', ...code(15) },
    {
      name: 'firstName',
      testID: 'input-buyer-first',
      label: 'نام مسئول',
      kind: 'text',
      isFixed,
      keepsEmpty,
    },
    {
      name: 'lastName',
      testID: 'input-buyer-last',
      label: 'نام خانوادگی مسئول',
      kind: 'text',
      isFixed,
      keepsEmpty,
    },
  ],
  both: [
    {
      name: 'mobileNumber',
      testID: 'input-buyer-mobile',
      label: 'شماره موبایل',
      kind: 'phone',
      // Cuts it too: a pasted number with its country code is longer.
      typed: mobileInput,
      rule: isMobile,
      kept: digitsOnly,
    },
    { name: 'nickName', testID: 'input-buyer-nick', label: 'نام مستعار', kind: 'text' },
    // Both keep what a number is written with besides its digits.
    { name: 'tell', testID: 'input-buyer-tell', label: 'تلفن', kind: 'phone', sent: toLatinDigits, leftOut },
    {
      name: 'postalCode',
      testID: 'input-buyer-postal',
      label: 'کد پستی',
      kind: 'number',
      sent: toLatinDigits,
      leftOut,
    },
    {
      name: 'provinceId',
      testID: 'buyer-province',
      label: 'استان',
      kind: 'choice',
      rule: given('استان را انتخاب کنید.'),
    },
    {
      name: 'cityId',
      testID: 'buyer-city',
      label: 'شهر',
      kind: 'choice',
      rule: given('شهر را انتخاب کنید.'),
    },
    {
      name: 'address',
      testID: 'input-buyer-address',
      label: 'آدرس',
      kind: 'textarea',
      rule: given('آدرس را وارد کنید.'),
    },
    { name: 'shopGradeId', testID: 'buyer-grade', label: 'گروه مشتری', kind: 'choice' },
    { name: 'isActive', testID: 'check-buyer-active', label: 'فعال', kind: 'check' },
  ],
} as const satisfies Record<string, readonly PartnerField[]>;

export type BuyerField = (typeof BUYER_FIELDS)[keyof typeof BUYER_FIELDS][number];

export const ALL_BUYER_FIELDS: readonly BuyerField[] = Object.values(BUYER_FIELDS).flat();

/** The fields of one kind, in the order of the form. */
export const buyerFieldsOf = (kind: 'private' | 'legal'): readonly BuyerField[] => [
  ...BUYER_FIELDS[kind],
  ...BUYER_FIELDS.both,
];
