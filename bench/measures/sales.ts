import type { Page } from 'playwright-core';
import { SELLER } from '../../service/accounts';
import { toPersianDigits } from '../../src/core/text/digits';
import {
  type Bench,
  busyAfterKeys,
  byId,
  control,
  type Measure,
  scrollTo,
  signIn,
  withPage,
} from '../measure';

const LINES = 1000;
const SALES = 20_000;
const MOST_ALIVE = 30;
const KEY_MS = 50;

type Fiber = {
  child: Fiber | null;
  sibling: Fiber | null;
  flags: number;
  memoizedProps: Record<string, unknown> | null;
};

/** Counts in `window.drawnCards` how often React draws a line's card. It has to stand before the app starts. */
const countDrawnCards = (page: Page) =>
  page.addInitScript(() => {
    const PERFORMED_WORK = 1;
    let known = new Set<Fiber>();
    Object.assign(window, {
      drawnCards: 0,
      // Where React reports what it has drawn.
      __REACT_DEVTOOLS_GLOBAL_HOOK__: {
        supportsFiber: true,
        inject() {
          return 1;
        },
        onCommitFiberUnmount() {},
        onCommitFiberRoot(_: number, root: { current: Fiber }) {
          const cards = new Set<Fiber>();
          const open = [root.current];
          for (let fiber = open.pop(); fiber; fiber = open.pop()) {
            if (fiber.sibling) open.push(fiber.sibling);
            if (fiber.child) open.push(fiber.child);
            if (fiber.memoizedProps?.line && fiber.memoizedProps.onSave) cards.add(fiber);
          }
          for (const card of cards) {
            if (!known.has(card) && card.flags & PERFORMED_WORK) {
              (window as unknown as { drawnCards: number }).drawnCards += 1;
            }
          }
          known = cards;
        },
      },
    });
  });

const drawnCards = (page: Page) =>
  page.evaluate(() => (window as unknown as { drawnCards: number }).drawnCards);

async function measureInvoice(bench: Bench): Promise<Measure[]> {
  const made = { mobileNumber: SELLER, lines: LINES };
  const { orderHeaderId } = await control<{ orderHeaderId: string }>(bench, 'sales', made);
  return withPage(bench.browser, async (page) => {
    await countDrawnCards(page);
    await signIn(page, bench, SELLER);
    await page.goto(`${bench.app}/create-invoice/${orderHeaderId}`);
    const price = page.locator('[data-testid^="line-price-"]').first();
    await price.click();
    await page.waitForLoadState('networkidle');
    const before = await drawnCards(page);
    await price.press('7');
    await page.waitForTimeout(300);
    const drawn = (await drawnCards(page)) - before;
    return [
      { name: `lines drawn for a key, invoice of ${LINES}`, value: drawn, unit: '', limit: 1 },
      {
        name: `lines alive at most, invoice of ${LINES} scrolled end to end`,
        // The heading holds the number of the last line from the start.
        value: await scrollTo(
          page,
          'screen-sale-invoice',
          '[data-testid^="invoice-line-"]',
          toPersianDigits(LINES - 1),
        ),
        unit: '',
        limit: MOST_ALIVE,
      },
    ];
  });
}

async function measureSearch(bench: Bench): Promise<Measure> {
  await control(bench, 'sales', { mobileNumber: SELLER, count: SALES });
  return withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await page.goto(`${bench.app}/create-invoice`);
    await byId(page, 'sale-list').waitFor();
    return {
      name: `busy after a key, search in ${SALES} pending sales`,
      value: await busyAfterKeys(page, byId(page, 'input-sale-search'), '۲۰۱ نگین'),
      unit: 'ms',
      limit: KEY_MS,
    };
  });
}

export const measureSales = async (bench: Bench): Promise<Measure[]> => [
  ...(await measureInvoice(bench)),
  await measureSearch(bench),
];
