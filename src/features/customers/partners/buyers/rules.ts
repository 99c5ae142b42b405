import type { GridRequest } from '@/core/http/gridRequest';
import { uniqueRows } from '@/core/http/replies';
import { toLatinDigits } from '@/core/text/digits';
import { isAlike } from '@/core/writes/same';
import { digitsOnly, MISSING } from '@/design/format/money';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { textOrNull } from '../texts';
import type { BuyerFilters, BuyerForm, BuyerKind, BuyerRow, BuyerTab } from './records';

export const BUYER_MENU_PATH: string = MENU_PATHS.buyerInfo;
const LEGAL = 2;
export const BUYER_TAB_TYPE = { private: 1, legal: LEGAL } as const satisfies Record<BuyerKind, number>;
export const BUYER_LIST_KINDS = {
  all: ['private', 'legal'],
  private: ['private'],
  legal: ['legal'],
} as const satisfies Record<BuyerTab, BuyerKind[]>;

export const NO_BUYER_FILTERS: BuyerFilters = {
  status: 'all',
  provinceId: null,
  province: null,
  city: null,
  grade: null,
};

export const buyerKindOf = ({ legalType }: Pick<BuyerRow, 'legalType'>): BuyerKind =>
  legalType === LEGAL ? 'legal' : 'private';
export const buyerKey = ({ shopId, userId }: Pick<BuyerRow, 'shopId' | 'userId'>) => `${shopId}-${userId}`;

// The form

export const emptyBuyerForm = (): BuyerForm => ({
  mobileNumber: '',
  firstName: '',
  lastName: '',
  shopName: '',
  nickName: '',
  nationalCode: '',
  nationalId: '',
  economicCode: '',
  registeredNumber: '',
  tell: '',
  postalCode: '',
  provinceId: '',
  cityId: '',
  address: '',
  shopGradeId: '',
  isActive: true,
});

export function buyerFormOf(row: BuyerRow): BuyerForm {
  const names = Object.keys(emptyBuyerForm()) as (keyof BuyerForm)[];
  return Object.fromEntries(names.map((name) => [name, row[name] ?? ''])) as BuyerForm;
}

type Check = readonly [isMet: boolean, problem: string];

const hasDigits = (text: string, count: number) => digitsOnly(text).length === count;

/** The first thing that is wrong with the form. */
export function buyerFormProblem(form: BuyerForm, legalType: number): string | null {
  const isGiven = (name: 'address' | 'firstName' | 'lastName' | 'shopName') => form[name].trim() !== '';
  const shared: Check[] = [
    [/^09\d{9}$/.test(digitsOnly(form.mobileNumber)), 'شماره موبایل معتبر نیست (۱۱ رقم، با ۰۹).'],
    [form.provinceId !== '', 'استان را انتخاب کنید.'],
    [form.cityId !== '', 'شهر را انتخاب کنید.'],
    [isGiven('address'), 'آدرس را وارد کنید.'],
  ];
  const ofKind: Check[] =
    legalType === BUYER_TAB_TYPE.private
      ? [
          [isGiven('firstName'), 'نام را وارد کنید.'],
          [isGiven('lastName'), 'نام خانوادگی را وارد کنید.'],
          [hasDigits(form.nationalCode, 10), 'کد ملی باید ۱۰ رقم باشد.'],
        ]
      : [
          [isGiven('shopName'), 'نام شرکت را وارد کنید.'],
          [hasDigits(form.nationalId, 11), 'شناسه ملی باید ۱۱ رقم باشد.'],
          [hasDigits(form.registeredNumber, 10), 'شماره ثبت باید ۱۰ رقم باشد.'],
          [hasDigits(form.economicCode, 15), 'کد اقتصادی باید ۱۵ رقم باشد.'],
        ];
  return [...shared, ...ofKind].find(([isMet]) => !isMet)?.[1] ?? null;
}

/** Keeps what a number is written with besides its digits. */
const numberTextOrNull = (text: string) => textOrNull(toLatinDigits(text));

/** The names of what the form holds by id. */
type ChosenNames = { province: string; city: string; shopGrade: string | null };

