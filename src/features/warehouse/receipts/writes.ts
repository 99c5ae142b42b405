import { ALL_ROWS_LIMIT } from '@/core/http/envelope';
import { toPersianDigits } from '@/core/text/digits';
import { change, type Edit } from '@/core/writes/kinds';
import { isAlike } from '@/core/writes/same';
import { formatMoney } from '@/design/format/money';
import {
  changeRequisitionState,
  deleteReceipt,
  fetchBills,
  fetchPermanentList,
  fetchReceiptItems,
  fetchRequisitionItems,
  fetchSettledRequisition,
  updateItemQty,
} from '../requisitions/api';
import { permanentBodyOf, TRANSPORT_NAMES, type TransportValues } from '../requisitions/documents';
import type { RequisitionDetail, RequisitionHeader } from '../requisitions/records';
import { isInitialStock } from '../requisitions/rules';
import {
  hasDescription,
  isLastReason,
  quantitiesText,
  requisitionRecord,
  type Seen,
  stageStep,
  stopAsMoved,
} from '../requisitions/standing';

/** `search`: what the list that it stands in was searched for. */
type Counted = Seen & { search?: string };

const waitingToBeCounted = ({ search = '' }: Counted) => fetchPermanentList(search);
const linesOf = async (requisitionHeaderId: string) =>
  (await fetchReceiptItems(requisitionHeaderId, { pageSize: ALL_ROWS_LIMIT })).items;

type Receipt = Counted & {
  values: TransportValues;
  /** The lines that the user has seen; there may be more. */
  lines: readonly RequisitionDetail[];
};

/** Those that are no longer as they were seen. */
function changedLines(lines: readonly RequisitionDetail[], seen: Receipt['lines']) {
  const known = new Map(seen.map((line) => [line.requisitionDetailId, line.qty ?? 0]));
  return lines.filter(({ requisitionDetailId: id, qty }) => known.has(id) && known.get(id) !== (qty ?? 0));
}

function linesDifference(changed: readonly RequisitionDetail[]): string | null {
  return changed.length
    ? `تعداد دریافتی در این فاصله تغییر کرده است (${quantitiesText(changed)}). اگر همین درست است، دوباره بزنید.`
    : null;
}

type TransportField = keyof typeof TRANSPORT_NAMES;
const TRANSPORT = Object.keys(TRANSPORT_NAMES) as TransportField[];

/** As far as the service tells of it. */
const holds = (
  stored: RequisitionHeader | undefined,
  name: TransportField,
  values: RequisitionHeader | TransportValues,
) => stored?.[name] === undefined || isAlike(stored[name] || null, values[name] || null);

/** What somebody else has written of the way since the form was filled with it, and the user has not. */
function transportDifference(
  now: RequisitionHeader | undefined,
  ...known: readonly (RequisitionHeader | TransportValues)[]
): string | null {
  const changes = TRANSPORT.filter((name) => !known.some((one) => holds(now, name, one))).map((name) => {
    const value = name === 'transportationCost' ? formatMoney(now?.[name] ?? 0) : now?.[name];
    return `«${TRANSPORT_NAMES[name]}» به «${toPersianDigits(value || '—')}»`;
  });
  return changes.length
    ? `در این فاصله ${changes.join(' و ')} تغییر کرده است. اگر نوشتهٔ شما درست است، دوباره بزنید.`
    : null;
}

const hasTransport = (stored: RequisitionHeader | undefined, values: TransportValues) =>
  TRANSPORT.every((name) => holds(stored, name, values));

/** `bill`: the number that it was searched by. */
type Arrival = Seen & Pick<Receipt, 'lines'> & { bill: string; description: string };

type LineQuantity = Edit<{ qty: number }> & { requisitionHeaderId: string; lineId: string };

export const receiptWrites = {
  /** For the time being. */
  receive: stageStep<Arrival>({
    // The row need not tell the number that it was found by.
    from: ({ bill }) => fetchBills(bill, ''),
    to: () => fetchPermanentList(''),
    lines: ({ row }) => linesOf(row.requisitionHeaderId),
    isDone: (now, { description }) => hasDescription(now, description),
    differs: ({ lines: now }, { lines }) => linesDifference(changedLines(now, lines)),
    send: ({ row: { requisitionHeaderId }, description }) =>
      changeRequisitionState({ requisitionHeaderId, description, stateForward: true }),
  }),

  /** For good, with what was counted. */
  register: stageStep<Receipt>({
    from: waitingToBeCounted,
    to: async ({ row }) => [await fetchSettledRequisition(row.requisitionHeaderId)],
    async lines({ row: { requisitionHeaderId: id } }) {
      const lines = await linesOf(id);
      // Once it is received it is no receipt to be counted any more.
      return lines.length ? lines : fetchRequisitionItems(id);
    },
    isDone: (now, { row, values, lines }, agreed) =>
      !now.isListed &&
      isLastReason(now, values.description) &&
      !changedLines(now.lines, agreed?.lines ?? lines).length &&
      (isInitialStock(row) || hasTransport(now.row, values)),
    differs: ({ row: now, lines }, { row, lines: seen, values }) =>
      [linesDifference(changedLines(lines, seen)), transportDifference(now, row, values)]
        .filter(Boolean)
        .join(' '),
    send: ({ row, values }) =>
      changeRequisitionState({ ...permanentBodyOf(row, values), stateForward: true }),
  }),

  return: stageStep<Counted & { description: string }>({
    from: waitingToBeCounted,
    isDone: (now, { description }) => isLastReason(now, description),
    send: ({ row: { requisitionHeaderId }, description }) =>
      changeRequisitionState({ requisitionHeaderId, description, stateForward: false }),
  }),

  /** One that was received or sent back has a change more; a deleted one has none. */
  cancel: stageStep<Counted>({
    from: waitingToBeCounted,
    isDone: ({ isListed, hasMoved }) => !isListed && !hasMoved,
    send: ({ row }) => deleteReceipt(row.requisitionHeaderId),
  }),

  /** Gives the quantity that was accepted. */
  quantity: change<LineQuantity, { qty: number }, RequisitionDetail, number>({
    record: ({ requisitionHeaderId, lineId }) =>
      requisitionRecord(requisitionHeaderId, 'line', lineId, 'qty'),
    async read({ requisitionHeaderId, lineId }) {
      const lines = await linesOf(requisitionHeaderId);
      // Once it is received it has none here: the line wasn't deleted.
      if (!lines.length) return stopAsMoved(requisitionHeaderId);
      return lines.find(({ requisitionDetailId }) => requisitionDetailId === lineId);
    },
    valuesOf: ({ qty }) => ({ qty: qty ?? 0 }),
    names: { qty: 'تعداد دریافتی' },
    textOf: (_, { qty }) => toPersianDigits(qty),
    isOneField: true,
    send: ({ qty }, { lineId }) => updateItemQty(lineId, qty),
    found: ({ qty }) => qty ?? 0,
  }),
};
