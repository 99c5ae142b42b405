import { SELLER } from '../../service/accounts';
import { type Bench, byId, type Measure, median, signIn, withPage } from '../measure';

const ROUNDS = 9;

/** The time of the page itself at which an element is there: what the browser still does to tell of it doesn't count. */
const timeOf = (testID: string) =>
  `new MutationObserver((_, observer) => {
    if (!document.querySelector('[data-testid="${testID}"]')) return;
    observer.disconnect();
    window.seenAt = performance.now();
  }).observe(document, { childList: true, subtree: true });`;

/**
 * From a reload with a session until the first figures stand there, against a blank page with the same router and
 * framework. The rounds alternate, so that noise meets both alike.
 */
export async function measureHome(bench: Bench): Promise<Measure[]> {
  return withPage(bench.browser, async (home) =>
    withPage(bench.browser, async (blank) => {
      await signIn(home, bench, SELLER);
      await byId(home, 'sales-kpis').waitFor();
      await home.addInitScript(timeOf('sales-kpis'));
      await blank.addInitScript(timeOf('blank'));
      const load = async (page: typeof home, url: string) => {
        await page.goto(url);
        const seenAt = await page.waitForFunction(() => (window as { seenAt?: number }).seenAt);
        await page.waitForLoadState('networkidle');
        return (await seenAt.jsonValue()) ?? Number.NaN;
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
          limit: 1.5,
        },
      ];
    }),
  );
}
