import { CUSTOMER_ROLE, SUPPLIER_ROLE } from '../../src/features/customers/cards/detail/records';
import { type CardBooks, customerCardFixtures, type Party } from '../../src/fixtures/customerCards';
import { sum } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import { type CustomerAccount, INVOICE_ENTRY, RECEIPT_ENTRY, soldOn } from '../books/accounts';
import type { Customer } from '../books/customers';
import { figuresOf } from '../books/figures';
import { sellerStateOf } from '../books/order';
import { payableOf } from '../books/payments';
import type { Area } from '../context';
import { listLabelOf, requestNoOf } from '../orders/rows';

const ROLES = { customer: CUSTOMER_ROLE, supplier: SUPPLIER_ROLE } as const;
const FIRST_SELLER = 500;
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

const BUYERS_NAMES: Readonly<Record<string, string>> = {
  [INVOICE_ENTRY]: 'فاکتور خرید',
  [RECEIPT_ENTRY]: 'رسید پرداخت',
};

/** The same account in the books of the buyer: what one side is owed, the other owes. */
const suppliedBooksOf = ({ entries }: CustomerAccount): CardBooks => ({
  entries: entries.map(({ role, debit, credit, document, ...entry }) => ({
    ...entry,
    document: BUYERS_NAMES[document] ?? document,
    debit: credit,
    credit: debit,
    role: role === 'customer' ? ROLES.supplier : ROLES.customer,
  })),
  invoices: [],
  inFlight: [],
  openCheques: [],
  discountTotal: 0,
});

/** The account of everybody whom a business sells to; one that sells nothing sees those whom it buys from. */
export const customerCardsArea: Area = ({ use, serveFixtures }) => {
  const { orders, credits } = use(createBooks);
  const sellersTo = (business: Business) =>
    orders.asCustomer(business).filter((customer) => orders.accountOf(customer).entries.length > 0);
  const sellerParty = ({ store }: Customer): Party => ({
    detailId: store.ownerNetworkId,
    detailName: store.masterOwnerBusinessName,
    detailCode: FIRST_SELLER + Number(store.ownerNetworkId.slice(-1)),
    city: 'تهران',
    province: 'تهران',
    credit: { limit: 0, used: 0, available: 0 },
  });
  serveFixtures((business) => {
    if (business.ownerTypeCode === 'buyer') {
      return customerCardFixtures(
        () => sellersTo(business).map(sellerParty),
        ({ detailId }) => {
          const own = sellersTo(business).find(({ store }) => store.ownerNetworkId === detailId);
          if (!own) throw new Error('No such seller.');
          return suppliedBooksOf(orders.accountOf(own));
        },
      );
    }
    return customerCardFixtures(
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
    );
  });
};
