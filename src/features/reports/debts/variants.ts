/*
 * Describes the two kinds of debt list as data: menu path, texts, request flags and offered
 * filters. The request builder reads the flags and the field list from here, so an edit to an
 * entry changes what is sent as well as what is shown.
 */
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { AdvancedDebtFilters, DebtVariantKey } from './records';

export const DEBTS_MENU_PATH: string = MENU_PATHS.debts;
export const BUYER_DEBTS_MENU_PATH: string = MENU_PATHS.buyerDebts;

export type DebtVariant = {
  menuPath: string;
  isSeller: boolean;
  /**
   * Left undefined, it keeps the key out of the request body altogether, which differs from
   * sending false.
   */
  isReceipt?: boolean;
  title: string;
  subtitle: string;
  searchPlaceholder: string;
  searchLabel: string;
  tabLabel: string;
  /** The advanced filters that it offers. */
  fields: readonly (keyof AdvancedDebtFilters)[];
};

/** In the order in which they are offered. */
export const DEBT_VIEW_ORDER = ['payable', 'buyer'] as const satisfies DebtVariantKey[];

/**
 * The Record type demands an entry for each variant key. A filter missing from fields is nulled
 * before the request is built, even if it was filled in.
 */
export const DEBT_VARIANTS: Readonly<Record<DebtVariantKey, DebtVariant>> = {
  payable: {
    menuPath: DEBTS_MENU_PATH,
    isSeller: true,
    isReceipt: false,
    title: 'بدهی‌ها',
    subtitle: 'بدهی به تامین‌کنندگان',
    searchPlaceholder: 'نام طرف حساب یا کد تفصیلی',
    searchLabel: 'جستجوی نام یا کد تفصیلی طرف حساب',
    tabLabel: 'به تامین‌کنندگان',
    fields: [
      'buyerDetailCode',
      'description',
      'salesInvoiceNo',
      'amountFrom',
      'amountTo',
      'overdueFrom',
      'overdueTo',
      'dueFrom',
      'dueTo',
    ],
  },
  buyer: {
    menuPath: BUYER_DEBTS_MENU_PATH,
    isSeller: false,
    title: 'بدهی‌ها',
    subtitle: 'بدهی به فروشندگان',
    searchPlaceholder: 'نام فروشنده یا شرح',
    searchLabel: 'جستجوی نام فروشنده یا شرح',
    tabLabel: 'به فروشندگان',
    fields: ['description', 'overdueFrom', 'overdueTo', 'dueFrom', 'dueTo'],
  },
};
