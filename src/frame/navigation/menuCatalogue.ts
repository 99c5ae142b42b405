/*
 * Holds the app's menu as plain data, and the few functions that read it. The literal entries are
 * checked against MenuEntry and then give MenuKey its values, so the bottom bar can name an entry
 * by key and have the compiler check it. Bar and tab titles find their entries here and compare or
 * open them by pathOf. Grouping and search take plain group ids and both look them up in
 * MENU_GROUPS. Nothing here decides on access: an entry only carries its menu paths, and the
 * caller has to ask.
 */
import { withPersianLetters } from '@/core/text/searchText';
import type { MdiName } from '@/design/MdiIcon';
import type { Tone } from '@/design/theme';
import { MENU_PATHS } from './menuPaths';

/**
 * The compiler checks that a group or an entry uses one of these ids, but not that each id has a
 * row in MENU_GROUPS. Items of an id without a row would vanish from the grouped menu.
 */
export type MenuGroupId = 'sale' | 'purchase' | 'warehouse' | 'finance' | 'hr' | 'general';

export type MenuGroup = {
  id: MenuGroupId;
  title: string;
  /**
   * Not searched: matchesMenu looks at the title of a group only.
   */
  description: string;
  icon: MdiName;
  /**
   * Widened by 'secondary' for the hr group.
   */
  tone: Tone | 'secondary';
};

export type MenuEntry = {
  /**
   * Has to be unique, since the bottom bar takes the first entry with a key. It is also the id
   * under which a user's choice for the bar is stored: after a rename, the old id is no longer
   * available and its slot is filled by default.
   */
  key: string;
  /**
   * Also names the tab screen with the same path, unless the tab layout has a title of its own for
   * it, and is what the search reads. The bar may put a shorter one in its place.
   */
  title: string;
  icon: MdiName;
  group: MenuGroupId;
  /** The server's menus that open the entry, any of them; everybody may open an entry without one. */
  menuPath?: string | readonly string[];
  /**
   * The path starts with a slash, because the tab layout compares it with one put before the
   * route's name. An entry inside a tab, such as /warehouse/inventory, never equals the tab's own
   * /warehouse, so that tab gets its title elsewhere. The params belong to the way in from this
   * entry and are lost in pathOf.
   */
  route: string | { pathname: string; params: Record<string, string> };
};

/**
 * The order here is the order of display, as groupMenuItems goes through this list and not through
 * the items.
 */
export const MENU_GROUPS: readonly MenuGroup[] = [
  {
    id: 'sale',
    title: 'فروش',
    description: 'مدیریت فروش و مشتریان',
    icon: 'storefront-outline',
    tone: 'info',
  },
  {
    id: 'purchase',
    title: 'خرید',
    description: 'مدیریت سفارش، تامین و خرید کالا',
    icon: 'cart-outline',
    tone: 'accent',
  },
  {
    id: 'warehouse',
    title: 'انبار',
    description: 'موجودی، گردش و عملیات انبار',
    icon: 'warehouse',
    tone: 'warning',
  },
  {
    id: 'finance',
    title: 'مالی و حسابداری',
    description: 'دریافت، پرداخت و حساب‌ها',
    icon: 'finance',
    tone: 'success',
  },
  {
    id: 'hr',
    title: 'منابع انسانی',
    description: 'کارکنان، حضور و حقوق',
    icon: 'account-group-outline',
    tone: 'secondary',
  },
  {
    id: 'general',
    title: 'عمومی',
    description: 'تنظیمات، تعاریف و ابزارها',
    icon: 'view-grid-outline',
    tone: 'neutral',
  },
];

/**
 * Declared with "as const satisfies" and not with a type: a type annotation would widen each key
 * to string, and MenuKey with it. Each entry is still checked. Several entries may share a menu
 * path, as basket, sellerCatalog and electronicCatalog do; whoever has that menu meets the
 * condition of all three.
 */
