/** The customers of a seller, and what a new sale chooses from. */
import { type ListRequest, listPageOf } from '../../src/fixtures/gridRequest';
import { amountText } from '../../src/fixtures/values';
import { businessOf } from '../access';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import { searchFormOf } from '../books/catalog';
import type { Credits } from '../books/credits';
import { type Customer, SUPPLIERS } from '../books/customers';
import type { Area } from '../context';
import { ok } from '../replies';
import { readBody } from '../requests';
import { GRADES } from './rows';

function customerRowOf(credits: Credits, customer: Customer) {
  // The first names are taken out only to keep them from the row. Everything else on a customer is
  // sent to the client, so a new internal field has to be added here.
  const { store, business, creditBalance, openingCredit, receipts, ...row } = customer;
  const { balance, used } = credits.standingOf(customer);
  return {
    ...row,
    fullName: `${row.firstName} ${row.lastName}`.trim(),
    remDebit: balance,
    remDebitStr: amountText(balance),
    remCreditStr: amountText(used),
  };
}

export const customerRoutes: Area = ({ area, use }) => {
  const { orders, credits } = use(createBooks);
  const shop = area('shop');
  const buz = area('buz');

  // The type comes as a number from a body and as text from a path; Number accepts both. A missing
  // one becomes NaN, which equals nothing, so no customer is found.
  const customersOf = (seller: Business, legalType: unknown) =>
    orders.customersOf(seller).filter((one) => one.legalType === Number(legalType));

  shop.post('buyer/lov/search', async (c) => {
    const { legalType, searchText, ...page } = await readBody<
      ListRequest & { legalType: number; searchText: string }
    >(c);
    // Each word must occur somewhere in the joined fields, in any order: "reza 0912" finds a
    // customer with reza in the name and 0912 in the mobile number.
    const words = searchFormOf(searchText ?? '').split(/\s+/);
    const found = customersOf(businessOf(c), legalType).filter((one) => {
      const { firstName, lastName, shopName, mobileNumber, detailCode } = one;
      const text = searchFormOf([firstName, lastName, shopName, mobileNumber, detailCode].join(' '));
      return words.every((word) => text.includes(word));
    });
    // The page is cut before the rows are built, so credit standings are worked out only for the
    // customers shown.
    const { list, ...rest } = listPageOf(found, page);
    return ok({ list: list.map((one) => customerRowOf(credits, one)), ...rest });
  });
  shop.get('buyer/lov/:legalType', (c) => {
    // Unlike the search, this answers with all matches at once, without paging.
    const found = customersOf(businessOf(c), c.req.param('legalType'));
    return ok({ list: found.map((one) => customerRowOf(credits, one)) });
  });

  area('root').get('shopGrade/list', () => ok({ list: GRADES }));
  buz.get('ownerSource', () => ok(SUPPLIERS));
  buz.get('ownerSource/buyerSelectable', () => ok(SUPPLIERS));
};
