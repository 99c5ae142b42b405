/** What the assistant may do for whom. Without any tool it isn't offered. */
import type { Business } from '../accounts';

const BUYING = [
  'search_products',
  'get_order_items',
  'get_my_sellers',
  'get_my_purchase_orders',
  'get_my_credit_status',
  'get_my_payment_terms',
  'prepare_purchase_order',
] as const;
const WAREHOUSE = ['get_warehouse_stock', 'get_pending_requisitions', 'get_incoming_receipts'] as const;
const SELLING = [
  'get_product_availability',
  'get_product_groups',
  'get_recent_orders',
  'get_sales_performance',
  'search_documents',
  'search_shared_documents',
  'prepare_receipt',
] as const;

/**
 * The order of the checks decides: a trainee gets nothing, even as a warehouseman, and a
 * warehouseman gets only the warehouse tools, even at a seller. Sellers get the buying tools too.
 * `assistantArea` reports this list under `capabilities`.
 */
export function toolsOf({ ownerTypeCode, isTrainee, isWarehouseman }: Business): readonly string[] {
  if (isTrainee) return [];
  if (isWarehouseman) return WAREHOUSE;
  return ownerTypeCode === 'seller' ? [...BUYING, ...SELLING, ...WAREHOUSE] : BUYING;
}
