import { SELLER } from '../../service/accounts';
import type { SupportTicket } from '../../src/features/support/records';
import { SUPPORT_APPROVAL_ID, SUPPORT_STATUS_ID } from '../../src/features/support/states';
import { type Bench, byId, type Measure, reply, scrollTo, signIn, withPage } from '../measure';

const TICKETS = 1000;
const MOST_ALIVE = 60;

const ROWS: SupportTicket[] = Array.from({ length: TICKETS }, (_, i) => ({
  ticketId: `long-${i + 1}`,
  ticketNo: `TK-${1_405_000_000 + i}`,
  systemId: 'sales',
  systemName: 'فروش',
  title: `درخواست شماره ${i + 1}.`,
  statusId: SUPPORT_STATUS_ID.new,
  statusTitle: 'جدید',
  approvalStateId: SUPPORT_APPROVAL_ID.approved,
  insertDate: '2026-10-25T09:12:00',
}));

export const measureSupport = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await page.route('**/support/ticket/list', (route) => {
      const { startRow, endRow } = route.request().postDataJSON();
      return reply(route, { list: ROWS.slice(startRow, endRow), totalCount: TICKETS });
    });
    await page.goto(`${bench.app}/support-tickets`);
    await byId(page, 'support-ticket-long-1').waitFor();
    return [
      {
        name: `cards alive at most, ${TICKETS} tickets scrolled end to end`,
        value: await scrollTo(
          page,
          'support-tickets-list',
          '[data-testid^="support-ticket-long-"]',
          `شماره ${TICKETS}.`,
        ),
        unit: '',
        limit: MOST_ALIVE,
      },
    ];
  });
