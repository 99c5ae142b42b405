import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Locator } from 'playwright-core';
import { shopIdOf } from '../service/accounts';
import { seededOrderId } from '../service/books/seed';
import { appUnderTest, BUYER, MANAGER_IN_SETUP, SELLER } from './harness';

const PAID_ORDER = seededOrderId({ shopId: shopIdOf(1) }, 1);
const BUSINESS = 'فروشگاه نگین';
const app = appUnderTest();

const callsOf = async (path: string) => {
  const { log } = (await app.control('state')) as { log: { path: string }[] };
  return log.filter((call) => call.path.endsWith(path)).length;
};

const OTHER_SCREENS =
  ':is([data-testid^="screen-"], [data-testid^="header-"]):not([data-testid="screen-more"], [inert] *)';

test('every entry of the menu leads to its screen', async () => {
  await app.signIn(SELLER);
  await app.tap('tab-more');
  await app.type('input-more-search', 'مرور حساب ها');
  await app.seeScreen('more-item-accountReview');
  await app.type('input-more-search', '');

  const { page } = app;
  const idsOf = (buttons: Locator) =>
    buttons.evaluateAll((all) => all.map(({ dataset }) => String(dataset.testid)));
  const headers = page.getByTestId(/^more-group-header-/);
  // The whole menu is back a moment after the search is emptied.
  await headers.nth(5).waitFor();
  const groups = await idsOf(headers);
  assert.equal(groups.length, 6);
  let opened = 0;
  for (const group of groups) {
    await app.tap(group);
    const items = page.getByTestId(group.replace('-header', ''));
    await items.waitFor();
    for (const entry of await idsOf(items.getByRole('button'))) {
      await app.tap(entry);
      await page.locator(OTHER_SCREENS).filter({ visible: true }).first().waitFor();
      assert.equal(await page.getByTestId('screen-not-found').count(), 0, entry);
      await app.tap('tab-more');
      await app.seeScreen('screen-more');
      opened += 1;
    }
  }
  assert.equal(opened, 40);
});

test('a forced update leaves nothing else to do', async () => {
  const storeUrl = `${app.url}/control/state`;
  await app.control('version', { minSupportedVersion: '1.0.1', storeUrl });
  await app.signIn(BUYER);
  await app.seeScreen('btn-app-update-download');
  await app.tap('sheet-app-update-close');
  await app.page.keyboard.press('Escape');
  const store = app.page.waitForEvent('popup');
  await app.tap('btn-app-update-download');
  assert.equal((await store).url(), storeUrl);
  await app.see('به‌روزرسانی لازم است');
});

test('a new business is set up to the end', async () => {
  await app.signIn(MANAGER_IN_SETUP);
  await app.seeScreen('screen-onboarding');
  await app.tap('tab-more');
  await app.seeScreen('screen-onboarding');
  await app.tap('btn-header-user');
  await app.seeScreen('btn-profile-sign-out');
  await app.tap('btn-back');

  await app.tap('btn-onboarding-tree-chart-of-accounts');
  await app.tap('btn-onboarding-confirm-bank-branches');
  await app.tap('btn-onboarding-confirm-save');
  await app.tap('btn-onboarding-defer-bank-accounts');
  await app.tap('check-onboarding-defer');
  await app.tap('btn-onboarding-defer-save');
  await app.tap('btn-onboarding-done');
  await app.tap('tab-more');
  await app.seeScreen('screen-more');
});