export function buildAddBuyerBody(form: BuyerForm, legalType: number, names: ChosenNames) {
  const shared = {
    mobileNumber: digitsOnly(form.mobileNumber),
    nickName: textOrNull(form.nickName),
    address: form.address.trim(),
    isActive: form.isActive,
    shopGradeId: form.shopGradeId || null,
    cityId: form.cityId,
    provinceId: form.provinceId,
    // Left out when empty.
    tell: numberTextOrNull(form.tell) ?? undefined,
    postalCode: numberTextOrNull(form.postalCode) ?? undefined,
    ...names,
    legalType,
    firstName: form.firstName.trim(),
    lastName: form.lastName.trim(),
  };
  if (legalType === BUYER_TAB_TYPE.private) {
    return { ...shared, nationalCode: digitsOnly(form.nationalCode) };
  }
  return {
    ...shared,
    nationalId: digitsOnly(form.nationalId),
    economicCode: digitsOnly(form.economicCode),
    registeredNumber: digitsOnly(form.registeredNumber),
    shopName: form.shopName.trim(),
  };
}
export type AddBuyerBody = ReturnType<typeof buildAddBuyerBody>;

/** Who the customer is stays as stored, whatever the form says. */
export function buildUpdateBuyerBody(form: BuyerForm, row: BuyerRow, names: ChosenNames) {
  const isLegal = buyerKindOf(row) === 'legal';
  return {
    shopId: row.shopId,
    userId: row.userId,
    mobileNumber: digitsOnly(form.mobileNumber),
    detailCode: row.detailCode ?? null,
    firstName: row.firstName,
    lastName: row.lastName,
    fullName: isLegal ? `${row.firstName ?? ''} ${row.lastName ?? ''}` : row.fullName,
    shopName: row.shopName ?? null,
    address: form.address.trim(),
    shopGradeId: form.shopGradeId || null,
    provinceId: form.provinceId,
    cityId: form.cityId,
    ...names,
    isActive: form.isActive,
    shopNetworkId: row.shopNetworkId,
    tell: numberTextOrNull(form.tell),
    postalCode: numberTextOrNull(form.postalCode),
    nationalId: isLegal ? (row.nationalId ?? null) : null,
    economicCode: isLegal ? digitsOnly(form.economicCode) : null,
    registeredNumber: isLegal ? digitsOnly(form.registeredNumber) : (row.registeredNumber ?? null),
    nationalCode: row.nationalCode ?? null,
    legalType: row.legalType,
    nickName: textOrNull(form.nickName),
  };
}
export type UpdateBuyerBody = ReturnType<typeof buildUpdateBuyerBody>;

/** Typed once, and never changed. */
const IDENTITY_FIELDS = ['firstName', 'lastName', 'shopName', 'nationalCode', 'nationalId'] as const;
const CONTACT_FIELDS = [
  'nickName',
  'registeredNumber',
  'economicCode',
  'tell',
  'postalCode',
  'address',
  'cityId',
] as const;

/** In whatever letters and digits it is stored. What was left out is the service's to fill in. */
const holds = (row: BuyerRow, body: Partial<BuyerRow>, fields: readonly (keyof BuyerRow)[]) =>
  fields.every((field) => body[field] === undefined || isAlike(row[field], body[field]));

export const isSamePerson = (row: BuyerRow, body: AddBuyerBody): boolean => holds(row, body, IDENTITY_FIELDS);

/** Whether a customer has all that was written. */
export const isBuyerOf = (row: BuyerRow, body: AddBuyerBody): boolean =>
  isSamePerson(row, body) &&
  holds(row, body, CONTACT_FIELDS) &&
  digitsOnly(row.mobileNumber ?? '') === body.mobileNumber &&
  row.isActive === body.isActive &&
  (!body.shopGradeId || row.shopGradeId === body.shopGradeId);

/** What a change may touch, as the service keeps it. A city belongs to its province, and changes with it. */
export type BuyerValues = Omit<BuyerForm, 'provinceId' | 'cityId'> & {
  place: Pick<BuyerForm, 'provinceId' | 'cityId'>;
};

export const buyerValuesOf = ({ provinceId, cityId, ...form }: BuyerForm): BuyerValues => ({
  ...form,
  mobileNumber: digitsOnly(form.mobileNumber),
  registeredNumber: digitsOnly(form.registeredNumber),
  economicCode: digitsOnly(form.economicCode),
  place: { provinceId, cityId },
});

export const buyerFormFrom = ({ place, ...values }: BuyerValues): BuyerForm => ({ ...values, ...place });

type Option = { value: string; label: string };

/** What the form offers to choose from. */
export type FormChoices = Record<'provinces' | 'cities' | 'grades', readonly Option[]>;