const CATALOGUE = [
  {
    key: 'sale',
    title: 'فروش کالا',
    icon: 'file-document-edit-outline',
    group: 'sale',
    menuPath: MENU_PATHS.sale,
    route: '/create-invoice',
  },
  {
    key: 'serviceSale',
    title: 'فروش خدمت',
    icon: 'account-wrench-outline',
    group: 'sale',
    menuPath: MENU_PATHS.serviceSale,
    route: '/create-service-invoice',
  },
  {
    key: 'buyerInfo',
    title: 'مشتریان',
    icon: 'account-group-outline',
    group: 'sale',
    menuPath: MENU_PATHS.buyerInfo,
    route: '/buyer-info',
  },
  {
    key: 'myCommission',
    title: 'پورسانت من',
    icon: 'cash-multiple',
    group: 'sale',
    menuPath: MENU_PATHS.myCommission,
    route: '/my-commission',
  },
  {
    key: 'basket',
    title: 'سبد خرید',
    icon: 'cart-outline',
    group: 'purchase',
    menuPath: MENU_PATHS.basket,
    route: { pathname: '/basket', params: { from: 'more' } },
  },
  {
    key: 'purchaseTracking',
    title: 'ردیابی درخواست خرید',
    icon: 'truck-delivery-outline',
    group: 'purchase',
    menuPath: [MENU_PATHS.purchaseTracking, MENU_PATHS.buyerTracking],
    route: { pathname: '/purchase-tracking', params: { from: 'more' } },
  },
  {
    key: 'buyerProforma',
    title: 'پیش فاکتور',
    icon: 'file-document-check-outline',
    group: 'purchase',
    menuPath: MENU_PATHS.buyerProforma,
    route: '/buyer-proforma',
  },
  {
    key: 'sellerCatalog',
    title: 'گالری',
    icon: 'shopping-search-outline',
    group: 'purchase',
    menuPath: MENU_PATHS.basket,
    route: '/seller-catalog',
  },
  {
    key: 'electronicCatalog',
    title: 'کاتالوگ الکترونیکی',
    icon: 'sitemap-outline',
    group: 'purchase',
    menuPath: MENU_PATHS.basket,
    route: '/electronic-catalog',
  },
  {
    key: 'buyerCampaigns',
    title: 'طرح‌های من',
    icon: 'star-circle-outline',
    group: 'purchase',
    menuPath: MENU_PATHS.buyerCampaigns,
    route: { pathname: '/buyer-campaigns', params: { from: 'more' } },
  },
  {
    key: 'vendorList',
    title: 'تامین‌کنندگان',
    icon: 'truck-outline',
    group: 'purchase',
    menuPath: MENU_PATHS.vendorList,
    route: '/vendor-list',
  },
  {
    key: 'stock',
    title: 'موجودی انبار',
    icon: 'warehouse',
    group: 'warehouse',
    menuPath: MENU_PATHS.stock,
    route: '/warehouse/inventory',
  },
  {
    key: 'cardex',
    title: 'کاردکس کالا',
    icon: 'clipboard-text-clock-outline',
    group: 'warehouse',
    menuPath: MENU_PATHS.cardex,
    route: '/warehouse-cardex',
  },
  {
    key: 'readyForCollection',
    title: 'کالاهای آماده جمع‌آوری',
    icon: 'dolly',
    group: 'warehouse',
    menuPath: MENU_PATHS.readyForCollection,
    route: '/warehouse/ready-for-collection',
  },
  {
    key: 'billOfLading',
    title: 'ارسال و بارنامه',
    icon: 'truck-delivery-outline',
    group: 'warehouse',
    menuPath: MENU_PATHS.billOfLading,
    route: '/warehouse/bill-of-lading',
  },
  {
    key: 'receiptRegistration',
    title: 'ثبت رسید بارنامه',
    icon: 'package-variant-closed-check',
    group: 'warehouse',
    menuPath: MENU_PATHS.receiptRegistration,
    route: '/warehouse/receipt-registration',
  },
  {
    key: 'allocate',
    title: 'آدرس‌دهی کالاها',
    icon: 'map-marker-radius-outline',
    group: 'warehouse',
    menuPath: MENU_PATHS.allocate,
    route: '/warehouse/allocate',
  },
  {
    key: 'warehouseTransfer',
    title: 'انتقال بین انباری',
    icon: 'swap-horizontal',
    group: 'warehouse',
    menuPath: MENU_PATHS.warehouseTransfer,
    route: '/warehouse/transfer',
  },
  {
    key: 'transfersInProgress',
    title: 'انتقال‌های در جریان',
    icon: 'truck-fast-outline',
    group: 'warehouse',
    menuPath: MENU_PATHS.transfersInProgress,
    route: '/warehouse/transfers-in-progress',
  },
  {
    key: 'discrepancy',
    title: 'اصلاح مغایرت‌ها',
    icon: 'scale-unbalanced',
    group: 'warehouse',
    menuPath: MENU_PATHS.discrepancy,
    route: '/warehouse/discrepancy',
  },
  {
    key: 'discrepancyFollowUp',
    title: 'پیگیری مغایرت‌ها',
    icon: 'clipboard-text-search-outline',
    group: 'warehouse',
    menuPath: MENU_PATHS.discrepancyFollowUp,
    route: '/warehouse/discrepancy-followup',
  },
  {
    key: 'warehouseAccess',
    title: 'دسترسی‌های انبار',
    icon: 'account-key-outline',
    group: 'warehouse',
    menuPath: MENU_PATHS.warehouseAccess,
    route: '/warehouse/accessibility',
  },
  {
    key: 'accountReview',
    title: 'مرور حساب‌ها',
    icon: 'file-tree-outline',
    group: 'finance',
    menuPath: MENU_PATHS.accountReview,
    route: '/account-review',
  },
  {
    key: 'receivables',
    title: 'پیگیری مطالبات',
    icon: 'cash-clock',
    group: 'finance',
    menuPath: MENU_PATHS.receivables,
    route: '/reports-receivables',
  },
  {
    key: 'debts',
    title: 'بدهی‌ها',
    icon: 'cash-minus',
    group: 'finance',
    menuPath: [MENU_PATHS.debts, MENU_PATHS.buyerDebts],
    route: '/reports-debts',
  },
  {
    key: 'customerCard',
    title: 'کارت حساب طرف مقابل',
    icon: 'account-details-outline',
    group: 'finance',
    menuPath: MENU_PATHS.customerCard,
    route: '/customer-card',
  },
  {
    key: 'creditManagement',
    title: 'اعتبارات',
    icon: 'credit-card-settings-outline',
    group: 'finance',
    menuPath: MENU_PATHS.creditManagement,
    route: '/credit-management',
  },
  {
    key: 'bankBranches',
    title: 'تعریف شعب بانک',
    icon: 'bank-outline',
    group: 'finance',
    menuPath: MENU_PATHS.bankBranches,
    route: '/bank-branches',
  },
  {
    key: 'bankAccounts',
    title: 'تعریف حساب بانکی',
    icon: 'bank',
    group: 'finance',
    menuPath: MENU_PATHS.bankAccounts,
    route: '/bank-accounts',
  },
  {
    key: 'searchCheques',
    title: 'چک',
    icon: 'checkbook',
    group: 'finance',
    menuPath: MENU_PATHS.searchCheques,
    route: '/search-checks',
  },
  {
    key: 'dueReminders',
    title: 'یادآورهای سررسید',
    icon: 'bell-alert-outline',
    group: 'finance',
    menuPath: MENU_PATHS.dueReminders,
    route: '/due-reminders',
  },
  {
    key: 'cashFlow',
    title: 'جریان نقدی',
    icon: 'cash-sync',
    group: 'finance',
    menuPath: MENU_PATHS.cashFlow,
    route: '/reports-cash-flow',
  },
  {
    key: 'financialStatements',
    title: 'صورت‌های مالی',
    icon: 'file-chart-outline',
    group: 'finance',
    menuPath: MENU_PATHS.financialStatements,
    route: '/reports-financial-statements',
  },
  {
    key: 'supportTickets',
    title: 'درخواست پشتیبانی',
    icon: 'lifebuoy',
    group: 'general',
    menuPath: MENU_PATHS.supportTickets,
    route: '/support-tickets',
  },
  {
    key: 'supportContact',
    title: 'ارتباط با پشتیبانی',
    icon: 'phone-in-talk-outline',
    group: 'general',
    menuPath: MENU_PATHS.supportContact,
    route: '/support-contact',
  },
  {
    key: 'personnel',
    title: 'پرسنل',
    icon: 'account-group-outline',
    group: 'hr',
    menuPath: MENU_PATHS.personnel,
    route: '/personnel-management',
  },
  {
    key: 'leaveMission',
    title: 'مرخصی و مأموریت',
    icon: 'calendar-account-outline',
    group: 'hr',
    menuPath: MENU_PATHS.leaveMission,
    route: '/leave-mission',
  },
  {
    key: 'onboarding',
    title: 'راه‌اندازی اولیه',
    icon: 'clipboard-check-outline',
    group: 'general',
    route: '/onboarding',
  },
  { key: 'settings', title: 'تنظیمات', icon: 'cog-outline', group: 'general', route: '/settings' },
  { key: 'about', title: 'درباره اپلیکیشن', icon: 'information-outline', group: 'general', route: '/about' },
] as const satisfies readonly MenuEntry[];

