/*
 * Turns the warehouse's reads and writes into typed calls, mostly to `api.inv`, with carriers
 * coming from `api.fin` and orders from `api.sal`. Reads of lists pass the reply through listOf,
 * and those of a stage first check for missing warehouse access. Writes come in two kinds: those
 * through writeTo give a WriteResult, while the batch calls and updateItemQty give back what the
 * reply holds. Nothing is kept between calls. Ids are encoded where they become part of a path and
 * sent as they are in a body.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type WriteResult, writeTo } from '@/core/writes/writeTo';
import type { SelectOption } from '@/design/pickers/SelectField';
import { createReport } from '@/frame/printing/report';
import { PERMANENT_LIST_BOL, type toBillOfLadingBody } from './documents';
import { type freightBodyOf, type RequisitionFreight, requisitionFreightOf } from './freight';
import {
  type BolSummaryRow,
  type OrderForPrint,
  type ReceiptItemsPage,
  type RequisitionDetail,
  type RequisitionHeader,
  type RequisitionStateChange,
  type RequisitionStateChangeRow,
  STATE_COLLECTION,
  STATE_SHIPPING,
} from './records';

export const NO_WAREHOUSE_ACCESS_MESSAGE =
  'شما به هیچ انباری دسترسی ندارید؛ برای دیدن درخواست‌ها از مدیر بخواهید شما را در «انبار ← دسترسی انبار» به انبار اضافه کند.';

/** The user works in no warehouse. */
export class NoWarehouseAccessError extends Error {
  /**
   * Without this the error would carry the name 'Error' in logs.
   */
  override name = 'NoWarehouseAccessError';
  constructor() {
    super(NO_WAREHOUSE_ACCESS_MESSAGE);
  }
}

/** The requisitions of a stage. */
function sellerRequisitionRows(data: unknown): RequisitionHeader[] {
  // Checked before the reply is read as a list, so that missing access reaches the caller as an
  // error of its own type and not as rows. Only a literal `true` counts; a null reply passes the
  // check.
  if ((data as { noWarehouseAccess?: unknown } | null | undefined)?.noWarehouseAccess === true) {
    throw new NoWarehouseAccessError();
  }
  return listOf(data);
}

export async function fetchStage(params: object, signal?: AbortSignal): Promise<RequisitionHeader[]> {
  const { data } = await api.inv.get('sellerRequisition', { params, signal });
  return sellerRequisitionRows(data);
}

/**
 * The lists of the two stages are asked for by state id, the history by `showHistory` with no
 * state at all.
 */
export const fetchCollectionList = (signal?: AbortSignal) =>
  fetchStage({ rStateId: STATE_COLLECTION }, signal);
export const fetchShippingList = (signal?: AbortSignal) => fetchStage({ rStateId: STATE_SHIPPING }, signal);
export const fetchShippingHistory = (signal?: AbortSignal) => fetchStage({ showHistory: true }, signal);

/** What was collected, whether it has left by now or not. */
export const fetchCollectedRows = async (signal?: AbortSignal): Promise<RequisitionHeader[]> =>
  (await Promise.all([fetchShippingList(signal), fetchShippingHistory(signal)])).flat();

/** All lines, or those that one warehouse collects. */
export async function fetchRequisitionItems(
  requisitionHeaderId: string,
  warehouseId: string | null = null,
  signal?: AbortSignal,
): Promise<RequisitionDetail[]> {
  // A null or empty warehouse id sends no parameter, which asks for the lines of all warehouses.
  const { data } = await api.inv.get(`requisitionDetail/${encodeURIComponent(requisitionHeaderId)}`, {
    params: warehouseId ? { warehouseId } : undefined,
    signal,
  });
  return listOf(data);
}

export async function fetchRequisitionStateHistory(
  requisitionHeaderId: string,
  signal?: AbortSignal,
): Promise<RequisitionStateChangeRow[]> {
  const path = `requisition/stateHistory/${encodeURIComponent(requisitionHeaderId)}`;
  const { data } = await api.inv.get(path, { signal });
  return listOf(data);
}

// Requisitions of one group that are collected together. Whoever calls tells what came of it.

export async function createCollectionBatch(requisitionHeaderIds: readonly string[]): Promise<unknown> {
  // `silentError` is set on all three batch calls, so a caller that ignores a rejection leaves the
  // user without a word.
  const { data } = await api.inv.post('collectionBatch', { requisitionHeaderIds }, { silentError: true });
  return data;
}

export async function confirmCollectionBatch(collectionBatchId: string): Promise<unknown> {
  const body = { collectionBatchId, stateForward: true, description: null };
  const { data } = await api.inv.put('collectionBatch/stateChange', body, { silentError: true });
  return data;
}

export async function dissolveCollectionBatch(collectionBatchId: string): Promise<unknown> {
  const { data } = await api.inv.put(
    'collectionBatch/dissolve',
    { collectionBatchId },
    { silentError: true },
  );
  return data;
}

/**
 * The direction is in the body: receiving and registering a receipt send `stateForward: true`,
 * returning one sends false.
 */
export const changeRequisitionState = (body: RequisitionStateChange): Promise<WriteResult> =>
  writeTo(api.inv, 'put', 'requisition/stateChange', body);

/** Gives the quantity that the server has accepted, which may be lower. */
export async function updateItemQty(requisitionDetailId: string, qty: number): Promise<number> {
  const { data } = await api.inv.put<{ qty?: unknown } | null>('requisitionDetail', {
    requisitionDetailId,
    qty,
  });
  // Asked for 10 and answered with 7, this gives 7, so callers should show the result and not what
  // was typed. When the reply has no numeric `qty`, the 10 that was asked for is given back.
  return typeof data?.qty === 'number' ? data.qty : qty;
}

