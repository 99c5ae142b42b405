/** The customers of a seller, and what a new sale chooses from. */
import { normalizeMobile } from '../../src/core/digits';
import { type ListRequest, listPageOf } from '../../src/fixtures/gridRequest';
import { amountText } from '../../src/fixtures/saleInvoice';
import type { Area } from '../context';
import { STORES, searchFormOf } from '../orders/catalog';
import { type Customer, newCustomer, SUPPLIERS } from '../orders/customers';
import { sum } from '../orders/figures';
import { standingOf } from '../orders/payments';
import { createOrders, type Orders } from '../orders/state';
import { ok } from '../replies';
import { readBody } from '../requests';
import { businessOf, no, requireRole, textOf } from './access';
import { GRADE } from './rows';

const CREDIT_LIMIT = 500_000_000;

/** How a customer stands with the seller, from the payments of their orders. */
export function creditOf(orders: Orders, customer: Customer) {
  const used = sum(orders.ofCustomer(customer), (order) => standingOf(order).deferred);
  return { limit: CREDIT_LIMIT, used, remaining: CREDIT_LIMIT - used, balance: customer.creditBalance };
}

function customerRowOf(orders: Orders, customer: Customer) {
  const { store, business, creditBalance, ...row } = customer;
  return {
    ...row,
    fullName: `${row.firstName} ${row.lastName}`.trim(),
    remDebit: creditBalance,
    remDebitStr: amountText(creditBalance),
    remCreditStr: amountText(creditOf(orders, customer).used),
  };
}

export const customerRoutes: Area = ({ area, use }) => {
  const orders = use(createOrders);
  const shop = area('shop');
  const buz = area('buz');

  const customersOf = ({ shopId }: { shopId: string }, legalType: unknown) =>
    orders.customers.filter(
      (one) => one.store.sellerShopId === shopId && one.legalType === Number(legalType),
    );

  shop.post('buyer/lov/search', async (c) => {
    const { legalType, searchText, ...page } = await readBody<
      ListRequest & { legalType: number; searchText: string }
    >(c);
    const words = searchFormOf(searchText ?? '').split(/\s+/);
    const found = customersOf(businessOf(c), legalType).filter((one) => {
      const { firstName, lastName, shopName, mobileNumber, detailCode } = one;
      const text = searchFormOf([firstName, lastName, shopName, mobileNumber, detailCode].join(' '));
      return words.every((word) => text.includes(word));
    });
    const { list, ...rest } = listPageOf(found, page);
    return ok({ list: list.map((one) => customerRowOf(orders, one)), ...rest });
  });
  shop.get('buyer/lov/:legalType', (c) => {
    const found = customersOf(businessOf(c), c.req.param('legalType'));
    return ok({ list: found.map((one) => customerRowOf(orders, one)) });
  });
  shop.post('buyer', async (c) => {
    requireRole(c, 'CustomerDefinition');
    const body = await readBody(c);
    const store = STORES.find(({ sellerShopId }) => sellerShopId === businessOf(c).shopId);
    const mobileNumber = normalizeMobile(textOf(body.mobileNumber));
    if (!store || !mobileNumber) throw no('شماره موبایل درست نیست.');
    const own = orders.customers.filter((one) => one.store === store);
    if (own.some((one) => one.mobileNumber === mobileNumber)) {
      throw no('مشتری دیگری با این شماره موبایل ثبت شده است.');
    }
    if (!textOf(body.shopName) || !textOf(body.cityId)) throw no('نام و شهر مشتری الزامی است.');
    const customer = newCustomer(store, own.length + 1, {
      mobileNumber,
      shopName: textOf(body.shopName),
      firstName: textOf(body.firstName),
      lastName: textOf(body.lastName),
      legalType: body.legalType === 2 ? 2 : 1,
      tell: textOf(body.tell),
      address: textOf(body.address),
    });
    orders.customers.push(customer);
    return ok({ shopNetworkId: customer.shopNetworkId, warehouseId: customer.warehouseId });
  });

  area('root').get('shopGrade/list', () => ok({ list: [GRADE] }));
  buz.get('ownerSource', () => ok(SUPPLIERS));
  buz.get('ownerSource/buyerSelectable', () => ok(SUPPLIERS));
};
