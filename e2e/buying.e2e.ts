import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { BasketLine, BasketRow } from '../src/features/buying/baskets/records';
import { orderCategoryFor } from '../src/features/orders/kinds';
import { ORDER_STATE } from '../src/features/orders/orderState';
import { CAMPAIGN, CATALOG_ITEMS, STORE } from '../src/fixtures/buying';
import { type Ask, appUnderTest, BUYER } from './harness';

const app = appUnderTest();
const [PUMP, , FILTER, PAD] = CATALOG_ITEMS;
if (!PUMP || !FILTER || !PAD) throw new Error('The fixtures lack items.');
const MS_UNTIL_WRITTEN = 1500;
const SLOW_MS = 2500;

// The buyer's baskets as the service holds them.

let ask: Ask;
async function baskets() {
  const query = new URLSearchParams({
    orderStateId: ORDER_STATE.draft,
    category: orderCategoryFor('goods'),
  });
  return (await ask<{ list: BasketRow[] }>(`sal/order/orderHeaderSummery?${query}`)).list;
}
async function quantities(orderHeaderId: string) {
  const { list } = await ask<{ list: BasketLine[] }>(`sal/order/orderHeaderListSummery/${orderHeaderId}`);
  return Object.fromEntries(list.map(({ msbiId, qty }) => [msbiId, qty]));
}
/** The one basket that was not there before. */
async function newBasket(before: BasketRow[]) {
  const known = before.map(({ orderHeaderId }) => orderHeaderId);
  const made = (await baskets()).filter(({ orderHeaderId }) => !known.includes(orderHeaderId));
  assert.equal(made.length, 1, 'one basket was made');
  return made[0]?.orderHeaderId ?? '';
}

beforeEach(async () => {
  ask = await app.askAs(BUYER);
  await app.signIn(BUYER);
});

async function openStore() {
  await app.tap('btn-catalog-seller');
  await app.tap('catalog-seller-list-search');
  await app.tap(`catalog-seller-list-option-${STORE.ownerNetworkId}`);
}
async function openBasket(orderHeaderId: string) {
  await app.tap('tab-basket');
  await app.tap('basket-view-draft');
  await app.tap(`btn-basket-items-${orderHeaderId}`);
  await app.seeScreen('basket-lines');
}

test('a purchase under a campaign, from the gallery to the delivery', async () => {
  const before = await baskets();
  await openStore();
  await app.type('input-catalog-search', PUMP.partNumber);
  await app.closeKeyboard();
  await app.tap(`btn-catalog-row-add-${PUMP.itemId}`);
  await app.tap(`add-to-basket-option-campaign-${CAMPAIGN.salesCampaignId}`);
  await app.tap('btn-add-to-basket-save');
  await app.page.getByTestId('sheet-add-to-basket').waitFor({ state: 'detached' });
  const id = await newBasket(before);

  // The service takes the item, but its answer is lost: the app finds the item in the basket.
  await openBasket(id);
  await app.type('input-basket-search-add', PAD.partNumber);
  await app.page.route('**/order/selectedItems/add', async (route) => {
    await route.fetch();
    await route.abort('connectionreset');
    await app.page.unroute('**/order/selectedItems/add');
  });
  await app.tap(`btn-basket-search-add-${PAD.itemId}`);
  await app.seeScreen(`basket-search-qty-${PAD.itemId}`);

  // The filter comes in packs of ten.
  await app.type('input-basket-search-add', FILTER.partNumber);
  await app.tap(`btn-basket-search-add-${FILTER.itemId}`);
  const filterQty = `basket-search-qty-${FILTER.itemId}-input`;
  const showsTwenty = () =>
    app.page.waitForFunction(
      (testID) => document.querySelector<HTMLInputElement>(`[data-testid="${testID}"]`)?.value === '۲۰',
      filterQty,
    );
  const leaveField = () => app.page.keyboard.press('Enter');
  await app.type(filterQty, '13');
  await leaveField();
  // Shown at once, and stored a little later: the refusal is meant for the next quantity.
  while ((await quantities(id))[FILTER.marketSourceBaseItemId] !== 20) await app.page.waitForTimeout(50);
  await showsTwenty();
  await app.control('rules', { path: '*/order/orderDetail', status: 400, description: 'موجودی کافی نیست.' });
  await app.type(filterQty, '30');
  await app.see('موجودی کافی نیست.');
  await leaveField();
  await showsTwenty();

  await app.type('input-basket-search-add', '');
  await app.closeKeyboard();
  await app.tap('basket-campaign-card');
  await app.type('input-basket-voucher-code', 'autumn-10');
  await app.tap('btn-basket-voucher-redeem');
  await app.seeScreen('btn-basket-voucher-remove');
  await app.tap('sheet-basket-campaign-close');

  await app.tap('btn-basket-send');
  await app.tap('basket-send-warehouse-search');
  await app.tap('basket-send-warehouse-option-dev-wh-1');
  await app.tap('btn-basket-send-confirm');
  const card = app.page.getByTestId(`tracking-${id}`);
  await card.getByText('درخواست خرید', { exact: true }).waitFor();
  assert.deepEqual(await quantities(id), {
    [PUMP.marketSourceBaseItemId]: 12,
    [FILTER.marketSourceBaseItemId]: 20,
    [PAD.marketSourceBaseItemId]: 1,
  });
  assert.deepEqual(await baskets(), before);

  const sellerMovesTo = async (state: string, label: string) => {
    await app.control('orders', { orderHeaderId: id, stateId: state });
    await app.tap('tab-more');
    await app.tap('tab-basket');
    await app.tap('basket-view-tracking');
    await card.getByText(label, { exact: true }).waitFor();
  };
  await sellerMovesTo(ORDER_STATE.proformaReceived, 'پیش فاکتور دریافت شده');
  await sellerMovesTo(ORDER_STATE.financialReview, 'بررسی مالی');
  await app.tap(`tracking-pay-${id}`);
  await app.tap('btn-payment-notice-confirm');
  await card.getByText('در انتظار تایید مالی فروشنده').waitFor();
  await sellerMovesTo(ORDER_STATE.invoice, 'فاکتور');
  await sellerMovesTo(ORDER_STATE.goodsReceived, 'کالا دریافت شده');
});

