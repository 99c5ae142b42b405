/** What a business has to pay: to its suppliers, and to the sellers that it buys from. */
import { normalizeSearchText } from '../../src/core/text/searchText';
import { formatJalaliDate, toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import type { DebtRow } from '../../src/features/reports/debts/records';
import { DEBT_VARIANTS } from '../../src/features/reports/debts/variants';
import { type DebtListInput, matchingDebts } from '../../src/fixtures/debts';
import { listPageOf } from '../../src/fixtures/gridRequest';
import { bucketOf, daysLate, penaltyOf } from '../../src/fixtures/receivables';
import { businessOf, requireMenu } from '../access';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import type { Orders } from '../books/orders';
import { payables } from '../books/payables';
import type { Area } from '../context';
import { PROVINCES } from '../public/routes';
import { ok } from '../replies';
import { readBody } from '../requests';
import { claimsOf } from './receivables';

type Due = { amount: number; dueIn: number; invoice: string };
/**
 * The first province stands in as the place of every seller; the optional chaining where it is
 * read copes with an empty list.
 */
const [SELLERS_PROVINCE] = PROVINCES;
/** The columns that its list is filtered by, besides those that it shows. */
type Debt = DebtRow & { amountStr: number; overdueDays: number; salesInvoiceNo: string };

/**
 * Turns days from today into all the date columns of a row. With a dueIn of -3 the flag is -1 and
 * the payment date lies three days back; 0 gives flag 0, and anything later gives 1. A cheque is
 * described by its due date and gets no reference fields, since spreading false adds nothing.
 */
function debtOf({ amount, dueIn, invoice }: Due, isCheque = false, index = 0): Debt {
  const dueDay = toServerDate(addDays(new Date(), dueIn));
  return {
    amount,
    amountStr: amount,
    paymentDate: `${dueDay}T00:00:00`,
    paymentDeadline: dueIn,
    overdueDays: daysLate({ dueIn }),
    flag: Math.sign(dueIn),
    agingBucket: bucketOf({ dueIn }),
    description: isCheque ? `چک سررسید ${formatJalaliDate(dueDay)}` : `فاکتور خرید ${invoice}`,
    ...(!isCheque && { referenceKindDesc: 'فاکتور خرید', referenceNumberStr: invoice }),
    salesInvoiceNo: `IN-${invoice}`,
    penalty: penaltyOf({ amount, dueIn }),
    memo: index % 7 === 1 ? 'خرید لوازم یدکی' : null,
  };
}

/**
 * Takes no business, so the list doesn't depend on who asks. The position picks the variety: rows
 * 3, 7, 11 become cheques, and rows 1, 8, 15 carry a memo.
 */
export const supplierDebts = () =>
  payables().map(({ supplier, ...due }, index) => ({
    buyerDetailCode: supplier.detailCode,
    buyerDetailName: supplier.ownerSourceName,
    ...debtOf(due, index % 4 === 3, index),
  }));

/** What the sellers here have to claim. */
export function sellerDebts(orders: Orders, business: Business) {
  // Looks at the books from the other side: each customer record that stands for this business at
  // some seller yields its open claims, and these are its debts. A claim of kind 1 is shown as a
  // cheque. No index is passed, so these rows have no memo.
  return orders.asCustomer(business).flatMap((customer) =>
    claimsOf(orders, customer).map(({ order, ...claim }) => ({
      ownerBusinessName: customer.store.masterOwnerBusinessName,
      ownerProvince: SELLERS_PROVINCE?.meaning,
      ownerCity: SELLERS_PROVINCE?.cities[0]?.meaning,
      ...debtOf({ ...claim, invoice: String(order.number) }, claim.kind === 1),
    })),
  );
}

/** What a search finds, whatever letters and digits either side is written in. */
function debtsWith(rows: readonly Debt[], searchText: string | null | undefined): Debt[] {
  // Both sides pass through the same normalizing before they are compared. Supplier rows and
  // seller rows fill different name columns; join turns the missing ones into nothing, so one list
  // of columns serves both.
  const wanted = normalizeSearchText(searchText ?? '');
  return rows.filter((row) =>
    normalizeSearchText(
      [
        row.ownerBusinessName,
        row.buyerDetailName,
        row.buyerDetailCode,
        row.description,
        row.referenceNumberStr,
      ].join('|'),
    ).includes(wanted),
  );
}

export const debtsArea: Area = ({ area, use }) => {
  const { orders } = use(createBooks);
  area('fin').post('receipt/repCredit', async (c) => {
    const body = await readBody<DebtListInput>(c);
    // Only an explicit false asks for debts to sellers; a missing flag means suppliers. The menu
    // needed depends on this, so it is checked here after the body is read and not by a guard on
    // the route.
    const isToSellers = body.isSeller === false;
    requireMenu(c, DEBT_VARIANTS[isToSellers ? 'buyer' : 'payable'].menuPath);
    const debts = isToSellers ? sellerDebts(orders, businessOf(c)) : supplierDebts();
    // The text search is done by then, so it is blanked for matchingDebts, which would otherwise
    // get it a second time. Paging comes last, because a page must be cut from the filtered rows.
    return ok(
      listPageOf(matchingDebts(debtsWith(debts, body.searchText), { ...body, searchText: null }), body),
    );
  });
};
