/*
 * Pure helpers that turn a receipt, its attachments and its order's payment history into what a
 * screen can show: chosen columns, picture paths, bank labels, label and value pairs, and
 * payments. Pictures take two steps: the attachments are first indexed by instrument id, then that
 * index is read for one instrument row at a time. Ids are turned into strings both when a map is
 * built and when it is read, so the two sides have to stay alike. No state is kept between calls.
 */
import type { AccessRule } from '@/core/session/access';
import { formatMoney } from '@/design/format/money';
import { type FlatColumn, jalaliText, type TableRow } from '@/frame/tables/columns';
import { CONFIRMED_RECEIPT_STATE } from '../../orders/payments';
import type {
  AccountingReceipt,
  OrderPaymentHistory,
  PaymentHistoryItem,
  ReceiptAttachment,
  TransferAccount,
} from './records';

/** The accountant's full view of a receipt. */
export const FULL_VIEW_RULE: AccessRule = {
  anyRole: [
    'AccountingIncomingReceiptEdit',
    'AccountingIncomingReceiptFinalize',
    'AccountingIncomingReceiptDelete',
    'AccountingIncomingReceiptReturnToDraft',
  ],
};
export const ORDER_ITEMS_RULE: AccessRule = { anyRole: ['SellerOrderList'] };

/**
 * `as const` keeps the keys literal, so InstrumentKey is 'cheque' | 'voucher' | 'pos' and not just
 * string. `idField` names the row property by which instrumentPicturesOf finds the pictures, so it
 * must match the field in the rows of that list.
 */
export const INCOMING_INSTRUMENTS = [
  { key: 'cheque', title: 'چک', path: 'chequeByReceipt/list', idField: 'chequeId' },
  { key: 'voucher', title: 'حواله', path: 'voucherByReceipt/list', idField: 'voucherId' },
  { key: 'pos', title: 'کارتخوان', path: 'posPayment/list', idField: 'posPaymentId' },
] as const;
export type Instrument = (typeof INCOMING_INSTRUMENTS)[number];
export type InstrumentKey = Instrument['key'];
export type InstrumentList = Instrument & { columns: FlatColumn[]; rows: TableRow[] };

const AMOUNT_FIELDS = ['receiptAmountStr', 'payableAmountStr'];
const FLAG_FIELDS = ['hasCash', 'hasCheque', 'hasVoucher', 'hasPos'];
export const VOUCHER_BANKS_FIELD = 'voucherBanks';
/** What the heading of the receipt shows already, and what has no content. */
const SUMMARY_HIDDEN_FIELDS = [
  'rowNumber',
  'action',
  'receiptNoStr',
  'receiptNo',
  'receiptDate',
  'receiptStateDesc',
  'receiptDetailDesc',
];
const INSTRUMENT_HIDDEN_FIELDS = ['actions', 'action', 'rowNumber'];
/**
 * Amounts and flags leave the summary because amountColumns and flagColumns pick them out. A field
 * added to either list moves out of the summary by itself.
 */
const NOT_IN_SUMMARY = [...SUMMARY_HIDDEN_FIELDS, ...AMOUNT_FIELDS, ...FLAG_FIELDS];

/**
 * Makes a filter that keeps the listed fields, or with `isIn` false all the others; the columns
 * stay in the order they came in. For the columns hasPos and cash, flagColumns gives hasPos and
 * summaryColumns gives cash.
 */
const columnsIn =
  (fields: readonly string[], isIn = true) =>
  (columns: readonly FlatColumn[]) =>
    columns.filter(({ field }) => fields.includes(field) === isIn);

export const summaryColumns = columnsIn(NOT_IN_SUMMARY, false);
export const flagColumns = columnsIn(FLAG_FIELDS);
export const amountColumns = columnsIn(AMOUNT_FIELDS);
export const instrumentColumns = columnsIn(INSTRUMENT_HIDDEN_FIELDS, false);

export const isConfirmedReceipt = (row: AccountingReceipt | null | undefined) =>
  row?.receiptState === CONFIRMED_RECEIPT_STATE;

/** The pictures that an instrument carries itself. */
function imagesOf({ imageNames, imageName }: TableRow): string[] {
  // Empty names are dropped first, so a list of nothing but blanks still falls through to the
  // single `imageName`.
  const names = Array.isArray(imageNames) ? imageNames.filter(Boolean).map(String) : [];
  if (names.length) return names;
  return imageName ? [String(imageName)] : [];
}

