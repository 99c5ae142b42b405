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
