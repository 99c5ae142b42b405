/** What stands under the conversation while the service runs a tool. */
export const TOOL_LABELS = {
  search_products: 'در حال جستجوی کالا…',
  get_product_availability: 'در حال بررسی موجودی…',
  get_recent_orders: 'در حال خواندن سفارش‌ها…',
  get_order_items: 'در حال خواندن اقلام سفارش…',
  get_sales_performance: 'در حال محاسبهٔ گزارش فروش…',
  get_my_sellers: 'در حال خواندن فروشندگان…',
  get_my_purchase_orders: 'در حال خواندن سفارش‌های خرید…',
  get_my_credit_status: 'در حال بررسی اعتبار…',
  get_my_warehouses: 'در حال خواندن انبارها…',
  get_warehouse_stock: 'در حال خواندن موجودی انبار…',
  get_pending_requisitions: 'در حال خواندن حواله‌ها…',
  get_incoming_receipts: 'در حال خواندن بار در راه…',
  prepare_purchase_order: 'در حال آماده‌سازی سفارش…',
  prepare_receipt: 'در حال آماده‌سازی رسید…',
  search_shared_documents: 'جست‌وجو در سند…',
  search_documents: 'در حال خواندن اسناد حسابداری…',
  get_product_groups: 'در حال خواندن گروه‌های کالا…',
  get_my_payment_terms: 'در حال خواندن شرایط پرداخت…',
} as const satisfies Record<string, string>;

/**
 * Stands in for a missing name and for a tool that has no label of its own, so the line under the
 * conversation is not left blank.
 */
const OTHER_TOOL = 'در حال دریافت اطلاعات…';

/**
 * The own-property check keeps a name such as "toString" from finding an inherited member of the
 * object instead of a label; null and the empty string fail before it.
 */
export const getToolLabel = (name: string | null | undefined): string =>
  name && Object.hasOwn(TOOL_LABELS, name) ? TOOL_LABELS[name as keyof typeof TOOL_LABELS] : OTHER_TOOL;
