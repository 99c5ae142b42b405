/*
 * Reads proformas, their items and their payments in the older form, and sends corrected payments
 * back. Replies pass through `listOf` or `arrayOf` before callers see them. The reads take an
 * optional abort signal, which the query hooks supply and the writes leave out.
 */
import { ALL_ROWS_LIMIT, LEAN_LIST_PARAMS } from '@/core/http/envelope';
import { arrayOf, listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { ColumnMeta } from '@/frame/tables/columns';
import type { ConfirmedOrderRow } from '../records';
import type { EditedPaymentRow, LegacyPaymentRow, ProformaItemList } from './records';
import { BUYER_PROFORMA_STATE_ID, editedPaymentsRequest } from './rules';

export async function fetchProformaList(
  isRejected: boolean,
  signal?: AbortSignal,
): Promise<ConfirmedOrderRow[]> {
  // Asks for a single page of up to `ALL_ROWS_LIMIT` rows, because callers count and search the
  // result as the whole list.
  const { data } = await api.sal.get(
    `order/orderConfirmdList/${BUYER_PROFORMA_STATE_ID}?isRejected=${isRejected}`,
    { params: { pageNumber: 1, pageSize: ALL_ROWS_LIMIT, ...LEAN_LIST_PARAMS }, signal },
  );
  return listOf(data);
}

export async function fetchProformaItems(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<ProformaItemList> {
  const { data } = await api.sal.get<{ meta?: unknown } | null>(
    `order/orderConfirmdListDetail/${encodeURIComponent(orderHeaderId)}`,
    { signal },
  );
  return { meta: arrayOf<ColumnMeta>(data?.meta), rows: listOf(data) };
}

/**
 * Encoded so that an id stays one path segment: 'a/b' becomes 'a%2Fb'.
 */
const paymentsPath = (orderHeaderId: string) => `orderPayment/${encodeURIComponent(orderHeaderId)}`;

export async function fetchLegacyPayments(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<LegacyPaymentRow[]> {
  const { data } = await api.root.get(paymentsPath(orderHeaderId), { signal });
  return arrayOf(data);
}

export async function submitEditedPayments(
  orderHeaderId: string,
  rows: readonly EditedPaymentRow[],
  hadPrevious: boolean,
): Promise<void> {
  // `method` is 'put' or 'post' and picks the client's function by name; `body` no longer carries
  // the `dirty` marks.
  const { method, body } = editedPaymentsRequest(rows, hadPrevious);
  await api.root[method](paymentsPath(orderHeaderId), body);
}