test('a tapped notification opens what it names, even when it starts the app', async () => {
  const tell = (name: string, detail: unknown) =>
    app.page.evaluate(([type, data]) => window.dispatchEvent(new CustomEvent(type, { detail: data })), [
      `tejorix:${name}`,
      detail,
    ] as const);
  await app.signIn(BUYER);
  await app.tap('tab-basket');
  await tell('notification-opened', { isDefaultAction: true, data: { link: 'tejorix://purchase-tracking' } });
  await app.seeScreen('screen-purchase-tracking');
  await tell('notification-opened', { isDefaultAction: true, data: {} });
  await app.seeScreen('notifications-list');

  const reads = await callsOf('message/list');
  await tell('notification', { userMessageId: 'dev-1' });
  while ((await callsOf('message/list')) === reads) await app.page.waitForTimeout(50);

  await app.page.addInitScript(() => {
    Object.assign(window, {
      launchNotification: { id: 'first', isDefaultAction: true, data: { link: '/release-notes' } },
    });
  });
  await app.open();
  await app.seeScreen('screen-release-notes');
  await app.tap('tab-more');
  await app.seeScreen('screen-more');

  // The system ends the app, and starts it again as it did the first time.
  await app.open();
  await app.seeScreen('header-seller-catalog');
  await app.page.waitForTimeout(500);
  await app.seeScreen('header-seller-catalog');
});

test('a link that names no screen of the app leads to its start', async () => {
  await app.signIn(BUYER);
  await app.seeScreen('header-seller-catalog');
  await app.open('///%25');
  await app.seeScreen('header-seller-catalog');
  await app.open('/orders?kind=%25');
  await app.seeScreen('screen-orders');
});

test('a report is printed', async () => {
  // The browser's own dialog would wait for a person.
  await app.page.addInitScript(() => {
    const own = Object.getOwnPropertyDescriptor(HTMLIFrameElement.prototype, 'contentWindow');
    Object.defineProperty(HTMLIFrameElement.prototype, 'contentWindow', {
      get() {
        const page: Window | null = own?.get?.call(this);
        if (page)
          page.print = () => document.body.setAttribute('data-printed', page.document.body.textContent ?? '');
        return page;
      },
    });
  });
  await app.signIn(BUYER);
  await app.tap('tab-more');
  await app.type('input-more-search', 'ردیابی');
  await app.tap('more-item-purchaseTracking');
  await app.page.getByTestId(`tracking-${PAID_ORDER}`).getByRole('button').first().click();
  await app.tap('btn-tracking-print-proforma');
  await app.tap('order-print-size-a5l');
  await app.tap('btn-order-print-vat');
  const printed = await app.page.waitForSelector('[data-printed]');
  assert.match(
    (await printed.getAttribute('data-printed')) ?? '',
    /پیش‌فاکتور.*فروشنده.*مالیات بر ارزش افزوده/s,
  );
});

test('a start without a network recovers when it returns, though the phone notices nothing', async () => {
  await app.signIn(BUYER);
  await app.seeScreen('tab-buyerProforma');
  const { page } = app;
  const user = page.getByTestId('btn-header-user');
  await user.getByText(BUSINESS).waitFor();
  // The page itself must load: only the service is out of reach.
  await page.route('**/erp/**', (route) => route.abort('internetdisconnected'));
  await app.open('/notifications');
  await app.tap('tab-more');
  await app.seeScreen('more-group-header-general');
  assert.equal(await page.getByTestId('more-group-header-purchase').count(), 0);

  assert.equal(await user.getByText(BUSINESS).count(), 0);

  await page.unroute('**/erp/**');
  await app.seeScreen('tab-buyerProforma');
  await user.getByText(BUSINESS).waitFor();
  await app.seeScreen('more-group-header-purchase');
  await app.tap('btn-header-notifications');
  await app.seeScreen('notification-dev-1');
});

test('each tab of the inbox starts at its newest message', async () => {
  await app.signIn(BUYER);
  await app.tap('btn-header-notifications');
  const newest = app.page.getByTestId('notification-dev-1');
  await newest.waitFor();
  const place = await newest.boundingBox();
  await app.tap('notifications-tab-read');
  await newest.waitFor({ state: 'detached' });
  await app.tap('notifications-tab-all');
  await newest.waitFor();
  await app.page.waitForTimeout(300);
  assert.deepEqual(await newest.boundingBox(), place);
});