/** What was not chosen anew keeps the name that the customer has, even while the lists are missing. */
export function chosenNames(form: BuyerForm, row: BuyerRow | undefined, options: FormChoices): ChosenNames {
  const nameOf = (id: string, ownId: unknown, ownName: string | null | undefined, from: readonly Option[]) =>
    (id && id === ownId && ownName) || from.find(({ value }) => value === id)?.label;
  const grade = nameOf(form.shopGradeId, row?.shopGradeId, row?.shopGrade, options.grades);
  return {
    province: nameOf(form.provinceId, row?.provinceId, row?.province, options.provinces) ?? '',
    city: nameOf(form.cityId, row?.cityId, row?.city, options.cities) ?? '',
    shopGrade: !grade || grade === MISSING ? null : grade,
  };
}

// Filters and search

type FilterModel = GridRequest['filterModel'];

export const buyerFilterCount = ({ status, province, city, grade }: BuyerFilters): number =>
  [status !== 'all', province, city, grade].filter(Boolean).length;

export function buyerFilterModel({ status, province, city, grade }: BuyerFilters): FilterModel {
  const names = Object.entries({ province, city, shopGrade: grade }).flatMap(([column, filter]) =>
    filter ? [[column, { filterType: 'text', type: 'equals', filter }] as const] : [],
  );
  return {
    ...(status !== 'all' && { isActive: { filterType: 'set', values: [String(status === 'active')] } }),
    ...Object.fromEntries(names),
  };
}

export const buyerSearchTerm = (text: string): string => toLatinDigits(text).trim();

const isCode = (term: string) => /^[\d+\-\s]+$/.test(term);

const SEARCH_COLUMNS = {
  private: {
    codes: ['mobileNumber', 'nationalCode'],
    names: ['firstName', 'lastName', 'nickName', 'shopName'],
  },
  legal: {
    codes: ['mobileNumber', 'nationalId'],
    names: ['shopName', 'nickName', 'firstName', 'lastName'],
  },
} as const;

/** Rows with each text in its column. */
export const containing = (texts: Record<string, string>): FilterModel =>
  Object.fromEntries(
    Object.entries(texts).map(([column, filter]) => [
      column,
      { filterType: 'text', type: 'contains', filter },
    ]),
  );

/** The searches that find a text together: the service looks for it in one column at a time. */
export function buyerSearches(text: string, kind: BuyerKind): FilterModel[] {
  const term = buyerSearchTerm(text);
  if (!term) return [];
  const { codes, names } = SEARCH_COLUMNS[kind];
  if (isCode(term)) return codes.map((column) => containing({ [column]: term }));
  const [firstName = '', ...rest] = term.split(/\s+/);
  const lastName = rest.at(-1);
  return [
    ...names.map((column) => containing({ [column]: term })),
    // First and last name stand in columns of their own, and are typed as one.
    ...(lastName ? [containing({ firstName, lastName })] : []),
  ];
}

/** The first of the rows with one key counts. */
export const mergeBuyerRows = (lists: readonly (readonly BuyerRow[])[]): BuyerRow[] =>
  uniqueRows(lists.flat(), buyerKey);

// What a row shows

type Names = Pick<BuyerRow, 'legalType' | 'firstName' | 'lastName' | 'fullName' | 'shopName' | 'nickName'>;

const personName = ({ firstName, lastName }: Names) => [firstName, lastName].filter(Boolean).join(' ');

export const buyerDisplayName = (row: Names): string =>
  (buyerKindOf(row) === 'legal' ? row.shopName || row.fullName : personName(row)) || MISSING;

/** How the question before a deletion names the customer: by the shop first. */
export const buyerShopOrName = (row: Names): string => row.shopName || personName(row) || MISSING;

const besideDisplayName = (row: Names, name: string | null | undefined): string | null => {
  const text = textOrNull(name);
  return text === buyerDisplayName(row).trim() ? null : text;
};

export const buyerNickname = (row: Names): string | null => besideDisplayName(row, row.nickName);
export const buyerShopName = (row: Names): string | null =>
  row.legalType === BUYER_TAB_TYPE.private ? besideDisplayName(row, row.shopName) : null;

export const buyerPlace = ({ city, province }: Pick<BuyerRow, 'city' | 'province'>): string | null =>
  [city, province].filter(Boolean).join('، ') || null;

/** What the dialler is given: digits, and a leading plus. */
export const dialNumber = (phone: string | null | undefined): string =>
  toLatinDigits(phone ?? '')
    .replace(/[^\d+]/g, '')
    .replace(/(?!^)\+/g, '');
