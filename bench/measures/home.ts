import type { Page } from 'playwright-core';
import { SELLER } from '../../service/accounts';
import { type Bench, byId, type Measure, median, signIn, withPage } from '../measure';
import { loadTime, watchFor } from './startUp';

const ROUNDS = 9;

/**
 * From a reload with a session until the first figures stand there, against a blank page with the same router and
 * framework. The rounds alternate, so that noise meets both alike.
 */
export async function measureHome(bench: Bench): Promise<Measure[]> {
  return withPage(bench.browser, async (home) =>
    withPage(bench.browser, async (blank) => {
      await signIn(home, bench, SELLER);
      await byId(home, 'sales-kpis').waitFor();
      await watchFor(home, 'sales-kpis');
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
          limit: 1.5,
        },
      ];
    }),
  );
}
