import { test } from 'node:test';
import { idOf, shopIdOf } from '../service/accounts';
import { pastSaleIdOf } from '../service/books/history';
import { seededOrderId } from '../service/books/seed';
import { ORDER_STATE } from '../src/features/orders/orderState';
import { appUnderTest, SELLER } from './harness';

const app = appUnderTest();
/** What a buyer sent to the seller. */
const ORDER = seededOrderId({ shopId: shopIdOf(1) }, 6);
/** The first and the last of what the seller bought itself. */
const LATEST = seededOrderId({ shopId: shopIdOf(2) }, 1);
const OLDEST = pastSaleIdOf({ shopNetworkId: idOf(4, 100_002) }, 25);

test('an invoiced order is found by its number, read part by part, and left for the list', async () => {
  await app.control('orders', { orderHeaderId: ORDER, stateId: ORDER_STATE.invoice });
  await app.signIn(SELLER);
  await app.tap('tab-orders');
  await app.tap('orders-range-last30');
  await app.type('input-orders-search', 'in-۱۰۰۶');
  await app.closeKeyboard();
  await app.tap('orders-status-فاکتور');
  await app.tap(`order-${ORDER}`);
  await app.seeScreen('btn-order-print-invoice');
  await app.tap('order-tabs-attribution');
  await app.see('رضا کریمی');
  await app.control('rules', { path: '*/order/stateHistory/*', status: 500, description: 'تاریخچه نیامد.' });
  await app.tap('order-tabs-history');
  await app.see('تاریخچه نیامد.');
  await app.tap('btn-retry');
  await app.seeScreen('order-history');
  await app.tap('btn-back');
  await app.seeScreen(`order-${ORDER}`);
});

test('a page that fails is read after a tap, and the list goes on to its end', async () => {
  await app.signIn(SELLER);
  await app.tap('tab-orders');
  await app.tap('orders-kind-purchase');
  await app.tap('orders-range-last12m');
  await app.seeScreen(`order-${LATEST}`);
  await app.control('rules', { path: '*/order/orderStateSellerList', status: 503 });
  const toEnd = () =>
    app.page.getByTestId('orders-list').evaluate(async (list) => {
      const scroller = [list, ...list.querySelectorAll('*')].find(
        ({ scrollHeight, clientHeight }) => clientHeight > 0 && scrollHeight > clientHeight + 500,
      );
      for (let step = 0; step < 20; step++) {
        scroller?.scrollBy(0, 600);
        await new Promise((resolve) => setTimeout(resolve, 30));
      }
    });
  await toEnd();
  await app.tap('btn-list-retry');
  await app.page.getByTestId('btn-list-retry').waitFor({ state: 'detached' });
  await toEnd();
  await app.see('پایان فهرست');
  // The list keeps its place while a request lies over it.
  await app.tap(`order-${OLDEST}`);
  await app.seeScreen('card-order-summary');
  await app.tap('btn-back');
  await app.seeScreen(`order-${OLDEST}`);
});
