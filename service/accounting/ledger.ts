/** What a business has written in its books, as it follows from its sales, purchases and payments. */
import { toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import {
  APPROVED_DOCUMENT_STATE,
  TEMPORARY_DOCUMENT_STATE,
} from '../../src/features/accounting/review/cells';
import type { DetailListRow } from '../../src/features/accounting/review/records';
import { DEMO_ACCOUNTS, type DemoAccount } from '../../src/fixtures/accountReview';
import { sum } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import {
  type AccountEntry,
  chequesOf,
  earningsOf,
  entriesOfSale,
  INVOICE_ENTRY,
  isSold,
  OPENING_ENTRY,
  PAYMENT_ENTRY,
  PURCHASE_ENTRY,
  purchaseEntriesOf,
  RECEIPT_ENTRY,
  RETURNED_CHEQUE_ENTRY,
  soldOn,
} from '../books/accounts';
import { SUPPLIERS } from '../books/customers';
import { stockValueOf } from '../books/goods';
import type { Order } from '../books/order';
import { payables } from '../books/payables';
import { FISCAL_YEAR } from '../business/routes';
import type { ServiceContext } from '../context';

/** The accounts that documents are written to. */
export const ACCOUNT = {
  cash: 'm1',
  customers: 'm2',
  banks: 'm3',
  suppliers: 'm4',
  sales: 'm5',
  cost: 'm6',
  wages: 'm7',
  cheques: 'm8',
  tax: 'm9',
  prepaid: 'm10',
  stock: 'm11',
  capital: 'm12',
  rent: 'm13',
  advances: 'm14',
} as const;
/**
 * The union of the ids in ACCOUNT. Typing postings with it makes the compiler reject an account
 * that is not listed there.
 */
type AccountId = (typeof ACCOUNT)[keyof typeof ACCOUNT];

/**
 * Leaving out the parent marks a group of level 1, and that is where accountPathOf ends its walk.
 */
const row = (
  level: number,
  accountId: string,
  accountCode: string,
  accountName: string,
  parentAccountId?: string,
): DemoAccount => ({ level, accountId, accountCode, accountName, parentAccountId });

/**
 * Three levels tied together by the last argument: groups, ledgers and the accounts that are
 * posted to. Some rows name the parents g1, g2, k1 and k2, which are not in this list, so their
 * paths are complete only if DEMO_ACCOUNTS holds those rows.
 */
const ACCOUNTS_MORE: readonly DemoAccount[] = [
  row(1, 'g3', '4', 'درآمدها'),
  row(1, 'g5', '5', 'حقوق مالکانه'),
  row(1, 'g4', '6', 'هزینه‌ها'),
  row(2, 'k6', '14', 'موجودی کالا', 'g1'),
  row(2, 'k3', '31', 'حساب‌های پرداختنی', 'g2'),
  row(2, 'k4', '41', 'فروش', 'g3'),
  row(2, 'k7', '51', 'سرمایه', 'g5'),
  row(2, 'k5', '61', 'هزینه‌های عملیاتی', 'g4'),
  row(3, ACCOUNT.banks, '1102', 'بانک‌ها', 'k1'),
  row(3, ACCOUNT.cheques, '1302', 'چک‌های دریافتنی', 'k2'),
  row(3, ACCOUNT.advances, '1303', 'پیش‌پرداخت به فروشندگان', 'k2'),
  row(3, ACCOUNT.stock, '1401', 'کالای آمادهٔ فروش', 'k6'),
  row(3, ACCOUNT.suppliers, '3101', 'تامین‌کنندگان', 'k3'),
  row(3, ACCOUNT.tax, '3102', 'مالیات بر ارزش افزوده', 'k3'),
  row(3, ACCOUNT.prepaid, '3103', 'پیش‌دریافت از مشتریان', 'k3'),
  row(3, ACCOUNT.sales, '4101', 'فروش کالا', 'k4'),
  row(3, ACCOUNT.capital, '5101', 'سرمایهٔ آغازین', 'k7'),
  row(3, ACCOUNT.cost, '6101', 'بهای کالای فروش‌رفته', 'k5'),
  row(3, ACCOUNT.wages, '6102', 'حقوق و دستمزد', 'k5'),
  row(3, ACCOUNT.rent, '6103', 'اجاره', 'k5'),
];
export const ACCOUNTS: readonly DemoAccount[] = [...DEMO_ACCOUNTS, ...ACCOUNTS_MORE];
/**
 * Should an id occur twice, the later row wins, so ACCOUNTS_MORE takes precedence over
 * DEMO_ACCOUNTS.
 */
const accountOf = new Map(ACCOUNTS.map((account) => [account.accountId, account]));

/** The account itself, its ledger and its group. */
export function accountPathOf(accountId: string): DemoAccount[] {
  const account = accountOf.get(accountId);
  // Climbs by parent id until a lookup finds nothing, so an unknown id gives an empty path. For
  // wages the result is m7, k5, g4, from the account up to its group. Parents must not form a
  // circle, or the recursion would not end.
  return account ? [account, ...accountPathOf(account.parentAccountId ?? '')] : [];
}

/**
 * The inherited accountIds decide on which lines of a document the party is named; documentOf
 * checks them line by line.
 */
export type LedgerParty = DetailListRow & { detailId: string };

/**
 * One side of a document. A posting fills either debit or credit and leaves the other 0. The line
 * points back to its document, which makes the pair circular: it can't be passed to JSON.stringify
 * as it is.
 */
export type LedgerLine = {
  document: LedgerDocument;
  accountId: string;
  party: LedgerParty | null;
  debit: number;
  credit: number;
  text: string;
};

/**
 * The day is text with the year first, so days are compared and sorted as strings. The number
 * follows from the order of days at the time of the question; documentId is what other code refers
 * to.
 */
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

/** What is paid every month. */
const EXPENSES = [
  { account: ACCOUNT.wages, description: 'پرداخت حقوق', amount: 32_000_000 },
  { account: ACCOUNT.wages, description: 'پرداخت حقوق', amount: 28_000_000 },
  { account: ACCOUNT.rent, description: 'پرداخت اجاره', amount: 15_000_000 },
] as const;
/**
 * With the three rows of EXPENSES this gives 27 payment documents.
 */
const MONTHS = 9;
const DAYS_OF_MONTH = 30;
/** One document waits for its other side, and is as large as an amount may be. */
const UNBALANCED = { daysAgo: 60, amount: 123_456_789_012_345 } as const;
/** The latest purchases still have their temporary number alone. */
const TEMPORARY = 10;
/**
 * The cash and bank money that the opening document starts with; its stock is worked out and its
 * capital balances the three.
 */
const OPENING = { cash: 150_000_000, banks: 10_000_000_000 } as const;

/**
 * The place in this list is matched with the place in EXPENSES, so the first two wages go to these
 * two people. The rent at place 2 asks for personnel-3, finds no party and is booked without one.
 */
const PERSONNEL = ['رضا کریمی', 'نازنین فرهادی'];
const personnelIdOf = (place: number) => `personnel-${place + 1}`;
/**
 * Worked out once when the module loads. A fiscal year without a start date falls back to the
 * epoch, which then puts the opening document there.
 */
const YEAR_START = toServerDate(new Date(FISCAL_YEAR.startFiscalDate ?? 0));

/**
 * Sorts a copy, because sort changes its array in place. Text order equals date order only while
 * all days have the same year-first form.
 */
const earliestOf = (days: readonly string[]) => [...days].sort()[0] ?? '';

export const PAYMENT_DOCUMENT = 'سند پرداخت';
/** Above 0 a debit, below 0 a credit. */
type Posting = readonly [account: AccountId, amount: number];
/**
 * A document before it has a number. Its postings carry signed amounts that should add up to 0;
 * isBalanced is declared by the maker of the booking, not calculated, and documentOf takes it as
 * true when it is left out.
 */
type Booking = Pick<LedgerDocument, 'documentId' | 'day' | 'type' | 'description'> & {
  party?: LedgerParty;
  postings: readonly Posting[];
  isTemporary?: boolean;
  isBalanced?: boolean;
};

/** The document of the receipt that an order was paid with. */
export const receiptDocumentIdOf = ({ noticeReceiptId }: Pick<Order, 'noticeReceiptId'>) =>
  `document-of-${noticeReceiptId}`;

function purchaseBookings(parties: ReadonlyMap<string, LedgerParty>): Booking[] {
  // The last ten of this list become temporary, so it has to run from the oldest purchase to the
  // latest. With 25 purchases, places 15 to 24 are temporary; with ten or fewer, all are.
  const bought = payables();
  const [first] = SUPPLIERS;
  return [
    ...bought.map(
      ({ supplier, invoice, amount, boughtOn }, place): Booking => ({
        documentId: `document-purchase-${invoice}`,
        day: toServerDate(boughtOn),
        type: 'سند خرید',
        description: `خرید کالا، فاکتور ${invoice}`,
        party: parties.get(supplier.ownerSourceId),
        postings: [
          [ACCOUNT.stock, amount],
          [ACCOUNT.suppliers, -amount],
        ],
        isTemporary: place >= bought.length - TEMPORARY,
      }),
    ),
    {
      documentId: 'document-unbalanced',
      day: toServerDate(addDays(new Date(), -UNBALANCED.daysAgo)),
      type: 'سند خرید',
      description: 'خرید کالا',
      party: parties.get(first?.ownerSourceId ?? ''),
      postings: [[ACCOUNT.suppliers, -UNBALANCED.amount]],
      isBalanced: false,
    },
  ];
}

/**
 * Each month is 30 days counted back from today, beginning 4 days ago: month 0 lies 4 days back,
 * month 1 lies 34 and month 8 lies 244. The inner lists are flattened into one.
 */
const expenseBookings = (parties: ReadonlyMap<string, LedgerParty>): Booking[] =>
  Array.from({ length: MONTHS }, (_, month) =>
    EXPENSES.map(
      ({ account, description, amount }, place): Booking => ({
        documentId: `document-expense-${month}-${place}`,
        day: toServerDate(addDays(new Date(), -4 - month * DAYS_OF_MONTH)),
        type: PAYMENT_DOCUMENT,
        description,
        party: parties.get(personnelIdOf(place)),
        postings: [
          [account, amount],
          [ACCOUNT.banks, -amount],
        ],
      }),
    ),
  ).flat();

/** The other side of what stands on an account. A cheque that was given counts as paid from the bank. */
function othersOf({ document, role, debit, credit, order }: AccountEntry): readonly Posting[] {
  // entryBooking posts debit - credit on the account itself, so the other side is the reverse: an
  // opening debit of 500 puts -500 on capital. This comes before the test of the role because
  // suppliers can have an opening entry too.
  if (document === OPENING_ENTRY) return [[ACCOUNT.capital, credit - debit]];
  if (role === 'supplier') {
    // A purchase credited with 900 gives the suppliers -900 and the stock 900. A payment debited
    // with 900 gives the suppliers 900 and the banks -900.
    return [[document === PURCHASE_ENTRY ? ACCOUNT.stock : ACCOUNT.banks, credit - debit]];
  }
  // The customer owes the amount again and the cheque leaves the cheques at hand. Only the debit
  // is used, so such an entry must have no credit.
  if (document === RETURNED_CHEQUE_ENTRY) return [[ACCOUNT.cheques, -debit]];
  // Money that belongs to no order is taken as received in the bank. It has to be tested before
  // the cases below, which read the order.
  if (!order) return [[ACCOUNT.banks, credit]];
  // Balances when the customer was debited with net plus vat.
  if (document === INVOICE_ENTRY) {
    const { net, vat } = earningsOf(order);
    // Rounding down keeps both lines whole, and the second takes what is left. A net of 101 gives
    // lines of -50 and -51, together -101.
    const half = Math.floor(net / 2);
    // Sales stand in two lines of one account.
    return [
      [ACCOUNT.sales, -half],
      [ACCOUNT.sales, half - net],
      [ACCOUNT.tax, -vat],
    ];
  }
  // What remains is the receipt of an order, split by the way it was paid. A missing cash box
  // counts as 0.
  const cash = order.payments?.cashBox?.amount ?? 0;
  const cheques = sum(chequesOf(order), ({ amount }) => amount);
  // The bank takes the rest, so the three amounts always add up to the credit. A credit of 1000
  // with 200 in cash and 300 in cheques leaves 500 for the bank. Parts of 0 are dropped later by
  // documentOf.
  return [
    [ACCOUNT.cash, cash],
    [ACCOUNT.cheques, cheques],
    [ACCOUNT.banks, credit - cash - cheques],
  ];
}

/**
 * Entries of a supplier that are not in this table, such as an opening, become transfer documents.
 */
const PURCHASE_TYPES: Readonly<Record<string, string>> = {
  [PURCHASE_ENTRY]: 'سند خرید',
  [PAYMENT_ENTRY]: PAYMENT_DOCUMENT,
};

/**
 * Turns one entry of an account into a whole document: the entry's own account comes first, then
 * the other side from othersOf.
 */
function entryBooking(entry: AccountEntry, documentId: string, party?: LedgerParty): Booking {
  const { day, document, role, debit, credit, order } = entry;
  const isSupplied = role === 'supplier';
  const type = isSupplied
    ? (PURCHASE_TYPES[document] ?? 'سند انتقال')
    : document === INVOICE_ENTRY
      ? 'سند فروش'
      : 'سند دریافت';
  // The receipt of an order ignores the id passed in and takes the one that the receipts screen
  // builds from the same order, so its link finds this document. It also keeps receipt and invoice
  // apart where a sale without a customer passes one id for all its entries.
  return {
    documentId: order && document === RECEIPT_ENTRY ? receiptDocumentIdOf(order) : documentId,
    day: toServerDate(day),
    type,
    description: document,
    party,
    postings: [[isSupplied ? ACCOUNT.suppliers : ACCOUNT.customers, debit - credit], ...othersOf(entry)],
  };
}

/** What was paid ahead is no debt below 0: it has an account of its own. */
const PAID_AHEAD = {
  prepaid: {
    from: ACCOUNT.customers,
    to: ACCOUNT.prepaid,
    description: 'انتقال ماندهٔ بستانکار به پیش‌دریافت',
  },
  advance: {
    from: ACCOUNT.suppliers,
    to: ACCOUNT.advances,
    description: 'انتقال ماندهٔ بدهکار به پیش‌پرداخت',
  },
} as const;

/** `balance` is what the new account then holds: below 0 on the credit side. */
function paidAheadBooking(
  kind: keyof typeof PAID_AHEAD,
  id: string | number,
  balance: number,
  party?: LedgerParty,
): Booking {
  const { description, from, to } = PAID_AHEAD[kind];
  // Clears the old account and moves its balance to the new one. A prepaid balance of -300 posts
  // 300 on the customers and -300 on the prepaid account; an advance of 300 posts -300 on the
  // suppliers and 300 on the advances. It is dated today, since it describes the balance as it
  // stands now.
  return {
    documentId: `document-${kind}-${id}`,
    day: toServerDate(new Date()),
    type: 'سند انتقال',
    description,
    party,
    postings: [
      [from, -balance],
      [to, balance],
    ],
  };
}

/** The goods that a sale took, and what has become of its cheques. */
function followingBookings(order: Order): Booking[] {
  const { cost } = earningsOf(order);
  const [id, today] = [order.orderHeaderId, toServerDate(new Date())];
  // Credits the first account of the pair and debits the second with the same amount, so these
  // documents always balance. They have no party.
  const moved = (
    documentId: string,
    day: string,
    description: string,
    amount: number,
    [from, to]: readonly [AccountId, AccountId],
  ): Booking => ({
    documentId,
    day,
    type: 'سند انتقال',
    description,
    postings: [
      [to, amount],
      [from, -amount],
    ],
  });
  return [
    moved(`document-cost-${id}`, toServerDate(soldOn(order)), `بهای کالای فاکتور ${order.number}`, cost, [
      ACCOUNT.stock,
      ACCOUNT.cost,
    ]),
    ...chequesOf(order).flatMap(({ paymentId, amount, chequeDateTime, chequeSerial, chequeOutcome }) => {
      // Cheques with another outcome, or none yet, stay on the cheques account.
      if (chequeOutcome !== 'collected' && chequeOutcome !== 'endorsed') return [];
      // Keeps the date part of the due time. A cheque without one counts as due today.
      const due = chequeDateTime?.slice(0, 10) ?? today;
      const isCollected = chequeOutcome === 'collected';
      // The earlier of the two days is used, so a cheque that was settled before its due date is
      // not booked in the future.
      return moved(
        `document-cheque-${paymentId}`,
        earliestOf([due, today]),
        `${isCollected ? 'وصول چک' : 'خرید کالا با چک'} ${chequeSerial}`,
        amount,
        [ACCOUNT.cheques, isCollected ? ACCOUNT.banks : ACCOUNT.stock],
      );
    }),
  ];
}

/** What the business began with. The goods are worth what lies in the warehouses. */
function openingBooking(bookings: readonly Booking[], stockValue: number): Booking {
  // Adds up all that the other bookings put into or took from the stock, so it needs the complete
  // list of them, endorsed cheques and costs of sales included.
  const moved = sum(
    bookings.flatMap(({ postings }) => postings),
    ([account, amount]) => (account === ACCOUNT.stock ? amount : 0),
  );
  const { cash, banks } = OPENING;
  // Chosen so that the stock account ends at the value of the goods. With goods worth 900,
  // purchases of 500 and costs of 200, moved is 300 and the opening stock 600.
  const stock = stockValue - moved;
  // The opening is dated no later than any other booking, and capital takes the negative of the
  // other three amounts so that the sum is 0.
  return {
    documentId: 'document-opening',
    day: earliestOf([YEAR_START, ...bookings.map(({ day }) => day)]),
    type: 'سند افتتاحیه',
    description: 'موجودی آغاز دوره',
    postings: [
      [ACCOUNT.cash, cash],
      [ACCOUNT.banks, banks],
      [ACCOUNT.stock, stock],
      [ACCOUNT.capital, -cash - banks - stock],
    ],
  };
}

function documentOf(
  { party, postings, isBalanced = true, isTemporary, ...booking }: Booking,
  number: number,
): LedgerDocument {
  // Made with no lines first, because each line needs a reference to the finished object.
  const document: LedgerDocument = {
    ...booking,
    number,
    state: isTemporary ? TEMPORARY_DOCUMENT_STATE : APPROVED_DOCUMENT_STATE,
    stateTitle: isTemporary ? 'موقت' : 'تایید شده',
    isBalanced,
    lines: [],
  };
  // Amounts of 0 leave no line, which is why bookings may list ways of payment that were not used.
  document.lines = postings
    .filter(([, amount]) => amount)
    .map(([accountId, amount]) => {
      // A party is named only on accounts it belongs to. In a purchase the supplier stands on the
      // suppliers line, while the stock line has no party and no text.
      const own = party?.accountIds?.includes(accountId) ? party : null;
      const text = own ? `${booking.description} - ${own.detailName}` : '';
      // The sign picks the side: 500 becomes a debit of 500 and -500 a credit of 500.
      return {
        document,
        accountId,
        party: own,
        debit: Math.max(0, amount),
        credit: Math.max(0, -amount),
        text,
      };
    });
  return document;
}

type Range = { from?: string; to?: string; withUnbalanced?: boolean };

/** What stands on an account, or on several; above 0 a debit. Both days belong to the range. */
export function balancesOf(
  documents: readonly LedgerDocument[],
  { from = '', to = '9', withUnbalanced = false }: Range = {},
) {
  const balances = new Map<string, number>();
  for (const { day, isBalanced, lines } of documents) {
    // The default end '9' sorts after dates whose year starts with 1 or 2, so leaving it out means
    // no upper limit. Documents declared unbalanced are skipped unless the caller asks for them.
    if (day < from || day > to || !(isBalanced || withUnbalanced)) continue;
    for (const { accountId, debit, credit } of lines) {
      balances.set(accountId, (balances.get(accountId) ?? 0) + debit - credit);
    }
  }
  // The documents are gone through once, and the returned function only reads the totals. An
  // account debited with 700 and credited with 200 gives 500; one without lines gives 0.
  return (...accounts: AccountId[]) => sum(accounts, (account) => balances.get(account) ?? 0);
}

/** Written anew for each question: a sale that was just invoiced has its document. */
export function createLedger({ use }: ServiceContext) {
  const { goods, orders } = use(createBooks);

  // Customers have the suppliers account as well, because a business can both buy from and sell to
  // the same party. The ids listed here control where documentOf shows the name.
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
        accountIds: [ACCOUNT.customers, ACCOUNT.prepaid, ACCOUNT.suppliers],
      })),
    ...SUPPLIERS.map(({ ownerSourceId, detailCode, ownerSourceName }) => ({
      detailId: ownerSourceId,
      detailCode,
      detailName: ownerSourceName,
      recordType: 'Vendor',
      isActive: true,
      accountIds: [ACCOUNT.suppliers],
    })),
    ...PERSONNEL.map((detailName, index) => ({
      detailId: personnelIdOf(index),
      detailCode: 701 + index,
      detailName,
      recordType: 'Personnel',
      isActive: true,
      accountIds: [ACCOUNT.wages],
    })),
  ];

  /** What was bought from the sellers here. One who is a customer too has one account for both. */
  const boughtBookings = (business: Business, parties: ReadonlyMap<string, LedgerParty>): Booking[] =>
    orders.asCustomer(business).flatMap((customer) => {
      // Where the seller is also a customer here, the party and code come from that record;
      // otherwise they come from the record of the purchase side. The account itself is read from
      // the purchase side in both cases.
      const { shopNetworkId, detailCode, store } = orders.counterpartOf(customer) ?? customer;
      const party = parties.get(shopNetworkId);
      const account = orders.accountOf(customer);
      // Places start at 0 again for each account, so the id has to tell one seller's entries from
      // another's.
      const id = `bought-${store.ownerNetworkId}-${detailCode}`;
      // A negative balance means more was paid than bought. Its sign is turned because an advance
      // is a debit here, unlike the prepaid balance of a customer.
      return [
        ...purchaseEntriesOf(account).map((entry, place) =>
          entryBooking(entry, `document-${id}-${place}`, party),
        ),
        ...(account.balance < 0 ? [paidAheadBooking('advance', id, -account.balance, party)] : []),
      ];
    });

  return {
    documentsOf(business: Business): LedgerDocument[] {
      // Looked up by detailId by all the bookings below; a party that is not found leaves the
      // document without a name.
      const parties = new Map(partiesOf(business).map((party) => [party.detailId, party]));
      const sold = orders.ofSeller(business).filter(isSold);
      // Everything except the opening, which can only be worked out from this list once it is
      // complete.
      const bookings = [
        ...purchaseBookings(parties),
        ...expenseBookings(parties),
        ...orders.customersOf(business).flatMap((customer) => {
          const party = parties.get(customer.shopNetworkId);
          const { entries, balance } = orders.accountOf(customer);
          // The entries are followed by a transfer when the customer has paid too much, which
          // brings the customer's own account back to 0.
          return [
            ...entries.map((entry, place) =>
              entryBooking(entry, `document-${customer.detailCode}-${place}`, party),
            ),
            ...(balance < 0 ? [paidAheadBooking('prepaid', customer.detailCode, balance, party)] : []),
          ];
        }),
        // Who is no customer pays at once.
        ...sold
          .filter(({ customer }) => !customer)
          .flatMap((order) =>
            entriesOfSale(order)
              .filter(({ document }) => document !== RETURNED_CHEQUE_ENTRY)
              .map((entry) => entryBooking(entry, `document-sale-${order.orderHeaderId}`)),
          ),
        ...sold.flatMap(followingBookings),
        ...boughtBookings(business, parties),
      ];
      // Put in front because sort keeps the order of equal days: the opening stays first even when
      // another document has the same day.
      bookings.unshift(openingBooking(bookings, stockValueOf(goods.offeredBy(business))));
      // Numbers run from 1 in order of day, so a document added on an earlier day shifts the
      // numbers after it.
      return bookings
        .sort((a, b) => a.day.localeCompare(b.day))
        .map((booking, index) => documentOf(booking, index + 1));
    },
  };
}

export type Ledger = ReturnType<typeof createLedger>;
