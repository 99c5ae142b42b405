/*
 * Sends the requests for receipts and brings the replies into shapes that the screens can use
 * without checks for missing lists. Each function passes on the abort signal, so a query that is
 * no longer needed can cancel its request.
 */
import { arrayOf, listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type ColumnMeta, flattenMeta } from '@/frame/tables/columns';
import type { AccountingReceipt, OrderPaymentHistory, ReceiptAttachment, ReceiptReply } from './records';
import { type Instrument, type InstrumentList, instrumentColumns, type Names, namesOf } from './rules';

/**
 * The body may be null and so may its meta, which is why the columns are read with optional
 * chaining.
 */
type Listed = { meta?: ColumnMeta[] | null } | null;

export async function fetchReceipt(receiptId: string, signal?: AbortSignal): Promise<ReceiptReply> {
  const { data } = await api.fin.post<Listed>('receipt/list', { receiptId, isReceipt: true }, { signal });
  // The endpoint answers with a list even for one id. The first entry is the receipt, and an empty
  // list gives null, which is shown as not found and not as a failure.
  return { row: listOf<AccountingReceipt>(data)[0] ?? null, meta: arrayOf(data?.meta) };
}

export async function fetchInstrumentList(
  instrument: Instrument,
  receiptId: string,
  signal?: AbortSignal,
): Promise<InstrumentList> {
  const { data } = await api.fin.post<Listed>(instrument.path, { receiptId }, { signal });
  // The instrument's own fields are carried into the result, so a list can be titled and matched
  // to its pictures without another lookup.
  return { ...instrument, columns: instrumentColumns(flattenMeta(data?.meta)), rows: listOf(data) };
}

export async function fetchReceiptAttachments(
  receiptId: string,
  signal?: AbortSignal,
): Promise<ReceiptAttachment[]> {
  const { data } = await api.root.post('receiptAttachment/list', { receiptId }, { signal });
  return arrayOf(data);
}

export async function fetchPaymentHistory(
  orderHeaderId: string,
  shopGradeId: string,
  signal?: AbortSignal,
): Promise<OrderPaymentHistory> {
  const { data } = await api.root.post<OrderPaymentHistory | null>(
    'orderPayment/v1/list',
    { orderHeaderId, shopGradeId },
    { signal },
  );
  // An order without payment data becomes an empty object, which the payment sheet can take apart
  // like any other history.
  return data ?? {};
}

/** The subsidiary accounts stand on the third level. */
export async function fetchAccountNames(signal?: AbortSignal): Promise<Names> {
  const { data } = await api.fin.post('account/list', { isActive: null, level: 3 }, { signal });
  return namesOf(listOf(data), 'accountId', 'fullAccountName');
}
