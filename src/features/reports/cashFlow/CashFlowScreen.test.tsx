/*
 * Runs the whole screen against a stubbed server and checks what is asked for and what is shown.
 * Each test calls show, which answers the role, menu and report requests, signs a buyer in and
 * renders the screen. Tests that need a reply to hang, fail or arrive late swap the answer
 * function between steps, and settle the promise themselves inside act.
 */
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { sessionStore } from '@/core/session/session';
import { cashFlowFixtures } from '@/fixtures/cashFlow';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests, type SentRequest } from '@/testing/server';
import { CashFlowScreen } from './CashFlowScreen';
import { CASH_FLOW_MENU_PATH } from './rules';

jest.mock('@/design/charts/engineModules');

/**
 * Builds the reply from the body sent, so the months asked for shape the report.
 */
const report = ({ body }: SentRequest) => cashFlowFixtures()[0]?.reply(body, '');
const UPDATING = 'در حال به‌روزرسانی…';

/**
 * The path is the single menu the user holds; another one than the default shuts the report off.
 */
async function show(answer: (request: SentRequest) => unknown = report, path = CASH_FLOW_MENU_PATH) {
  const sent = answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => [{ path }],
    'POST report/cashflow': answer,
  });
  await signInBuyer();
  await showInApp(<CashFlowScreen />);
  // A function and not a list, because requests go on arriving after show returns; each call reads
  // the bodies sent so far.
  return () => sent.filter(({ url }) => url === 'report/cashflow').map(({ body }) => body);
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
/**
 * Looks only inside the given element, since the same text may stand in several cards.
 */
const textIn = (testID: string, text: string) => within(screen.getByTestId(testID)).queryByText(text);
/**
 * Opens the sheet, picks a chip and applies it; before the last press no request for the new
 * window goes out.
 */
async function choose(months: number) {
  await press('btn-cash-flow-filter');
  await press(`cash-flow-filter-months-${months}`);
  await press('btn-cash-flow-filters-apply');
}

test('without its menu nothing is asked for', async () => {
  const asked = await show(report, '/accounting/other');
  expect(await screen.findByText('منوی «جریان نقدی» برای حساب شما فعال نیست.')).toBeTruthy();
  expect(asked()).toEqual([]);
});

test('a window is asked for once it is applied, and only what was overdue stands open', async () => {
  const asked = await show();
  await screen.findByTestId('cash-flow-bucket-PAST-receivable');
  expect(textIn('cash-flow-bucket-PAST', 'بدهی (تعهد) (۲ قلم)')).toBeTruthy();
  expect(textIn('cash-flow-bucket-140508-net-folded', '۲۴۰٬۰۰۰٬۰۰۰ ریال')).toBeTruthy();
  // A month starts folded: its net is in the summary, while the lines inside aren't rendered. The
  // PAST card above starts open.
  expect(screen.queryByTestId('cash-flow-bucket-140508-net')).toBeNull();

  // Picks 36 and closes without applying. On reopening 12 is ticked again, and 36 is missing from
  // the requests checked at the end.
  await press('btn-cash-flow-filter');
  await press('cash-flow-filter-months-36');
  await press('sheet-cash-flow-filters-close');
  await waitFor(() => expect(screen.queryByTestId('sheet-cash-flow-filters')).toBeNull());
  await press('btn-cash-flow-filter');
  expect(await screen.findByTestId('cash-flow-filter-months-12')).toBeChecked();
  await press('cash-flow-filter-months-24');
  await press('btn-cash-flow-filters-apply');
  expect(await screen.findByText('گزارش تا تاریخ ۱۴۰۵/۰۸/۰۶ · بازه ۲۴ ماهه')).toBeTruthy();
  // The filter counts as one because 24 differs from the default of 12.
  expect(screen.getByText('فیلتر (۱)')).toBeTruthy();
  expect(asked()).toEqual([{ months: 12 }, { months: 24 }]);
});

test('the last report stands in while another window loads, not once that has failed', async () => {
  let answer: (request: SentRequest) => unknown = report;
  await show((request) => answer(request));
  await screen.findByTestId('cash-flow-kpis');
  // Does nothing until the next request is made, which puts its own reject function here.
  let fail = (_: unknown) => {};
  answer = () => new Promise((_, reject) => (fail = reject));
  await choose(6);
  expect(await screen.findByText(UPDATING)).toBeTruthy();
  expect(screen.getByTestId('cash-flow-kpis')).toBeTruthy();
  await act(async () => fail(new ApiError('notFound', 'مورد درخواستی پیدا نشد.', { status: 404 })));
  expect(await screen.findByText('سرویس مالی هنوز روی این محیط مستقر نشده است.')).toBeTruthy();
  expect(screen.queryByTestId('cash-flow-kpis')).toBeNull();

  let arrive = (_: unknown) => {};
  answer = () => new Promise((resolve) => (arrive = resolve));
  await press('btn-retry');
  // During the retry the failure stays on the page with its button busy, and the old report
  // doesn't come back.
  await waitFor(() => expect(screen.getByTestId('btn-retry')).toBeBusy());
  expect(screen.queryByTestId('cash-flow-kpis')).toBeNull();
  // The cast is enough because report reads nothing but the body.
  await act(async () => arrive(report({ body: { months: 6 } } as SentRequest)));
  await screen.findByTestId('cash-flow-kpis');
  expect(screen.queryByTestId('cash-flow-error')).toBeNull();
});

test('the report of one business never stands in for that of another', async () => {
  let answer: (request: SentRequest) => unknown = report;
  await show((request) => answer(request));
  await screen.findByTestId('cash-flow-kpis');
  // Never settles, so whatever shows after the change of shop can't be a fresh reply.
  answer = () => new Promise(() => {});
  await act(async () => {
    const session = sessionStore.get();
    if (session.status !== 'signedIn' || !session.profile) throw new Error('Nobody is signed in.');
    // The shop is part of the query key; a new id starts another query, which may not borrow the
    // rows of the former shop.
    sessionStore.set({ ...session, profile: { ...session.profile, shopId: 'another' } });
  });
  expect(screen.queryByTestId('cash-flow-kpis')).toBeNull();
});

test('without a summary the buckets still show, and the chart may have none of them', async () => {
  // The reply holds this row alone and no summary, so the status line falls back to a dash and to
  // the 12 months asked for.
  const past = { bucketKey: 'PAST', bucketLabel: 'سررسید گذشته', sortOrder: 0, isPast: true, netAmount: 0 };
  await show(() => ({ list: [past] }));
  await screen.findByTestId('cash-flow-no-summary');
  expect(screen.getByText('گزارش تا تاریخ — · بازه ۱۲ ماهه')).toBeTruthy();
  await press('cash-flow-chart-hide-past');
  expect(screen.getByText('داده‌ای برای رسم نمودار نیست.')).toBeTruthy();
  // Hiding the past reaches only the chart; the card of the same bucket remains.
  expect(screen.getByTestId('cash-flow-bucket-PAST')).toBeTruthy();
});
