/** What a business has written in its books: the same documents at every start. */
import { toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import {
  APPROVED_DOCUMENT_STATE,
  TEMPORARY_DOCUMENT_STATE,
} from '../../src/features/accounting/review/cells';
import type { DetailListRow } from '../../src/features/accounting/review/records';
import { DEMO_ACCOUNTS, type DemoAccount } from '../../src/fixtures/accountReview';
import { at } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import { type AccountEntry, INVOICE_ENTRY, RECEIPT_ENTRY } from '../books/accounts';
import { SUPPLIERS } from '../books/customers';
import type { Order } from '../books/order';
import { FISCAL_YEAR } from '../business/routes';
import type { ServiceContext } from '../context';

const ACCOUNTS_MORE: readonly DemoAccount[] = [
  { level: 1, accountId: 'g3', accountCode: '4', accountName: 'درآمدها' },
  { level: 1, accountId: 'g4', accountCode: '6', accountName: 'هزینه‌ها' },
  { level: 2, accountId: 'k3', accountCode: '31', accountName: 'حساب‌های پرداختنی', parentAccountId: 'g2' },
  { level: 2, accountId: 'k4', accountCode: '41', accountName: 'فروش', parentAccountId: 'g3' },
  { level: 2, accountId: 'k5', accountCode: '61', accountName: 'هزینه‌های عملیاتی', parentAccountId: 'g4' },
  { level: 3, accountId: 'm3', accountCode: '1102', accountName: 'بانک‌ها', parentAccountId: 'k1' },
  { level: 3, accountId: 'm4', accountCode: '3101', accountName: 'تامین‌کنندگان', parentAccountId: 'k3' },
  { level: 3, accountId: 'm5', accountCode: '4101', accountName: 'فروش کالا', parentAccountId: 'k4' },
  { level: 3, accountId: 'm6', accountCode: '6101', accountName: 'خرید کالا', parentAccountId: 'k5' },
  { level: 3, accountId: 'm7', accountCode: '6102', accountName: 'حقوق و دستمزد', parentAccountId: 'k5' },
];
export const ACCOUNTS: readonly DemoAccount[] = [...DEMO_ACCOUNTS, ...ACCOUNTS_MORE];
const accountOf = new Map(ACCOUNTS.map((account) => [account.accountId, account]));

/** The account itself, its ledger and its group. */
export function accountPathOf(accountId: string): DemoAccount[] {
  const account = accountOf.get(accountId);
  return account ? [account, ...accountPathOf(account.parentAccountId ?? '')] : [];
}

export type LedgerParty = DetailListRow & { detailId: string };

export type LedgerLine = {
  document: LedgerDocument;
  accountId: string;
  party: LedgerParty | null;
  debit: number;
  credit: number;
  text: string;
};

export type LedgerDocument = {
  documentId: string;
  number: number;
  day: string;
  description: string;
  type: string;
  state: string;
  stateTitle: string;
  isBalanced: boolean;
  lines: LedgerLine[];
};

/** What a business buys and pays besides its sales; each kind moves money between two accounts. */
const OTHER_DOCUMENTS = 52;
const OTHER_KINDS = [
  { type: 'سند خرید', description: 'خرید کالا', debit: 'm6', credit: 'm4', role: 'Vendor' },
  { type: 'سند پرداخت', description: 'پرداخت حقوق', debit: 'm7', credit: 'm3', role: 'Personnel' },
] as const;
/** One line is as large as an amount may be; one document waits for its other side. */
const LARGEST = { place: 42, amount: 123_456_789_012_345 } as const;
const UNBALANCED = 39;
/** The latest documents still have their temporary number alone. */
const TEMPORARY = 10;

const PERSONNEL = ['رضا کریمی', 'نازنین فرهادی'];
const YEAR_START = new Date(FISCAL_YEAR.startFiscalDate ?? 0);

type Booking = Pick<LedgerDocument, 'documentId' | 'day' | 'type' | 'description'> & {
  party: LedgerParty | undefined;
  /** Account, debit, credit. */
  lines: readonly (readonly [accountId: string, debit: number, credit: number])[];
  isBalanced?: boolean;
};

/** The document of the receipt that an order was paid with. */
export const receiptDocumentIdOf = ({ noticeReceiptId }: Pick<Order, 'noticeReceiptId'>) =>
  `document-of-${noticeReceiptId}`;

function otherBooking(place: number, parties: readonly LedgerParty[]): Booking {
  const { type, description, debit, credit, role } = at(OTHER_KINDS, place);
  const amount = place === LARGEST.place ? LARGEST.amount : (1 + ((place * 37) % 90)) * 1_250_000;
  const isBalanced = place !== UNBALANCED;
  return {
    documentId: `document-${place}`,
    day: toServerDate(addDays(YEAR_START, place * 5)),
    type,
    description,
    party: at(
      parties.filter(({ recordType }) => recordType === role),
      place >> 1,
    ),
    isBalanced,
    lines: [[debit, amount, 0], ...(isBalanced ? [[credit, 0, amount] as const] : [])],
  };
}

/** What stands on the account of a customer, each entry with its other side. */
function bookingOf(
  party: LedgerParty,
  { day, document, debit, credit, order }: AccountEntry,
  place: number,
): Booking {
  const isSale = document === INVOICE_ENTRY;
  const inCash = debit ? 0 : (order?.payments?.cashBox?.amount ?? 0);
  const half = Math.floor(debit / 2);
  const others: Booking['lines'] = isSale
    ? // Sales stand in two lines of one account.
      [
        ['m5', 0, half],
        ['m5', 0, debit - half],
      ]
    : [
        ['m1', inCash, 0],
        ['m3', credit - inCash, debit],
      ];
  return {
    documentId:
      order && document === RECEIPT_ENTRY
        ? receiptDocumentIdOf(order)
        : `document-${party.detailCode}-${place}`,
    day: toServerDate(day),
    type: isSale ? 'سند فروش' : 'سند دریافت',
    description: document,
    party,
    lines: [['m2', debit, credit] as const, ...others].filter(([, one, other]) => one || other),
  };
}

function documentOf(
  { party, lines, isBalanced = true, ...booking }: Booking,
  number: number,
  isTemporary: boolean,
): LedgerDocument {
  const document: LedgerDocument = {
    ...booking,
    number,
    state: isTemporary ? TEMPORARY_DOCUMENT_STATE : APPROVED_DOCUMENT_STATE,
    stateTitle: isTemporary ? 'موقت' : 'تایید شده',
    isBalanced,
    lines: [],
  };
  document.lines = lines.map(([accountId, debit, credit]) => {
    const own = party?.accountIds?.includes(accountId) ? party : null;
    const text = own ? `${booking.description} - ${own.detailName}` : '';
    return { document, accountId, party: own, debit, credit, text };
  });
  return document;
}

/** Written anew for each question: a sale that was just invoiced has its document. */
export function createLedger({ use }: ServiceContext) {
  const { orders } = use(createBooks);

  const partiesOf = (business: Business): LedgerParty[] => [
    ...orders
      .customersOf(business)
      .map(({ shopNetworkId, detailCode, shopName, legalType, city, province, isActive }) => ({
        detailId: shopNetworkId,
        detailCode,
        detailName: shopName,
        recordType: legalType === 2 ? 'CustomerLegal' : 'CustomerPrivate',
        city,
        province,
        isActive,
        accountIds: ['m2'],
      })),
    ...SUPPLIERS.map(({ ownerSourceId, detailCode, ownerSourceName }) => ({
      detailId: ownerSourceId,
      detailCode,
      detailName: ownerSourceName,
      recordType: 'Vendor',
      isActive: true,
      accountIds: ['m4'],
    })),
    ...PERSONNEL.map((detailName, index) => ({
      detailId: `personnel-${index + 1}`,
      detailCode: 701 + index,
      detailName,
      recordType: 'Personnel',
      isActive: true,
      accountIds: ['m7'],
    })),
  ];

  return {
    documentsOf(business: Business): LedgerDocument[] {
      const parties = partiesOf(business);
      const byId = new Map(parties.map((party) => [party.detailId, party]));
      const bookings = [
        ...Array.from({ length: OTHER_DOCUMENTS }, (_, place) => otherBooking(place, parties)),
        ...orders.customersOf(business).flatMap((customer) => {
          const party = byId.get(customer.shopNetworkId);
          const entries = orders.accountOf(customer).entries.filter(({ role }) => role === 'customer');
          return party ? entries.map((entry, place) => bookingOf(party, entry, place)) : [];
        }),
      ].sort((a, b) => a.day.localeCompare(b.day));
      return bookings.map((booking, index) =>
        documentOf(booking, index + 1, index >= bookings.length - TEMPORARY),
      );
    },
  };
}
