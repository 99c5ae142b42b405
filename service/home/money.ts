/** What the accountant's dashboard says of receipts, debtors and cheques. */
import { toServerDate } from '../../src/design/format/dates';
import type { TopDebtor } from '../../src/features/home/dashboards/records';
import type { Period } from '../../src/fixtures/home';
import { followupReply } from '../../src/fixtures/receivables';
import { sum } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import type { Books } from '../books';
import { soldOn } from '../books/accounts';
import { detailsOf } from '../books/payments';
import { claimsOfSeller } from '../reports/receivables';
import { isIn } from './sales';

export type Receipt = { day: string; way: string; amount: number };
const WAYS = { cash: 'نقدی', pos: 'کارتخوان', voucher: 'حواله', cheque: 'چک' } as const;
const TOP_DEBTORS = 5;

/** All that customers have paid; what came over the gateway has reached an account like a transfer. */
export const receiptsOf = ({ orders }: Books, business: Business): Receipt[] => [
  ...orders
    .ofSeller(business)
    .filter(({ isNoticeConfirmed }) => isNoticeConfirmed)
    .flatMap((order) => {
      const day = toServerDate(soldOn(order));
      const cash = order.payments?.cashBox?.amount;
      return [
        ...(cash ? [{ day, way: 'cash', amount: cash }] : []),
        ...detailsOf(order).map(({ paymentType, amount }) => ({
          day,
          way: paymentType === 'online' ? 'voucher' : (paymentType ?? 'voucher'),
          amount,
        })),
      ];
    }),
  ...orders
    .customersOf(business)
    .flatMap(({ receipts }) =>
      receipts.map(({ day, amount }) => ({ day: toServerDate(day), way: 'voucher', amount })),
    ),
];

export const amountOf = (receipts: readonly Receipt[]) => sum(receipts, ({ amount }) => amount);

export function receiptFiguresOf(receipts: readonly Receipt[], period: Period) {
  const own = receipts.filter(({ day }) => isIn(period, day));
  const today = toServerDate(new Date());
  return {
    todayReceiptAmount: amountOf(receipts.filter(({ day }) => day === today)),
    receiptAmount: amountOf(own),
    receiptCount: own.length,
    receiptMethodMix: Object.entries(WAYS).map(([key, title]) => {
      const paid = own.filter(({ way }) => way === key);
      return { key, title, count: paid.length, amount: amountOf(paid), sharePercent: 0 };
    }),
  };
}

export function topDebtorsOf({ orders }: Books, business: Business) {
  const { list } = followupReply({ groupBy: 'customer' }, claimsOfSeller(orders, business));
  return {
    debtorCount: list.length,
    topDebtors: list.slice(0, TOP_DEBTORS).map(
      (row): TopDebtor => ({
        groupKey: String(row.groupKey),
        name: row.groupLabel ?? '',
        totalAmount: row.totalAmount,
        overdueAmount: row.overdueAmount,
        itemCount: row.itemCount,
        maxOverdueDays: row.maxOverdueDays,
        oldestDueDate: row.oldestDueDate,
      }),
    ),
  };
}