/**
 * Follows the two functions that build the bodies, so a field changed there changes here. The bill
 * part is required; the freight part may be left out in whole or in part.
 */
type TransportBody = ReturnType<typeof toBillOfLadingBody> & Partial<ReturnType<typeof freightBodyOf>>;

export const saveTransport = (body: TransportBody): Promise<WriteResult> =>
  writeTo(api.inv, 'put', 'requisition', body);

async function fetchRequisition(requisitionHeaderId: string, signal?: AbortSignal): Promise<unknown> {
  const { data } = await api.inv.get(`requisition/${encodeURIComponent(requisitionHeaderId)}`, { signal });
  // Accepts a single object or a list holding it. An empty list gives undefined, which
  // fetchRequisitionById turns into a row with nothing but its id.
  return Array.isArray(data) ? data[0] : data;
}

export const fetchRequisitionFreight = async (
  requisitionHeaderId: string,
  signal?: AbortSignal,
): Promise<RequisitionFreight> => requisitionFreightOf(await fetchRequisition(requisitionHeaderId, signal));

/** One by its id alone, wherever it stands, with as much as the server tells of it. */
export const fetchRequisitionById = async (requisitionHeaderId: string): Promise<RequisitionHeader> => ({
  ...((await fetchRequisition(requisitionHeaderId)) as Partial<RequisitionHeader> | null),
  requisitionHeaderId,
});

/** The accounts of the carriers. */
export async function fetchCarrierDetails(signal?: AbortSignal): Promise<SelectOption[]> {
  type Detail = {
    detailId: string;
    fullDetailName?: string | null;
    detailName?: string | null;
    detailCode?: string | number | null;
  };
  const { data } = await api.fin.post<{ list?: unknown } | null>('detail/list', {}, { signal });
  // `||` skips empty strings as well as null: with '' and null for the names and 120 as the code,
  // the label is '120'. With none of the three it is an empty string.
  return listOf<Detail>({ list: data?.list }).map((detail) => ({
    value: detail.detailId,
    label: String(detail.fullDetailName || detail.detailName || detail.detailCode || ''),
  }));
}

export const deleteReceipt = (requisitionHeaderId: string): Promise<WriteResult> =>
  writeTo(api.inv, 'post', 'requisition/del', { requisitionHeaderId });

/**
 * The last part of this path stands where fetchBills puts a bill number, which is why
 * searchedBillOf refuses 'summery' as a bill.
 */
export async function fetchBolSummary(signal?: AbortSignal): Promise<BolSummaryRow[]> {
  const { data } = await api.inv.get('requisition/bol/summery', { signal });
  return listOf(data);
}

/** The receipts under a bill number. */
export async function fetchBills(
  billNumber: string,
  searchText: string,
  signal?: AbortSignal,
): Promise<RequisitionHeader[]> {
  // A search of blanks only counts as none and sends no parameter.
  const text = searchText.trim();
  const { data } = await api.inv.get(`requisition/bol/${encodeURIComponent(billNumber)}`, {
    params: text ? { searchText: text } : undefined,
    signal,
  });
  return listOf(data);
}

/**
 * A reserved word takes the place of the bill number in the same path. A user's bill must never
 * equal it, or the search would open this list; searchedBillOf sees to that.
 */
export const fetchPermanentList = (searchText: string, signal?: AbortSignal) =>
  fetchBills(PERMANENT_LIST_BOL, searchText, signal);

type ReceiptItemsOptions = {
  warehouseId?: string | null;
  /**
   * Has no effect without `pageSize`.
   */
  pageNumber?: number;
  pageSize?: number;
  searchText?: string;
};

export async function fetchReceiptItems(
  requisitionHeaderId: string,
  { warehouseId, pageNumber = 1, pageSize, searchText = '' }: ReceiptItemsOptions = {},
  signal?: AbortSignal,
): Promise<ReceiptItemsPage> {
  const text = searchText.trim();
  // Spreading a falsy value adds nothing, so unset options stay out of the query. `{ pageSize: 50,
  // searchText: ' a ' }` sends pageSize 50, pageNumber 1 and searchText 'a'; `{ pageNumber: 3 }`
  // alone sends nothing.
  const params = {
    ...(warehouseId && { warehouseId }),
    ...(pageSize && { pageSize, pageNumber }),
    ...(text && { searchText: text }),
  };
  const { data } = await api.inv.get<{ totalRecords?: unknown } | null>(
    `requisition/bol/rhid/${encodeURIComponent(requisitionHeaderId)}`,
    { params, signal },
  );
  const items = listOf<RequisitionDetail>(data);
  // Without a numeric `totalRecords` the total is the number of items in this reply, which for a
  // paged request covers that page only.
  return { items, total: typeof data?.totalRecords === 'number' ? data.totalRecords : items.length };
}

/** One print for several requisitions, in the order given. */
export const printRequisitions = (reportName: string, ids: readonly string[]): Promise<string | null> =>
  createReport(reportName, { headerId: ids[0], headerIds: [...ids] });

export async function fetchOrderForPrint(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<OrderForPrint> {
  const { data } = await api.sal.get(`order/orderHeaderId/${encodeURIComponent(orderHeaderId)}`, { signal });
  // A null reply becomes an empty object, so callers can read fields without a null check but must
  // expect each to be absent.
  return data ?? {};
}

/**
 * Takes the id of the order, not of the requisition, and sends no other field of the order along.
 */
export const saveFactorDescription = (
  orderHeaderId: string,
  factorDescription: string,
): Promise<WriteResult> => writeTo(api.sal, 'put', 'order', { orderHeaderId, factorDescription });