test('the answer to another search is shown from its top', async () => {
  await openStore();
  const first = app.page.getByTestId(`catalog-row-${PUMP.itemId}`);
  await first.waitFor();
  const place = await first.boundingBox();
  await app.type('input-catalog-search', FILTER.partNumber);
  await first.waitFor({ state: 'detached' });
  await app.seeScreen(`catalog-row-${FILTER.itemId}`);
  await app.type('input-catalog-search', '');
  await app.closeKeyboard();
  await first.waitFor();
  await app.page.waitForTimeout(300);
  assert.deepEqual(await first.boundingBox(), place);
});

test('the quantity typed last is kept, whatever is on its way when the basket is left', async () => {
  const { orderHeaderId } = (await app.control('baskets', { mobileNumber: BUYER, lines: 3 })) as BasketRow;
  // The drafts may have been read already.
  await app.open();
  const [line] = (await ask<{ list: BasketLine[] }>(`sal/order/orderHeaderListSummery/${orderHeaderId}`))
    .list;
  assert.ok(line?.msbiId);
  const input = `line-qty-${line.orderDetailId}-input`;
  const leave = async () => {
    await app.tap('btn-back');
    await app.seeScreen('screen-basket');
    await app.page.waitForTimeout(MS_UNTIL_WRITTEN);
  };
  await openBasket(orderHeaderId);
  await app.type(input, '400');
  await leave();
  assert.equal((await quantities(orderHeaderId))[line.msbiId], 400);

  await openBasket(orderHeaderId);
  await app.control('rules', { path: '*/order/orderDetail', delayMs: SLOW_MS });
  await app.type(input, '800');
  await app.page.waitForTimeout(MS_UNTIL_WRITTEN);
  for (const key of ['Backspace', 'Backspace', 'Backspace', '4', '0', '0'])
    await app.page.keyboard.press(key);
  await leave();
  await app.page.waitForTimeout(SLOW_MS);
  assert.equal((await quantities(orderHeaderId))[line.msbiId], 400);
});

test('the way from a basket to the gallery and back opens no second set of tabs', async () => {
  const [basket] = await baskets();
  await openBasket(basket?.orderHeaderId ?? '');
  for (const way of ['btn-basket-from-gallery', 'btn-catalog-back-to-basket', 'btn-basket-from-gallery']) {
    await app.tap(way);
  }
  await app.seeScreen('btn-catalog-back-to-basket');
  assert.equal(await app.page.getByTestId('tab-basket').count(), 1);
  assert.equal(await app.page.getByTestId('screen-basket-detail').count(), 0);
});

