/*
 * Turns a requisition of the warehouse into the plain document that the page renderer prints. Two
 * builders take the titles and return a function for one kind of paper: one shows asked and found
 * quantities side by side, the other only what really goes out. Both take their heading and
 * parties from the same helpers, so these read alike on each paper. The table at the end ties
 * report names to the finished functions, and a name that is absent there has no warehouse
 * document.
 */
import { formatJalaliDate } from '../../src/design/format/dates';
import {
  freightText,
  freightValuesOf,
  requisitionFreightOf,
} from '../../src/features/warehouse/requisitions/freight';
import { sum } from '../../src/fixtures/values';
import { type Business, businessNameOf } from '../accounts';
import { warehouseNameOf } from '../books/warehouses';
import type { Locations } from '../warehouse/locations';
import { KIND_TITLES, qtyOf, type Requisition } from '../warehouse/requisition';
import { factorIdOf } from '../warehouse/rows';
import type { Document, Fact } from './page';

/**
 * The places are handed to each document, though only the counted ones look up a shelf.
 */
type Of = (requisition: Requisition, business: Business, places: ReturnType<Locations>) => Document;

const headOf = (requisition: Requisition): Fact[] => [
  ['شماره درخواست', factorIdOf(requisition)],
  ['نوع', KIND_TITLES[requisition.kind]],
  ['تاریخ', formatJalaliDate(requisition.insertDate)],
  ['شماره بارنامه', requisition.transport.bill],
];

/**
 * Decides which side is the business itself and which is the other party. For a sale from
 * warehouse A, the sender is the business with A and the recipient is the customer; for a purchase
 * receipt, the supplier sends and the business receives.
 */
function partiesOf(requisition: Requisition, business: Business): Document['parties'] {
  const { kind, from, to, order, returnOf, supplier } = requisition;
  // The business is named even when the id is null; only the warehouse stays empty then.
  const own = (id: string | null): Fact[] => [
    ['نام', businessNameOf(business)],
    ['انبار', id && warehouseNameOf(id)],
  ];
  // The contact comes from the order, or else from the sale that is being returned. With neither,
  // the name falls back to the supplier, and the telephone and address stay undefined.
  const contact = (order ?? returnOf)?.contact;
  const other: Fact[] = [
    ['نام', contact?.fullName ?? supplier?.ownerSourceName],
    ['تلفن', contact?.tel],
    ['نشانی', contact?.address],
  ];
  const isFromOther = kind === 'purchaseReceipt';
  return [
    { title: 'فرستنده', facts: isFromOther ? other : own(from) },
    { title: 'گیرنده', facts: kind === 'sale' || kind === 'returnedPurchase' ? other : own(to) },
  ];
}

/** With what was asked for, or sent here, beside what was found. */
const counted =
  (title: string, askedTitle: string, qtyTitle: string): Of =>
  (requisition, business, places) => {
    // The shelf is looked up in the sending warehouse, and in the receiving one only when there is
    // no sender. Lines with nothing found are kept: 5 asked and 0 found is still a row, so the
    // shortage shows.
    const { lines, from, to } = requisition;
    return {
      title,
      facts: headOf(requisition),
      parties: partiesOf(requisition, business),
      columns: ['کد کالا', 'نام کالا', 'محل در انبار', askedTitle, qtyTitle],
      rows: lines.map(({ item, asked, qty }) => [
        item.partNumber ?? '',
        item.title,
        (places.find(from ?? to ?? '', item)?.omsbiLocation ?? '').replaceAll('|', '، '),
        asked,
        qty,
      ]),
      sums: [
        ['تعداد اقلام', lines.length],
        [`جمع ${askedTitle}`, sum(lines, ({ asked }) => asked)],
        [`جمع ${qtyTitle}`, qtyOf(requisition)],
      ],
      note: requisition.description,
    };
  };

/** What leaves, without what was not found. */
const sent =
  (title: string, more: (requisition: Requisition) => Fact[] = () => []): Of =>
  (requisition, business) => {
    // Lines with a quantity of zero drop out of both the rows and the item count: quantities of 3,
    // 0 and 2 print two rows and a count of 2.
    const lines = requisition.lines.filter(({ qty }) => qty);
    return {
      title,
      facts: [...headOf(requisition), ...more(requisition)],
      parties: partiesOf(requisition, business),
      columns: ['کد کالا', 'نام کالا', 'تعداد'],
      rows: lines.map(({ item, qty }) => [item.partNumber ?? '', item.title, qty]),
      sums: [
        ['تعداد اقلام', lines.length],
        ['جمع تعداد', qtyOf(requisition)],
      ],
      note: requisition.description,
    };
  };

/**
 * A cost of zero becomes null, the same as a cost that was not given, so no zero is stated as the
 * freight.
 */
const transportOf = ({ transport: { carrier, cost, payer, settlement } }: Requisition): Fact[] => [
  ['باربری', carrier],
  ['کرایه (ریال)', cost || null],
  [
    'هزینه حمل',
    freightText(
      freightValuesOf(requisitionFreightOf({ freightPayer: payer, freightSettlement: settlement })),
    ),
  ],
];

/** By the names of the reports. */
export const REQUISITION_DOCUMENTS: Readonly<Record<string, Of>> = {
  inv_requisition: counted('برگ جمع‌آوری کالا', 'درخواست‌شده', 'جمع‌آوری‌شده'),
  inv_multiRequisition: counted('رسید انبار', 'ارسال‌شده', 'شمارش‌شده'),
  inv_waybill: sent('بارنامه', transportOf),
  inv_packingList: sent('فهرست محموله'),
  inv_parcelLabel: sent('برچسب بسته'),
};
