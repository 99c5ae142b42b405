import { toPersianDigits } from '@/core/text/digits';
import { change, type Edit } from '@/core/writes/kinds';
import { unlessRefused } from '@/core/writes/write';
import { formatMoney } from '@/design/format/money';
import {
  fetchOrderForPrint,
  fetchRequisitionFreight,
  fetchShippingHistory,
  fetchShippingList,
  saveFactorDescription,
  saveTransport,
} from '../requisitions/api';
import {
  TRANSPORT_NAMES,
  type TransportValues,
  toBillOfLadingBody,
  transportValuesFromRow,
} from '../requisitions/documents';
import {
  freightBodyOf,
  freightText,
  freightValuesOf,
  type RequisitionFreight,
} from '../requisitions/freight';
import type { OrderForPrint, RequisitionHeader } from '../requisitions/records';
import { hasBillNumber } from '../requisitions/rules';
import { requisitionRecord, sizeOf } from '../requisitions/standing';

type BillOfLading = Omit<TransportValues, 'freight'> & { freight?: ReturnType<typeof freightBodyOf> };

/** The values of the form with the freight as the service is sent it: what the choice of a party hides is left out. */
export const billOfLadingOf = <Values extends Partial<TransportValues>>({ freight, ...values }: Values) => ({
  ...values,
  ...(freight && { freight: freightBodyOf(freight) }),
});

/** `row`: as the user sees it. */
type Waybill = Edit<BillOfLading> & { isSale: boolean; row: RequisitionHeader };
/** `freight`: of a sale, where the service tells it. */
type Sent = { row: RequisitionHeader; freight: RequisitionFreight | undefined };

async function findRow(id: string): Promise<RequisitionHeader | undefined> {
  const isIt = (row: RequisitionHeader) => row.requisitionHeaderId === id;
  return (await fetchShippingList()).find(isIt) ?? (await fetchShippingHistory()).find(isIt);
}

/** What leaves the warehouse with its first bill of lading; later ones change nothing of it. */
const leavingOf = ({ row }: Pick<Sent, 'row'>) => (hasBillNumber(row.billOfLanding) ? {} : sizeOf(row));

export type Description = { factorDescription: string };

export const shippingWrites = {
  /** With its first bill of lading a requisition leaves the warehouse. */
  billOfLading: change<Waybill, BillOfLading, Sent>({
    record: ({ row }) => requisitionRecord(row.requisitionHeaderId, 'billOfLading'),
    async read({ row: { requisitionHeaderId: id }, isSale }) {
      const [row, freight] = await Promise.all([
        findRow(id),
        isSale ? unlessRefused(fetchRequisitionFreight(id)) : undefined,
      ]);
      return row && { row, freight };
    },
    valuesOf: ({ row, freight }, { seen }) => ({
      ...transportValuesFromRow(row),
      freight: freight ? freightBodyOf(freightValuesOf(freight)) : seen.freight,
    }),
    // One that has its number already leaves the warehouse by this too.
    movesOn: true,
    seen: leavingOf,
    facts: leavingOf,
    names: {
      ...TRANSPORT_NAMES,
      description: 'توضیحات',
      freight: 'هزینه حمل',
    },
    textOf(name, values, { freight }) {
      if (name === 'freight') return freightText(freightValuesOf(freight));
      if (name === 'transportationCost') return formatMoney(values.transportationCost ?? 0);
      return toPersianDigits(values[name]);
    },
    send: ({ freight, ...values }, { row: { requisitionHeaderId }, typed }, { row, freight: held }) =>
      saveTransport({
        ...toBillOfLadingBody(requisitionHeaderId, values, row),
        // What nobody can tell is left as it is.
        ...((held || typed.freight) && freight),
      }),
  }),

  factorDescription: change<Edit<Description> & { orderHeaderId: string }, Description, OrderForPrint>({
    record: ({ orderHeaderId }) => ['invoice', orderHeaderId, 'description'],
    read: ({ orderHeaderId }) => fetchOrderForPrint(orderHeaderId),
    valuesOf: ({ factorDescription }) => ({ factorDescription: factorDescription ?? '' }),
    names: { factorDescription: 'توضیحات فاکتور' },
    send: ({ factorDescription }, { orderHeaderId }) =>
      saveFactorDescription(orderHeaderId, factorDescription),
  }),
};
