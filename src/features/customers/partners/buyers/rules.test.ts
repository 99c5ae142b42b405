/*
 * Checks the rules for customers as plain functions, without a screen or a server: form problems,
 * the bodies that are sent, filters, searches, and how names and numbers are shown or dialled. The
 * tests share a form for a person, one for a company built on it, and a bare row, and change
 * single fields by spreading over them. Much of the input has Persian digits, blanks or hyphens on
 * purpose, so that the expected values also show how it is tidied.
 */
import type { BuyerForm, BuyerKind, BuyerRow } from './records';
import {
  buildAddBuyerBody,
  buildUpdateBuyerBody,
  buyerDisplayName,
  buyerFilterCount,
  buyerFilterModel,
  buyerFormProblem,
  buyerNickname,
  buyerSearches,
  buyerShopName,
  chosenNames,
  dialNumber,
  emptyBuyerForm,
  isBuyerOf,
  NO_BUYER_FILTERS,
} from './rules';

const PRIVATE: BuyerForm = {
  ...emptyBuyerForm(),
  mobileNumber: '۰۹۱۲ ۳۴۵ ۶۷۸۹',
  provinceId: 'p',
  cityId: 'c',
  address: ' خیابان یک ',
  firstName: 'علی',
  lastName: 'نوری',
  nationalCode: '001-234567-8',
};
/**
 * Holds the fields of a person as well, so the same form can be tried as either kind and shows
 * which fields each one leaves out.
 */
const LEGAL: BuyerForm = {
  ...PRIVATE,
  shopName: 'شرکت',
  nationalId: '14001234567',
  registeredNumber: '1234567890',
  economicCode: '123456789012345',
};
/**
 * Only what a row must have. Each test adds the fields that its case is about.
 */
const ROW: BuyerRow = { shopId: 's', userId: 'u', legalType: 1, isActive: true };
const NAMES = { province: 'یزد', city: 'میبد', shopGrade: null };

// Where two fields are wrong, the one that comes first in the form is told: a bad mobile number
// goes before a missing province, and a missing company name before its id. A company may lack the
// names and the national code that a person needs.
test.each<[Partial<BuyerForm>, legalType: number, problem: string | null]>([
  [{}, 1, null],
  [{ mobileNumber: '9123456789', provinceId: '' }, 1, 'شماره موبایل معتبر نیست (۱۱ رقم، با ۰۹).'],
  [{ provinceId: '', cityId: '' }, 1, 'استان را انتخاب کنید.'],
  [{ cityId: '' }, 1, 'شهر را انتخاب کنید.'],
  [{ address: ' ' }, 1, 'آدرس را وارد کنید.'],
  [{ lastName: '' }, 1, 'نام خانوادگی را وارد کنید.'],
  [{ nationalCode: '' }, 1, 'کد ملی باید ۱۰ رقم باشد.'],
  [{ firstName: '', lastName: '', nationalCode: '' }, 2, null],
  [{ shopName: '', nationalId: '' }, 2, 'نام شرکت را وارد کنید.'],
  [{ registeredNumber: '123456789' }, 2, 'شماره ثبت باید ۱۰ رقم باشد.'],
  [{ economicCode: '' }, 2, 'کد اقتصادی باید ۱۵ رقم باشد.'],
])('a form with %j of type %i: %s', (part, legalType, problem) => {
  expect(buyerFormProblem({ ...LEGAL, ...part }, legalType)).toBe(problem);
});

test('a new customer is sent with the codes of its kind, and without what is empty', () => {
  // The round through JSON drops keys whose value is undefined, as sending would. Without it such
  // a key would still count as a property below.
  const person = JSON.parse(JSON.stringify(buildAddBuyerBody(LEGAL, 1, NAMES)));
  expect(person).toMatchObject({
    mobileNumber: '09123456789',
    nationalCode: '0012345678',
    address: 'خیابان یک',
  });
  for (const absent of ['tell', 'postalCode', 'shopName', 'nationalId'])
    expect(person).not.toHaveProperty(absent);
  expect(buildAddBuyerBody(LEGAL, 2, NAMES)).not.toHaveProperty('nationalCode');
});

// The form differs from the row in fields that cannot be edited, and the row wins there. The
// economic code may be edited, so it comes from the form. Empty phone and postal code go out as
// null here, while a new customer is sent without them.
test('an update leaves alone who the customer is', () => {
  const company = { ...ROW, legalType: 2, firstName: 'رضا', nationalId: '1', shopName: 'قدیم' };
  // The full name is put together from the row's first name, a blank and a last name that is
  // missing, which is why the blank at its end is expected.
  expect(buildUpdateBuyerBody(LEGAL, company, NAMES)).toMatchObject({
    fullName: 'رضا ',
    shopName: 'قدیم',
    nationalId: '1',
    economicCode: LEGAL.economicCode,
    tell: null,
    postalCode: null,
  });
  // A person loses the id and the economic code of a company but keeps the registered number. With
  // no first or last name in the row, its full name stays as it is.
  const person = { ...ROW, fullName: 'ف', nationalId: '1', economicCode: '2', registeredNumber: '3' };
  expect(buildUpdateBuyerBody(LEGAL, person, NAMES)).toMatchObject({
    fullName: 'ف',
    nationalId: null,
    economicCode: null,
    registeredNumber: '3',
  });
});

