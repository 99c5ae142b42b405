/*
 * Drives the whole financial statements screen against prepared answers, and checks the requests
 * sent as well as what is shown. The tests begin with show, which sets up the answers, signs in
 * and only then renders. It hands back the growing log of requests, so a test can press controls
 * and afterwards compare the bodies that were sent.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { statementReply } from '@/fixtures/statements';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { FinancialStatementsScreen } from './FinancialStatementsScreen';
import { STATEMENT_KIND, type StatementRequest } from './records';
import { FINANCIAL_STATEMENTS_MENU_PATH } from './rules';

type Answers = Parameters<typeof answerRequests>[0];

const reply = (kind: keyof typeof STATEMENT_KIND) => (request: { body: unknown }) =>
  statementReply(STATEMENT_KIND[kind], request.body as StatementRequest);

/**
 * The given answers are spread last, so a test replaces one endpoint and keeps the rest. Another
 * path stands for an account whose menus lack this report.
 */
async function show(answers: Answers = {}, path = FINANCIAL_STATEMENTS_MENU_PATH) {
  const sent = answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => [{ path }],
    'GET FiscalYear': () => ({ list: [] }),
    'POST statement/incomestatement': reply('incomeStatement'),
    'POST statement/balancesheet': reply('balanceSheet'),
    ...answers,
  });
  await signInBuyer();
  await showInApp(<FinancialStatementsScreen />);
  // A function rather than a list, so each call sees the requests sent up to that moment.
  const asked = () => sent.filter(({ url }) => url.startsWith('statement/'));
  return { sent, asked };
}

/**
 * Waits for the control first, because it may appear only after a reply has arrived.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const lineOf = (key: string) => screen.findByTestId(`financial-statements-line-${key}`);

test('the other statement is asked for without the control lines of the first', async () => {
  const { asked } = await show();
  await press('btn-financial-statements-hidden-lines');
  await lineOf('14-NET_CHECK');
  await press('financial-statements-kind-balance');
  await lineOf('11-BALANCE_CHECK');
  // The first statement is asked for plainly, then with its hidden lines; the change of statement
  // turns them off again, hence the last false.
  expect(asked().map(({ body }) => (body as StatementRequest).includeHiddenLines)).toEqual([
    false,
    true,
    false,
  ]);
  expect(screen.getByTestId('financial-statements-alert-BALANCE_CHECK')).toBeTruthy();
  expect(screen.queryByTestId('financial-statements-line-12-ASSET_CHECK')).toBeNull();
});

test('a comparison without its dates keeps the sheet open and is not sent', async () => {
  const { asked } = await show();
  await lineOf('1-REV');
  await press('btn-financial-statements-filter');
  await press('financial-statements-filter-compare');
  await press('btn-financial-statements-filters-apply');
  expect(await screen.findByText('برای بازه مقایسه هر دو تاریخ لازم است.')).toBeTruthy();
  // This one request is from the first rendering; the refused attempt added none.
  expect(asked()).toHaveLength(1);

  // Without the comparison its dates are no longer required, so the same button now goes through.
  await press('financial-statements-filter-compare');
  await press('financial-statements-filter-balanced');
  await press('btn-financial-statements-filters-apply');
  await waitFor(() => expect(screen.queryByTestId('sheet-financial-statements-filters')).toBeNull());
  expect(asked()).toHaveLength(2);
  expect(asked()[1]?.body).toMatchObject({ isBalanced: false, compareFromDate: null });
});

test('a refusal says what to do, until another attempt succeeds', async () => {
  const serverMessage = { description: 'سال مالی تعریف نشده است.' } as ApiError['serverMessage'];
  let answer: () => unknown = () => {
    throw new ApiError('validation', 'سال مالی تعریف نشده است.', { status: 400, serverMessage });
  };
  // The arrow reads answer at each request, so assigning a new one later changes the reply without
  // setting up the server again.
  await show({ 'POST statement/incomestatement': () => answer() });
  const error = await screen.findByTestId('financial-statements-error');
  expect(within(error).getByText('سال مالی تعریف نشده است.')).toBeTruthy();
  expect(screen.getByText(/سال مالی را در نسخه وب/)).toBeTruthy();

  // Keeping the promise's resolve in hand holds the retry open, which lets the test see that the
  // error stays while the new attempt runs.
  let arrive = (_: unknown) => {};
  answer = () => new Promise((resolve) => (arrive = resolve));
  await press('btn-retry');
  expect(screen.getByTestId('financial-statements-error')).toBeTruthy();
  // The reply succeeds but has no header, so the empty state is expected even though the list
  // holds a line.
  await act(async () => arrive({ header: null, list: [{ lineCode: 'A' }] }));
  await screen.findByTestId('financial-statements-empty');
});

test('without the menu nothing is asked for', async () => {
  const { sent } = await show({}, '/accounting/other');
  await screen.findByText('منوی «صورت‌های مالی» برای حساب شما فعال نیست.');
  // Sorting takes the order of the two requests out of the comparison. Neither the fiscal years
  // nor a statement may be among them.
  expect(sent.map(({ url }) => url).sort()).toEqual(['check', 'menus']);
});
