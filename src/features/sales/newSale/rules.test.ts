/*
 * Checks the pure rules of a new sale: the order bodies for each kind of customer, the body of a
 * new customer, the match by mobile number, the wording of the balance and the validation of the
 * form. The validation cases lay small changes over one starting form, so each case shows only
 * what sets it apart.
 */
import { orderCategoryFor } from '../../orders/kinds';
import type { BuyerLovRow } from './records';
import {
  buyerBalance,
  DEFAULT_DELIVERY,
  EMPTY_NEW_CUSTOMER,
  findWalkInMatches,
  invoiceForExistingBuyer,
  invoiceForNewBuyer,
  invoiceForWalkIn,
  newBuyerBody,
  type SaleForm,
  validate,
} from './rules';

const BUYER: BuyerLovRow = { shopNetworkId: 'b', firstName: 'سارا', lastName: 'کریمی', address: null };
/**
 * The default is delivery in person, so the cases with a warehouse have to switch that off.
 */
const DELIVERED = { ...DEFAULT_DELIVERY, isFaceToFace: false };

test('a walk-in order names no buyer and no warehouse', () => {
  const values = { ...EMPTY_NEW_CUSTOMER, walkInName: '  علی   رضایی ', mobileNumber: '09120000001' };
  expect(invoiceForWalkIn(values, 'service')).toEqual({
    fullName: 'علی رضایی',
    address: '',
    tel: '09120000001',
    isFaceToFace: true,
    category: orderCategoryFor('service'),
    requestedOwnerSourceId: null,
  });
});

test('only goods that are not taken along go to a warehouse', () => {
  // `kind` may be left out, and the undefined that is passed on then falls back to goods.
  const existing = (...[delivery, kind]: [typeof DELIVERED, ('goods' | 'service')?]) =>
    invoiceForExistingBuyer('private', BUYER, delivery, kind).warehouseId;
  expect(existing(DEFAULT_DELIVERY)).toBeNull();
  expect(existing({ ...DELIVERED, warehouseId: 'w' })).toBe('w');
  // Goods to be delivered without a chosen warehouse give an empty string; null is kept for sales
  // that need no warehouse.
  expect(existing(DELIVERED)).toBe('');
  expect(existing({ ...DELIVERED, warehouseId: 'w' }, 'service')).toBeNull();

  const customer = { shopNetworkId: 'n', warehouseId: 'first' };
  const created = (delivery: typeof DELIVERED) =>
    invoiceForNewBuyer('private', EMPTY_NEW_CUSTOMER, customer, delivery).warehouseId;
  // The delivery names no warehouse here, so the one that came with the created customer is used.
  expect(created(DELIVERED)).toBe('first');
  expect(created(DEFAULT_DELIVERY)).toBeNull();
});

test('a new company goes out under the names of its manager, without a national code', () => {
  // The one-digit `nationalId` is fine here, since building the body doesn't validate anything.
  const values = { ...EMPTY_NEW_CUSTOMER, shopName: 'پارس', managerFirstName: 'علی', nationalId: '1' };
  const company = newBuyerBody('juridical', values);
  expect(company).toMatchObject({ shopName: 'پارس', firstName: 'علی', legalType: 2, cityId: '' });
  expect(company).not.toHaveProperty('nationalCode');
  expect(newBuyerBody('private', { ...values, firstName: 'الف', lastName: 'ب' })).toMatchObject({
    shopName: 'الف ب',
    nationalId: null,
  });
});

test('a known customer is found by the mobile number in whatever form it was written', () => {
  // The first two rows are one customer with one number in two notations, and the last row has no
  // number at all.
  const rows: BuyerLovRow[] = [
    { shopNetworkId: 'a', mobileNumber: '+98 912 000 0001' },
    { shopNetworkId: 'a', mobileNumber: '09120000001' },
    { shopNetworkId: 'b', mobileNumber: '09120000002' },
    { shopNetworkId: 'c' },
  ];
  // Persian digits, the country code and the spaces all normalize to the same number. The second
  // row of customer `a` is dropped, so the first one stands for both.
  expect(findWalkInMatches('۰۹۱۲۰۰۰۰۰۰۱', rows)).toEqual([rows[0]]);
  // A blank number must not match the row that has none.
  expect(findWalkInMatches(' ', rows)).toEqual([]);
});

test('the balance says debtor with the credit, and creditor with the debit', () => {
  expect(buyerBalance({ remDebit: 0, remCreditStr: '1,250,000' })).toBe('مانده بدهکار: ۱,۲۵۰,۰۰۰ ریال');
  expect(buyerBalance({ remDebit: 5, remDebitStr: '5' })).toBe('مانده بستانکار: ۵ ریال');
  // A missing `remDebit` isn't 0, so this takes the creditor wording with the amount 0.
  expect(buyerBalance({})).toBe('مانده بستانکار: ۰ ریال');
});

describe('what keeps a sale from being created', () => {
  const START: SaleForm = {
    saleType: 'fixed',
    customerKind: 'private',
    buyerMode: 'existing',
    values: EMPTY_NEW_CUSTOMER,
    delivery: DEFAULT_DELIVERY,
    buyer: null,
  };
  const filled = { ...EMPTY_NEW_CUSTOMER, mobileNumber: '09120000001', address: 'تهران' };
  // There is no last name here, and the person still passes: only the first name is required.
  const person = { ...filled, nationalCode: '0012345678', firstName: 'علی', provinceId: 'p', cityId: 'c' };
  const company = { ...filled, nationalId: '10101234567', shopName: 'پارس' };
  const newPerson = { buyerMode: 'new', values: person } as const;

  // Each row gives a name, the changes to `START` and the fields expected to be wrong. The short
  // landline has 10 digits where 11 are needed, and the company with a person's code fails on 10
  // digits instead of 11.
  test.each<[string, Partial<SaleForm>, string[]]>([
    ['an empty walk-in', { saleType: 'walkIn' }, ['walkInName', 'mobileNumber']],
    ['a walk-in', { saleType: 'walkIn', values: { ...filled, walkInName: 'علی' } }, []],
    ['no buyer', {}, ['buyer']],
    ['a buyer in person', { buyer: BUYER }, []],
    ['a buyer without a warehouse', { buyer: BUYER, delivery: DELIVERED }, ['warehouseId']],
    ['a person', newPerson, []],
    ['a short landline', { ...newPerson, values: { ...person, tellNumber: '0213344556' } }, ['tellNumber']],
    ['a company', { buyerMode: 'new', customerKind: 'juridical', values: company }, []],
    [
      'a company with the code of a person',
      { buyerMode: 'new', customerKind: 'juridical', values: { ...person, nationalId: '0012345678' } },
      ['nationalId', 'shopName'],
    ],
  ])('%s', (_, decisions, fields) => {
    // Keys come in the order in which errors were added, so this checks the order of the rules
    // too.
    expect(Object.keys(validate({ ...START, ...decisions }))).toEqual(fields);
  });

  test('an empty field is said to be missing, not to be wrong', () => {
    // An empty code breaks the length rule as well; the message of the earlier rule has to win.
    expect(validate({ ...START, buyerMode: 'new' }).nationalCode).toBe('کد ملی الزامی است.');
  });
});
