import assert from 'node:assert/strict';
import { test } from 'node:test';
import { solvaneTokens } from '../src/design/tokens';
import { appUnderTest } from './harness';

const app = appUnderTest('kit');

/** Sections whose sample rows are numbered for measuring and searching. */
const NUMBERED = ['pickers', 'load'];

for (const brand of ['tejorix', 'korvel'] as const) {
  test(`the gallery draws every widget for ${brand}`, async () => {
    await app.open(`/?brand=${brand}`);
    await app.seeScreen('screen-kit');
    // A chart that cannot be drawn leaves its place empty and the page whole.
    await app.page.waitForFunction(() => {
      const drawings = Array.from(document.querySelectorAll('[data-testid="kit-charts"] [role="img"]'));
      return drawings.length > 0 && drawings.every((drawing) => drawing.querySelector('svg'));
    });
    const donut = await app.page.getByTestId('kit-donut').innerHTML();
    assert.ok(donut.includes(solvaneTokens[brand].light.color.accentDefault), 'the brand has its colours');

    const { titleStart, fonts } = await app.page.evaluate(() => {
      const title = document.createRange();
      title.selectNodeContents(document.querySelector('[data-testid="kit-text"]')!.firstElementChild!);
      const loaded = Array.from(document.fonts).filter(({ status }) => status === 'loaded');
      return { titleStart: title.getBoundingClientRect().right, fonts: loaded.map(({ family }) => family) };
    });
    assert.equal(titleStart, 390 - 16, 'the page starts at the right');
    assert.ok(fonts.includes('SolvaneSansFD-Regular'), 'the design font is loaded');

    const sections = await app.page.getByTestId('screen-kit').locator('> div > div').allInnerTexts();
    assert.ok(sections.length > 10, 'the sections are there');
    for (const [name = '', ...lines] of sections.map((text) => text.split('\n'))) {
      assert.ok(lines.length > 0, `${name} is empty`);
      // The name of a variant may end in a digit: heading3.
      const latin = lines.filter((line) => /(?<![A-Za-z])\d/.test(line));
      if (!NUMBERED.includes(name)) assert.deepEqual(latin, [], `${name} shows Latin digits`);
    }
  });
}

/** The numbers of the amounts section that are broken, cut, or have their sign on the wrong side. */
const unreadableAmounts = () =>
  app.page.evaluate(() => {
    const section = document.querySelector('[data-testid="kit-amounts"]')!;
    const texts = document.createTreeWalker(section, NodeFilter.SHOW_TEXT);
    const range = document.createRange();
    const unreadable: string[] = [];
    let seen = 0;
    while (texts.nextNode()) {
      const node = texts.currentNode;
      for (const { 0: number, index } of (node.textContent ?? '').matchAll(/-?[۰-۹][۰-۹٬٫]*/g)) {
        seen += 1;
        range.setStart(node, index);
        range.setEnd(node, index + number.length);
        const { left, right, top, bottom, height } = range.getBoundingClientRect();
        const isBroken = Array.from(range.getClientRects()).some((part) => part.height < height * 0.7);
        let isCut = left < 0 || right > window.innerWidth;
        for (let box = node.parentElement!; box !== section; box = box.parentElement!) {
          if (getComputedStyle(box).overflow === 'visible') continue;
          const outer = box.getBoundingClientRect();
          isCut ||= left < outer.left - 1 || right > outer.right + 1;
          isCut ||= top < outer.top - 1 || bottom > outer.bottom + 1;
        }
        range.setEnd(node, index + 1);
        const signIsRight = number.startsWith('-') && range.getBoundingClientRect().left > left + 1;
        if (isBroken || isCut || signIsRight) unreadable.push(number);
      }
    }
    return { seen, unreadable };
  });

for (const width of [390, 320]) {
  test(`amounts are whole on a screen ${width} wide, also revealed`, async () => {
    const { page } = app;
    await page.setViewportSize({ width, height: 844 });
    await app.open('/?section=amounts');
    await page.locator('[data-testid="exact-gaps-drawing"] svg').waitFor();
    const { seen, unreadable } = await unreadableAmounts();
    assert.deepEqual(unreadable, []);
    await page.locator('[aria-expanded="false"]').evaluateAll((amounts: HTMLElement[]) => {
      for (const amount of amounts) amount.click();
    });
    await page.getByTestId('compact-money-minus-full').waitFor();
    const revealed = await unreadableAmounts();
    assert.ok(revealed.seen > seen, 'full amounts are shown');
    assert.deepEqual(revealed.unreadable, []);
  });
}

test('a row of chips shows the chosen one', async () => {
  await app.open('/?section=inputs');
  await app.seeScreen('kit-state-back');
  const isInView = (testID: string) =>
    app.page.waitForFunction((id) => {
      const { left, right } = document.querySelector(`[data-testid="${id}"]`)!.getBoundingClientRect();
      return left >= 0 && right <= window.innerWidth;
    }, testID);
  await isInView('kit-state-back');
  await app.page.getByTestId('kit-state-open').evaluate((chip: HTMLElement) => chip.click());
  await isInView('kit-state-open');
});
