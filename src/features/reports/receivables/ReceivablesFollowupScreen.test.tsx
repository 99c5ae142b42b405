/*
 * Drives the whole receivables screen against a fake server, from sign-in to rendered rows. The
 * tests cover searching without new requests, the wording of empty results, and when an earlier
 * report may stand in for the one being loaded. Replies are functions of the request, so a test
 * can hold one back, fail it or swap it midway.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { sessionStore } from '@/core/session/session';
import { followupReply } from '@/fixtures/receivables';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests, type SentRequest } from '@/testing/server';
import { ReceivablesFollowupScreen } from './ReceivablesFollowupScreen';
import type { FollowupRequest } from './records';
import { RECEIVABLES_MENU_PATH } from './rules';

/**
 * Answers by the request body, so that each dimension gets rows of its own.
 */
const report = ({ body }: SentRequest) => followupReply(body as FollowupRequest);

/**
 * The answers are set up before signing in and rendering, so requests from either step already
 * meet them. What comes back is a function rather than a list: it filters at the time of the call
 * and so includes requests sent later.
 */
async function show(answer: (request: SentRequest) => unknown = report) {
  const sent = answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => [{ path: RECEIVABLES_MENU_PATH }],
    'POST receivable/followup': answer,
  });
  await signInBuyer();
  await showInApp(<ReceivablesFollowupScreen />);
  return () => sent.filter(({ url }) => url === 'receivable/followup');
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
/**
 * Needs the screen to be rendered already, because getBy doesn't wait as the findBy in press does.
 */
const type = (text: string) => fireEvent.changeText(screen.getByTestId('input-receivables-search'), text);
const textIn = (testID: string, text: string) => within(screen.getByTestId(testID)).queryByText(text);

// The search outlives the change of dimension: no city has the typed name, hence the text about
// the name. Clearing brings the rows back. Two requests in total, customer and city, prove that
// neither typing nor clearing sent one.
test('a typed name narrows what was loaded, also in another dimension, and asks for nothing', async () => {
  const asked = await show();
  await screen.findByTestId('receivables-row-2');
  await type('بهار');
  expect(screen.queryByTestId('receivables-row-1')).toBeNull();
  await press('receivables-dimension-city');
  await screen.findByText('ردیفی با این نام پیدا نشد.');
  expect(screen.getByPlaceholderText('جستجو در شهر')).toBeTruthy();
  await press('btn-receivables-clear');
  await screen.findByTestId('receivables-row-2');
  expect(textIn('receivables-row-0', '۱ مشتری')).toBeTruthy();
  expect(asked().map(({ body }) => (body as FollowupRequest).groupBy)).toEqual(['customer', 'city']);
});

test('an empty answer is explained by what was asked', async () => {
  await show(() => ({ list: [] }));
  await screen.findByText('مطالبه‌ای ثبت نشده است.');
  // Nothing was narrowed, so there is nothing to clear.
  expect(screen.queryByTestId('btn-receivables-clear')).toBeNull();
  expect(textIn('receivables-summary-total', '—')).toBeTruthy();

  const choose = async (choice: string) => {
    await press('btn-receivables-filter');
    await press(choice);
    await press('btn-receivables-filters-apply');
    // Waits for the sheet to go, so that the next round opens a fresh one instead of pressing into
    // the one that is closing.
    await waitFor(() => expect(screen.queryByTestId('sheet-receivables-filters')).toBeNull());
  };
  await choose('receivables-kind-cheque');
  await screen.findByText('مطالبه‌ای با این فیلترها پیدا نشد.');
  await choose('receivables-only-overdue');
  await screen.findByText('هیچ ردیف سررسیدگذشته‌ای با این فیلترها نیست.');
});

test('the last report stands in while another loads, not once that has failed', async () => {
  // Replaced by the reject function of the pending promise once another dimension is requested,
  // which lets the test choose the moment of failure.
  let fail = (_: unknown) => {};
  await show((request) =>
    (request.body as FollowupRequest).groupBy === 'customer'
      ? report(request)
      : new Promise((_, reject) => (fail = reject)),
  );
  await screen.findByTestId('receivables-row-0');
  await press('receivables-dimension-seller');
  // The new placeholder proves that the dimension has switched; without this wait, the old row
  // might be found simply because nothing had happened yet.
  await waitFor(() => expect(screen.getByPlaceholderText('جستجو در فروشنده')).toBeTruthy());
  expect(screen.getByTestId('receivables-row-0')).toBeTruthy();
  await act(async () => fail(new ApiError('server', 'گزارش آماده نیست.')));
  // The server's own message is shown in preference to the general text of the list.
  expect(within(await screen.findByTestId('receivables-error')).getByText('گزارش آماده نیست.')).toBeTruthy();
  expect(screen.queryByTestId('receivables-row-0')).toBeNull();
});

test('the figures of one business never stand in for those of another', async () => {
  let answer: (request: SentRequest) => unknown = report;
  // Wrapped in a function so that answer is looked up for each request; passing it directly would
  // fix the first reply for good.
  await show((request) => answer(request));
  await screen.findByTestId('receivables-row-0');
  // Never settles, which keeps the second business in its loading state while the checks run.
  answer = () => new Promise(() => {});
  await act(async () => {
    const session = sessionStore.get();
    // Also narrows the type, so that the profile can be spread below.
    if (session.status !== 'signedIn' || !session.profile) throw new Error('Nobody is signed in.');
    sessionStore.set({ ...session, profile: { ...session.profile, shopId: 'another' } });
  });
  expect(screen.queryByTestId('receivables-row-0')).toBeNull();
  expect(textIn('receivables-summary-total', '…')).toBeTruthy();
});