test('a basket made from a ready list is shown among the drafts, though requests wait for the buyer', async () => {
  const before = await baskets();
  await openBasket(before[0]?.orderHeaderId ?? '');
  await app.tap('btn-basket-from-list');
  const build = app.page.getByTestId('sheet-basket-from-list').getByTestId('btn-basket-from-list');
  await build.click();
  await app.see('یک لیست انتخاب کنید.');
  await app.tap('basket-from-list-choice-search');
  await app.tap('basket-from-list-choice-option-dev-list-1');
  await build.click();
  await app.see('سبد خرید از لیست ساخته شد.');
  await app.seeScreen(`basket-${await newBasket(before)}`);
});

test('a small phone has room for the requests: what stands above them scrolls away', async () => {
  await app.page.setViewportSize({ width: 360, height: 640 });
  await app.tap('tab-basket');
  await app.tap('basket-view-tracking');
  await app.seeScreen('btn-tracking-filter');
  const { height = 0 } = (await app.page.getByTestId('tracking-list').boundingBox()) ?? {};
  assert.ok(height > 400, `the list is ${height} high`);
});

test('a double tap adds an item once', async () => {
  const before = await baskets();
  const plain = before.find(({ isCampaignBasket }) => !isCampaignBasket);
  assert.ok(plain);
  const { orderHeaderId, storeId } = plain;
  await app.open(`/seller-catalog?seller=${storeId}&basket=${orderHeaderId}&basketTitle=x`);
  const add = app.page.getByTestId(`btn-catalog-row-add-${FILTER.itemId}`);
  await add.click({ trial: true });
  const { x = 0, y = 0, width = 0, height = 0 } = (await add.boundingBox()) ?? {};
  for (const pause of [150, 0]) {
    await app.page.mouse.click(x + width / 2, y + height / 2);
    await app.page.waitForTimeout(pause);
  }
  await app.seeScreen(`catalog-basket-qty-${FILTER.itemId}`);
  await app.page.waitForTimeout(MS_UNTIL_WRITTEN);
  assert.equal((await quantities(orderHeaderId))[FILTER.marketSourceBaseItemId], 10);
  assert.equal(await app.page.getByTestId('sheet-product-info').count(), 0);
});

test('a double tap on a button writes once', async () => {
  const before = await baskets();
  await app.tap('tab-basket');
  await app.tap('btn-basket-add');
  await app.tap('basket-add-store-search');
  await app.tap(`basket-add-store-option-${STORE.ownerNetworkId}`);
  await app.page.getByTestId('btn-basket-add-save').dblclick();
  await app.page.getByTestId('sheet-basket-add').waitFor({ state: 'detached' });
  await app.page.waitForLoadState('networkidle');
  await newBasket(before);
});

test('a basket whose sending was answered too late is sent, and says so', async () => {
  const { orderHeaderId } = (await app.control('baskets', { mobileNumber: BUYER, lines: 2 })) as BasketRow;
  // The drafts may have been read already.
  await app.open();
  await app.tap('tab-basket');
  await app.tap('basket-view-draft');
  await app.control('rules', { path: '*/order/orderStateChange', lose: true });
  await app.tap(`btn-basket-send-${orderHeaderId}`);
  await app.tap('basket-send-warehouse-search');
  await app.tap('basket-send-warehouse-option-dev-wh-1');
  await app.tap('btn-basket-send-confirm');
  await app.seeScreen(`tracking-${orderHeaderId}`);
  assert.equal(await app.page.getByText(/ارتباط|اتصال|اینترنت/).count(), 0);
});

test('a new basket that could not be filled is filled by the next try', async () => {
  const before = await baskets();
  await openStore();
  await app.tap(`btn-catalog-row-add-${PUMP.itemId}`);
  await app.tap('add-to-basket-option-new');
  await app.control('rules', { path: '*/order/selectedItems/add', status: 500 });
  await app.tap('btn-add-to-basket-save');
  await app.seeScreen('add-to-basket-error');
  await app.tap('btn-add-to-basket-save');
  await app.page.getByTestId('sheet-add-to-basket').waitFor({ state: 'detached' });
  assert.deepEqual(await quantities(await newBasket(before)), { [PUMP.marketSourceBaseItemId]: 12 });
});