test('what was not chosen anew keeps its name without the lists', () => {
  const row = {
    ...ROW,
    provinceId: 'p',
    province: 'یزد',
    cityId: 'c',
    city: 'میبد',
    shopGradeId: 'g',
    shopGrade: 'الف',
  };
  // Empty lists stand for those that have not arrived or have failed.
  const none = { provinces: [], cities: [], grades: [] };
  const form = { ...PRIVATE, shopGradeId: 'g' };
  expect(chosenNames(form, row, none)).toEqual({ province: 'یزد', city: 'میبد', shopGrade: 'الف' });
  const cities = [{ value: 'd', label: 'تفت' }];
  // A newly chosen city is named by the list, the unchanged province still by the row, and a grade
  // that was taken away becomes null instead of keeping its old name.
  expect(chosenNames({ ...form, cityId: 'd', shopGradeId: '' }, row, { ...none, cities })).toEqual({
    province: 'یزد',
    city: 'تفت',
    shopGrade: null,
  });
});

test('filters go out by name, and only those in force', () => {
  expect(buyerFilterModel(NO_BUYER_FILTERS)).toEqual({});
  const filters = { ...NO_BUYER_FILTERS, status: 'inactive', provinceId: 'p', city: 'ری' } as const;
  // Status and city make two. The province id counts for nothing without the name, as it only
  // decides which cities are offered.
  expect(buyerFilterCount(filters)).toBe(2);
  expect(buyerFilterModel(filters)).toEqual({
    isActive: { filterType: 'set', values: ['false'] },
    city: { filterType: 'text', type: 'equals', filter: 'ری' },
  });
});

test('codes and names are searched in columns of their own', () => {
  const columnsOf = (text: string, kind: BuyerKind) =>
    buyerSearches(text, kind).map((search) => Object.keys(search).join('+'));
  // A plus sign and blanks do not turn a number into a name: the text is still looked for among
  // the codes, and for a company among those of a company.
  expect(columnsOf('+۹۸ 912', 'legal')).toEqual(['mobileNumber', 'nationalId']);
  expect(columnsOf('علی', 'private')).toEqual(['firstName', 'lastName', 'nickName', 'shopName']);
  // No searches means no requests, so a blank text cannot bring back all customers.
  expect(columnsOf('  ', 'private')).toEqual([]);
});

test('a written customer is known by all that was written, in whatever letters it is stored', () => {
  const body = buildAddBuyerBody({ ...PRIVATE, tell: '۰۲۱-۸۸۷۷' }, 1, NAMES);
  expect(body.tell).toBe('021-8877');
  // The stored first name ends in the Arabic form of a letter that was written in its Persian
  // form, and the shop name was never sent. Neither may keep the customer from being known again.
  const stored = { ...ROW, ...body, firstName: 'علي', shopName: 'علی نوری' };
  expect(isBuyerOf(stored, body)).toBe(true);
  expect(isBuyerOf({ ...stored, address: 'خیابان دو' }, body)).toBe(false);
  // A phone number that was written but is missing from the stored row means that this is not the
  // written state.
  expect(isBuyerOf({ ...stored, tell: null }, body)).toBe(false);
  expect(isBuyerOf({ ...stored, firstName: 'رضا' }, body)).toBe(false);
});

test('a name is not shown twice', () => {
  // The nickname equals the displayed name, and the shop name differs from it only by blanks at
  // its ends, so both are left out.
  const person = { ...ROW, firstName: 'علی', lastName: 'نوری', nickName: 'علی نوری', shopName: ' علی نوری ' };
  expect([buyerDisplayName(person), buyerNickname(person), buyerShopName(person)]).toEqual([
    'علی نوری',
    null,
    null,
  ]);
  // Without a first or last name the full name is shown. The nickname differs from it and
  // therefore stays.
  const company = { ...ROW, legalType: 2, fullName: 'رضا', nickName: 'ابزار' };
  expect([buyerDisplayName(company), buyerNickname(company), buyerShopName(company)]).toEqual([
    'رضا',
    'ابزار',
    null,
  ]);
});

// An invisible direction mark before the plus does not cost the number its plus. A plus further on
// is dropped while the digit after it stays, and a missing number gives an empty text instead of
// an error.
test.each([
  ['\u200e+۹۸ (912) 345-6789', '+989123456789'],
  ['۰۲۱-۸۸۷۷ داخلی +۵', '02188775'],
  [null, ''],
])('dials %s as %s', (phone, dialled) => {
  expect(dialNumber(phone)).toBe(dialled);
});
