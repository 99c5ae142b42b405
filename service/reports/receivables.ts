/** What the customers of a seller still have to pay. */
import { startOfDay } from '../../src/design/format/jalali';
import type { FollowupRequest } from '../../src/features/reports/receivables/records';
import { RECEIVABLES_MENU_PATH } from '../../src/features/reports/receivables/rules';
import { type Claim, type Debtor, followupReply } from '../../src/fixtures/receivables';
import { businessOf, menuGuard } from '../access';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import type { CustomerAccount, OpenItem } from '../books/accounts';
import { type Customer, saleGroupOf, salespersonOf } from '../books/customers';
import type { Orders } from '../books/orders';
import type { Area } from '../context';
import { ok } from '../replies';
import { readBody } from '../requests';

const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * Counts from the start of today, so the hour of asking makes no difference; overdue days are
 * negative. Rounding takes 23 hours as 1 day, and a due time 14 hours into today also gives 1, as
 * 14 / 24 is about 0.58.
 */
const daysUntil = (due: Date) => Math.round((Number(due) - Number(startOfDay(new Date()))) / DAY_MS);

const debtorOf = (customer: Customer, { openCheques }: CustomerAccount): Debtor => ({
  detailCode: customer.detailCode,
  name: customer.shopName,
  seller: salespersonOf(customer),
  saleGroup: saleGroupOf(customer),
  province: customer.province,
  city: customer.city,
  openCheques: openCheques.map(({ amount }) => amount),
});

/**
 * The id and order travel along with the claim because the debts report names its invoice by the
 * order's number.
 */
type OpenClaim = Claim & Pick<OpenItem, 'id' | 'order'>;

/**
 * Reads the account once for both results. All claims of a customer share the same debtor object,
 * and the due date of each item is replaced by the days left until it.
 */
function standingOf(orders: Orders, customer: Customer): { debtor: Debtor; claims: OpenClaim[] } {
  const account = orders.accountOf(customer);
  const debtor = debtorOf(customer, account);
  return {
    debtor,
    claims: account.openItems.map(({ due, ...item }) => ({ ...item, debtor, dueIn: daysUntil(due) })),
  };
}

/** What is open on the account of a customer. */
export const claimsOf = (orders: Orders, customer: Customer) => standingOf(orders, customer).claims;

/** What is open on the accounts of all whom a business sells to. */
export const claimsOfSeller = (orders: Orders, business: Business) =>
  orders.customersOf(business).flatMap((customer) => claimsOf(orders, customer));

export const receivablesArea: Area = ({ area, use }) => {
  const { orders } = use(createBooks);
  area('fin').post('receivable/followup', menuGuard(RECEIVABLES_MENU_PATH), async (c) => {
    const request = await readBody<FollowupRequest>(c);
    // Each customer's standing is worked out once and then used twice: for the claims and for the
    // debtors.
    const standings = orders.customersOf(businessOf(c)).map((customer) => standingOf(orders, customer));
    return ok(
      followupReply(
        request,
        standings.flatMap(({ claims }) => claims),
        standings.map(({ debtor }) => debtor).filter(({ openCheques }) => openCheques.length),
      ),
    );
  });
};
