/** Whom a seller sells to and buys from. */

import { at } from '../../src/fixtures/values';
import { type Account, type Business, businessNameOf, idOf, placesOf, shopIdOf } from '../accounts';
import { PROVINCES } from '../public/routes';
import type { Store } from './catalog';
import type { PaidDetail } from './payments';
import { WAREHOUSES } from './warehouses';

/** As the seller knows the customer. */
export type Customer = {
  shopNetworkId: string;
  store: Store;
  /** Their business, when they are on the platform. */
  business: Business | null;
  /** 1 a person, 2 a company. */
  legalType: number;
  firstName: string;
  lastName: string;
  shopName: string;
  nickName: string;
  mobileNumber: string;
  tell: string;
  /** Of a person. */
  nationalCode: string;
  /** Of a company, as are the next two. */
  nationalId: string;
  registeredNumber: string;
  economicCode: string;
  postalCode: string;
  address: string;
  city: string;
  province: string;
  detailCode: number;
  isActive: boolean;
  warehouseId: string;
  /** What the seller owed them when these books began. */
  openingCredit: number;
  /** What the seller owes them and no order has used; it goes off their next proforma. Follows from the account. */
  creditBalance: number;
  /** What they paid for no particular order. */
  receipts: {
    receiptId: string;
    number: number;
    day: Date;
    amount: number;
    /** How it was paid, where that is known. */
    detail?: PaidDetail;
  }[];
};

export type Supplier = {
  ownerSourceId: string;
  ownerSourceName: string;
  nickName: string;
  detailCode: number;
};
export const SUPPLIERS: readonly Supplier[] = ['پخش سراسری قطعه', 'بازرگانی پیشرو'].map(
  (nickName, index) => ({
    ownerSourceId: idOf(7, index + 1),
    ownerSourceName: `شرکت ${nickName}`,
    nickName,
    detailCode: 501 + index,
  }),
);

/** The rest are businesses that buy here. The last has no mobile number of his own, the one before is closed. */
const PEOPLE = [
  ['حسن', 'مرادی', '09350000001', true],
  ['لیلا', 'صادقی', '09350000002', true],
  ['کامران', 'یزدانی', '09350000003', false],
  ['بهروز', 'فلاح', '09210000004', true],
] as const;
const FIRST_CODE = 1000;

export function newCustomer(
  store: Store,
  number: number,
  more: Pick<Customer, 'mobileNumber' | 'shopName'> & Partial<Customer>,
): Customer {
  return {
    shopNetworkId: idOf(4, (Number(store.ownerNetworkId.slice(-1)) - 1) * 100_000 + number),
    store,
    business: null,
    legalType: 1,
    firstName: '',
    lastName: '',
    nickName: '',
    tell: '',
    nationalCode: '',
    nationalId: '',
    registeredNumber: '',
    economicCode: '',
    postalCode: '',
    address: 'خیابان ملت، پلاک ۱۲',
    city: 'تهران',
    province: 'تهران',
    detailCode: FIRST_CODE + number,
    isActive: true,
    warehouseId: WAREHOUSES[0].warehouseId,
    openingCredit: 0,
    creditBalance: 0,
    receipts: [],
    ...more,
  };
}

/** How many persons and companies there are besides those that trade here; their numbers begin at `FIRST_OTHER`. */
const OTHERS = 68;
const FIRST_OTHER = 1000;
const FIRST_NAMES = ['مهدی', 'زهرا', 'امیر', 'نسرین', 'یاسر', 'الهام', 'جواد', 'پروین'];
const LAST_NAMES = ['رضایی', 'حیدری', 'نیک‌پور', 'شجاعی', 'امینی', 'باقری', 'ملکی'];
const TRADES = ['لوازم یدکی', 'ابزار', 'پخش قطعات', 'تعمیرگاه', 'بازرگانی'];

const digits = (length: number, number: number) => String(10 ** (length - 1) + number * 37);

const codesOf = (legalType: number, number: number) =>
  legalType === 2
    ? {
        nationalId: digits(11, number),
        registeredNumber: digits(10, number),
        economicCode: digits(15, number),
      }
    : { nationalCode: digits(10, number) };

function otherCustomer(store: Store, index: number): Customer {
  const isCompany = index % 2 === 1;
  const [firstName, lastName] = [at(FIRST_NAMES, index), at(LAST_NAMES, index >> 1)];
  const province = at(PROVINCES, index);
  const shop = `${at(TRADES, index)} ${lastName}`;
  return newCustomer(store, FIRST_OTHER + index, {
    legalType: isCompany ? 2 : 1,
    firstName,
    lastName,
    shopName: isCompany ? `شرکت ${shop}` : index % 4 === 0 ? shop : `${firstName} ${lastName}`,
    nickName: index % 3 === 0 ? `${lastName} ${at(province.cities, index).meaning}` : '',
    // One has none, and cannot be called.
    mobileNumber: index === 2 ? '' : `0936${digits(7, index)}`,
    tell: index % 5 === 0 ? '' : `021${digits(8, index)}`,
    ...codesOf(isCompany ? 2 : 1, index),
    postalCode: digits(10, index),
    province: province.meaning,
    city: at(province.cities, index).meaning,
    isActive: index % 6 !== 5,
  });
}
/** The number of the next new customer; one that is deleted leaves its number unused. */
export const FIRST_NEW_NUMBER = FIRST_OTHER + OTHERS;

const SALESPEOPLE: Readonly<Record<string, readonly string[]>> = {
  [shopIdOf(2)]: ['امید سلیمی', 'رضا کریمی'],
  [shopIdOf(4)]: ['علی نوری'],
};
const SALE_GROUPS = ['عمده‌فروشی', 'خرده‌فروشی', 'فروش سازمانی', 'نمایندگی‌ها'];
/** Who sells to a customer, and in which group. */
export const salespersonOf = ({ detailCode, store }: Customer) =>
  at(SALESPEOPLE[store.sellerShopId ?? ''] ?? [''], detailCode);
export const saleGroupOf = ({ detailCode }: Customer) => at(SALE_GROUPS, detailCode >> 1);

export function createCustomers(accounts: readonly Account[], stores: readonly Store[]): Customer[] {
  const places = placesOf(accounts).filter(({ business }) => !business.needsSetup);
  return stores.flatMap((store) => {
    const buyers = places.filter(({ business }) => business.shopId !== store.sellerShopId);
    return [
      ...buyers.map(({ business, account: { firstName, lastName, mobileNumber } }, index) =>
        newCustomer(store, index + 1, {
          business,
          legalType: 2,
          firstName,
          lastName,
          shopName: businessNameOf(business),
          mobileNumber,
          ...codesOf(2, FIRST_OTHER + 100 + index),
        }),
      ),
      ...PEOPLE.map(([firstName, lastName, mobileNumber, isActive], index) =>
        newCustomer(store, buyers.length + index + 1, {
          firstName,
          lastName,
          shopName: `${firstName} ${lastName}`,
          mobileNumber,
          ...codesOf(1, FIRST_OTHER + 200 + index),
          isActive,
        }),
      ),
      ...(store.sellerShopId
        ? Array.from({ length: OTHERS }, (_, index) => otherCustomer(store, index))
        : []),
    ];
  });
}
