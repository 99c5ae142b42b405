import assert from 'node:assert/strict';
import { test } from 'node:test';
import { WAREHOUSES } from '../service/books/warehouses';
import { FISCAL_YEAR } from '../service/business/routes';
import {
  type RequisitionDetail,
  type RequisitionHeader,
  STATE_COLLECTION,
  STATE_SHIPPING,
} from '../src/features/warehouse/requisitions/records';
import { type Ask, appUnderTest, SELLER, WAREHOUSEMAN } from './harness';

const app = appUnderTest();
const [CENTRAL, SHOP] = WAREHOUSES;
/** The browser shows none. */
const hasKeyboard = process.env.E2E_DEVICE !== 'browser';

type List<Row> = { list: Row[] };
const stageOf = async (ask: Ask, state: string) =>
  (await ask<List<RequisitionHeader>>(`inv/sellerRequisition?rStateId=${state}`)).list;
const linesOf = async (ask: Ask, id = '') =>
  (await ask<List<RequisitionDetail>>(`inv/requisitionDetail/${id}`)).list;

/** The work is done, but its answer never arrives. */
const loseNext = (path: string) => app.control('rules', { path: `*/inv/${path}`, lose: true });

async function pickAll(lines: readonly RequisitionDetail[]) {
  for (const { requisitionDetailId } of lines) await app.tap(`collection-item-${requisitionDetailId}-pick`);
}

async function giveBill(id: string | undefined, bill: string) {
  await app.open(`/warehouse/bill-of-lading/${id}`);
  await app.tap('btn-shipping-transport');
  await app.tap('sheet-transport-submit');
  await app.see('شماره بارنامه را وارد کنید');
  await app.type('sheet-transport-bill', bill);
  await loseNext('requisition');
  await app.tap('sheet-transport-submit');
  await app.page.getByTestId('sheet-transport').waitFor({ state: 'detached' });
}

test('a requisition is collected over a bad line, as far as there is stock, and gets its bill of lading', async () => {
  const ask = await app.askAs(SELLER);
  const requisition = (await stageOf(ask, STATE_COLLECTION)).find(
    ({ fromWarehouseId }) => fromWarehouseId === SHOP.warehouseId,
  );
  const id = requisition?.requisitionHeaderId;
  const lines = await linesOf(ask, id);
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open(`/warehouse/ready-for-collection/${id}`);

  // Eight were asked for, and three found; the rest of the stock is being counted.
  const qty = `collection-item-${lines[0]?.requisitionDetailId}-qty`;
  await app.type(qty, '۸');
  await pickAll(lines);
  await app.see('موجودی آزاد کافی نیست؛ تعداد به ۶ محدود شد.');
  assert.equal(await app.page.getByTestId(qty).inputValue(), '۶');

  // The ticks survive a restart.
  await app.open(`/warehouse/ready-for-collection/${id}`);
  await loseNext('requisition/stateChange');
  await app.tap('btn-collection-accept');
  await app.tap('sheet-collection-accept-confirm');
  await app.page.getByTestId('sheet-collection-accept').waitFor({ state: 'detached' });
  const shipping = (await stageOf(ask, STATE_SHIPPING)).find((row) => row.requisitionHeaderId === id);
  assert.equal(shipping?.rdSumQty, 6);

  await giveBill(id, '۷۷۰۱');
  await app.page.getByTestId('shipping-summary').getByText('۷۷۰۱').waitFor();
});

