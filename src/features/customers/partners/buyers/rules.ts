import type { GridRequest } from '@/core/http/gridRequest';
import { uniqueRows } from '@/core/http/replies';
import { toLatinDigits } from '@/core/text/digits';
import { isAlike } from '@/core/writes/same';
import { digitsOnly, MISSING } from '@/design/format/money';
import { firstMistake } from '@/design/inputs/mistakes';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { bodyOf, errorsIn, type FieldErrors, formOf, keptForm } from '../fields';
import { textOrNull } from '../texts';
import { ALL_BUYER_FIELDS, BUYER_FIELDS, type BuyerField, buyerFieldsOf } from './fields';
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

export const buyerFormOf = (row: BuyerRow): BuyerForm => formOf(ALL_BUYER_FIELDS, row);
export const emptyBuyerForm = (): BuyerForm => formOf(ALL_BUYER_FIELDS, { isActive: true });

/** What is wrong with each field: those that every customer has come first. */
export const buyerFormErrors = (form: BuyerForm, legalType: number): FieldErrors =>
  errorsIn([...BUYER_FIELDS.both, ...BUYER_FIELDS[buyerKindOf({ legalType })]], form);

export const buyerFormProblem = (form: BuyerForm, legalType: number): string | null =>
  firstMistake(buyerFormErrors(form, legalType));

/** The names of what the form holds by id. */
type ChosenNames = { province: string; city: string; shopGrade: string | null };

export function buildAddBuyerBody(form: BuyerForm, legalType: number, names: ChosenNames) {
  const fields = buyerFieldsOf(buyerKindOf({ legalType })).filter(
    (field) => !('leftOut' in field) || form[field.name].trim(),
  );
  return { ...bodyOf(fields, form), ...names, legalType };
}
export type AddBuyerBody = ReturnType<typeof buildAddBuyerBody>;

/** What a form changes of a customer, as its row has it. */
export const editedPartOf = (form: BuyerForm, row: BuyerRow, names: ChosenNames) => ({
  ...bodyOf(
    buyerFieldsOf(buyerKindOf(row)).filter((field) => !('isFixed' in field)),
    form,
  ),
  ...names,
});

/** Who the customer is stays as stored, whatever the form says. */
export function buildUpdateBuyerBody(form: BuyerForm, row: BuyerRow, names: ChosenNames) {
  const isLegal = buyerKindOf(row) === 'legal';
  return {
    shopId: row.shopId,
    userId: row.userId,
    legalType: row.legalType,
    detailCode: row.detailCode ?? null,
    shopNetworkId: row.shopNetworkId,
    firstName: row.firstName,
    lastName: row.lastName,
    fullName: isLegal ? `${row.firstName ?? ''} ${row.lastName ?? ''}` : row.fullName,
    shopName: row.shopName ?? null,
    nationalCode: row.nationalCode ?? null,
    nationalId: isLegal ? (row.nationalId ?? null) : null,
    // A company has both in its form.
    economicCode: null,
    registeredNumber: row.registeredNumber ?? null,
    ...editedPartOf(form, row, names),
  };
}
export type UpdateBuyerBody = ReturnType<typeof buildUpdateBuyerBody>;

/** In whatever letters and digits it is stored. What was left out is the service's to fill in. */
const holds = (row: BuyerRow, body: Partial<BuyerRow>, fields: readonly BuyerField[]) =>
  fields.every(({ name }) => body[name] === undefined || isAlike(row[name], body[name]));

export const isSamePerson = (row: BuyerRow, body: AddBuyerBody): boolean =>
  holds(
    row,
    body,
    ALL_BUYER_FIELDS.filter((field) => 'isFixed' in field),
  );

/** Whether a customer has all that was written. */
export const isBuyerOf = (row: BuyerRow, body: AddBuyerBody): boolean =>
  holds(
    { ...row, mobileNumber: digitsOnly(row.mobileNumber ?? '') },
    // The city tells the province, and who was given no group may get one.
    { ...body, provinceId: undefined, shopGradeId: body.shopGradeId ?? undefined },
    ALL_BUYER_FIELDS,
  );

/** What a change may touch, as the service keeps it. A city belongs to its province, and changes with it. */
export type BuyerValues = Omit<BuyerForm, 'provinceId' | 'cityId'> & {
  place: Pick<BuyerForm, 'provinceId' | 'cityId'>;
};

export function buyerValuesOf(form: BuyerForm): BuyerValues {
  const { provinceId, cityId, ...values } = keptForm(ALL_BUYER_FIELDS, form);
  return { ...values, place: { provinceId, cityId } };
}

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
