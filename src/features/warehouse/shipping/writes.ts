import { toPersianDigits } from '@/core/text/digits';
import { change, type Edit, step } from '@/core/writes/kinds';
import type { Form, Write } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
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
  NO_FREIGHT_VALUES,
  type RequisitionFreight,
} from '../requisitions/freight';
import type { OrderForPrint, RequisitionHeader } from '../requisitions/records';
import { hasBillNumber } from '../requisitions/rules';
import { isSizeChanged, requisitionRecord, sizeDifference } from '../requisitions/standing';

/** The form of a bill of lading; the freight as the service is sent it. */
type BillOfLading = Omit<TransportValues, 'freight'> & { freight: ReturnType<typeof freightBodyOf> };

export const billOfLadingOf = ({ freight, ...values }: TransportValues): BillOfLading => ({
  ...values,
  transportationCost: values.transportationCost || null,
  freight: freightBodyOf(freight ?? NO_FREIGHT_VALUES),
});

/** `row`: as the user sees it. */
type Waybill = Edit<BillOfLading> & { isSale: boolean; row: RequisitionHeader };
type Sent = { row: RequisitionHeader; freight: RequisitionFreight | null };

async function findRow(id: string): Promise<RequisitionHeader | undefined> {
  const isIt = (row: RequisitionHeader) => row.requisitionHeaderId === id;
  return (await fetchShippingList()).find(isIt) ?? (await fetchShippingHistory()).find(isIt);
}

/** What leaves the warehouse is what the user has seen, or has agreed to: that is given back. */
const agreeToSize = step<RequisitionHeader, RequisitionHeader | undefined, RequisitionHeader | undefined>({
  record: ({ requisitionHeaderId: id }) => requisitionRecord(id, 'size'),
  isHarmless: true,
  read: ({ requisitionHeaderId: id }) => findRow(id),
  isDone: (now, seen, agreed) =>
    !now || hasBillNumber(now.billOfLanding) || !isSizeChanged(now, agreed ?? seen),
  isSeen: () => true,
  differs: sizeDifference,
  send: async (_, now) => now,
  found: (now) => now,
});

/** What a form has agreed to isn't asked again when the bill itself is refused. */
const agreedIn = new WeakMap<Form, RequisitionHeader>();

type Description = { factorDescription: string };

const saveBillOfLading = change<Waybill, BillOfLading, Sent>({
  record: ({ row }) => requisitionRecord(row.requisitionHeaderId, 'billOfLading'),
  async read({ row: { requisitionHeaderId: id }, isSale }) {
    const [row, freight] = await Promise.all([findRow(id), isSale ? fetchRequisitionFreight(id) : null]);
    return row && { row, freight };
  },
  valuesOf: ({ row, freight }) =>
    billOfLadingOf({ ...transportValuesFromRow(row), freight: freightValuesOf(freight) }),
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
  send: ({ freight, ...values }, { row: { requisitionHeaderId } }, { row }) =>
    saveTransport({ ...toBillOfLadingBody(requisitionHeaderId, values, row), ...freight }),
});

export const shippingWrites = {
  /** With its first bill of lading a requisition leaves the warehouse. */
  billOfLading: (async (waybill, form = {}) => {
    if (!hasBillNumber(waybill.row.billOfLanding)) {
      const agreed = await agreeToSize(agreedIn.get(form) ?? waybill.row, form);
      if (agreed) agreedIn.set(form, agreed);
    }
    return saveBillOfLading(waybill, form);
  }) satisfies Write<Waybill, WriteResult>,

  factorDescription: change<Edit<Description> & { orderHeaderId: string }, Description, OrderForPrint>({
    record: ({ orderHeaderId }) => ['invoice', orderHeaderId, 'description'],
    read: ({ orderHeaderId }) => fetchOrderForPrint(orderHeaderId),
    valuesOf: ({ factorDescription }) => ({ factorDescription: factorDescription ?? '' }),
    names: { factorDescription: 'توضیحات فاکتور' },
    send: ({ factorDescription }, { orderHeaderId }) =>
      saveFactorDescription(orderHeaderId, factorDescription),
  }),
};
