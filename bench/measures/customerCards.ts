/*
 * Measures typing into the search of a customer card's ledger that holds 20,000 generated rows.
 * The reply with the statement is replaced before the page opens; then the ledger is unfolded,
 * which has to happen before its search is clicked and typed into.
 */
import { SELLER } from '../../service/accounts';
import type { CardStatement } from '../../src/features/customers/cards/detail/records';
import { type Bench, busyAfterKeys, byId, type Measure, reply, signIn, withPage } from '../measure';

const ROWS = 20_000;

const STATEMENT: CardStatement = {
  role: 1,
  fromDateStr: '1405/01/01',
  toDateStr: '1405/12/29',
  rows: Array.from({ length: ROWS }, (_, i) => ({
    rowNumber: i + 1,
    regDateStr: '1405/07/22',
    documentTypeDesc: 'فاکتور فروش',
    documentNoStr: String(100_000 + i),
    description: 'فروش لوازم یدکی',
    accountCodeStr: '1301',
    accountName: 'حساب‌های دریافتنی',
    debit: '1,250,000',
    debitVal: 1_250_000,
    credit: '0',
    creditVal: 0,
    balance: '1,250,000',
    balanceVal: 1_250_000 * (i + 1),
  })),
};

export const measureCustomerCards = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await page.route('**/credit/customerCard/details', (route) => reply(route, { statement: STATEMENT }));
    await page.goto(`${bench.app}/customer-card-detail?id=long`);
    await byId(page, 'customer-card-ledger-toggle').click();
    const search = byId(page, 'customer-card-ledger-search');
    await search.click();
    // The number is typed in Persian digits, though the rows hold Latin ones. As 11999 it occurs
    // in 11 of the document numbers: 111999 and 119990 to 119999.
    return [
      {
        name: `longest task after a key, ledger of ${ROWS} rows, 95th percentile (0: under 50)`,
        value: await busyAfterKeys(page, search, 'فروش ۱۱۹۹۹'),
        unit: 'ms',
        limit: 50,
      },
    ];
  });
