/*
 * Measures the accounting screens against generated rows that take the place of the service's
 * replies. One signed-in page goes through three measurements in order: typing into the search
 * over the accounts, exporting document lines to a file, and scrolling a long document. The export
 * opens no address of its own but starts from the screen that the search left open, so it has to
 * follow the search. Each route is set before the step that sends its request.
 */
import type { Page } from 'playwright-core';
import { SELLER } from '../../service/accounts';
import type { AccountListRow, DocumentTurnoverRow } from '../../src/features/accounting/review/records';
import { ACCOUNT_COLUMNS, DOCUMENT_COLUMNS } from '../../src/fixtures/accountReview';
import {
  type Bench,
  busyAfterKeys,
  byId,
  longestTask,
  type Measure,
  reply,
  scrollTo,
  signIn,
  watchLongTasks,
  withPage,
} from '../measure';

const ACCOUNTS = 5000;
const JOURNAL_ROWS = 2000;
const EXPORTED_ROWS = 100_000;
const MOST_ALIVE = 60;

const accounts: AccountListRow[] = Array.from({ length: ACCOUNTS }, (_, i) => ({
  accountId: i,
  accountCode: String(1000 + i),
  accountName: `حساب شماره ${i + 1}`,
  debitStr: '12,500,000',
  creditStr: '0',
}));

/**
 * Halving the index gives two neighbouring lines the same document: 0 and 1 belong to
 * `document-0`, 2 and 3 to `document-1`. Within such a pair only the journal text differs.
 */
const lineOf = (i: number): DocumentTurnoverRow => ({
  documentId: `document-${i >> 1}`,
  tempRegNumberStr: `1405-${i >> 1}`,
  regDate: '2026-11-20T00:00:00',
  description: 'فروش کالا به فروشگاه نگین',
  documentTypeDesc: 'سند فروش',
  documentStateDesc: 'تایید شده',
  accountCode: '1301',
  accountName: 'مشتریان',
  debitStr: '12,500,000',
  creditStr: '0',
  runningBalance_ScopedStr: '(4,000,000)',
  balanceType_Scoped: 'بدهکار',
  journalDesc: `فاکتور ${i}`,
});

async function measureSearch(page: Page, { app }: Bench): Promise<Measure> {
  await page.route('**/account/list', (route) => reply(route, { list: accounts, meta: ACCOUNT_COLUMNS }));
  await page.goto(`${app}/account-review`);
  await byId(page, 'account-review-account-0').waitFor();
  // The typed text occurs in 111 of the generated names: those numbered 49, 490 to 499 and 4900 to
  // 4999.
  return {
    name: `longest task after a key, ${ACCOUNTS} accounts, 95th percentile (0: under 50)`,
    value: await busyAfterKeys(page, byId(page, 'input-account-review-search'), 'شماره 49'),
    unit: 'ms',
    limit: 50,
  };
}

/** From the tap until the file is there. */
async function measureExport(page: Page): Promise<Measure> {
  const list = Array.from({ length: EXPORTED_ROWS }, (_, i) => lineOf(i));
  await page.route('**/document/detail', (route) => {
    const { pageNumber, pageSize } = route.request().postDataJSON() as {
      pageNumber: number;
      pageSize: number;
    };
    // Pages count from 1: page 2 with a size of 100 gets the indexes 100 to 199. A page past the
    // end gets an empty list, while the total stays the same.
    return reply(route, {
      list: list.slice((pageNumber - 1) * pageSize, pageNumber * pageSize),
      meta: DOCUMENT_COLUMNS,
      totalRecords: EXPORTED_ROWS,
    });
  });
  await byId(page, 'account-review-level').locator('[data-testid="account-review-level-5"]').click();
  await byId(page, 'account-review-document-0').waitFor();
  await watchLongTasks(page);
  // The wait begins before the click, because a download that starts before anyone listens would
  // be missed.
  const download = page.waitForEvent('download', { timeout: 120_000 });
  await byId(page, 'btn-account-review-document-export').click();
  // The path is there only once the download has finished, so the tasks of the whole export are
  // noted by then.
  await (await download).path();
  return {
    name: `longest task while ${EXPORTED_ROWS} lines become a file (0: under 50)`,
    value: await longestTask(page),
    unit: 'ms',
    limit: 100,
  };
}

async function measureDocument(page: Page, { app }: Bench): Promise<Measure> {
  await page.route('**/document/byId', (route) => reply(route, { documentNoStr: '1405-1' }));
  await page.route('**/journal/doc', (route) =>
    reply(route, {
      list: Array.from({ length: JOURNAL_ROWS }, (_, i) => ({ journalDesc: `ردیف شماره ${i + 1}.` })),
      meta: [{ field: 'journalDesc', headerName: 'شرح' }],
    }),
  );
  await page.goto(`${app}/documents/long`);
  await byId(page, 'document-row').waitFor();
  // The rows are generated with Latin digits, but the text to reach has Persian ones, as the
  // screen shows them. It names row 2000 outright and must change together with JOURNAL_ROWS: with
  // fewer rows scrollTo would never find it, with more it would stop early.
  return {
    name: `rows alive at most, document of ${JOURNAL_ROWS} rows scrolled end to end`,
    value: await scrollTo(page, 'document-journal', '[data-testid="document-row"]', 'شماره ۲۰۰۰.'),
    unit: '',
    limit: MOST_ALIVE,
  };
}

export const measureAccounting = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    return [await measureSearch(page, bench), await measureExport(page), await measureDocument(page, bench)];
  });
