/*
 * Opens the credit management screen with 5000 generated customers in place of the service's
 * reply, scrolls the list to its end and then measures typing into its search.
 */
import { SELLER } from '../../service/accounts';
import type { CreditCustomerRow } from '../../src/core/lookups/customerCredit';
import { type Bench, busyAfterKeys, byId, type Measure, reply, scrollTo, signIn, withPage } from '../measure';

const CUSTOMERS = 5000;
const MOST_ALIVE = 40;
const KEY_MS = 50;

/**
 * The remaining credit falls by 1,000,000 with each row, from 5,000,000,000 for the first to
 * 1,000,000 for the last.
 */
const ROWS: CreditCustomerRow[] = Array.from({ length: CUSTOMERS }, (_, i) => ({
  ownerNetworkId: `n-${i + 1}`,
  detailOwnerBusinessName: `فروشگاه c${i + 1}.`,
  activeCredit: 1_000_000 * CUSTOMERS,
  remainingActiveCredit: 1_000_000 * (CUSTOMERS - i),
}));

export const measureCredits = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await page.route('**/buz/ownerNetworkCredit*', (route) => reply(route, { list: ROWS }));
    await page.goto(`${bench.app}/credit-management`);
    await byId(page, 'credit-customer-n-1').waitFor();
    // Scrolling comes first: `c499` fits only 11 names, c499 and c4990 to c4999, so a filtered
    // list would no longer hold the last customer.
    const alive = await scrollTo(page, 'credits-list', '[data-testid^="credit-customer-"]', `c${CUSTOMERS}.`);
    const busy = await busyAfterKeys(page, byId(page, 'input-credits-search'), 'c499');
    return [
      {
        name: `busy after a key, search in the credit of ${CUSTOMERS}`,
        value: busy,
        unit: 'ms',
        limit: KEY_MS,
      },
      {
        name: `customers alive at most, credit of ${CUSTOMERS} scrolled end to end`,
        value: alive,
        unit: '',
        limit: MOST_ALIVE,
      },
    ];
  });
