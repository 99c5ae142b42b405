import { beforeEach, test } from 'node:test';
import type { BasketRow } from '../src/features/buying/baskets/records';
import { appUnderTest, BUYER, SELLER } from './harness';

/** Many people's phones are this small, and the keyboard covers half of them. */
const SMALL = { width: 360, height: 640 };

const app = appUnderTest('phone');
const item = (testID: string) => app.page.getByTestId(new RegExp(testID)).filter({ visible: true }).first();

/** Waits until so much of it stands above the keyboard, if that is open, that a finger reaches it. */
const reach = (idOrText: string, height = 40) =>
  app.page.waitForFunction(
    ([pattern, wanted]) => {
      const all = [...document.querySelectorAll<HTMLElement>('#phone *')];
      const keyboard = document.querySelector<HTMLElement>('#keyboard:not([hidden])');
      const line = keyboard?.getBoundingClientRect().top ?? window.innerHeight;
      return all.some((el) => {
        const name = el.dataset.testid ?? (el.childElementCount ? '' : el.textContent);
        if (!new RegExp(pattern).test(name)) return false;
        const { left, top, width, bottom } = el.getBoundingClientRect();
        const seen = Math.min(bottom, line) - top;
        const over = document.elementFromPoint(left + width / 2, top + seen / 2);
        return top >= 0 && seen >= Math.min(wanted, bottom - top) && seen > 0 && el.contains(over);
      });
    },
    [idOrText, height] as const,
  );

async function start(mobile: string, path: string): Promise<void> {
  await app.signIn(mobile);
  await app.seeScreen('app-bottom-bar');
  await app.open(path);
}

beforeEach(() => app.page.setViewportSize(SMALL));

test('whoever searches a list sees its hits, and everything else again afterwards', async () => {
  await start(SELLER, '/orders');
  // The second tap of a hasty finger means the field too, and not what has moved there.
  await app.page.getByTestId('app-intro').waitFor({ state: 'hidden' });
  await item('^input-orders-search$').dblclick();
  await app.page.keyboard.type('ناصر');
  await reach('^order-[0-9]', 100);
  // The keyboard goes with the screen that is left, which hears nothing of it.
  await item('^order-[0-9]').click();
  await app.seeScreen('screen-order-detail');
  await app.page.keyboard.press('Escape');
  await app.page.keyboard.press('Escape');
  await app.seeScreen('orders-kind');
  await app.seeScreen('btn-header-user');
  // The list reaches down to the bar again.
  await app.page.waitForFunction(() => {
    const [list, bar] = ['orders-list', 'app-bottom-bar'].map((id) =>
      document.querySelector(`[data-testid="${id}"]:not([inert] *)`)?.getBoundingClientRect(),
    );
    return !!list && !!bar && Math.round(list.bottom) === Math.round(bar.top);
  });
});

test('what opens under a field is seen while one types, also in a sheet', async () => {
  await start(BUYER, '/basket');
  await app.tap('btn-basket-add');
  await app.tap('basket-add-store-search');
  await app.page.keyboard.type('نگین');
  await reach('^basket-add-store-option-');
  await reach('^btn-basket-add-save$');
});

test('a refused form shows its first mistake, and one types on beside the reason', async () => {
  await start(SELLER, '/bank-accounts');
  await app.tap('btn-bank-account-new');
  await app.tap('input-bank-account-sheba');
  await app.page.keyboard.type('12');
  await app.tap('btn-bank-account-save');
  await reach('^select-bank-account-branch$');
  await app.tap('input-bank-account-card');
  await app.page.keyboard.type('12');
  await reach('^طول شماره کارت', 10);
  await reach('^btn-bank-account-save$');
});

test('what was ordered from the assistant is confirmed above the keyboard', async () => {
  await start(BUYER, '/assistant');
  await app.type('input-assistant-question', '۱۰ تا لنت ترمز سفارش بده');
  await app.tap('btn-assistant-send');
  await app.seeScreen('assistant-pinned-card-confirm');
  await app.tap('input-assistant-question');
  await reach('^assistant-pinned-card-confirm$');
});

test('who counts sees what is counted, and its number again afterwards', async () => {
  await start(SELLER, '/warehouse/receipt-registration');
  await app.tap('receipt-tabs-permanent');
  await item('^permanent-[0-9a-f]{8}-').click();
  const qty = '^permanent-item-.*-qty$';
  await item(qty).click();
  await reach('^فیلتر روغن سمند$', 10);
  await reach(qty, 30);
  await app.page.keyboard.press('Escape');
  await app.seeScreen('permanent-detail-header');
  await reach(qty, 30);
});

test('where there is room, the next step stays in reach while a quantity is typed', async () => {
  await app.page.setViewportSize({ width: 390, height: 844 });
  const { orderHeaderId } = (await app.control('baskets', { mobileNumber: BUYER, lines: 1 })) as BasketRow;
  await start(BUYER, '/basket?tab=draft');
  await app.tap(`btn-basket-items-${orderHeaderId}`);
  await item('^line-qty-.*-input$').click();
  await app.page.keyboard.type('4');
  // The figures of the basket open again when nothing has scrolled for a while.
  await app.page.waitForTimeout(2_000);
  await reach('^line-qty-.*-input$');
  await reach('^btn-basket-send$');
});