/**
 * Grows and shrinks with the catalogue. The bottom bar relies on it: a key of this type surely has
 * an entry, so its lookup needs no case for a missing one.
 */
export type MenuKey = (typeof CATALOGUE)[number]['key'];
/**
 * The same array under one common shape, so that menuPath can be read from an entry that has none
 * and route can be handled in both its forms, while the key stays exact.
 */
export const MENU_CATALOGUE: readonly (MenuEntry & { key: MenuKey })[] = CATALOGUE;

/**
 * Gives the address without params: the basket's route becomes '/basket', and its from: 'more' is
 * dropped. Use the route itself where the params matter.
 */
export const pathOf = ({ route }: Pick<MenuEntry, 'route'>): string =>
  typeof route === 'string' ? route : route.pathname;

/**
 * Brings the three forms to one: debts gives its two paths, stock a list of one, and settings an
 * empty list. Empty means that no menu is required, not that nobody may enter; the bottom bar
 * therefore looks for a missing menuPath before it asks for access.
 */
export const menuPathsOf = ({
  menuPath = [],
}: {
  /**
   * Only this field is asked for, so options of the bar fit as well as entries.
   */
  menuPath?: string | readonly string[];
}): readonly string[] => (typeof menuPath === 'string' ? [menuPath] : menuPath);

