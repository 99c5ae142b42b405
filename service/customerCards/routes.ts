import { CUSTOMER_ROLE, SUPPLIER_ROLE } from '../../src/features/customers/cards/detail/records';
import { type CardBooks, customerCardFixtures, type Party } from '../../src/fixtures/customerCards';
import { sum } from '../../src/fixtures/values';
import { createBooks } from '../books';
import { type CustomerAccount, soldOn } from '../books/accounts';
import { figuresOf } from '../books/figures';
import { sellerStateOf } from '../books/order';
import { payableOf } from '../books/payments';
import type { Area } from '../context';
import { listLabelOf, requestNoOf } from '../orders/rows';

const ROLES = { customer: CUSTOMER_ROLE, supplier: SUPPLIER_ROLE } as const;
const PART_TITLES = ['نسیه', 'چک', 'مانده حساب'] as const;

const cardBooksOf = ({ entries, sold, openItems, inFlight, openCheques }: CustomerAccount): CardBooks => ({
  entries: entries.map(({ role, ...entry }) => ({ ...entry, role: ROLES[role] })),
  invoices: sold.map((order) => {
    const parts = openItems.filter((item) => item.order === order);
    const total = payableOf(order);
    return {
      orderHeaderId: order.orderHeaderId,
      number: order.number,
      day: soldOn(order),
      due: parts[0]?.due ?? soldOn(order),
      total,
      paid: total - sum(parts, ({ amount }) => amount),
      parts: parts.map(({ id, kind, amount, due }) => ({ id, title: PART_TITLES[kind], amount, due })),
    };
  }),
  inFlight: inFlight.map((order) => ({
    orderHeaderId: order.orderHeaderId,
    number: requestNoOf(order, 'sale'),
    state: listLabelOf(sellerStateOf(order)),
    day: order.insertDate,
    amount: payableOf(order),
  })),
  openCheques: openCheques.map(({ amount }) => amount),
  discountTotal: sum(sold, (order) => {
    const { discount, voucherDiscount, headerDiscount } = figuresOf(order, 'given');
    return discount + voucherDiscount + headerDiscount;
  }),
});

/** The account of everybody whom a business sells to. */
export const customerCardsArea: Area = ({ use, serveFixtures }) => {
  const { orders, credits } = use(createBooks);
  serveFixtures((business) =>
    customerCardFixtures(
      () =>
        orders.customersOf(business).map((customer): Party => {
          const { active, used, remaining } = credits.standingOf(customer);
          return {
            detailId: customer.shopNetworkId,
            detailName: customer.shopName,
            detailCode: customer.detailCode,
            nationalId: customer.nationalId || customer.nationalCode,
            city: customer.city,
            province: customer.province,
            credit: { limit: active, used, available: remaining },
          };
        }),
      ({ detailId }) => {
        const customer = orders.customersOf(business).find(({ shopNetworkId }) => shopNetworkId === detailId);
        if (!customer) throw new Error('No such customer.');
        return cardBooksOf(orders.accountOf(customer));
      },
    ),
  );
};
