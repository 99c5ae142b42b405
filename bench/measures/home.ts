import type { Page } from 'playwright-core';
import { SELLER } from '../../service/accounts';
import { type Bench, byId, type Measure, median, signIn, withPage } from '../measure';
import { loadTime, watchFor } from './startUp';

const ROUNDS = 9;
const SLOW_ROUNDS = 5;
const SLOWER_PROCESSOR = 4;
const SERVICE_DELAY_MS = 120;

/** Signs in and lets the home screen settle: what is opened from now on starts with a session. */
async function openHome(page: Page, bench: Bench) {
  await signIn(page, bench, SELLER);
  await byId(page, 'sales-kpis').waitFor();
  await watchFor(page, 'sales-kpis');
}

/**
 * From a reload with a session until the first figures stand there, against a blank page with the same router and
 * framework. The rounds alternate, so that noise meets both alike.
 */
const measureReload = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (home) =>
    withPage(bench.browser, async (blank) => {
      await openHome(home, bench);
      await watchFor(blank, 'blank');
      const load = async (page: Page, url: string) => {
        const time = await loadTime(page, url);
        await page.waitForLoadState('networkidle');
        return time;
      };
      await load(blank, bench.blank);
      const times = { home: [] as number[], blank: [] as number[] };
      for (let round = 0; round < ROUNDS; round++) {
        times.blank.push(await load(blank, bench.blank));
        times.home.push(await load(home, bench.app));
      }
      return [
        { name: 'first figures of the home screen after a reload', value: median(times.home), unit: 'ms' },
        {
          name: 'the same against the blank page',
          value: median(times.home) / median(times.blank),
          unit: '×',
          limit: 3,
        },
      ];
    }),
  );

/** The page notes when the logo over the app is no longer opaque; a slow page may skip the frames of its fading. */
const watchLogo = (page: Page) =>
  page.addInitScript(`let isShown = false;
  new MutationObserver((_, observer) => {
    const logo = document.querySelector('[data-testid="app-intro"]');
    if (logo ? getComputedStyle(logo).opacity === '1' : !isShown) {
      isShown = Boolean(logo);
      return;
    }
    observer.disconnect();
    window.fadesAt = performance.now();
  }).observe(document, { childList: true, subtree: true, attributeFilter: ['style'] });`);

/** On a slow phone with a distant service nobody waits for the first figures: the logo still covers the app. */
const measureSlowPhone = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await openHome(page, bench);
    await watchLogo(page);
    await page.route('**/erp/**', async (route) => {
      await new Promise((resolve) => setTimeout(resolve, SERVICE_DELAY_MS));
      // The page may have gone on meanwhile.
      await route.continue().catch(() => {});
    });
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER_PROCESSOR });
    const figures: number[] = [];
    const fading: number[] = [];
    for (let round = 0; round < SLOW_ROUNDS; round++) {
      figures.push(await loadTime(page, bench.app));
      const fadesAt = await page.waitForFunction(() => (window as { fadesAt?: number }).fadesAt);
      fading.push((await fadesAt.jsonValue()) ?? Number.NaN);
      await page.waitForLoadState('networkidle');
    }
    return [
      {
        name: `first figures, processor ${SLOWER_PROCESSOR} times slower, ${SERVICE_DELAY_MS} ms to the service (limit: the logo fades)`,
        value: median(figures),
        unit: 'ms',
        limit: Math.round(median(fading)),
      },
    ];
  });

export const measureHome = async (bench: Bench): Promise<Measure[]> => [
  ...(await measureReload(bench)),
  ...(await measureSlowPhone(bench)),
];
