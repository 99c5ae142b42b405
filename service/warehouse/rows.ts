/** Requisitions as the screens are sent them. */
import type { RequisitionDetail, RequisitionHeader } from '../../src/features/warehouse/requisitions/records';
import {
  REQUISITION_KIND,
  STATE_COLLECTION,
  STATE_SHIPPING,
} from '../../src/features/warehouse/requisitions/records';
import { type Business, businessNameOf } from '../accounts';
import { warehouseNameOf } from '../books/warehouses';
import { invoiceNoOf, momentOf, requestNoOf } from '../orders/rows';
import type { Locations } from './locations';
import { KIND_TITLES, qtyOf, type Requisition, type Stage } from './requisition';

export const STATE_PRIORITY_COLLECTION = '23a9b17d-307a-489f-94a4-e23fdeacb0b5';
/**
 * Partial on purpose of its type: a stage without an entry gives undefined, which callers have to
 * handle.
 */
export const STAGE_IDS: Partial<Record<Stage, string>> = {
  waiting: STATE_PRIORITY_COLLECTION,
  collection: STATE_COLLECTION,
  shipping: STATE_SHIPPING,
};

/** How far a warehouse is with what it gives. */
const COLLECTING: Partial<Record<Stage, string>> = { waiting: 'اولویت جمع آوری', collection: 'جمع آوری' };

export const requisitionNoOf = ({ number }: Pick<Requisition, 'number'>) => `RH-${number}`;
/**
 * What belongs to an order shows the order's request number; the rest shows its own, so number 12
 * becomes `RH-12`.
 */
export const factorIdOf = (requisition: Requisition) =>
  requisition.order ? requestNoOf(requisition.order, 'sale') : requisitionNoOf(requisition);

/** `all` tells which other warehouses give a part of the same order, and who shares a batch. */
export function headerRowsOf(
  rows: readonly Requisition[],
  all: Iterable<Requisition>,
): (RequisitionHeader & Record<string, unknown>)[] {
  // Keyed by the order object itself, not by its id, so the parts of an order are found together
  // only while they share the same object.
  const parts = new Map<unknown, Requisition[]>();
  const batches = new Map<string, number>();
  // Both maps are filled in one pass, so `all` may be an iterator that can be read just once. It
  // has to contain the requisitions in `rows`, or their parts and batch counts come out wrong.
  for (const one of all) {
    if (one.order) parts.set(one.order, [...(parts.get(one.order) ?? []), one]);
    const { collectionBatchId: id } = one;
    if (id) batches.set(id, (batches.get(id) ?? 0) + 1);
  }
  // A requisition without an order finds no parts and lists itself alone. Returned parts and those
  // without a sending warehouse are left out. An order split over two warehouses, one at
  // `collection` and one at `sent`, names both, the second with the fallback word for sending. The
  // destination is the warehouse, else the customer if there is an order, else null.
  return rows.map((requisition) => {
    const { order, returnOf, supplier, from, to, transport, collectionBatchId } = requisition;
    // Undefined without an order, and perhaps with one; the fields taken from it then become null.
    const customer = order?.customer;
    return {
      requisitionHeaderId: requisition.requisitionHeaderId,
      factorId: factorIdOf(requisition),
      referenceId: requisition.referenceId,
      requisitionKind: REQUISITION_KIND[requisition.kind],
      requisitionKindDesc: KIND_TITLES[requisition.kind],
      detailOwnerBusinessId: customer?.shopNetworkId ?? null,
      detailOwnerBusinessName: (order ?? returnOf)?.contact.fullName ?? null,
      ownerSourceId: supplier?.ownerSourceId ?? null,
      ownerSourceName: supplier?.nickName ?? null,
      fromWarehouseId: from,
      fromWarehouseName: from && warehouseNameOf(from),
      toWarehouseId: to,
      toWarehouseName: to ? warehouseNameOf(to) : order ? 'مشتری' : null,
      toWarehouseAddress: order?.contact.address || null,
      collectionWarehouses: (parts.get(order) ?? [requisition])
        .filter((part) => part.from && part.stage !== 'returned')
        .map((part) => `${warehouseNameOf(part.from ?? '')} (${COLLECTING[part.stage] ?? 'ارسال'})`)
        .join('، '),
      rdCountRows: requisition.lines.length,
      rdSumQty: qtyOf(requisition),
      insertDate: momentOf(requisition.insertDate),
      buyerMobile: order?.contact.tel || null,
      prev: customer?.province ?? null,
      city: customer?.city ?? null,
      ...transportFieldsOf(transport),
      description: requisition.description,
      orderHeaderId: order?.orderHeaderId ?? null,
      orderHeaderReturnId: requisition.orderHeaderReturnId,
      invoiceNo: order && invoiceNoOf(order),
      referenceInsertUserName: requisition.insertedBy,
      collectionBatchId,
      collectionBatchRequisitionCount: collectionBatchId ? batches.get(collectionBatchId) : null,
    };
  });
}

/**
 * Empty texts and a cost of 0 are both sent as null, so the client cannot tell a cost of zero from
 * one that was not entered.
 */
export const transportFieldsOf = ({ bill, carrier, cost }: Requisition['transport']) => ({
  billOfLanding: bill || null,
  transporterCompanyName: carrier || null,
  transportationCost: cost || null,
});

/**
 * Goods without a supplier, such as those of a transfer, count as coming from the business itself.
 * The receipt summary groups by this name, so a change here also changes which receipts fall into
 * one row.
 */
export const sellerOfReceipt = ({ supplier }: Requisition, business: Business) =>
  supplier?.ownerSourceName ?? businessNameOf(business);

/**
 * Unlike `headerRowsOf`, this takes the requisition's own number even if there is an order, and
 * needs no other requisitions to build the row. `orderDate` carries the insert date.
 */
export const receiptRowOf = (requisition: Requisition): RequisitionHeader => ({
  requisitionHeaderId: requisition.requisitionHeaderId,
  factorId: requisitionNoOf(requisition),
  referenceId: requisition.referenceId,
  requisitionKind: REQUISITION_KIND[requisition.kind],
  requisitionKindDesc: KIND_TITLES[requisition.kind],
  warehouseName: warehouseNameOf(requisition.to ?? ''),
  toWarehouseId: requisition.to,
  toWarehouseName: warehouseNameOf(requisition.to ?? ''),
  fromWarehouseId: requisition.from,
  fromWarehouseName: requisition.from && warehouseNameOf(requisition.from),
  ownerSourceId: requisition.supplier?.ownerSourceId ?? null,
  ownerSourceName: requisition.supplier?.nickName ?? null,
  orderDate: momentOf(requisition.insertDate),
  ...transportFieldsOf(requisition.transport),
  description: requisition.description,
});

/**
 * `assignmentQty` is what was asked for or sent, `qty` what was collected or received. Without a
 * supplier the item's producer is named as the source. The location is an empty text when no
 * warehouse is given or the item has no place in it.
 */
export const lineRowsOf = (
  { lines, supplier }: Requisition,
  warehouseId: string | null,
  locations: ReturnType<Locations>,
): RequisitionDetail[] =>
  lines.map(({ requisitionDetailId, item, asked, qty }) => ({
    requisitionDetailId,
    partNumber: item.partNumber,
    itemName: item.title,
    sourceName: supplier?.nickName ?? item.producer,
    vehicles: item.vehicles,
    assignmentQty: asked,
    qty,
    omsbiLocation: (warehouseId && locations.find(warehouseId, item)?.omsbiLocation) || '',
  }));
