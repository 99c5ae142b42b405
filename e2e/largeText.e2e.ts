import assert from 'node:assert/strict';
import { test } from 'node:test';
import { appUnderTest, BUYER, SELLER } from './harness';

const app = appUnderTest('phone');

const SCREENS = [
  { who: BUYER, paths: ['/basket', '/buyer-proforma'] },
  {
    who: SELLER,
    paths: [
      // Its third dashboard has the longest figures.
      '/ home-views-3',
      '/orders',
      '/products',
      '/create-invoice',
      '/customer-card',
      '/credit-management',
      '/search-checks',
      '/reports-cash-flow',
      '/my-commission',
      '/warehouse/ready-for-collection',
    ],
  },
];

/** The numbers in the page, and of them those that stand on several lines: «۳۸۰٬۸۳۵٬۸۴» with a «۰» below reads as a tenth. */
function readNumbers() {
  const all: string[] = [];
  const broken: string[] = [];
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    if (text.parentElement?.closest('script, style, [inert]')) continue;
    for (const { 0: number, index } of text.data.matchAll(/[۰-۹][۰-۹٬٫/:]*[۰-۹]/g)) {
      const range = document.createRange();
      range.setStart(text, index);
      range.setEnd(text, index + number.length);
      const lines = new Set([...range.getClientRects()].filter(({ width }) => width).map(({ top }) => top));
      if (lines.size) all.push(number);
      if (lines.size > 1) broken.push(number);
    }
  }
  return { all, broken };
}

test('no number of the main screens is broken at large text above a bar of three buttons', async () => {
  const seen = SCREENS.map(async ({ who, paths }) => {
    const phone = await app.another({ width: 360, height: 640, fontScale: 1.3, bottomBar: 48 });
    await phone.signIn(who);
    for (const place of paths) {
      const [path = '', button] = place.split(' ');
      await phone.open(path);
      if (button) await phone.tap(button);
      await phone.page.waitForLoadState('networkidle');
      let numbers = await phone.page.evaluate(readNumbers);
      // A figure learns what room it has once it has been drawn.
      for (let tries = 0; tries < 20 && (numbers.broken.length || numbers.all.length < 3); tries += 1) {
        await phone.page.waitForTimeout(200);
        numbers = await phone.page.evaluate(readNumbers);
      }
      assert.deepEqual(numbers.broken, [], place);
      assert.ok(numbers.all.length >= 3, `${place} shows no numbers.`);
    }
  });
  await Promise.all(seen);
});
