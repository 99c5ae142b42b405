import { SELLER } from '../../service/accounts';
import type { OwnerSource } from '../../src/features/customers/partners/vendors/records';
import { type Bench, busyAfterKeys, byId, type Measure, reply, scrollTo, signIn, withPage } from '../measure';

const VENDORS = 5000;
/** These cards are short, so more of them fit. */
const MOST_ALIVE = 60;
const KEY_MS = 50;

const ROWS: OwnerSource[] = Array.from({ length: VENDORS }, (_, i) => ({
  ownerSourceId: `long-${i + 1}`,
  ownerSourceName: `پخش قطعات شماره v${i + 1}.`,
  nationalCode: String(1_000_000_000 + i),
  detailCode: i,
  isActive: true,
}));

export const measurePartners = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await page.route('**/ownerSource/list', (route) => reply(route, { list: ROWS }));
    await page.goto(`${bench.app}/vendor-list`);
    await byId(page, 'vendor-card-long-1').waitFor();
    const alive = await scrollTo(page, 'vendor-list', '[data-testid^="vendor-card-"]', `v${VENDORS}.`);
    const busy = await busyAfterKeys(page, byId(page, 'input-vendor-search'), 'پخش 1000');
    return [
      {
        name: `cards alive at most, ${VENDORS} suppliers scrolled end to end`,
        value: alive,
        unit: '',
        limit: MOST_ALIVE,
      },
      { name: `busy after a key, search in ${VENDORS} suppliers`, value: busy, unit: 'ms', limit: KEY_MS },
    ];
  });
