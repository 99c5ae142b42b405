/*
 * Turns the server's loosely filled card records into the texts, tones and choices that the screen
 * shows. An amount goes from amountIn, which picks its text and number, through rialOf and moneyOf
 * to a finished string, with MISSING for a blank. Open invoices pass through the same formatters
 * on their way to views, while the ledger search and the choice of roles work on the raw records.
 */
import { toPersianDigits } from '@/core/text/digits';
import { formatCode, formatMoney, MISSING } from '@/design/format/money';
import type { ChipOption } from '@/design/inputs/ChipGroup';
import { searchOptions, searchTextsOf } from '@/design/pickers/searchOptions';
import type { Tone } from '@/design/theme';
import {
  ALL_ROLES,
  type Amounts,
  BALANCE_TYPE,
  type CardStatement,
  type CounterpartyRole,
  CREDIT_STATUS,
  CUSTOMER_ROLE,
  type CustomerCardLedgerRow,
  type OpenInvoice,
  type OpenItem,
  type RoleAccount,
} from './records';

type Value = string | number | null | undefined;

export const LEDGER_PAGE_SIZE = 20;

/**
 * A text of spaces is blank, but the number 0 is not, so a zero is still shown.
 */
export const isBlank = (value: Value): value is null | undefined | '' =>
  value === null || value === undefined || String(value).trim() === '';

export const countOf = (value: Value): string => formatCode(value);

export const textOf = (value: Value): string =>
  isBlank(value) ? MISSING : toPersianDigits(String(value).trim());

/** The number counts before the server's text. */
export const moneyOf = (text: Value, amount?: number | null): string =>
  amount === null || amount === undefined ? textOf(text) : formatMoney(amount);

export function rialOf(text: Value, amount?: number | null): string {
  // The unit is added only to a real amount; otherwise a missing one would read as a dash followed
  // by Rial.
  const money = moneyOf(text, amount);
  return money === MISSING ? money : `${money} ریال`;
}

/** The number and the text of an amount, as the formatters take them. */
export const amountIn = <Name extends string>(
  record: Amounts<Name>,
  name: Name,
): [text: string | null | undefined, amount: number | null | undefined] => {
  // The cast is needed because the second key is built at run time. For 'purchaseTotal' the fields
  // read are purchaseTotal and purchaseTotalVal, so the suffix has to match the one in Amounts.
  const values = record as Record<string, unknown>;
  return [values[name] as string | null | undefined, values[`${name}Val`] as number | null | undefined];
};

export const rialIn = <Name extends string>(record: Amounts<Name>, name: Name): string =>
  rialOf(...amountIn(record, name));

/**
 * A missing or unknown type is neutral, like a balance with no side.
 */
export function balanceTone(type: number | null | undefined): Tone {
  if (type === BALANCE_TYPE.creditor) return 'success';
  return type === BALANCE_TYPE.debtor ? 'danger' : 'neutral';
}

export function creditStatusTone(status: number | null | undefined): Tone {
  if (status === CREDIT_STATUS.valid) return 'success';
  return status === CREDIT_STATUS.expired || status === CREDIT_STATUS.inactive ? 'danger' : 'neutral';
}

export type OverdueView = { text: string; tone: Tone };

/**
 * Text and tone are settled apart: the server's text is shown if it has one, but the tone comes
 * from the days alone. A text without days is therefore neutral. Zero and negative days count as
 * not yet due; 12 days give a danger tone.
 */
export function overdueView(text: Value, days: number | null | undefined): OverdueView {
  const isKnown = days !== null && days !== undefined;
  const isOverdue = isKnown && days > 0;
  const ownText = isKnown ? (isOverdue ? `${countOf(days)} روز تأخیر` : 'سررسید نشده') : MISSING;
  return {
    text: isBlank(text) ? ownText : textOf(text),
    tone: isKnown ? (isOverdue ? 'danger' : 'success') : 'neutral',
  };
}

/**
 * Looks for a digit from 1 to 9 in Latin, Persian or Arabic form instead of parsing, so separators
 * do not matter. A missing balance counts as zero too.
 */
export const isZeroBalance = ({ balance }: RoleAccount): boolean => !/[1-9۱-۹١-٩]/.test(balance ?? '');

/** A zero is not drawn in the colour of its side. */
export const isZeroAmount = (text: string | null | undefined, amount: number | null | undefined): boolean =>
  amount === null || amount === undefined ? /^[\s0۰٬,]*$/.test(text ?? '') : amount === 0;

export function statementRoleOptionsOf(
  roles: readonly CounterpartyRole[] | null | undefined,
): ChipOption<number>[] {
  const visible = (roles ?? [])
    .filter(({ isVisible }) => isVisible)
    .map(({ role, roleDesc }) => ({ value: role, label: roleDesc ?? String(role) }));
  // The fallback keeps the list at two options or more, with all roles together at the end.
  return [
    ...(visible.length ? visible : [{ value: CUSTOMER_ROLE, label: 'مشتری' }]),
    { value: ALL_ROLES, label: 'همه' },
  ];
}

