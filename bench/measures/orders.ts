import type { Page } from 'playwright-core';
import { SELLER } from '../../service/accounts';
import type { OrderListBody } from '../../src/features/orders/list/request';
import type { OrderItems, OrderStateRow } from '../../src/features/orders/records';
import { type Bench, byId, type Measure, reply, scrollTo, signIn, withPage } from '../measure';

const ORDERS = 1000;
const ITEMS = 2000;
const MOST_ALIVE = 60;

const ROWS: OrderStateRow[] = Array.from({ length: ORDERS }, (_, i) => ({
  orderHeaderId: `long-${i + 1}`,
  poNoStr: `SO-${i + 1}.`,
  sellerBusinessName: 'فروشگاه بهار',
  netAmount: 1_000_000 * i,
}));
const ORDER_ITEMS: OrderItems = {
  list: Array.from({ length: ITEMS }, (_, i) => ({
    orderDetailId: `d-${i + 1}`,
    rowNumber: i + 1,
    itemName: `کالای شماره i${i + 1}.`,
    price: 1000 * i,
  })),
  meta: [
    { field: 'itemName', headerName: 'شرح کالا' },
    { field: 'price', headerName: 'فی' },
  ],
};

async function serveLongLists(page: Page): Promise<void> {
  await page.route('**/order/orderStateSellerList*', (route) => {
    const { startRow, endRow } = (route.request().postDataJSON() as OrderListBody).agGridRequest;
    return reply(route, { list: ROWS.slice(startRow, endRow), totalRecords: ORDERS });
  });
  await page.route('**/order/orderConfirmdListDetail/*', (route) => reply(route, ORDER_ITEMS));
}

export const measureOrders = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await serveLongLists(page);
    await page.goto(`${bench.app}/orders`);
    await byId(page, 'order-long-1').waitFor();
    const orders = await scrollTo(page, 'orders-list', '[data-testid^="order-long-"]', 'SO-1000.');

    await page.goto(`${bench.app}/orders/long-1`);
    await byId(page, 'order-tabs-items').click();
    await byId(page, 'order-item').waitFor();
    const items = await scrollTo(page, 'order-parts', '[data-testid="order-item"]', `i۲۰۰۰.`);
    return [
      {
        name: `cards alive at most, ${ORDERS} orders scrolled end to end`,
        value: orders,
        unit: '',
        limit: MOST_ALIVE,
      },
      {
        name: `items alive at most, order of ${ITEMS} scrolled end to end`,
        value: items,
        unit: '',
        limit: MOST_ALIVE,
      },
    ];
  });
