/*
 * Opens the list of cheques with 10,000 generated ones and scrolls it to its end, noting the most
 * cards alive on the way. The service's reply is replaced after signing in and before the screen
 * opens, so the first request for the list already gets the generated rows.
 */
import { SELLER } from '../../service/accounts';
import type { Cheque } from '../../src/features/accounting/cheques/records';
import { type Bench, byId, type Measure, reply, scrollTo, signIn, withPage } from '../measure';

const CHEQUES = 10_000;
const MOST_ALIVE = 60;

/**
 * Odd indexes have a bank title and even ones have null, so cards of both kinds pass by.
 */
const ROWS: Cheque[] = Array.from({ length: CHEQUES }, (_, i) => ({
  chequeId: `long-${i + 1}`,
  chequeSerial: String(100_000 + i),
  chequeSayadi: String(1_402_558_800_000_000 + i),
  chequeAmount: 1_250_000 * (i + 1),
  chequeDate: '2026-11-05T00:00:00',
  chequeStateDesc: 'نزد صندوق',
  detailName: `فروشگاه شماره ${i + 1}.`,
  bankAccountTitle: i % 2 ? 'بانک نمونه' : null,
}));

export const measureCheques = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await page.route('**/cheque/list', (route) => reply(route, { list: ROWS }));
    await page.goto(`${bench.app}/search-checks`);
    await byId(page, 'cheque-long-1').waitFor();
    return [
      {
        name: `cards alive at most, ${CHEQUES} cheques scrolled end to end`,
        value: await scrollTo(
          page,
          'cheques-list-incoming',
          '[data-testid^="cheque-long-"][role="button"]',
          `شماره ${CHEQUES}.`,
        ),
        unit: '',
        limit: MOST_ALIVE,
      },
    ];
  });
