/**
 * Holds the assistant's fixed wording and picks the sample questions for an account by the tools
 * it has.
 */
export const ASSISTANT_NAME = 'هوش برتر تجوریکس (زیمو)';
export const ASSISTANT_SLOGAN = 'فراتر از دستیار؛ در مسیر اقدام.';

/**
 * The order is the priority, because the list is cut after flattening: with the default limit of
 * 4, an account that has the first two tools already fills it and sees no later prompts.
 */
const STARTER_PROMPTS = [
  { tool: 'search_products', prompts: ['لنت ترمز پژو ۲۰۶ داری؟', 'ارزان‌ترین فیلتر روغن'] },
  { tool: 'get_order_items', prompts: ['سه فاکتور فروش آخر', 'اقلام فاکتور اولی چیه؟'] },
  { tool: 'get_sales_performance', prompts: ['فروش این ماه نسبت به ماه قبل'] },
  { tool: 'get_my_credit_status', prompts: ['اعتبارم نزد فروشنده‌ها چقدره؟'] },
  { tool: 'get_warehouse_stock', prompts: ['کالاهای کم‌موجود انبار'] },
  { tool: 'get_pending_requisitions', prompts: ['حواله‌هایی که باید آماده کنم'] },
  { tool: 'prepare_purchase_order', prompts: ['۱۰ تا لنت ترمز پژو ۴۰۵ سفارش بده'] },
] as const;

/** Sample questions that the account's tools can answer. */
export const starterPrompts = (tools: readonly string[], limit = 4): string[] =>
  STARTER_PROMPTS.filter(({ tool }) => tools.includes(tool))
    .flatMap(({ prompts }) => [...prompts])
    .slice(0, limit);
