/*
 * Measures a buyer's screens: the gallery of the largest store, a long basket and the plus button
 * of a basket line. The service first makes one basket of 500 lines, whose id serves both basket
 * measurements, while each measurement opens a page of its own and signs in again. The tap
 * measurement runs last: it slows the replies down, changes quantities and ends by asking the
 * service for a reset.
 */
import { BUYER } from '../../service/accounts';
import { STORES } from '../../service/books/catalog';
import { type Bench, byId, control, type Measure, scrollTo, signIn, withPage } from '../measure';

/**
 * Only a strictly larger store replaces the one held, so the earlier of two equal stores stays.
 * Without any store `reduce` would throw as soon as the module loads.
 */
const LARGE_STORE = STORES.reduce((most, store) => (store.items.length > most.items.length ? store : most));
const CARD = '[data-testid^="btn-catalog-image-"]';
const LINES = 500;
const LINES_OF_PAGE = 50;
const TAPS = 12;
const SLOW_REPLY_MS = 3000;

/** Of the n-th item. */
const partNumberOf = (n: number) => LARGE_STORE.items[n - 1]?.partNumber ?? '';

const basketPath = ({ app }: Bench, orderHeaderId: string) =>
  `${app}/basket/${orderHeaderId}?storeId=${LARGE_STORE.ownerNetworkId}&kind=goods`;

async function measureGallery(bench: Bench): Promise<Measure> {
  return withPage(bench.browser, async (page) => {
    await signIn(page, bench, BUYER);
    await page.goto(`${bench.app}/seller-catalog?seller=${LARGE_STORE.ownerNetworkId}`);
    await page.locator(CARD).first().waitFor();
    return {
      name: 'cards alive at most, gallery of 10,000 items scrolled end to end',
      value: await scrollTo(page, 'catalog-list', CARD, partNumberOf(LARGE_STORE.items.length)),
      unit: '',
      limit: 30,
    };
  });
}

/** Opens a long basket, scrolls to its last line and looks at what that asked of the service. */
async function measureBasket(bench: Bench, orderHeaderId: string): Promise<Measure[]> {
  return withPage(bench.browser, async (page) => {
    await signIn(page, bench, BUYER);
    // The requests that follow signing in must end before the listener is attached, or they would
    // be counted. The `goto` below loads the app afresh, and its requests do count.
    await page.waitForLoadState('networkidle');
    const asked: string[] = [];
    page.on('request', (request) => {
      if (request.url().includes('/erp/')) asked.push(request.url());
    });
    await page.goto(basketPath(bench, orderHeaderId));
    await byId(page, 'basket-lines').waitFor();
    await scrollTo(page, 'basket-lines', '[data-testid^="basket-line-"]', partNumberOf(LINES));
    // Requests set off by the last stretch of scrolling get a second to appear in `asked`.
    await page.waitForTimeout(1000);

    const isPage = (url: string) => url.includes(`orderHeaderListSummery/${orderHeaderId}`);
    const pages = asked.filter(isPage).length;
    // 500 lines at 50 to a page make 10 pages: 10 matching requests give exactly 1, and an
    // eleventh gives 1.1, which is over the limit.
    return [
      {
        name: `requests for each page of ${LINES_OF_PAGE} lines, basket of ${LINES}`,
        value: pages / (LINES / LINES_OF_PAGE),
        unit: '',
        limit: 1,
      },
      {
        name: 'all other requests while it opens and scrolls to its end, the start of the app included',
        value: asked.length - pages,
        unit: '',
        limit: 20,
      },
    ];
  });
}

/** How long a pressed plus takes to show the new quantity while every reply is late. */
async function measureTap(bench: Bench, orderHeaderId: string): Promise<Measure> {
  // The reset stands in `finally`, so it is asked for after a failed run too; otherwise the delay
  // would stay on for whatever is measured next.
  return withPage(bench.browser, async (page) => {
    await signIn(page, bench, BUYER);
    await page.goto(basketPath(bench, orderHeaderId));
    await byId(page, 'basket-lines').waitFor();
    await page.waitForLoadState('networkidle');
    // The delay begins only after the basket has loaded and the network is quiet, so opening the
    // basket does not wait for late replies.
    await control(bench, 'rules', {
      path: '*/erp/*',
      delayMs: SLOW_REPLY_MS,
      times: Number.MAX_SAFE_INTEGER,
    });
    const times: number[] = [];
    for (let tap = 0; tap < TAPS; tap++) {
      // Both the click and the clock run inside the page, which keeps the way between the test and
      // the browser out of the time.
      times.push(
        await page.evaluate(async () => {
          // The first input and the first plus in the document are taken to belong to the same
          // line. They are looked up for each tap, as drawing anew may replace them.
          const [input] = document.querySelectorAll<HTMLInputElement>('[data-testid^="line-qty-"] input');
          const [plus] = document.querySelectorAll<HTMLElement>(
            '[data-testid^="line-qty-"][data-testid$="-plus"]',
          );
          if (!input || !plus) throw new Error('No line can be changed.');
          const before = input.value;
          const start = performance.now();
          plus.click();
          // The value is compared only after a frame has begun, so even an immediate change costs
          // the wait for that frame.
          do await new Promise(requestAnimationFrame);
          while (input.value === before);
          return performance.now() - start;
        }),
      );
      // Some taps follow one another at once, others meet the write of the one before.
      await page.waitForTimeout(tap % 3 ? 100 : 1000);
    }
    return {
      name: `quantity shown after a tap, replies ${SLOW_REPLY_MS / 1000} s late, slowest of ${TAPS}`,
      value: Math.max(...times),
      unit: 'ms',
      limit: 100,
    };
  }).finally(() => control(bench, 'reset', {}));
}

export async function measureBuying(bench: Bench): Promise<Measure[]> {
  const { orderHeaderId } = await control<{ orderHeaderId: string }>(bench, 'baskets', {
    mobileNumber: BUYER,
    lines: LINES,
  });
  // The entries are awaited one after another, so the measurements never run at the same time
  // against the shared service.
  return [
    await measureGallery(bench),
    ...(await measureBasket(bench, orderHeaderId)),
    await measureTap(bench, orderHeaderId),
  ];
}
