import { toPersianDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import { isAlike } from '@/core/writes/same';
import { digitsOnly } from '@/design/format/money';
import { firstMistake } from '@/design/inputs/mistakes';
import { searchTextsOf } from '@/design/pickers/searchOptions';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { bodyOf, errorsIn, type FieldErrors, formOf, keptForm, type PartnerField } from '../fields';
import { ALL_VENDOR_FIELDS, commissionProblemOf, VENDOR_FIELDS } from './fields';
import type { Identity, OwnerSource, VendorForm } from './records';

export const VENDOR_MENU_PATH: string = MENU_PATHS.vendorList;
export const YES = { yes: 'بله', no: 'خیر' } as const;
export const NETWORK_SUPPLIER_NOTE = 'تامین‌کننده شبکه تجوریکس · فقط خواندنی';

export const vendorRowKey = ({ ownerSourceId, ownerSourceName }: OwnerSource): string =>
  ownerSourceId || `network-${ownerSourceName ?? ''}`;

export type KeyedVendor = OwnerSource & { key: string };

/** Suppliers of the network may share a name or have none: the later ones are numbered. */
export function keyedVendors(rows: readonly OwnerSource[]): KeyedVendor[] {
  const counts = new Map<string, number>();
  return rows.map((row) => {
    const key = vendorRowKey(row);
    const count = (counts.get(key) ?? 0) + 1;
    counts.set(key, count);
    return { ...row, key: count === 1 ? key : `${key}#${count}` };
  });
}

export function vendorCounts(rows: readonly OwnerSource[]) {
  const active = rows.filter(({ isActive }) => isActive).length;
  return {
    all: rows.length,
    active,
    inactive: rows.length - active,
    selectable: rows.filter(({ isBuyerSelectable }) => isBuyerSelectable).length,
  };
}

const searchTextOf = ({ ownerSourceName, nickName, nationalCode, nationalId }: OwnerSource) =>
  [ownerSourceName, nickName, nationalCode, nationalId].map((text) => text ?? '').join('|');

/** Those with the text in a name or an identity code. */
export function searchVendors<Row extends OwnerSource>(rows: readonly Row[], search: string): readonly Row[] {
  const wanted = normalizeSearchText(search);
  if (!wanted) return rows;
  const texts = searchTextsOf(rows, searchTextOf);
  return rows.filter((_, index) => texts[index]?.includes(wanted));
}

/** The detail sheet begins with them; every other field follows by itself. */
const FIRST_FACTS = [
  'ownerSourceName',
  'nickName',
  'nationalCode',
  'nationalId',
  'detailCode',
  'purchaseCommissionPercent',
  'isFreightCostReimbursable',
  'isBuyerSelectable',
] as const;
/** The list tells the state, and of the warehouse only its id is known. */
const NO_FACTS: readonly string[] = ['isActive', 'defaultPurchaseWarehouseId'];

function factOf({ kind, sign = '' }: PartnerField, value: unknown): string {
  if (kind === 'check') return value ? YES.yes : YES.no;
  const text = String(value ?? '');
  return text && (kind === 'text' || kind === 'textarea' ? text : toPersianDigits(text) + sign);
}

/** What is known of a supplier, as the detail sheet lists it. */
export const vendorFacts = (vendor: OwnerSource): { label: string; value: string }[] =>
  [...new Set([...FIRST_FACTS, ...ALL_VENDOR_FIELDS.map(({ name }) => name)])].flatMap((name) => {
    const field = ALL_VENDOR_FIELDS.find((one) => one.name === name);
    const value = field && !NO_FACTS.includes(name) && factOf(field, vendor[name]);
    return value ? [{ label: field.label, value }] : [];
  });

// The form

export const vendorFormOf = (row: OwnerSource): VendorForm => formOf(ALL_VENDOR_FIELDS, row);
export const emptyVendorForm = (): VendorForm => formOf(ALL_VENDOR_FIELDS, { isActive: true });

/** What can be looked up: a complete national code goes before a complete national id. */
export function identityOf(form: Pick<VendorForm, 'nationalCode' | 'nationalId'>): Identity | null {
  const [nationalCode, nationalId] = [digitsOnly(form.nationalCode), digitsOnly(form.nationalId)];
  if (nationalCode.length === 10) return { nationalCode };
  return nationalId.length === 11 ? { nationalId } : null;
}

/** What is wrong with each field. The identity of a supplier that is there already can't be changed any more, and is not judged. */
export function vendorFormErrors(form: VendorForm, isNew: boolean): FieldErrors {
  const { identity, general, purchase } = VENDOR_FIELDS;
  const fields = [...(isNew ? identity : []), ...general, ...(form.isBuyerSelectable ? purchase : [])];
  // Comes first, and says more than what is wrong with the one code.
  const unknown = isNew && !identityOf(form) && { nationalCode: 'کد ملی یا شناسه ملی را وارد کنید.' };
  return { ...unknown, ...errorsIn(fields, form), ...unknown };
}

export const vendorFormProblem = (form: VendorForm, isNew: boolean): string | null =>
  firstMistake(vendorFormErrors(form, isNew));

/** Without a row the supplier is a new one, which has no purchase fields until customers may choose it. */
export function buildVendorBody(form: VendorForm, row: OwnerSource | null) {
  const { ownerSourceName, ...body } = bodyOf(ALL_VENDOR_FIELDS, form);
  const hasPurchaseFields = !!row || form.isBuyerSelectable;
  return {
    ...(row
      ? { ownerSourceId: row.ownerSourceId, ownerId: row.ownerId ?? null, detailId: row.detailId ?? null }
      : { ownerSourceName }),
    ...body,
    ...(!hasPurchaseFields && { purchaseCommissionPercent: null, defaultPurchaseWarehouseId: null }),
  };
}
export type VendorBody = ReturnType<typeof buildVendorBody>;

export const keptVendorForm = (form: VendorForm): VendorForm => keptForm(ALL_VENDOR_FIELDS, form);

/** What the form changes of a supplier that was `seen` before. */
export function vendorValuesOf(form: VendorForm, seen: VendorForm): VendorForm {
  // Only a field that is hidden can still be wrong: nobody can correct it there, so it stays as it was.
  const { purchaseCommissionPercent } = commissionProblemOf(form.purchaseCommissionPercent) ? seen : form;
  return keptVendorForm({ ...form, purchaseCommissionPercent });
}

/** Who a supplier is can't be changed later. */
export function isSameVendor(row: OwnerSource, form: VendorForm): boolean {
  const own = vendorFormOf(row);
  return (
    isAlike(own.ownerSourceName, form.ownerSourceName) &&
    digitsOnly(own.nationalCode) === digitsOnly(form.nationalCode) &&
    digitsOnly(own.nationalId) === digitsOnly(form.nationalId)
  );
}

/** Whether a supplier is what a form has defined. A code that was left out is the service's to give. */
export function isVendorOf(row: OwnerSource, form: VendorForm): boolean {
  const own = buildVendorBody({ ...vendorFormOf(row), ...(!form.detailCode && { detailCode: '' }) }, null);
  const asked = Object.entries(buildVendorBody(form, null));
  return asked.every(([name, value]) => isAlike(own[name as keyof VendorBody], value));
}
