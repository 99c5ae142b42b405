/** What a business has to pay: to its suppliers, and to the sellers that it buys from. */
import { formatJalaliDate, toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import type { DebtRow } from '../../src/features/reports/debts/records';
import { DEBT_VARIANTS } from '../../src/features/reports/debts/variants';
import { type DebtListInput, matchingDebts } from '../../src/fixtures/debts';
import { listPageOf } from '../../src/fixtures/gridRequest';
import { bucketOf } from '../../src/fixtures/receivables';
import { at } from '../../src/fixtures/values';
import { businessOf, requireMenu } from '../access';
import type { Business } from '../accounts';
import type { Area } from '../context';
import { STORES } from '../orders/catalog';
import { type Customer, SUPPLIERS } from '../orders/customers';
import { createOrders } from '../orders/state';
import { PROVINCES } from '../public/routes';
import { ok } from '../replies';
import { readBody } from '../requests';
import { claimsOf } from './receivables';

/** So many besides those that the sellers here know of. */
const OTHERS = 45;
/** Days until the first of them are due; the others follow every eleven days. */
const FIRST_DUE = [-95, -64, -45, -33, -18, -12, -5, -1, 0] as const;
const DAYS_BETWEEN = 11;
/** One of them is as large as an amount may be. */
const LARGEST = { index: 3, amount: 123_456_789_012_345 } as const;
const PENALTY_PER_DAY = 0.001;

type Due = { amount: number; dueIn: number };
/** The columns that its list is filtered by, besides those that it shows. */
type Debt = DebtRow & { amountStr: number; overdueDays: number; salesInvoiceNo: string };

const otherDues = Array.from({ length: OTHERS }, (_, index) => ({
  amount: (12 + ((index * 37) % 50)) * 6_250_000,
  dueIn: FIRST_DUE[index] ?? (index - FIRST_DUE.length + 1) * DAYS_BETWEEN,
}));

function debtOf({ amount, dueIn }: Due, index: number): Debt {
  const dueDay = toServerDate(addDays(new Date(), dueIn));
  const invoice = String(4400 + index);
  const isCheque = index % 4 === 3;
  const overdueDays = Math.max(0, -dueIn);
  return {
    amount,
    amountStr: amount,
    paymentDate: `${dueDay}T00:00:00`,
    paymentDeadline: dueIn,
    overdueDays,
    flag: Math.sign(dueIn),
    agingBucket: bucketOf({ dueIn }),
    description: isCheque ? `چک سررسید ${formatJalaliDate(dueDay)}` : `فاکتور خرید ${invoice}`,
    ...(!isCheque && { referenceKindDesc: 'فاکتور خرید', referenceNumberStr: invoice }),
    salesInvoiceNo: `IN-${invoice}`,
    penalty: index % 3 === 0 ? Math.round(amount * PENALTY_PER_DAY * overdueDays) : 0,
    memo: index % 7 === 1 ? 'خرید لوازم یدکی' : null,
  };
}

/** The same for every business that has suppliers. */
export const supplierDebts = () =>
  otherDues.map((due, index) => {
    const { detailCode, ownerSourceName } = at(SUPPLIERS, index);
    return { buyerDetailCode: detailCode, buyerDetailName: ownerSourceName, ...debtOf(due, index) };
  });

/** What the sellers here have to claim comes first. */
function sellerDebts(customers: readonly Customer[], { shopId }: Business) {
  const own = customers.filter(({ business }) => business?.shopId === shopId);
  const known = own.flatMap((customer) =>
    claimsOf(customer).map(({ amount, dueIn }) => ({ amount, dueIn, store: customer.store })),
  );
  const others = otherDues.map((due, index) => ({
    ...due,
    ...(index === LARGEST.index && LARGEST),
    store: at(STORES, index),
  }));
  return [...known, ...others].map(({ store, ...due }, index) => {
    const province = at(PROVINCES, index);
    return {
      ownerBusinessName: store.masterOwnerBusinessName,
      ownerProvince: province.meaning,
      ownerCity: at(province.cities, index).meaning,
      ...debtOf(due, index),
    };
  });
}

export const debtsArea: Area = ({ area, use }) => {
  const { customers } = use(createOrders);
  area('fin').post('receipt/repCredit', async (c) => {
    const body = await readBody<DebtListInput>(c);
    const isToSellers = body.isSeller === false;
    requireMenu(c, DEBT_VARIANTS[isToSellers ? 'buyer' : 'payable'].menuPath);
    const debts = isToSellers ? sellerDebts(customers, businessOf(c)) : supplierDebts();
    return ok(listPageOf(matchingDebts<Debt>(debts, body), body));
  });
};
