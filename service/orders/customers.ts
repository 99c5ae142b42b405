/** Whom a seller sells to and buys from. */
import { type Account, type Business, businessNameOf, idOf, placesOf } from '../accounts';
import { WAREHOUSES } from '../business/routes';
import { STORES, type Store } from './catalog';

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
  /** What the seller owes them; it goes off their next proforma. */
  creditBalance: number;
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
    shopNetworkId: idOf(4, STORES.indexOf(store) * 100_000 + number),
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
    creditBalance: 0,
    ...more,
  };
}

export function createCustomers(accounts: readonly Account[]): Customer[] {
  const places = placesOf(accounts).filter(({ business }) => !business.needsSetup);
  return STORES.flatMap((store) => {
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
          creditBalance: store.creditBalance,
        }),
      ),
      ...PEOPLE.map(([firstName, lastName, mobileNumber, isActive], index) =>
        newCustomer(store, buyers.length + index + 1, {
          firstName,
          lastName,
          shopName: `${firstName} ${lastName}`,
          mobileNumber,
          isActive,
        }),
      ),
    ];
  });
}
