/*
 * Describes the fields of a vendor as data: their labels, kinds, checks and the form in which
 * their text is kept. The grouping matters to the checks, which take the identity only for a new
 * vendor and the purchase fields only for a selectable one. Code that treats all fields alike uses
 * the flat list at the end.
 */
import { toLatinDigits } from '@/core/text/digits';
import { amountOfText, digitsOnly, digitsUpTo } from '@/design/format/money';
import { given, hasDigits, type PartnerField } from '../fields';

/** One of the codes is enough. */
const code = (digits: number) =>
  ({
    kind: 'number',
    typed: (text: string) => digitsUpTo(digits, text),
    isFixed: true,
    kept: digitsOnly,
    // Text without digits passes here, because the other code may be the one that is filled in;
    // vendorFormErrors checks that one of them is complete. '1400' as a national id fails, having
    // 4 digits of 11.
    rule: (text: string, label: string) => (digitsOnly(text) ? hasDigits(digits)(text, label) : null),
  }) as const;

/**
 * Makes '3/5' into '3.5'. Only the first separator is replaced, so '1/2/3' becomes '1.2/3' and
 * fails the pattern below.
 */
const commissionText = (text: string) => toLatinDigits(text).trim().replace(/[٫/]/, '.');

/** What is wrong with a percentage, if there is one. */
export function commissionProblemOf(text: string): string | null {
  const commission = commissionText(text);
  // Empty is no problem here; the rule of the field asks for a value itself.
  if (!commission) return null;
  // Digits are needed on both sides of the point, so '5.' and '-1' fail just as '12.345' does.
  // What passes is surely a number for the comparison below.
  if (!/^\d+(\.\d{1,2})?$/.test(commission)) return 'درصد کمیسیون حداکثر دو رقم اعشار دارد.';
  return Number(commission) > 100 ? 'درصد کمیسیون باید بین ۰ تا ۱۰۰ باشد.' : null;
}

/** What is kept about a supplier. A new field is a line here: all else follows it. */
export const VENDOR_FIELDS = {
  /** A new supplier is looked up by it. */
  identity: [
    { name: 'nationalCode', testID: 'input-vendor-national-code', label: 'کد ملی', ...code(10) },
    { name: 'nationalId', testID: 'input-vendor-national-id', label: 'شناسه ملی', ...code(11) },
  ],
  general: [
    {
      name: 'ownerSourceName',
      testID: 'input-vendor-name',
      label: 'نام تامین‌کننده',
      kind: 'text',
      rule: given('نام تامین‌کننده را وارد کنید.'),
    },
    { name: 'nickName', testID: 'input-vendor-nick', label: 'نام مستعار', kind: 'text' },
    {
      name: 'detailCode',
      testID: 'input-vendor-detail',
      label: 'کد تفصیلی',
      kind: 'number',
      sent: toLatinDigits,
      isNumber: true,
    },
    { name: 'isActive', testID: 'check-vendor-active', label: 'فعال', kind: 'check' },
    {
      name: 'isBuyerSelectable',
      testID: 'check-vendor-selectable',
      label: 'قابل انتخاب توسط مشتری',
      kind: 'check',
    },
    {
      // The supplier bears the freight.
      name: 'isFreightCostReimbursable',
      testID: 'check-vendor-freight',
      label: 'تقبل هزینهٔ حمل',
      kind: 'check',
    },
  ],
  /** Of a supplier whom customers may choose. */
  purchase: [
    {
      name: 'purchaseCommissionPercent',
      testID: 'input-vendor-commission',
      label: 'درصد کمیسیون خرید',
      kind: 'decimal',
      unit: 'درصد',
      sign: '٪',
      rule: (text: string) => given('درصد کمیسیون خرید الزامی است.')(text) ?? commissionProblemOf(text),
      kept: (text: string) => String(amountOfText(commissionText(text)) ?? ''),
      isNumber: true,
    },
    {
      name: 'defaultPurchaseWarehouseId',
      testID: 'vendor-warehouse',
      label: 'انبار پیش‌فرض خرید',
      kind: 'choice',
      rule: given('انبار پیش‌فرض خرید را انتخاب کنید.'),
    },
  ],
} as const satisfies Record<string, readonly PartnerField[]>;

/**
 * Derived from the table, so the names in the record and form types follow it.
 */
export type VendorField = (typeof VENDOR_FIELDS)[keyof typeof VENDOR_FIELDS][number];

/**
 * Keeps the order of the groups, in which vendorFacts adds the fields it doesn't name itself.
 */
export const ALL_VENDOR_FIELDS: readonly VendorField[] = Object.values(VENDOR_FIELDS).flat();