test('a transfer goes from its draft to the shelves of the other warehouse, counted by who works there', async () => {
  const ask = await app.askAs(SELLER);
  type Stock = { ownerMarketSourceBaseItemId: string; partNumber: string; invQty: number };
  const stockOf = async ({ warehouseId }: { warehouseId: string }) => {
    const asked = { warehouseId, fiscalYearId: FISCAL_YEAR.fiscalYearId, withoutSource: true };
    const { list } = await ask<List<Stock>>('inv/warehouse/repinv', asked);
    return list[0];
  };
  const before = { central: await stockOf(CENTRAL), shop: await stockOf(SHOP) };
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/warehouse/transfer/new');
  for (const [field, { warehouseName }] of [
    ['select-transfer-sender', CENTRAL],
    ['select-transfer-receiver', SHOP],
  ] as const) {
    await app.tap(field);
    await app.page.getByText(warehouseName, { exact: true }).last().click();
  }
  await app.tap('btn-transfer-new-submit');
  await app.seeScreen('transfer-items-empty');

  // Added once, though the first answer is lost.
  await app.tap('btn-transfer-add-item');
  await app.tap('select-transfer-item');
  await app.page
    .getByText(before.central?.partNumber ?? '')
    .last()
    .click();
  await app.type('input-transfer-item-qty', '۹۹۹۹');
  await app.tap('btn-transfer-add-item-submit');
  await app.see('تعداد انتقال بیشتر از موجودی در دست است.');
  await app.type('input-transfer-item-qty', '۵');
  await loseNext('transferbetweenwarehousesdetails');
  await app.tap('btn-transfer-add-item-submit');
  await app.see('کالا به حواله افزوده شد.');
  await app.tap('btn-transfer-add-item-close');
  const qty = app.page.getByTestId(`transfer-item-${before.central?.ownerMarketSourceBaseItemId}-qty`);
  assert.equal(await qty.inputValue(), '۵');
  await app.tap('btn-transfer-finalize');
  await app.tap('sheet-transfer-confirm-confirm');
  await app.see('حواله صادر شد.');

  await app.open('/warehouse/transfers-in-progress');
  await app.page
    .getByTestId(/^in-progress-.*-more$/)
    .first()
    .click();
  await app.tap('sheet-in-progress-actions-collect');
  await app.tap('sheet-in-progress-collect-confirm');
  await app.see(/به جمع‌آوری رفت/);
  const [{ requisitionHeaderId: id } = { requisitionHeaderId: '' }] = await stageOf(ask, STATE_COLLECTION);
  await app.open(`/warehouse/ready-for-collection/${id}`);
  await pickAll(await linesOf(ask, id));
  await app.tap('btn-collection-accept');
  await app.tap('sheet-collection-accept-confirm');
  await app.see(/تائید شد/);
  await giveBill(id, '۸۸۰۲');

  const shop = await app.another();
  await shop.signIn(WAREHOUSEMAN);
  await shop.seeScreen('app-bottom-bar');
  await shop.open('/warehouse/receipt-registration');
  await shop.type('input-receipt-bill', '۸۸۰۲');
  await shop.tap('btn-receipt-bill-search');
  await shop.tap('btn-receipt-temporary');
  await loseNext('requisition/stateChange');
  await shop.tap('sheet-receipt-temporary-confirm');
  await shop.page.getByTestId('sheet-receipt-temporary').waitFor({ state: 'detached' });
  await shop.tap('receipt-tabs-permanent');
  await shop.page
    .getByTestId(/^permanent-/)
    .filter({ hasText: '۸۸۰۲' })
    .last()
    .click();
  // One is missing; whoever registers the receipt at once loses nothing of the count.
  await shop.page.getByTestId(/^permanent-item-.*-qty$/).fill('۴');
  await shop.tap('btn-permanent-receipt');
  await shop.tap('sheet-permanent-receipt-submit');
  await shop.see('رسید دائم ثبت شد.');

  const after = { central: await stockOf(CENTRAL), shop: await stockOf(SHOP) };
  assert.equal(after.central?.invQty, (before.central?.invQty ?? 0) - 5);
  assert.equal(after.shop?.invQty, (before.shop?.invQty ?? 0) + 4);
  await app.open('/warehouse/discrepancy');
  await app.see('۷ مغایرت در انتظار بررسی');
});

test('a list opened from the menu has nothing below it that an earlier visit has left', async () => {
  await app.signIn(SELLER);
  await app.tap('tab-more');
  await app.tap('more-group-header-warehouse');
  await app.tap('more-item-readyForCollection');
  await app.page
    .getByTestId(/^collection-[0-9a-f-]{36}$/)
    .first()
    .click();
  await app.seeScreen('collection-detail-header');
  await app.tap('tab-home');
  await app.tap('tab-more');
  await app.tap('more-item-readyForCollection');
  await app.seeScreen('collection-header');
  await app.page.getByTestId('collection-detail-header').waitFor({ state: 'detached' });
});

test('who counts sees the whole line, and the next step again afterwards', {
  skip: !hasKeyboard,
}, async () => {
  const ask = await app.askAs(SELLER);
  const requisition = (await stageOf(ask, STATE_COLLECTION)).find(
    ({ fromWarehouseId }) => fromWarehouseId === SHOP.warehouseId,
  );
  const [line] = await linesOf(ask, requisition?.requisitionHeaderId);
  const card = `collection-item-${line?.requisitionDetailId}`;
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open(`/warehouse/ready-for-collection/${requisition?.requisitionHeaderId}`);
  await app.tap(`${card}-qty`);
  await app.page.waitForFunction((testID) => {
    const view = document.querySelector(`[data-testid="${testID}"]`);
    if (!view || !document.querySelector('#keyboard:not([hidden])')) return false;
    const { left, top, width, bottom } = view.getBoundingClientRect();
    return [top + 2, bottom - 2].every((y) => view.contains(document.elementFromPoint(left + width / 2, y)));
  }, card);
  await app.closeKeyboard();
  await app.tap('btn-collection-return');
  await app.seeScreen('sheet-collection-return');
});
