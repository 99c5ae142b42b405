import { ALL_ROWS_LIMIT } from '@/core/http/envelope';
import { changesIn, type Facts } from '@/core/writes/facts';
import { isAlike } from '@/core/writes/same';
import { unlessRefused } from '@/core/writes/write';
import { formatMoney } from '@/design/format/money';
import {
  changeRequisitionState,
  deleteReceipt,
  fetchBills,
  fetchPermanentList,
  fetchReceiptItems,
  fetchRequisitionById,
} from '../requisitions/api';
import {
  permanentBodyOf,
  TRANSPORT_NAMES,
  type TransportValues,
  transportValuesFromRow,
} from '../requisitions/documents';
import { lineQuantity } from '../requisitions/lines/lineQuantity';
import type { RequisitionDetail, RequisitionHeader } from '../requisitions/records';
import { isEntered, isInitialStock } from '../requisitions/rules';
import {
  hasDescription,
  isLastReason,
  quantitiesOf,
  type Seen,
  stageStep,
  stopAsMoved,
} from '../requisitions/standing';
import { searchedBillOf } from './rules';

const linesOf = async (requisitionHeaderId: string, warehouseId?: string | null) =>
  (await fetchReceiptItems(requisitionHeaderId, { warehouseId, pageSize: ALL_ROWS_LIMIT })).items;
/** Those that are counted where they arrive. */
const countedLinesOf = ({ requisitionHeaderId, toWarehouseId }: RequisitionHeader) =>
  linesOf(requisitionHeaderId, toWarehouseId);

/** `lines`: those that the user has seen; there may be more. */
type Shown = { lines: readonly RequisitionDetail[] };

/** What is shown of the lines under this name, as it was seen and as it stands now. */
const quantities = (name: string) => ({
  seen: ({ lines }: Shown): Facts => ({ [name]: quantitiesOf(lines) }),
  facts({ lines: now }: Shown, { lines }: Shown): Facts {
    const seen = new Set(lines.map((line) => line.requisitionDetailId));
    return { [name]: quantitiesOf(now.filter((line) => seen.has(line.requisitionDetailId))) };
  },
});

/** `search`: what the list that it stands in was searched for. */
type Counted = Seen & Shown & { search?: string };

const RECEIVED = 'تعداد دریافتی';
const counted = {
  from: ({ search = '' }: Counted) => fetchPermanentList(search),
  lines: ({ row }: Counted) => countedLinesOf(row),
  ...quantities(RECEIVED),
};

type Way = Pick<RequisitionHeader, keyof typeof TRANSPORT_NAMES>;
/** As the form shows it, as far as the service tells. */
function wayOf(way: Way = {}): Facts {
  const entered = <Value extends string | number>(value: Value | null | undefined) =>
    value === undefined || isEntered(value) ? value : null;
  const cost = entered(way.transportationCost);
  return {
    [TRANSPORT_NAMES.billOfLanding]: entered(way.billOfLanding),
    [TRANSPORT_NAMES.transporterCompanyName]: way.transporterCompanyName,
    [TRANSPORT_NAMES.transportationCost]: cost && formatMoney(cost),
  };
}

type Receipt = Counted & { values: TransportValues };

/** `bill`: the number that it was searched by. */
type Arrival = Seen & Shown & { bill: string; description: string };

const sent = quantities('تعداد');

/** What stands under a bill number; the rows need not repeat it. */
const arrivedUnder = async (bill: string) =>
  (await fetchBills(bill, '')).map((row) => ({ ...row, billOfLanding: row.billOfLanding || bill }));

/** The sender may have corrected the number since it was searched by: the goods stand under the new one then. */
async function arrivals({ row: { requisitionHeaderId: id }, bill }: Arrival) {
  const rows = await arrivedUnder(bill);
  if (rows.some((row) => row.requisitionHeaderId === id)) return rows;
  const corrected = searchedBillOf((await unlessRefused(fetchRequisitionById(id)))?.billOfLanding ?? '');
  return corrected && corrected !== bill ? arrivedUnder(corrected) : rows;
}

export const receivedQuantity = lineQuantity(RECEIVED, async (row) => {
  const lines = await countedLinesOf(row);
  // Once it is received it has none here: the line wasn't deleted.
  return lines.length ? lines : stopAsMoved(row.requisitionHeaderId);
});

/**
 * Unless the reason of a return tells whose it was, only a lost try makes a step one's own: what somebody else has
 * moved on may hold other words and figures.
 */
export const receiptWrites = {
  /** For the time being. */
  receive: stageStep<Arrival>({
    kind: 'receive',
    from: arrivals,
    to: () => fetchPermanentList(''),
    lines: ({ row }) => linesOf(row.requisitionHeaderId),
    isDone: (now, { description }, lost) => !!lost && hasDescription(now, description),
    seen: (input) => ({
      ...sent.seen(input),
      ...wayOf({
        billOfLanding: input.row.billOfLanding || input.bill,
        transporterCompanyName: input.row.transporterCompanyName,
      }),
    }),
    facts: (now, input) => ({ ...sent.facts(now, input), ...wayOf(now.row) }),
    send: ({ row: { requisitionHeaderId }, description }) =>
      changeRequisitionState({ requisitionHeaderId, description, stateForward: true }),
  }),

  /** For good, with what was counted. */
  register: stageStep<Receipt>({
    ...counted,
    kind: 'register receipt',
    to: async ({ row }) => [await fetchRequisitionById(row.requisitionHeaderId)],
    isDone: (now, { row, values }, lost) =>
      !!lost &&
      isLastReason(now, values.description) &&
      (isInitialStock(row) || !changesIn(wayOf(now.row), wayOf(values))),
    seen: (input) => ({
      ...counted.seen(input),
      ...(!isInitialStock(input.row) && wayOf(transportValuesFromRow(input.row))),
    }),
    facts(now, input) {
      const typed = wayOf(input.values);
      // What the user has typed as well isn't new to them.
      const way = Object.entries(wayOf(now.row)).filter(([name, value]) => !isAlike(value, typed[name]));
      return { ...counted.facts(now, input), ...Object.fromEntries(way) };
    },
    send: ({ row, values }) =>
      changeRequisitionState({ ...permanentBodyOf(row, values), stateForward: true }),
  }),

  return: stageStep<Counted & { description: string }>({
    ...counted,
    kind: 'return receipt',
    isDone: (now, { description }) => isLastReason(now, description),
    send: ({ row: { requisitionHeaderId }, description }) =>
      changeRequisitionState({ requisitionHeaderId, description, stateForward: false }),
  }),

  /** One that was received or sent back has a change more; a deleted one has none. */
  cancel: stageStep<Counted>({
    ...counted,
    kind: 'cancel receipt',
    isDone: ({ changes }, _, lost) =>
      !!lost && !!changes && changes.length <= (lost.before?.changes?.length ?? 0),
    send: ({ row }) => deleteReceipt(row.requisitionHeaderId),
  }),
};