/** The role whose account is shown first: the customer's, unless only another one has entries. */
export function firstRoleOf(roles: readonly CounterpartyRole[]): number {
  const customer = roles.find(({ role }) => role === CUSTOMER_ROLE);
  // A customer role that is not in the list gives undefined here, which is not false, so it also
  // leads to the customer.
  if (customer?.hasActivity !== false) return CUSTOMER_ROLE;
  // Takes the first role in list order that is visible and has entries. Here hasActivity must be
  // truthy, so a null does not qualify; if no role does, the customer is shown after all.
  return roles.find(({ isVisible, hasActivity }) => isVisible && hasActivity)?.role ?? CUSTOMER_ROLE;
}

/**
 * Empty codes are dropped before counting, and rows that are null give an empty set, hence false.
 */
export function showsAccountOf({ role, rows }: CardStatement): boolean {
  return (
    role === ALL_ROLES || new Set(rows?.map(({ accountCodeStr }) => accountCodeStr).filter(Boolean)).size > 1
  );
}

/**
 * Empty parts are dropped before joining, so no separator is left hanging; if nothing remains, the
 * result is MISSING.
 */
const joinedText = (parts: readonly (string | null | undefined)[], separator: string): string =>
  textOf(parts.filter(Boolean).join(separator));

export const documentTextOf = ({ documentTypeDesc, documentNoStr }: CustomerCardLedgerRow): string =>
  joinedText([documentTypeDesc, documentNoStr], ' ');

export const accountTextOf = ({
  accountCodeStr,
  accountName,
}: Pick<CustomerCardLedgerRow, 'accountCodeStr' | 'accountName'>): string =>
  joinedText([accountCodeStr, accountName], ' · ');

/**
 * Rows and query both go through this, so 12,500 and 12500 meet as the same text.
 */
const withoutSeparators = (text: string) => text.replace(/[,٬،]/g, '');

/**
 * Each amount goes in as text and as number, so a row is found whichever of the two the server
 * filled.
 */
const ledgerText = (row: CustomerCardLedgerRow): string =>
  withoutSeparators(
    [
      row.regDateStr,
      documentTextOf(row),
      row.description,
      accountTextOf(row),
      row.debit,
      row.credit,
      row.balance,
      row.debitVal,
      row.creditVal,
      row.balanceVal,
    ]
      .filter((value) => !isBlank(value))
      .join(' '),
  );

/** Worth calling before the first key of a search: a ledger may have 20,000 rows. */
export const prepareLedgerSearch = (rows: readonly CustomerCardLedgerRow[]) =>
  searchTextsOf(rows, ledgerText);

/**
 * The limit is the number of rows, so no match is cut off.
 */
export const filterLedgerRows = (
  rows: readonly CustomerCardLedgerRow[],
  query: string,
): CustomerCardLedgerRow[] => searchOptions(rows, withoutSeparators(query), ledgerText, rows.length).items;

export type OpenItemView = {
  key: string;
  title: string;
  /**
   * Undefined when the item has neither a cheque state nor a description.
   */
  subtitle: string | undefined;
  dueDate: string;
  remain: string;
  overdue: OverdueView;
  /**
   * Undefined when the returned amount is 0 or has no number.
   */
  returnText: string | undefined;
};

/**
 * Apart from key and items, the fields are ready for display, with MISSING already in place of
 * blanks.
 */
export type OpenInvoiceView = {
  key: string;
  title: string;
  date: string;
  dueDate: string;
  total: string;
  paid: string;
  remain: string;
  overdue: OverdueView;
  /** Only where there are several. */
  items: OpenItemView[];
};

/**
 * The invoice's key goes in front of the item's, since the same source may occur under two
 * invoices.
 */
function openItemView(item: OpenItem, invoiceKey: string): OpenItemView {
  // The first text that is not blank wins, so the cheque state comes before the description.
  const subtitle = [item.chequeStateDesc, item.description].find((text) => !isBlank(text));
  return {
    key: `${invoiceKey}-${item.sourceId}`,
    title: textOf(item.kindDesc),
    subtitle: subtitle ? textOf(subtitle) : undefined,
    dueDate: textOf(item.dueDateStr),
    remain: rialIn(item, 'remainAmount'),
    overdue: overdueView(item.overdueDaysStr, item.overdueDays),
    returnText: item.returnAmountVal ? `برگشت از فروش ${rialIn(item, 'returnAmount')}` : undefined,
  };
}

export const openInvoiceViews = (invoices: readonly OpenInvoice[]): OpenInvoiceView[] =>
  invoices.map((invoice, index) => {
    // With || an empty id falls back to the position as well, as a null one does: the second entry
    // becomes standalone-1.
    const key = invoice.orderHeaderId || `standalone-${index}`;
    const items = invoice.items ?? [];
    return {
      key,
      title: invoice.invoiceNoStr ? textOf(invoice.invoiceNoStr) : 'چک مستقل',
      date: textOf(invoice.invoiceDateStr),
      dueDate: textOf(invoice.dueDateStr),
      total: rialIn(invoice, 'totalAmount'),
      paid: rialIn(invoice, 'paidAmount'),
      remain: rialIn(invoice, 'remainAmount'),
      overdue: overdueView(invoice.overdueDaysStr, invoice.maxOverdueDays),
      items: items.length > 1 ? items.map((item) => openItemView(item, key)) : [],
    };
  });
