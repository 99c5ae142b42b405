import { ALL_ROWS_LIMIT } from '@/core/http/envelope';
import { toPersianDigits } from '@/core/text/digits';
import { change, type Edit } from '@/core/writes/kinds';
import { isAlike } from '@/core/writes/same';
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
import { permanentBodyOf, type TransportValues } from '../requisitions/documents';
import type { RequisitionDetail, RequisitionHeader } from '../requisitions/records';
import { isInitialStock } from '../requisitions/rules';
import { hasDescription, isLastReason, quantitiesText, type Seen, stageStep } from '../requisitions/standing';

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

function changedLines(lines: readonly RequisitionDetail[], seen: Receipt['lines']) {
  const known = new Map(seen.map((line) => [line.requisitionDetailId, line.qty ?? 0]));
  return lines.filter(({ requisitionDetailId: id, qty }) => known.has(id) && known.get(id) !== (qty ?? 0));
}

const TRANSPORT = ['billOfLanding', 'transporterCompanyName', 'transportationCost'] as const;

/** As far as the service tells of it. */
const hasTransport = (stored: RequisitionHeader | undefined, values: TransportValues) =>
  TRANSPORT.every(
    (name) => stored?.[name] === undefined || isAlike(stored[name] || null, values[name] || null),
  );

type LineQuantity = Edit<{ qty: number }> & { requisitionHeaderId: string; lineId: string };

export const receiptWrites = {
  /** For the time being. */
  receive: stageStep<Seen & { description: string }>({
    from: ({ row }) => fetchBills(row.billOfLanding ?? '', ''),
    to: () => fetchPermanentList(''),
    isDone: (now, { description }) => hasDescription(now, description),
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
    differs: ({ lines }, { lines: seen }) => {
      const changed = changedLines(lines, seen);
      return changed.length
        ? `تعداد دریافتی در این فاصله تغییر کرده است (${quantitiesText(changed)}). اگر همین درست است، دوباره بزنید.`
        : null;
    },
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
    record: ({ lineId }) => ['requisitionLine', lineId],
    read: async ({ requisitionHeaderId, lineId }) =>
      (await linesOf(requisitionHeaderId)).find(({ requisitionDetailId }) => requisitionDetailId === lineId),
    valuesOf: ({ qty }) => ({ qty: qty ?? 0 }),
    names: { qty: 'تعداد دریافتی' },
    textOf: (_, { qty }) => toPersianDigits(qty),
    isOneField: true,
    send: ({ qty }, { lineId }) => updateItemQty(lineId, qty),
    found: ({ qty }) => qty ?? 0,
  }),
};
