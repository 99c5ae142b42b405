import { DOCUMENTS_MENU_PATH } from '../src/features/accounting/review/levels';
import { NOTICE_FINALIZE_ROLE } from '../src/features/buying/tracking/actions';
import { ACCESS_MENUS, ACCESS_RECORD } from '../src/fixtures/access';
import { STORE } from '../src/fixtures/buying';
import { MENU_PATHS } from '../src/frame/navigation/menuPaths';

export const PASSWORD = 'Tejorix@1404';
// Who signs in with which number. The seller sells to the buyer.
export const BUYER = '09120000001';
export const SELLER = '09120000002';
export const MANAGER_IN_SETUP = '09120000003';
export const OWNER_OF_TWO = '09120000004';
export const NEW_USER = '09120000005';
export const TRAINEE = '09120000006';
export const ACCOUNTANT = '09120000007';
export const WAREHOUSEMAN = '09120000008';

/** One person's place in one business: what a session acts for. */
export type Business = {
  shopId: string;
  ownerUserInfoId: string;
  /** The business name, " - " and its market. */
  title: string;
  logoUrl: string | null;
  /** The person's position. */
  shopTypeDesc: string;
  ownerTypeCode: 'seller' | 'buyer';
  nationalId?: string;
  /** The business is new: the rest of the service waits for its setup. */
  needsSetup?: boolean;
  /** A small shop without an accountant: whoever buys also confirms that a payment arrived. */
  confirmsPayments?: boolean;
  /** May write sales, but neither allocate goods, issue a proforma, define a customer nor give credit. */
  isTrainee?: boolean;
  /** Keeps the books, and has nothing to do with the sales. */
  isAccountant?: boolean;
  /** Works in a warehouse: neither sells, keeps books, finalizes transfers nor decides discrepancies. */
  isWarehouseman?: boolean;
  /** A seller that also sees what it owes the sellers here. */
  hasBuyerDebts?: boolean;
  /** Buys from this seller alone: the assistant's cart is the basket there. */
  cartSellerOwnerId?: string;
};

export type Account = {
  userId: string;
  mobileNumber: string;
  password: string;
  mustSetPassword: boolean;
  firstName: string;
  lastName: string;
  nationalCode: string;
  profileImage: string | null;
  businesses: Business[];
};

const OWNER_TYPES = { seller: 'فروشنده', buyer: 'خریدار' } as const;
export const ownerTypeOf = ({ ownerTypeCode }: Business) => OWNER_TYPES[ownerTypeCode];

const SALE_ROLES = ['CustomerDefinition', 'ProductServiceAllocation', 'ProductServiceProformaIssue'];
const SELLER_ROLES = [
  ...new Set([...ACCESS_RECORD.roleList, ...SALE_ROLES]),
  'SellerOrderList',
  'FinalizeWarehouseTransfer',
  'AccountingDocumentsReviewExcel',
  'AccountingIncomingReceiptEdit',
  'AccountingIncomingReceiptFinalize',
  'AccountingIncomingReceiptDelete',
  'AccountingIncomingReceiptReturnToDraft',
  'CreditManagementAddCredit',
  'CreditManagementEditCredit',
  'CreditManagementDeleteCredit',
  'CreditManagementEndCredit',
];
const NOT_OF_TRAINEES = [...SALE_ROLES, 'CreditManagementAddCredit', 'FinalizeWarehouseTransfer'];
const NOT_OF_ACCOUNTANTS = [...SALE_ROLES, 'SellerOrderList', 'FinalizeWarehouseTransfer'];
const WAREHOUSE_PATHS = '/warehouse/';
const NOT_OF_WAREHOUSEMEN: readonly string[] = [MENU_PATHS.discrepancy, MENU_PATHS.warehouseAccess];
const BUYER_ROLES = ['ShoppingCart'];

export function rolesOf({
  ownerTypeCode,
  confirmsPayments,
  isTrainee,
  isAccountant,
  isWarehouseman,
}: Business) {
  if (isWarehouseman) return [];
  if (isAccountant) return SELLER_ROLES.filter((role) => !NOT_OF_ACCOUNTANTS.includes(role));
  if (isTrainee) return SELLER_ROLES.filter((role) => !NOT_OF_TRAINEES.includes(role));
  if (ownerTypeCode === 'seller') return SELLER_ROLES;
  return confirmsPayments ? [...BUYER_ROLES, NOTICE_FINALIZE_ROLE] : BUYER_ROLES;
}

const BUYER_DEBTS = '/accounting/debt-list';
const BUYER_PATHS = ['/buyer/', '/support/', BUYER_DEBTS, '/accounting/customer-card'];
const BUYER_TRACKING = {
  menuId: 'm-buyer-tracking',
  title: 'ردیابی درخواست خرید',
  path: '/buyer/tracking-request',
};

const DOCUMENTS = { menuId: 'm-documents', title: 'اسناد حسابداری', path: DOCUMENTS_MENU_PATH };

