/*
 * Holds the decisions of a new sale as pure functions: how form values become the bodies for a
 * customer and an order, how customers are recognized and named, and what keeps a form from being
 * sent. The three invoice builders share the same base and differ in where the name, the address
 * and the warehouse come from. Validation lists the rules that apply to the chosen type of sale
 * and keeps the first broken one of each field. Nothing here sends a request or holds state.
 */
import { isValidMobile, normalizeMobile, toPersianDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import { withRial } from '@/design/format/texts';
import { SALE_KINDS, type SaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import type {
  BuyerLovRow,
  CreatedCustomer,
  CustomerKind,
  DeliveryChoice,
  NewCustomerValues,
  SaleOrderBody,
} from './records';

export const EMPTY_NEW_CUSTOMER: NewCustomerValues = {
  walkInName: '',
  firstName: '',
  lastName: '',
  nationalCode: '',
  shopName: '',
  managerFirstName: '',
  managerLastName: '',
  economicCode: '',
  nationalId: '',
  registeredNumber: '',
  mobileNumber: '',
  tellNumber: '',
  provinceId: null,
  cityId: null,
  address: '',
  postalCode: '',
  shopGradeId: null,
};

/**
 * In person is the default, so no warehouse is asked for until the seller switches it off.
 */
export const DEFAULT_DELIVERY: DeliveryChoice = {
  warehouseId: null,
  isFaceToFace: true,
  requestedOwnerSourceId: null,
};

const JURIDICAL = 2;

export const legalTypeOf = (kind: CustomerKind) => (kind === 'private' ? 1 : JURIDICAL);
/**
 * Any value but 2, a missing one included, reads as a person.
 */
export const customerKindOf = ({ legalType }: BuyerLovRow): CustomerKind =>
  legalType === JURIDICAL ? 'juridical' : 'private';

export const nationalNumberOf = (kind: CustomerKind, { nationalCode, nationalId }: NewCustomerValues) =>
  kind === 'private' ? nationalCode : nationalId;

type Names = Pick<BuyerLovRow, 'firstName' | 'lastName' | 'shopName'>;

/**
 * The joining space stays when a part is missing: «علی» without a last name gives «علی » with a
 * space at its end. `buyerName` trims it, and `isBuyerOf` normalizes both sides before it
 * compares.
 */
const customerFullName = (kind: CustomerKind, { firstName, lastName, shopName }: Names): string =>
  kind === 'private' ? `${firstName ?? ''} ${lastName ?? ''}` : (shopName ?? '');

/**
 * The values are taken as they are, so `validate` has to come first. A person's full name doubles
 * as the shop name, while a company carries its manager's names as first and last name.
 */
export function newBuyerBody(kind: CustomerKind, values: NewCustomerValues) {
  const { firstName, lastName, mobileNumber, tellNumber, postalCode, address, cityId, shopGradeId } = values;
  const shared = {
    isFaceToFace: true,
    legalType: legalTypeOf(kind),
    mobileNumber,
    tell: tellNumber,
    postalCode,
    address,
    cityId: cityId ?? '',
    shopGradeId,
    isActive: true,
  };
  // A person's body sends the company fields as explicit nulls; a company's body has no
  // `nationalCode` key at all.
  if (kind === 'private') {
    return {
      ...shared,
      firstName,
      lastName,
      shopName: customerFullName(kind, values),
      nationalCode: values.nationalCode,
      nationalId: null,
      economicCode: null,
      registeredNumber: null,
    };
  }
  const { managerFirstName, managerLastName, shopName, nationalId, economicCode, registeredNumber } = values;
  return {
    ...shared,
    firstName: managerFirstName,
    lastName: managerLastName,
    shopName,
    nationalId,
    economicCode,
    registeredNumber,
  };
}

/**
 * True for every order, whatever the delivery says; the choice of the seller shows in
 * `warehouseId` instead.
 */
const faceToFace = (saleKind: SaleKind) =>
  ({ isFaceToFace: true, category: SALE_KINDS[saleKind].category }) as const;

/**
 * Null means that nothing goes to a warehouse: a service, or goods taken along. Goods to be
 * delivered give the id, or an empty string when none is known, so the two cases stay apart.
 */
const receivingWarehouse = (
  saleKind: SaleKind,
  { isFaceToFace }: DeliveryChoice,
  warehouseId: string | null | undefined,
) => (saleKind === 'service' || isFaceToFace ? null : (warehouseId ?? ''));

/**
 * The body has no `ownerNetworkId`, which makes `isNewSaleOf` fall back to the name. Runs of
 * spaces become one, so «  علی   رضایی » goes out as «علی رضایی».
 */
export const invoiceForWalkIn = (
  { walkInName, address, mobileNumber }: NewCustomerValues,
  saleKind: SaleKind = 'goods',
): SaleOrderBody => ({
  ...faceToFace(saleKind),
  fullName: walkInName.replace(/\s+/g, ' ').trim(),
  address,
  tel: mobileNumber,
  requestedOwnerSourceId: null,
});

/**
 * The address and the phone come from the stored record, not from the form. An empty source id
 * becomes null, the form in which `isNewSaleOf` compares it.
 */
export const invoiceForExistingBuyer = (
  kind: CustomerKind,
  buyer: BuyerLovRow,
  delivery: DeliveryChoice,
  saleKind: SaleKind = 'goods',
): SaleOrderBody => ({
  ...faceToFace(saleKind),
  fullName: customerFullName(kind, buyer),
  ownerNetworkId: buyer.shopNetworkId,
  warehouseId: receivingWarehouse(saleKind, delivery, delivery.warehouseId),
  address: buyer.address ?? '',
  tel: buyer.mobileNumber,
  requestedOwnerSourceId: delivery.requestedOwnerSourceId || null,
});

/**
 * The warehouse that came with the customer goes before the one in the delivery. The address and
 * the phone are those typed now, which may be newer than what the customer was created with. The
 * source is null whatever the delivery says.
 */
export const invoiceForNewBuyer = (
  kind: CustomerKind,
  values: NewCustomerValues,
  customer: CreatedCustomer,
  delivery: DeliveryChoice,
  saleKind: SaleKind = 'goods',
): SaleOrderBody => ({
  ...faceToFace(saleKind),
  fullName: customerFullName(kind, values),
  ownerNetworkId: customer.shopNetworkId,
  warehouseId: receivingWarehouse(saleKind, delivery, customer.warehouseId || delivery.warehouseId),
  address: values.address,
  tel: values.mobileNumber,
  requestedOwnerSourceId: null,
});

/** Whether a sale is the one that a body asks for: for the same customer, from the same source and still empty. */
export function isNewSaleOf(
  row: ConfirmedOrderRow,
  { ownerNetworkId, fullName, requestedOwnerSourceId }: SaleOrderBody,
): boolean {
  // Without an owner id in the body, the row must have none either and carry exactly the same
  // name; a registered customer of that name doesn't count.
  const isCustomers = ownerNetworkId
    ? row.ownerNetworkId === ownerNetworkId
    : !row.ownerNetworkId && row.ownerBusinessName === fullName;
  // A missing count passes as empty, just like 0. A missing or empty source of the row is read as
  // null, to equal the null in the body.
  return isCustomers && !row.itemCount && (row.requestedOwnerSourceId || null) === requestedOwnerSourceId;
}

/** The known customers with this very mobile number, each once. */
export function findWalkInMatches(typedMobile: string, rows: readonly BuyerLovRow[]): BuyerLovRow[] {
  // Both sides are normalized, so «۰۹۱۲۰۰۰۰۰۰۱» finds a row with «+98 912 000 0001». When nothing
  // is left of the typed number no row matches, not even one without a number.
  const wanted = normalizeMobile(typedMobile);
  const matches = new Map<string, BuyerLovRow>();
  for (const row of rows) {
    const isMatch = !!wanted && normalizeMobile(String(row.mobileNumber ?? '')) === wanted;
    // The first row of a customer stays, and the map returns customers in the order they were met.
    if (isMatch && !matches.has(row.shopNetworkId)) matches.set(row.shopNetworkId, row);
  }
  return [...matches.values()];
}

/** Whether a customer of the seller is the one that was typed. */
export const isBuyerOf = (kind: CustomerKind, values: NewCustomerValues, buyer: BuyerLovRow): boolean =>
  normalizeMobile(String(buyer.mobileNumber ?? '')) === normalizeMobile(values.mobileNumber) &&
  normalizeSearchText(customerFullName(kind, buyer)) === normalizeSearchText(customerFullName(kind, values));

export const buyerName = (kind: CustomerKind, buyer: BuyerLovRow): string =>
  customerFullName(kind, buyer).trim();

/**
 * Without a detail code the title starts with the dash.
 */
export const buyerTitle = (kind: CustomerKind, buyer: BuyerLovRow): string =>
  `${toPersianDigits(buyer.detailCode ?? '')} - ${buyerName(kind, buyer)}`;

/**
 * Empty parts are dropped first, so a lone city or province gets no separator.
 */
export const buyerLocation = ({ city, province }: Pick<BuyerLovRow, 'city' | 'province'>): string =>
  [city, province].filter(Boolean).join(' | ');

/** The service gives what a customer owes as credit: each wording goes with the other one's amount. */
export function buyerBalance({
  remDebit,
  remDebitStr,
  remCreditStr,
}: Pick<BuyerLovRow, 'remDebit' | 'remDebitStr' | 'remCreditStr'>): string {
  // Only an exact 0 selects the debtor wording. With `remDebit` 0 and a credit of «1,250,000» the
  // text names a debtor of that amount; with 5, or with no value at all, it names a creditor.
  const text =
    remDebit === 0
      ? `مانده بدهکار: ${withRial(remCreditStr || '0')}`
      : `مانده بستانکار: ${withRial(remDebitStr || '0')}`;
  return toPersianDigits(text);
}

export type SaleType = 'walkIn' | 'fixed';
type BuyerMode = 'existing' | 'new';

/** What the seller has decided so far. */
export type SaleForm = {
  saleType: SaleType;
  customerKind: CustomerKind;
  buyerMode: BuyerMode;
  values: NewCustomerValues;
  delivery: DeliveryChoice;
  buyer: BuyerLovRow | null;
};

/**
 * A field without a key has no error, so a valid form gives an object without keys.
 */
export type SaleFormErrors = Partial<Record<keyof NewCustomerValues | 'buyer' | 'warehouseId', string>>;

/** The first rule of a field that its value breaks. */
type Rule = readonly [field: keyof SaleFormErrors, isBroken: boolean, message: string];

/**
 * All conditions are computed at once, so each must bear values that an earlier rule has already
 * found broken. The order matters twice: within a field the first broken rule gives the message,
 * and across fields it sets the order of the errors.
 */
function rulesOf({ saleType, buyerMode, customerKind, values, buyer, delivery }: SaleForm): Rule[] {
  // Null, an empty string and spaces alone all count as blank.
  const isBlank = (field: keyof NewCustomerValues) => !values[field]?.trim();
  const mobile: Rule[] = [
    ['mobileNumber', isBlank('mobileNumber'), 'شماره موبایل الزامی است.'],
    ['mobileNumber', !isValidMobile(values.mobileNumber), 'شماره موبایل معتبر نیست.'],
  ];
  if (saleType === 'walkIn') {
    return [['walkInName', isBlank('walkInName'), 'نام مشتری الزامی است.'], ...mobile];
  }
  if (buyerMode === 'existing') {
    // The warehouse is asked for only once there is a buyer, so an empty form complains about the
    // buyer alone.
    const needsWarehouse = !!buyer && !delivery.isFaceToFace && !delivery.warehouseId;
    return [
      ['buyer', !buyer, 'مشتری را انتخاب کنید.'],
      ['warehouseId', needsWarehouse, 'انبار مشتری را انتخاب کنید.'],
    ];
  }
  // The lengths count every character, spaces included, and nothing checks here that they are
  // digits.
  const ofKind: Rule[] =
    customerKind === 'private'
      ? [
          ['nationalCode', isBlank('nationalCode'), 'کد ملی الزامی است.'],
          ['nationalCode', values.nationalCode.length !== 10, 'کد ملی باید ۱۰ رقم باشد.'],
          ['firstName', isBlank('firstName'), 'نام الزامی است.'],
          ['provinceId', !values.provinceId, 'استان را انتخاب کنید.'],
          ['cityId', !values.cityId, 'شهر را انتخاب کنید.'],
        ]
      : [
          ['nationalId', isBlank('nationalId'), 'شناسه ملی الزامی است.'],
          ['nationalId', values.nationalId.length !== 11, 'شناسه ملی باید ۱۱ رقم باشد.'],
          ['shopName', isBlank('shopName'), 'نام شرکت الزامی است.'],
        ];
  // The landline is optional: an empty one passes, any other must be a 0 and ten more digits, 11
  // in all.
  const { tellNumber } = values;
  return [
    ...ofKind,
    ['tellNumber', !!tellNumber && !/^0\d{10}$/.test(tellNumber), 'شماره تلفن معتبر وارد نمایید.'],
    ...mobile,
    ['address', isBlank('address'), 'آدرس الزامی است.'],
  ];
}

export function validate(form: SaleForm): SaleFormErrors {
  const errors: SaleFormErrors = {};
  for (const [field, isBroken, message] of rulesOf(form)) {
    // An empty national code breaks two rules, and `??=` keeps the first message, that it is
    // required.
    if (isBroken) errors[field] ??= message;
  }
  return errors;
}
