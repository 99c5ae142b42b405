import assert from 'node:assert/strict';
import { test } from 'node:test';
import { WAREHOUSES } from '../service/books/warehouses';
import {
  type RequisitionDetail,
  type RequisitionHeader,
  STATE_COLLECTION,
} from '../src/features/warehouse/requisitions/records';
import { onEachDevice, SELLER } from './harness';

onEachDevice((app) => {
  const keys = (text: string) => app.page.keyboard.type(text, { delay: 50 });
  /** No finger is faster than the app selects what stands there. */
  const whenSelected = () =>
    app.page.waitForFunction(`document.activeElement.selectionEnd > document.activeElement.selectionStart`);
  const shownIn = (testID: string) => app.page.getByTestId(testID).inputValue();
  const answerTo = (method: string, path: string) =>
    app.page.waitForResponse((reply) => reply.request().method() === method && reply.url().endsWith(path));

  test('a count is stored by the tick, corrected by a tap, and typed while the last one is written', async () => {
    const ask = await app.askAs(SELLER);
    const { list } = await ask<{ list: RequisitionHeader[] }>(
      `inv/sellerRequisition?rStateId=${STATE_COLLECTION}`,
    );
    const id = list.find((row) => row.fromWarehouseId === WAREHOUSES[1].warehouseId)?.requisitionHeaderId;
    const readLine = async () =>
      (await ask<{ list: RequisitionDetail[] }>(`inv/requisitionDetail/${id}`)).list[0];
    const card = `collection-item-${(await readLine())?.requisitionDetailId}`;
    async function storedBy(testID: string) {
      await Promise.all([answerTo('PUT', 'requisitionDetail'), app.tap(testID)]);
      return (await readLine())?.qty;
    }
    await app.signIn(SELLER);
    await app.seeScreen('app-bottom-bar');
    await app.open(`/warehouse/ready-for-collection/${id}`);

    await app.type(`${card}-qty`, '2');
    assert.equal(await storedBy(`${card}-pick`), 2);
    await app.tap(`${card}-qty`);
    await whenSelected();
    await keys('4');
    assert.equal(await storedBy(`${card}-pick`), 4);

    await app.control('rules', { path: '*/inv/requisitionDetail', method: 'PUT', delayMs: 1_500 });
    const written = answerTo('PUT', 'requisitionDetail');
    await app.tap(`${card}-qty-minus`);
    await app.tap(`${card}-qty`);
    await app.page.getByTestId(`${card}-qty-plus`).and(app.page.locator('[aria-disabled=true]')).waitFor();
    await keys('05');
    assert.equal(await shownIn(`${card}-qty`), '۰۵');
    await written;
    assert.equal(await storedBy(`${card}-pick`), 5);
  });

  test('a price is stored when the totals are tapped, and cash takes its suggestion when its box is chosen', async () => {
    await app.signIn(SELLER);
    await app.seeScreen('app-bottom-bar');
    await app.open('/create-invoice');
    await app.page.getByText('ناصر قاسمی').first().click();
    const price =
      (await app.page
        .getByTestId(/^line-price-/)
        .first()
        .getAttribute('data-testid')) ?? '';
    await app.type(price, '900000');
    await Promise.all([answerTo('PUT', 'orderDetail'), app.tap('sale-invoice-totals')]);
    await app.seeScreen('sale-invoice-payable');
    assert.equal(await shownIn(price), '۹۰۰٬۰۰۰');

    await app.tap('btn-sale-proforma');
    await app.tap('btn-proforma-issue');
    await app.tap('btn-sale-payment');
    await app.tap('select-payment-term');
    await app.page.getByText('نقدی', { exact: true }).last().click();
    await app.tap('input-cash-amount');
    // A scroll takes it too; whoever types on means another amount.
    await app.page.mouse.move(195, 120);
    await app.page.mouse.wheel(0, 20);
    await whenSelected();
    await keys('5000');
    assert.equal(await shownIn('input-cash-amount'), '5000');
    await app.type('input-cash-amount', '');
    await app.tap('select-cash-box');
    await app.page
      .getByTestId(/^select-cash-box-picker-option-/)
      .first()
      .click();
    await app.tap('cash-box-save');
    await app.seeScreen('cash-box-discard');
  });
});
