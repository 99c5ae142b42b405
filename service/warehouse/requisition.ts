/** The documents that goods leave, enter and change warehouses with. */
import { randomUUID } from 'node:crypto';
import type { REQUISITION_KIND } from '../../src/features/warehouse/requisitions/records';
import { sum } from '../../src/fixtures/values';
import type { CatalogItem } from '../books/catalog';
import type { Supplier } from '../books/customers';
import type { Order } from '../books/order';
import type { WarehouseId } from '../books/warehouses';

export type RequisitionKind = keyof typeof REQUISITION_KIND;
/** Stock cards name what came and went likewise. */
export const KIND_TITLES: Readonly<Record<RequisitionKind, string>> = {
  sale: 'فروش',
  purchaseReceipt: 'رسید خرید',
  warehouseTransfer: 'انتقال بین انبار',
  returnedPurchase: 'برگشت از خرید',
  returnedSale: 'برگشت از فروش',
  initialStock: 'موجودی اولیه',
};

/**
 * What leaves a warehouse is collected, waits for its bill of lading and is sent; what enters one is received
 * twice: for the time being, and for good once it was counted. A transfer is drafted first, and waits until the
 * sending warehouse takes it up.
 */
export const STAGES = {
  draft: 'پیش نویس',
  waiting: 'حواله سیستمی',
  collection: 'جمع آوری',
  shipping: 'در انتظار بارنامه',
  sent: 'ارسال شده',
  temporary: 'در انتظار رسید موقت',
  permanent: 'در انتظار رسید دائم',
  received: 'رسید دائم شده',
  returned: 'برگشت شده',
} as const;
export type Stage = keyof typeof STAGES;

export type Person = { userId: string; name: string };

export type RequisitionLine = {
  requisitionDetailId: string;
  item: CatalogItem;
  /** What was asked for, or what was sent here. */
  asked: number;
  /** What was collected or received. */
  qty: number;
};

/** How the goods travel; both sides of a transfer know the same. */
export type Transport = {
  bill: string;
  carrier: string;
  cost: number;
  payer: number | null;
  settlement: number | null;
  carrierDetailId: string | null;
};

/** A piece of work, as the dashboards count it. */
export type Activity = { kind: 'collecting' | 'sent' | 'dispatched' | 'receipt'; at: Date; by: Person };

export type Change = { from: Stage | null; to: Stage; at: Date; by: string; reason: string | null };

export type Requisition = {
  requisitionHeaderId: string;
  number: number;
  kind: RequisitionKind;
  stage: Stage;
  from: WarehouseId | null;
  to: WarehouseId | null;
  /** Behind a sale. */
  order: Order | null;
  supplier: Supplier | null;
  /** Behind what a customer sent back, as is the sale that it came from. */
  orderHeaderReturnId: string | null;
  returnOf: Order | null;
  /** The number of the document behind it. */
  referenceId: number;
  lines: RequisitionLine[];
  transport: Transport;
  description: string;
  insertDate: Date;
  insertedBy: string;
  /** Those with the same one are collected and accepted together. */
  collectionBatchId: string | null;
  history: Change[];
  activities: Activity[];
};

export const newTransport = (more: Partial<Transport> = {}): Transport => ({
  bill: '',
  carrier: '',
  cost: 0,
  payer: null,
  settlement: null,
  carrierDetailId: null,
  ...more,
});

export const newRequisition = (
  more: Pick<Requisition, 'kind' | 'stage' | 'number' | 'referenceId'> & Partial<Requisition>,
): Requisition => ({
  requisitionHeaderId: randomUUID(),
  from: null,
  to: null,
  order: null,
  supplier: null,
  orderHeaderReturnId: null,
  returnOf: null,
  lines: [],
  transport: newTransport(),
  description: '',
  insertDate: new Date(),
  insertedBy: 'سیستم',
  collectionBatchId: null,
  history: [],
  activities: [],
  ...more,
});

export const newLine = (item: CatalogItem, asked: number, qty = asked): RequisitionLine => ({
  requisitionDetailId: randomUUID(),
  item,
  asked,
  qty,
});

export const qtyOf = ({ lines }: Pick<Requisition, 'lines'>) => sum(lines, ({ qty }) => qty);

export function enterStage(
  requisition: Requisition,
  to: Stage,
  by: string,
  reason: string | null = null,
  at = new Date(),
): void {
  requisition.history.push({ from: requisition.stage, to, at, by, reason });
  requisition.stage = to;
  requisition.collectionBatchId = null;
}

/** With its bill of lading it leaves; the bill can be corrected until the goods have arrived. */
export const hasLeft = ({ stage, transport }: Requisition) =>
  stage === 'sent' || (stage === 'shipping' && !!transport.bill);

/** Goods that are promised to another place still lie here until they have a bill of lading. */
const HOLDING: readonly Stage[] = ['draft', 'waiting', 'collection', 'shipping'];
export const isHolding = ({ kind, stage, transport }: Requisition) =>
  kind !== 'sale' && HOLDING.includes(stage) && !transport.bill;