/** The names of the pictures of a receipt, by the instrument that they belong to. */
export const picturesByInstrument = (attachments: readonly ReceiptAttachment[]) =>
  new Map(attachments.map(({ instrumentId, imageNames }) => [String(instrumentId), imageNames ?? []]));
export type ReceiptPictures = ReturnType<typeof picturesByInstrument>;

export function instrumentPicturesOf(
  row: TableRow,
  { idField }: Instrument,
  receiptId: string,
  pictures: ReceiptPictures | undefined,
): string[] {
  const id = row[idField];
  // The null check comes before the lookup because picturesByInstrument files an attachment
  // without an id under the text 'null' or 'undefined', which a row without an id would otherwise
  // match.
  const names = (id != null && pictures?.get(String(id))) || [];
  // Each part is encoded apart, so a slash inside a name cannot add a folder: receipt R1, id 7 and
  // 'a b.jpg' give receipt/R1/7/a%20b.jpg. Pictures from the row itself are passed on as they are,
  // ahead of these.
  const folder = ['receipt', receiptId, String(id)].map(encodeURIComponent).join('/');
  return [...imagesOf(row), ...names.map((name) => `${folder}/${encodeURIComponent(name)}`)];
}

export function splitVoucherBanks(value: unknown): string[] {
  if (typeof value !== 'string') return [];
  // Splits at the Persian and the Latin comma. 'A، B,A,' becomes A, B, A and a blank; the set
  // drops the second A and the filter drops the blank, which leaves A, B.
  const names = value.split(/[،,]/).map((name) => name.trim());
  return [...new Set(names)].filter(Boolean);
}

export const voucherAccountLabel = ({ bankName, sheba, accountNo, cardNo }: TransferAccount) =>
  [bankName, sheba, accountNo, cardNo].filter((part) => part?.trim()).join(' | ');

export const hasTransferAccounts = ({ voucherBankAccounts, voucherBanks }: AccountingReceipt) =>
  !!voucherBankAccounts?.length || splitVoucherBanks(voucherBanks).length > 0;

/**
 * Account records win over the plain bank names, which are read when there are no records. A
 * record whose parts are all blank gives an empty label and is left out.
 */
export const transferAccountsOf = ({ voucherBankAccounts, voucherBanks }: AccountingReceipt): string[] =>
  voucherBankAccounts?.length
    ? voucherBankAccounts.map(voucherAccountLabel).filter(Boolean)
    : splitVoucherBanks(voucherBanks);

/** A pair without a value is not shown. */
export type KeyValue = readonly [label: string, value: string | null | undefined];
export type Names = ReadonlyMap<string, string>;

/**
 * Rows that lack an id or a name are skipped, and when an id occurs twice the later name wins.
 */
export const namesOf = (rows: readonly TableRow[], idField: string, nameField: string): Names =>
  new Map(
    rows
      .filter((row) => row[idField] && row[nameField])
      .map((row) => [String(row[idField]), String(row[nameField])]),
  );

/**
 * Cash of 0 is still formatted and shown; null or undefined gives the pair no value. The account
 * and cash box names stay undefined until their maps are passed in.
 */
export function headerFormRows(row: AccountingReceipt, accounts?: Names, cashBoxes?: Names): KeyValue[] {
  return [
    ['نوع', row.receiptKindDesc],
    ['تاریخ', row.receiptDate && jalaliText(row.receiptDate)],
    ['طرف مقابل', row.receiptDetailDesc],
    ['مبلغ نقد', row.cash == null ? null : formatMoney(row.cash)],
    ['حساب معین', accounts?.get(String(row.receiptAccountId))],
    ['صندوق', cashBoxes?.get(String(row.receiptCashDetailId))],
    ['شرح', row.receiptDesc],
  ];
}

// How the order was paid
const hasAmount = (item: PaymentHistoryItem | null | undefined): item is PaymentHistoryItem =>
  (item?.amountPrice ?? 0) > 0;

/**
 * The order is deferred part, cash box, then the rest. Entries with a missing, zero or negative
 * amount are dropped.
 */
export const cashRows = (cash: OrderPaymentHistory['cash']): PaymentHistoryItem[] =>
  cash ? [cash.nesieh, cash.cash, ...(cash.list ?? [])].filter(hasAmount) : [];

export const creditGroups = ({ credit }: OrderPaymentHistory) =>
  credit?.list?.filter(({ list }) => list?.length) ?? [];

/**
 * A credit group counts as soon as it has an item, whatever the amount, while a cash entry has to
 * be above zero.
 */
export const hasAnyPayment = (history: OrderPaymentHistory) =>
  cashRows(history.cash).length > 0 || creditGroups(history).length > 0;