/**
 * Generic, so that callers can group items of their own kind and keep their type.
 */
export type MenuGroupOf<T> = { group: MenuGroup; items: T[] };

/** The groups that have items, in display order. */
export function groupMenuItems<T>(items: readonly T[], groupOf: (item: T) => string): MenuGroupOf<T>[] {
  // Items whose groups are finance, sale, finance come out as sale with one and finance with two,
  // each group in the order its items were given. An item whose group id is unknown is left out
  // without an error. groupOf is called for each item once per group, so it should be cheap and
  // give the same answer each time.
  return MENU_GROUPS.map((group) => ({
    group,
    items: items.filter((item) => groupOf(item) === group.id),
  })).filter(({ items: own }) => own.length > 0);
}

/** One form for what people type and what the titles hold: a joined word is found with a blank in it too. */
const searchForm = (text: string) => withPersianLetters(text).replaceAll('\u200c', ' ').trim().toLowerCase();

/** Whether the query stands, as one piece, in the title of an entry or of its group. */
export function matchesMenu(title: string, groupId: string, query: string): boolean {
  // An empty query, or one of blanks only, becomes an empty string here, which stands in every
  // text: everything matches then.
  const sought = searchForm(query);
  // An unknown group counts as an empty title, which leaves the entry's own title to decide.
  const groupTitle = MENU_GROUPS.find(({ id }) => id === groupId)?.title ?? '';
  // Each title is searched by itself, so a query that runs from one into the other finds nothing.
  // The word «انبار» finds «موجودی انبار» by its own title and «کاردکس کالا» by that of its group.
  return [title, groupTitle].some((text) => searchForm(text).includes(sought));
}
