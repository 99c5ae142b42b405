/*
 * Runs the commission screen against canned server replies and checks what a user sees and how
 * often the server is asked. show() sets up the replies, signs in and renders, and a test
 * overrides just the replies it is about. Where a reply must change midway, the test passes a
 * function that calls the variable answer, so assigning to it affects the next request. press()
 * waits for its target, whereas textIn() reads at once and needs its container to be there
 * already.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { myCommissionReply, pooledCommissionReply, statementReply } from '@/fixtures/commission';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { MyCommissionScreen } from './MyCommissionScreen';

type Answers = Parameters<typeof answerRequests>[0];

/**
 * Gives back a handler, so the error is thrown when the request arrives and not while the test is
 * being set up.
 */
const refuse = (status: number, message: string) => () => {
  throw new ApiError('server', message, { status });
};

/**
 * The given answers are spread last and so replace the defaults with the same key. Sign-in comes
 * before rendering, because the screen sends its requests once it is shown. The returned list of
 * sent requests lets a test count them.
 */
async function show(answers: Answers = {}) {
  const sent = answerRequests({
    'POST commission/my': () => myCommissionReply(),
    'POST commission/my/pooled': () => pooledCommissionReply(),
    'POST commission/my/statement': () => statementReply(),
    'POST commission/formula/validate': () => ({
      variables: [{ code: 'Achievement', title: 'درصد تحقق', unit: 'نسبت' }],
    }),
    ...answers,
  });
  await signInBuyer();
  await showInApp(<MyCommissionScreen />);
  return sent;
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const textIn = (testID: string, text: string | RegExp) => within(screen.getByTestId(testID)).getByText(text);

// Follows an open line, a locked line and a pooled line from their amounts to their details. The
// wait for the pooled amount comes first, as the reads after it do not wait.
test('shows what a line earned, and how it came about', async () => {
  await show();
  await screen.findByTestId('commission-pooled-3-0-amount');
  expect(textIn('commission-open-0-amount', '۱۲٬۲۰۰٬۰۰۰ ریال')).toBeTruthy();
  expect(textIn('commission-locked-0-amount', '۱۴٬۰۰۰٬۰۰۰ ریال')).toBeTruthy();
  expect(textIn('commission-pooled', /^سهم شما \u2066۶۰٪/)).toBeTruthy();
  // A string matches the full text of an element, so this rules out a row labelled with just that
  // word, not longer texts that contain it.
  expect(within(screen.getByTestId('commission-pooled')).queryByText('پورسانت')).toBeNull();

  // A line without a result is an error, not an amount.
  expect(screen.queryByTestId('commission-open-1-amount')).toBeNull();
  await press('commission-open-1-toggle');
  expect(textIn('commission-open-1-detail', 'طرح پورسانت این برنامه فرمول معتبری ندارد.')).toBeTruthy();

  // The metric's title comes from the validate reply in show(), which shows that the lookup
  // reached the detail. The second press must take the detail out of the tree again.
  await press('commission-locked-0-toggle');
  expect(textIn('commission-locked-0-detail', 'درصد تحقق')).toBeTruthy();
  expect(textIn('commission-locked-0-detail', '۱۰۵٪')).toBeTruthy();
  expect(textIn('commission-locked-0-detail-payable', '۱۴٬۰۰۰٬۰۰۰ ریال')).toBeTruthy();
  await press('commission-locked-0-toggle');
  expect(screen.queryByTestId('commission-locked-0-detail')).toBeNull();
});

// Each row gives the status, the server's message and the testID of the state expected for it. The
// statement button has to be missing in all three, since the screen offers it only without a
// failure.
test.each([
  ['not deployed', 404, '', 'commission-not-deployed'],
  ['no salesperson', 400, 'شما فروشنده فعال نیستید', 'commission-not-salesperson'],
  ['another failure', 500, 'خراب', 'commission-error'],
])('%s has a state of its own, without the statement', async (_, status, message, testID) => {
  await show({ 'POST commission/my': refuse(status, message) });
  await screen.findByTestId(testID);
  expect(screen.queryByTestId('btn-commission-statement')).toBeNull();
});

// The second answer is a promise that never settles, which holds the retry in flight. The busy
// button can only be found if the error is still drawn during that time.
test('a failure stays while it is asked again', async () => {
  let answer = refuse(500, 'خراب') as () => unknown;
  await show({ 'POST commission/my': () => answer() });
  await screen.findByTestId('commission-error');
  answer = () => new Promise(() => {});
  await press('btn-retry');
  await waitFor(() => expect(screen.getByTestId('btn-retry')).toBeBusy());
});

// The first half expects a 404 to remove the section altogether; the second expects a 500 to leave
// an error with a retry.
test('the pool forecast leaves no trace where it is not deployed, and can be retried elsewhere', async () => {
  await show({ 'POST commission/my/pooled': refuse(404, '') });
  await screen.findByTestId('commission-open-0');
  await waitFor(() => expect(screen.queryByTestId('commission-pooled')).toBeNull());
  // The first screen is taken down so that the queries below cannot find its elements.
  await screen.unmount();

  let answer = refuse(500, 'خراب') as () => unknown;
  await show({ 'POST commission/my/pooled': () => answer() });
  await screen.findByTestId('commission-pooled-error');
  // finish gets its real function only when the request runs the promise, so it may be called only
  // after the button is busy. Until then the old message has to stay on screen.
  let finish = (_: object) => {};
  answer = () => new Promise((resolve) => (finish = resolve));
  await press('btn-retry');
  await waitFor(() => expect(screen.getByTestId('btn-retry')).toBeBusy());
  expect(screen.getByText('خراب')).toBeTruthy();
  finish(pooledCommissionReply());
  await screen.findByTestId('commission-pooled-3-0');
  expect(screen.queryByTestId('commission-pooled-error')).toBeNull();
});

// Counts the requests across presses: 0 after opening, 1 after the first press, which fails, and 2
// after pressing again for the same month. The third press follows a success with the range
// unchanged, so the count stays at 2.
test('a statement is asked for when its month is, once, and again after a failure', async () => {
  let answer = refuse(404, '') as () => unknown;
  const sent = await show({ 'POST commission/my/statement': () => answer() });
  const asked = () => sent.filter(({ url }) => url.endsWith('statement')).length;
  await press('btn-commission-statement');
  await screen.findByTestId('btn-commission-statement-show');
  expect(asked()).toBe(0);

  await press('btn-commission-statement-show');
  await screen.findByTestId('commission-statement-not-deployed');
  answer = () => ({ ...statementReply(), unapprovedCount: 1 });
  await press('btn-commission-statement-show');
  await screen.findByTestId('commission-statement-draft');
  // No toggle is pressed here: the lines of a statement are drawn open and locked, so the payable
  // amount is there at once.
  expect(textIn('commission-statement-line-0-detail-payable', '۱۴٬۰۰۰٬۰۰۰ ریال')).toBeTruthy();
  await press('btn-commission-statement-show');
  expect(asked()).toBe(2);

  // The month and its statement outlive the closing.
  await press('sheet-commission-statement-close');
  await waitFor(() => expect(screen.queryByTestId('sheet-commission-statement')).toBeNull());
  await press('btn-commission-statement');
  expect(await screen.findByTestId('commission-statement')).toBeTruthy();
});
