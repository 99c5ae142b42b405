import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { BasketLine } from '../src/features/buying/baskets/records';
import { choosePhoto } from './attach';
import { appUnderTest, BUYER, SELLER } from './harness';

const app = appUnderTest();

async function openAssistant(mobile: string) {
  await app.control('assistant', { pace: { wordMs: 15, eventMs: 50 } });
  await app.signIn(mobile);
  await app.seeScreen('app-bottom-bar');
  await app.open('/assistant');
  await app.seeScreen('assistant-welcome');
}

async function ask(text: string) {
  await app.type('input-assistant-question', text);
  await app.tap('btn-assistant-send');
}

/** A part of a card, whichever message it came with. */
const inCard = (card: string, part: string) =>
  app.page.locator(`[data-testid^="assistant-${card}-"][data-testid$="-${part}"]`).last();

test('an answer is stopped, fails, is asked for again and outlives a reload', async () => {
  await openAssistant(SELLER);
  await ask('۴۰۰ تکه');
  await app.see(/تکهٔ.۵/);
  await app.tap('btn-assistant-stop');
  await app.seeScreen('btn-assistant-send');
  const stopped = await app.page.getByText(/تکهٔ.۵/).first().textContent();
  assert.doesNotMatch(stopped ?? '', /تکهٔ.۴۰۰/);

  await app.control('rules', { path: '*/chat/messages', status: 500, description: 'سرویس آماده نیست.' });
  await ask('سه فاکتور آخر');
  await app.see('سرویس آماده نیست.');
  // The access token has run out meanwhile.
  await app.control('tokens', { expireAccess: true });
  await app.tap('btn-assistant-retry');
  await app.see('فاکتورهای اخیر');
  assert.equal(await app.page.getByText('سه فاکتور آخر', { exact: true }).count(), 1);

  await app.page.reload();
  await app.see('فاکتورهای اخیر');
});

async function countRequests() {
  const asBuyer = await app.askAs(BUYER);
  return (await asBuyer<{ list: object[] }>('sal/order/orderStateList', {})).list.length;
}

test('a purchase is confirmed once, though its answer is lost', async () => {
  const before = await countRequests();
  await openAssistant(BUYER);
  await ask('۱۰ تا لنت ترمز سفارش بده');
  await app.seeScreen('assistant-pinned-card-confirm');
  await app.control('rules', { path: '*/chat/actions/*/confirm', lose: true });
  await app.tap('assistant-pinned-card-confirm');
  await app.see('درخواست خرید ثبت شد.');
  assert.equal(await countRequests(), before + 1);

  await inCard('confirm', 'order-0').click();
  await app.tap('order-tabs-items');
  await app.see('لنت ترمز جلو');
});

test('a purchase that is on its way at a restart is waited for before it is ordered again', async () => {
  const before = await countRequests();
  await openAssistant(BUYER);
  await ask('۱۰ تا لنت ترمز سفارش بده');
  await app.control('rules', { path: '*/chat/actions/*/confirm', delayMs: 10_000 });
  const sent = app.page.waitForRequest(/actions\/.*\/confirm/);
  await app.tap('assistant-pinned-card-confirm');
  await sent;
  await app.page.reload();
  await ask('۱۰ تا لنت ترمز سفارش بده');
  await app.see(/اول باید معلوم شود/);
  assert.equal(await app.page.getByTestId(/assistant-.*-confirm$/).count(), 0);
  await app.see(/یک بار دیگر ثبت می‌شود/);
  assert.equal(await countRequests(), before + 1);
});

test('goods found by the assistant go into the basket of the buyer', async () => {
  const asBuyer = await app.askAs(BUYER);
  await openAssistant(BUYER);
  await ask('فیلتر هوا داری؟');
  await app.tap('product-add-dev-base-3');
  // The second press of a double tap adds nothing more.
  await app.page.getByTestId('btn-product-add-confirm-dev-base-3').dblclick();
  await app.see(/قلم در سبد/);
  await app.tap('btn-assistant-cart');
  await app.seeScreen('app-bottom-bar');
  const baskets = await asBuyer<{ list: { orderHeaderId: string }[] }>(
    'sal/order/orderHeaderSummery?orderStateId=8ecc3937-670b-4506-9583-34ffe6d70f3e',
  );
  const lines = await Promise.all(
    baskets.list.map(({ orderHeaderId }) =>
      asBuyer<{ list: BasketLine[] }>(`sal/order/orderHeaderListSummery/${orderHeaderId}`),
    ),
  );
  const filters = lines.flatMap(({ list }) => list.filter(({ msbiId }) => msbiId === 'dev-msbi-3'));
  assert.ok(filters.some(({ qty }) => qty === 10));
});

test('a photographed receipt is registered', async () => {
  await app.page.setViewportSize({ width: 360, height: 640 });
  await openAssistant(SELLER);
  await app.tap('btn-assistant-menu');
  await choosePhoto(app, 'btn-assistant-attach');
  await app.tap('btn-receipt-send');
  await app.tap('assistant-reply-بله، ثبت کن');

  const questions = (part: string) => inCard('receipt-questions', part);
  await questions('counterparty').getByText('فروشگاه نگین').click();
  await questions('account')
    .getByText(/بانک آفتاب/)
    .click();
  await questions('submit').click();
  await app.seeScreen('assistant-pinned-card-confirm');
  const pinned = app.page.getByTestId('assistant-pinned-card');
  const amount = await pinned.getByText(/۱۳.۷۵۰.۰۰۰/).boundingBox();
  const button = await app.page.getByTestId('assistant-pinned-card-confirm').boundingBox();
  assert.ok(
    amount && button && amount.y + amount.height <= button.y,
    'the amount is seen before it is confirmed',
  );
  await ask('۳ تکه');
  await app.closeKeyboard();
  await app.see(/تکهٔ.۳/);
  const { height = 0 } = (await app.page.getByTestId('assistant-messages').boundingBox()) ?? {};
  assert.ok(height > 80, `the answer is seen ${height} high beside what waits for a confirmation`);
  await app.tap('assistant-pinned-card-confirm');
  await app.see('رسید دریافت ثبت شد.');
  await inCard('confirm', 'receipt').click();
  await app.see('فروشگاه نگین');
  await app.see(/۱۳.۷۵۰.۰۰۰/);
});

test('why a receipt was refused is seen', async () => {
  const { page } = app;
  await page.setViewportSize({ width: 360, height: 640 });
  await openAssistant(SELLER);
  await app.tap('btn-assistant-menu');
  await choosePhoto(app, 'btn-assistant-attach');
  await app.tap('btn-receipt-send');
  const form = (part: string) => inCard('receipt-prepare', part);
  await form('prepare').click();
  await page.getByText('فروشگاه نگین').click();
  await page.getByText(/بانک آفتاب/).click();
  const refusal = { status: 'failed', message: 'دورهٔ مالی بسته است.' };
  await page.route('**/chat/actions/*/confirm', async (route) => {
    // After a quick answer the list would still go to its end by itself.
    await page.waitForTimeout(1000);
    await route.fulfill({ json: refusal });
  });
  await form('card-confirm').click();
  const reason = await page.getByText(refusal.message).elementHandle();
  await page.waitForFunction((text) => {
    const list = document.querySelector('[data-testid="assistant-messages"]')?.getBoundingClientRect();
    const { top = 0, bottom = 0 } = text?.getBoundingClientRect() ?? {};
    return list && list.top <= top && bottom <= list.bottom;
  }, reason);
});
