/*
 * Holds the requests for transfers between warehouses and for their items, and hands the replies
 * on in the shapes of the records. Reads are posts that take a body and an abort signal and pass
 * through listOf. Most writes go through writeTo; transfers in progress are read and moved on
 * through the requisitions' own functions.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { FiscalYear } from '@/core/lookups/fiscalYears';
import { type WriteResult, writeTo } from '@/core/writes/writeTo';
import { changeRequisitionState, fetchStage } from '../requisitions/api';
import {
  type NewTransfer,
  type NewTransferItem,
  STATE_PRIORITY_COLLECTION,
  type StockRow,
  type Transfer,
  type TransferItem,
  type TransferLine,
} from './records';
import { acceptedQtyOf } from './rules';

// The service writes its paths in several ways. "…Header/del" deletes a transfer, "…/del" one of its items.

export async function fetchTransfers(isDraft: boolean, signal?: AbortSignal): Promise<Transfer[]> {
  // The service knows approval, not drafts, so the flag is turned round: isDraft true asks for
  // isApproved false.
  const body = { transferBetweenWarehousesDto: { isApproved: !isDraft } };
  const { data } = await api.inv.post('transferbetweenwarehouses/list', body, { signal });
  return listOf(data);
}

export async function fetchTransferItems(
  transferBetweenWarehouseId: string,
  signal?: AbortSignal,
): Promise<TransferItem[]> {
  // The id alone selects the items; the status of the transfer plays no part in the request.
  const body = { transferBetweenWarehouseId, withoutSource: true };
  const { data } = await api.inv.post('transferbetweenwarehousesDetails/list', body, { signal });
  return listOf(data);
}

/** What can be taken from a warehouse. */
export async function fetchWarehouseProducts(
  warehouseId: string,
  fiscalYearId: FiscalYear['fiscalYearId'],
  signal?: AbortSignal,
): Promise<StockRow[]> {
  // Needs a fiscal year as well as a warehouse, and asks only for what is in stock.
  const body = { warehouseId, fiscalYearId, onlyInStock: true, withoutSource: true };
  const { data } = await api.inv.post('warehouse/repinv', body, { signal });
  return listOf(data);
}

/**
 * These are requisitions at one stage and not rows of the transfer list. collectTransferInProgress
 * names the same stage as the current one, so the two must keep using one constant.
 */
export const fetchTransfersInProgress = (signal?: AbortSignal) =>
  fetchStage({ rStateId: STATE_PRIORITY_COLLECTION }, signal);

/**
 * Picks out the two ids, so other fields of the input are not sent. The reply is typed as partial:
 * a caller has to cope with a missing id even after success.
 */
export const createTransfer = ({
  senderWarehouseId,
  receiverWarehouseId,
}: NewTransfer): Promise<WriteResult<Partial<Transfer>>> =>
  writeTo(api.inv, 'post', 'transferbetweenwarehouses', { senderWarehouseId, receiverWarehouseId });

export const deleteTransfer = (transferBetweenWarehouseId: string): Promise<WriteResult> =>
  writeTo(api.inv, 'post', 'transferbetweenwarehousesHeader/del', { transferBetweenWarehouseId });

/**
 * Sends just the id. Quantities still being typed are not part of it and have to be written
 * beforehand.
 */
export const finalizeTransfer = (transferBetweenWarehouseId: string): Promise<WriteResult> =>
  writeTo(api.inv, 'put', 'updatetransferbetweenwarehouses', { transferBetweenWarehouseId });

export const addTransferItem = (body: NewTransferItem): Promise<WriteResult> =>
  writeTo(api.inv, 'post', 'transferbetweenwarehousesdetails', body);

/** Gives the quantity that the server has accepted, which may be lower. */
export async function updateTransferItem(body: TransferLine & { qty: number }): Promise<number> {
  // The quantity asked for goes along with the reply to acceptedQtyOf. Callers should show the
  // number returned, not the one they sent.
  const { data } = await api.inv.put('transferbetweenwarehousesdetails', body);
  return acceptedQtyOf(data, body.qty);
}

export const deleteTransferItem = (body: TransferLine): Promise<WriteResult> =>
  writeTo(api.inv, 'post', 'transferbetweenwarehouses/del', body);

/** Moves the requisition of a transfer in progress on. */
export const collectTransferInProgress = (requisitionHeaderId: string): Promise<WriteResult> =>
  changeRequisitionState({
    requisitionHeaderId,
    stateForward: true,
    currentState: STATE_PRIORITY_COLLECTION,
  });
