/*
 * Fills the customer card fixtures with accounts from the books instead of invented figures. For a
 * business that sells, the parties are its customers; for a buyer, they are the sellers it has
 * dealt with, and the same accounts are turned round to show purchases. Each branch hands over two
 * functions, one that lists the parties and one that gives the books of a chosen party, and both
 * must draw on the same set, or a listed card couldn't be opened. It registers no routes of its
 * own.
 */
import { startOfDay } from '../../src/design/format/jalali';
import { CUSTOMER_ROLE, SUPPLIER_ROLE } from '../../src/features/customers/cards/detail/records';
import { type CardBooks, customerCardFixtures, type Party } from '../../src/fixtures/customerCards';
import { sum } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import { type AccountEntry, type CustomerAccount, purchaseEntriesOf, soldOn } from '../books/accounts';
import type { Customer } from '../books/customers';
import { figuresOf } from '../books/figures';
import { sellerStateOf } from '../books/order';
import { payableOf } from '../books/payments';
import type { Area } from '../context';
import { listLabelOf, requestNoOf } from '../orders/rows';

const ROLES = { customer: CUSTOMER_ROLE, supplier: SUPPLIER_ROLE } as const;
const FIRST_SELLER = 500;
/**
 * Indexed by the `kind` of an open item, so the order must follow those numbers: 0, 1, 2.
 */
const PART_TITLES = ['نسیه', 'چک', 'مانده حساب'] as const;

/**
 * The role is taken out and put back translated, from the word used in the books to the constant
 * that the cards expect.
 */
const entriesIn = (entries: readonly AccountEntry[]): CardBooks['entries'] =>
  entries.map(({ role, ...entry }) => ({ ...entry, role: ROLES[role] }));

const tradeIn = ({ sold, openItems, openCheques }: CustomerAccount) => ({
  invoices: sold.map((order) => {
    // Matched by identity, not by id: the open items must point to the same order objects that
    // `sold` holds.
    const parts = openItems.filter((item) => item.order === order);
    // What is paid follows from what is still open: a total of 1,000 with open items of 300 and
    // 200 gives 500. An order without open items counts as fully paid and is due on the day of its
    // sale.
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
  openCheques: openCheques.map(({ amount }) => amount),
  discountTotal: sum(sold, (order) => {
    // Three separate discounts make up the total: the one in the figures themselves, the voucher's
    // and the one on the order as a whole.
    const { discount, voucherDiscount, headerDiscount } = figuresOf(order, 'given');
    return discount + voucherDiscount + headerDiscount;
  }),
});

/** `supplied` is the account of the business with the customer, when that one sells here too. */
const cardBooksOf = (account: CustomerAccount, supplied: CustomerAccount | null): CardBooks => ({
  ...tradeIn(account),
  entries: entriesIn(
    [...account.entries, ...(supplied ? purchaseEntriesOf(supplied) : [])].sort(
      (a, b) => Number(startOfDay(a.day)) - Number(startOfDay(b.day)),
    ),
  ),
  owed: supplied?.openItems ?? [],
  inFlight: account.inFlight.map((order) => ({
    orderHeaderId: order.orderHeaderId,
    number: requestNoOf(order, 'sale'),
    state: listLabelOf(sellerStateOf(order)),
    day: order.insertDate,
    amount: payableOf(order),
  })),
});

/** The same account in the books of one who only buys. */
const boughtBooksOf = (account: CustomerAccount): CardBooks => ({
  ...tradeIn(account),
  isBuying: true,
  entries: entriesIn(purchaseEntriesOf(account)),
  owed: account.openItems,
  inFlight: [],
});

/** The account of everybody whom a business sells to; one that sells nothing sees those whom it buys from. */
export const customerCardsArea: Area = ({ use, serveFixtures }) => {
  const { orders, credits } = use(createBooks);
  // A store without a single entry in its account with this business is left out, from the list as
  // well as from the lookup of a card.
  const sellersTo = (business: Business) =>
    orders.asCustomer(business).filter((customer) => orders.accountOf(customer).entries.length > 0);
  // A seller has no customer code here, so one is made from the last digit of its id: an id ending
  // in 3 gives 503. The credit is zero throughout.
  const sellerParty = ({ store }: Customer): Party => ({
    detailId: store.ownerNetworkId,
    detailName: store.masterOwnerBusinessName,
    detailCode: FIRST_SELLER + Number(store.ownerNetworkId.slice(-1)),
    city: 'تهران',
    province: 'تهران',
    credit: { limit: 0, used: 0, available: 0 },
  });
  serveFixtures((business) => {
    // Decided anew for each business that the fixtures are made for. Both branches go through
    // `customerCardFixtures`, which keeps the paths the same, as `serveFixtures` demands.
    if (business.ownerTypeCode === 'buyer') {
      return customerCardFixtures(
        () => sellersTo(business).map(sellerParty),
        ({ detailId }) => {
          const own = sellersTo(business).find(({ store }) => store.ownerNetworkId === detailId);
          if (!own) throw new Error('No such seller.');
          return boughtBooksOf(orders.accountOf(own));
        },
      );
    }
    return customerCardFixtures(
      () =>
        orders.customersOf(business).map((customer): Party => {
          // The limit on the card is the active credit, and what is available is the remainder
          // that the books work out, not a subtraction made here.
          const { active, used, remaining } = credits.standingOf(customer);
          // `||` rather than `??`, so that an empty `nationalId` also gives way to `nationalCode`.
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
        // Looks for the opposite relation, in which this customer is the one who sells to the
        // business.
        const seller = orders.counterpartOf(customer);
        // With a counterpart, its purchases are merged with the sales by day; the sort is stable,
        // so on the same day the sales entries come first. Without one, nothing is owed and only
        // the sales entries remain.
        return cardBooksOf(orders.accountOf(customer), seller ? orders.accountOf(seller) : null);
      },
    );
  });
};
