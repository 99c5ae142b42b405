/*
 * Holds, for each known step of the setup, the hint on what to do and the places where its data is
 * entered. The cards look a guide up by the step's code, offer the links the user may open and
 * choose between app and web by whether a link has an `appRoute`.
 */
import { MENU_PATHS } from '../navigation/menuPaths';

/** Where the data of a step is entered. */
export type StepLink = {
  /**
   * Leave out any mention of the web: the card adds that note itself when the link leads to the
   * panel.
   */
  label: string;
  /** The page of the web panel that holds the form; whoever may not open it is not shown the link. */
  menuPath: string;
  /** The screen of this app that holds the form, where there is one. */
  appRoute?: string;
};

/**
 * `links` may be empty but not absent; the card then shows a text in place of buttons.
 */
export type StepGuide = { hint: string; links: readonly StepLink[] };

/**
 * Keys must equal the step codes exactly. The value type includes `undefined`, so readers have to
 * cope with a code that isn't listed. Within one step each `menuPath` may occur once, as it serves
 * as the key of the button; different steps may share one, as `cashes` and `poses` do with
 * '/accounting/detail'. By example, `bank-accounts` opens a screen of the app, while
 * `fiscal-year`, having no `appRoute`, goes to the panel.
 */
export const ONBOARDING_STEP_GUIDES: Readonly<Record<string, StepGuide | undefined>> = {
  'fiscal-year': {
    hint: 'سال مالی جاری را با تاریخ شروع و پایان تعریف و پیش‌فرض کنید.',
    links: [{ label: 'تعریف سال مالی', menuPath: '/accounting/fiscal-year' }],
  },
  'chart-of-accounts': {
    hint: 'نوع کسب‌وکار را انتخاب کنید تا درخت‌واره حساب‌های پیش‌فرض ساخته شود.',
    links: [{ label: 'درخت‌واره حساب‌ها', menuPath: '/accounting/accounting-tree' }],
  },
  'detail-groups': {
    hint: 'گروه‌های تفصیلی و محدوده کد هر سطح را بررسی و نهایی کنید، سپس تایید کنید.',
    links: [
      { label: 'حساب‌های تفصیلی', menuPath: '/accounting/detail' },
      { label: 'سطوح تفصیلی', menuPath: '/accounting/detail-level' },
    ],
  },
  'bank-branches': {
    hint: 'شعبه‌های بانکی که با آن‌ها کار می‌کنید را تعریف کنید.',
    links: [{ label: 'تعریف شعب بانک', menuPath: MENU_PATHS.bankBranches, appRoute: '/bank-branches' }],
  },
  'bank-accounts': {
    hint: 'حساب‌های بانکی کسب‌وکار را تعریف کنید؛ اگر شعبه در فهرست نیست، در همان فرم «تعریف شعبه» را بزنید.',
    links: [{ label: 'تعریف حساب بانکی', menuPath: MENU_PATHS.bankAccounts, appRoute: '/bank-accounts' }],
  },
  cashes: {
    hint: 'صندوق‌ها را در گروه تفصیلی «صندوق» تعریف کنید.',
    links: [{ label: 'حساب‌های تفصیلی', menuPath: '/accounting/detail' }],
  },
  poses: {
    hint: 'کارتخوان‌ها را در گروه تفصیلی «کارتخوان» تعریف کنید.',
    links: [{ label: 'حساب‌های تفصیلی', menuPath: '/accounting/detail' }],
  },
  warehouses: {
    hint: 'انبار در پنل جداگانه تعریف می‌شود؛ پس از تعریف به همین صفحه برگردید تا وضعیت به‌روز شود.',
    links: [],
  },
  sources: {
    hint: 'تامین‌کننده‌ها و طرف‌حساب‌ها را تعریف کنید.',
    links: [{ label: 'تعریف تامین‌کننده', menuPath: MENU_PATHS.vendorList, appRoute: '/vendor-list' }],
  },
  'opening-cheques': {
    hint: 'چک‌های دریافتی و صادره ابتدای دوره را با فایل اکسل بارگذاری کنید.',
    links: [{ label: 'بارگذاری استقرار چک', menuPath: '/accounting/installation-receipt' }],
  },
  'opening-document': {
    hint: 'مانده‌های ابتدای دوره را با «بارگذاری اکسل» و گزینه سند افتتاحیه در اسناد حسابداری ثبت کنید.',
    links: [{ label: 'اسناد حسابداری', menuPath: MENU_PATHS.documents }],
  },
  'opening-stock': {
    hint: 'موجودی اول دوره کالاها را در انبار ثبت کنید.',
    links: [{ label: 'رسید انبار', menuPath: '/warehouse/warehouse-receipt' }],
  },
  'opening-reconciliation': {
    hint: 'مانده حساب‌های چک در سند افتتاحیه باید با چک‌های استقرار برابر باشد و موجودی کالا دوبار شمرده نشود. با رفع مغایرت، این مرحله خودکار انجام‌شده می‌شود.',
    links: [{ label: 'اسناد حسابداری', menuPath: MENU_PATHS.documents }],
  },
};
