import { SELLER } from '../../service/accounts';
import type { FollowupRow } from '../../src/features/reports/receivables/records';
import { type Bench, busyAfterKeys, byId, type Measure, reply, scrollTo, signIn, withPage } from '../measure';

const GROUPS = 10_000;
const MOST_ALIVE = 60;

const ROWS: FollowupRow[] = Array.from({ length: GROUPS }, (_, i) => ({
  groupBy: 'customer',
  groupKey: i,
  groupLabel: `فروشگاه شماره ${i + 1}.`,
  detailCode: 100_000 + i,
  totalAmount: 1_000_000 * i,
  notDueAmount: 600_000 * i,
  week2Amount: 400_000 * i,
}));

export const measureReports = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await page.route('**/receivable/followup*', (route) => reply(route, { list: ROWS }));
    await page.goto(`${bench.app}/reports-receivables`);
    await byId(page, 'receivables-row-0').waitFor();
    const busy = await busyAfterKeys(page, byId(page, 'input-receivables-search'), 'شماره 99');
    await byId(page, 'input-receivables-search-clear').click();
    const alive = await scrollTo(
      page,
      'receivables-list',
      '[data-testid^="receivables-row-"]:not([data-testid*="جمع"])',
      `شماره ${GROUPS}.`,
    );
    return [
      {
        name: `longest task after a key, ${GROUPS} receivable groups, 95th percentile (0: under 50)`,
        value: busy,
        unit: 'ms',
        limit: 50,
      },
      {
        name: `cards alive at most, ${GROUPS} receivable groups scrolled end to end`,
        value: alive,
        unit: '',
        limit: MOST_ALIVE,
      },
    ];
  });