/** A seller buys too, so only the buyer's own list of debts is missing from the menus of most. */
export function menusOf({ ownerTypeCode, hasBuyerDebts, isWarehouseman }: Business) {
  if (isWarehouseman) {
    return ACCESS_MENUS.filter(
      ({ path }) => path.startsWith(WAREHOUSE_PATHS) && !NOT_OF_WAREHOUSEMEN.includes(path),
    );
  }
  if (ownerTypeCode === 'seller') {
    return [...ACCESS_MENUS.filter(({ path }) => hasBuyerDebts || path !== BUYER_DEBTS), DOCUMENTS];
  }
  return [
    ...ACCESS_MENUS.filter(({ path }) => BUYER_PATHS.some((own) => path.startsWith(own))),
    BUYER_TRACKING,
  ];
}

/** Ids that stay the same from one start to the next; each kind of thing has a digit of its own. */
export const idOf = (kind: number, number: number) =>
  `${String(kind).repeat(8)}-0000-4000-8000-${String(number).padStart(12, '0')}`;

export const shopIdOf = (number: number) => idOf(1, number);

const business = (
  number: number,
  ownerTypeCode: Business['ownerTypeCode'],
  title: string,
  shopTypeDesc: string,
  more: Partial<Business> = {},
): Business => ({
  shopId: shopIdOf(number),
  ownerUserInfoId: idOf(2, number),
  title,
  logoUrl: `/logo/${number}.svg`,
  shopTypeDesc,
  ownerTypeCode,
  ...more,
});

const account = (
  number: number,
  firstName: string,
  lastName: string,
  businesses: Business[],
  more: Partial<Account> = {},
): Account => ({
  userId: idOf(3, number),
  mobileNumber: `0912000000${number}`,
  password: PASSWORD,
  mustSetPassword: false,
  firstName,
  lastName,
  nationalCode: `001234567${number}`,
  profileImage: `profile/${number}.svg`,
  businesses,
  ...more,
});

export const personNameOf = ({ firstName, lastName }: Pick<Account, 'firstName' | 'lastName'>) =>
  `${firstName} ${lastName}`;

/** Without its market. */
export const businessNameOf = ({ title }: Business) => title.split(' - ')[0] ?? '';

/** Where somebody works who has just signed in. */
export const firstBusinessOf = (accounts: readonly Account[], mobileNumber: unknown) =>
  accounts.find((account) => account.mobileNumber === mobileNumber)?.businesses[0];

/** Each business once, with the first of its people. */
export const placesOf = (accounts: readonly Account[]) =>
  accounts
    .flatMap((person) => person.businesses.map((own) => ({ account: person, business: own })))
    .filter(
      ({ business: { shopId } }, index, all) =>
        all.findIndex((other) => other.business.shopId === shopId) === index,
    );

/** The people who can sign in, as they are when the service starts. */
export const createAccounts = (): Account[] => [
  account(1, 'مریم', 'احمدی', [
    business(1, 'buyer', 'فروشگاه نگین - بازار لوازم خانگی', 'مدیر خرید', {
      confirmsPayments: true,
      cartSellerOwnerId: STORE.masterOwnerId,
    }),
  ]),
  account(2, 'رضا', 'کریمی', [
    business(2, 'seller', `${STORE.masterOwnerBusinessName} - بازار لوازم یدکی خودرو`, 'مدیر فروش'),
  ]),
  account(3, 'سارا', 'رستمی', [
    business(3, 'seller', 'بازرگانی آوند - بازار ابزار و یراق', 'مدیر', { needsSetup: true }),
  ]),
  account(4, 'علی', 'نوری', [
    business(4, 'seller', 'تولیدی البرز - بازار لوازم خانگی', 'مدیر فروش', {
      nationalId: '14001234567',
      hasBuyerDebts: true,
    }),
    business(5, 'buyer', 'فروشگاه مهتاب - بازار لوازم خانگی', 'مدیر خرید'),
  ]),
  account(5, 'نرگس', 'شریفی', [business(6, 'buyer', 'فروشگاه باران - بازار لوازم خانگی', 'کارشناس خرید')], {
    mustSetPassword: true,
  }),
  account(6, 'امید', 'سلیمی', [
    business(2, 'seller', `${STORE.masterOwnerBusinessName} - بازار لوازم یدکی خودرو`, 'کارآموز فروش', {
      ownerUserInfoId: idOf(2, 106),
      isTrainee: true,
    }),
  ]),
  account(7, 'نازنین', 'فرهادی', [
    business(2, 'seller', `${STORE.masterOwnerBusinessName} - بازار لوازم یدکی خودرو`, 'حسابدار', {
      ownerUserInfoId: idOf(2, 107),
      isAccountant: true,
    }),
  ]),
  account(8, 'بهرام', 'کاویانی', [
    business(2, 'seller', `${STORE.masterOwnerBusinessName} - بازار لوازم یدکی خودرو`, 'انباردار', {
      ownerUserInfoId: idOf(2, 108),
      isWarehouseman: true,
    }),
  ]),
];

export const ACCOUNT_NOTES = [
  'buyer',
  'seller',
  'manager, setup unfinished',
  'two businesses',
  'must set a password',
  'trainee of the seller: may not allocate or issue proformas, works in no warehouse',
  'accountant of the seller: does not see the sales',
  'warehouseman of the seller: works in its shop warehouse, and decides no discrepancies',
];
