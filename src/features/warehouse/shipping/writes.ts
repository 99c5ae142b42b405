import { change, type Edit } from '@/core/writes/kinds';
import { formatMoney } from '@/design/format/money';
import {
  fetchOrderForPrint,
  fetchRequisitionFreight,
  fetchShippingHistory,
  fetchShippingList,
  saveFactorDescription,
  saveTransport,
} from '../requisitions/api';
import { type TransportValues, toBillOfLadingBody, transportValuesFromRow } from '../requisitions/documents';
import {
  freightBodyOf,
  freightText,
  freightValuesOf,
  NO_FREIGHT_VALUES,
  type RequisitionFreight,
} from '../requisitions/freight';
import type { OrderForPrint, RequisitionHeader } from '../requisitions/records';

/** The form of a bill of lading; the freight as the service is sent it. */
type BillOfLading = Omit<TransportValues, 'freight'> & { freight: ReturnType<typeof freightBodyOf> };

export const billOfLadingOf = ({ freight, ...values }: TransportValues): BillOfLading => ({
  ...values,
  transportationCost: values.transportationCost || null,
  freight: freightBodyOf(freight ?? NO_FREIGHT_VALUES),
});

type BillOfLadingEdit = Edit<BillOfLading> & { isSale: boolean };
type Waybill = BillOfLadingEdit & { requisitionHeaderId: string };
type Sent = { row: RequisitionHeader; freight: RequisitionFreight | null };

async function findRow(id: string): Promise<RequisitionHeader | undefined> {
  const isIt = (row: RequisitionHeader) => row.requisitionHeaderId === id;
  return (await fetchShippingList()).find(isIt) ?? (await fetchShippingHistory()).find(isIt);
}

type Description = { factorDescription: string };

export const shippingWrites = {
  /** With its bill of lading a requisition leaves the warehouse. */
  billOfLading: change<Waybill, BillOfLading, Sent>({
    record: ({ requisitionHeaderId }) => ['billOfLading', requisitionHeaderId],
    async read({ requisitionHeaderId: id, isSale }) {
      const [row, freight] = await Promise.all([findRow(id), isSale ? fetchRequisitionFreight(id) : null]);
      return row && { row, freight };
    },
    valuesOf: ({ row, freight }) =>
      billOfLadingOf({ ...transportValuesFromRow(row), freight: freightValuesOf(freight) }),
    names: {
      transporterCompanyName: 'نام باربری',
      billOfLanding: 'شماره بارنامه',
      transportationCost: 'مبلغ کرایه',
      description: 'توضیحات',
      freight: 'هزینه حمل',
    },
    textOf(name, values, { freight }) {
      if (name === 'freight') return freightText(freightValuesOf(freight));
      return name === 'transportationCost' ? formatMoney(values.transportationCost ?? 0) : values[name];
    },
    send: ({ freight, ...values }, { requisitionHeaderId }, { row }) =>
      saveTransport({ ...toBillOfLadingBody(requisitionHeaderId, values, row), ...freight }),
  }),

  factorDescription: change<Edit<Description> & { orderHeaderId: string }, Description, OrderForPrint>({
    record: ({ orderHeaderId }) => ['factorDescription', orderHeaderId],
    read: ({ orderHeaderId }) => fetchOrderForPrint(orderHeaderId),
    valuesOf: ({ factorDescription }) => ({ factorDescription: factorDescription ?? '' }),
    names: { factorDescription: 'توضیحات فاکتور' },
    send: ({ factorDescription }, { orderHeaderId }) =>
      saveFactorDescription(orderHeaderId, factorDescription),
  }),
};
