/*
 * Tests the debts screen as a user meets it, against a stubbed server, and the debt card alone
 * through its spoken label. Each screen test starts with show, which sets up the replies, signs
 * in, renders, and returns a reader for the list requests sent so far. The tests then check both
 * sides: what is on the screen and what was asked of the server.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { debtsFixtures } from '@/fixtures/debts';
import { showInApp, showWidget, signInBuyer } from '@/testing/render';
import { answerRequests, type SentRequest } from '@/testing/server';
import { DebtCard } from './DebtCard';
import { DebtsScreen } from './DebtsScreen';
import type { DebtRow, DebtVariantKey } from './records';
import type { DebtListBody } from './request';
import { BUYER_DEBTS_MENU_PATH, DEBTS_MENU_PATH } from './variants';

/**
 * The default reply passes the request body to the fixture, so the answer can differ by variant:
 * the tests below see three debts for the buyer menu and two for the other.
 */
const debts = ({ body }: SentRequest) => debtsFixtures()[0]?.reply(body, '');

/**
 * The replies are set up before signing in and rendering, so that requests made by either find an
 * answer. What comes back is a function and not a list, because more requests follow while a test
 * runs and each call must look at the record again.
 */
async function show(menus: string[], answer: (request: SentRequest) => unknown = debts) {
  const sent = answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => menus.map((path) => ({ path })),
    'POST receipt/repCredit': answer,
  });
  await signInBuyer();
  await showInApp(<DebtsScreen />);
  return () => sent.filter(({ url }) => url === 'receipt/repCredit').map(({ body }) => body as DebtListBody);
}

/**
 * Pressing waits for the element to appear, while typing expects it to be there already. A test
 * therefore has to open a sheet and wait for something in it before it types.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);

test('who holds neither menu is told so, and who holds one needs no switch', async () => {
  const asked = await show([]);
  expect(await screen.findByText('منوی «بدهی‌ها» برای حساب شما فعال نیست.')).toBeTruthy();
  expect(asked()).toEqual([]);
  await screen.unmount();

  // With the buyer menu alone there is nothing to switch to, and the filter sheet offers the
  // description but no amount range.
  await show([BUYER_DEBTS_MENU_PATH]);
  expect(await screen.findByText('۳ قلم بدهی باز')).toBeTruthy();
  expect(screen.queryByTestId('debts-view')).toBeNull();
  await press('btn-debts-filter');
  expect(await screen.findByTestId('debts-filter-description')).toBeTruthy();
  expect(screen.queryByTestId('debts-filter-amount-from')).toBeNull();
});

test('each variant starts without the search and the filters of the other', async () => {
  const asked = await show([BUYER_DEBTS_MENU_PATH, DEBTS_MENU_PATH]);
  expect(await screen.findByText('بدهی به تامین‌کنندگان')).toBeTruthy();
  // Three restrictions are entered, but the code is a word and not a number. The flag and the
  // amount remain, which gives the count of 2 and the two keys in the filter model.
  await press('debts-flag-overdue');
  await press('btn-debts-filter');
  await type('debts-filter-code', 'کد');
  await type('debts-filter-amount-from', '۵۰۰');
  await press('btn-debts-filters-apply');
  // What can't be read doesn't count.
  expect(await screen.findByText('فیلتر (۲)')).toBeTruthy();
  await waitFor(() =>
    expect(Object.keys(asked().at(-1)?.agGridRequest.filterModel ?? {})).toEqual(['flag', 'amountStr']),
  );

  // Choosing the other variant mounts a new view, so the flag is back at its first choice and the
  // filter button shows no count.
  await press('debts-view-buyer');
  expect(await screen.findByText('بدهی به فروشندگان')).toBeTruthy();
  expect(screen.getByTestId('debts-flag-all')).toBeChecked();
  expect(screen.queryByText(/^فیلتر \(/)).toBeNull();
  await waitFor(() =>
    expect(asked().at(-1)).toMatchObject({ isSeller: false, agGridRequest: { filterModel: {} } }),
  );
});

test('a search that finds nothing can be taken back, and what was left in the sheet is forgotten', async () => {
  const asked = await show([DEBTS_MENU_PATH]);
  await screen.findByText('۲ قلم بدهی باز');
  await press('btn-debts-filter');
  // This choice is made in the draft only. The sheet is closed without applying, so it must show
  // the unrestricted choice when it is opened again.
  await press('debts-filter-aging-4');
  await press('sheet-debts-filters-close');
  await waitFor(() => expect(screen.queryByTestId('sheet-debts-filters')).toBeNull());
  await press('btn-debts-filter');
  expect(await screen.findByTestId('debts-filter-aging-all')).toBeChecked();
  await press('btn-debts-filters-apply');

  await type('input-debts-search', ' هیچ ');
  expect(await screen.findByText('بدهی‌ای با این فیلترها پیدا نشد.')).toBeTruthy();
  // Two requests in all: the first load and the trimmed search. Applying an unchanged sheet must
  // not ask again, nor may the spaces around the word reach the server.
  expect(asked().map(({ searchText }) => searchText)).toEqual([null, 'هیچ']);
  await press('btn-debts-clear');
  expect(await screen.findByText('۲ قلم بدهی باز')).toBeTruthy();
  expect(screen.queryByTestId('btn-debts-clear')).toBeNull();
});

test('a failure stays until the next answer has come, and a failed page keeps the rows', async () => {
  // A total of 21 against a first page of 20 rows leaves exactly one row for a second page.
  const page = (length: number) => ({ list: Array(length).fill({ amount: 1 }), totalRecords: 21 });
  const fail = () => {
    throw new ApiError('server', 'خراب');
  };
  // The server looks this variable up at each request, so the test can swap the reply between
  // steps.
  let answer: (request: SentRequest) => unknown = fail;
  const asked = await show([DEBTS_MENU_PATH], (request) => answer(request));
  expect(within(await screen.findByTestId('debts-error')).getByText('خراب')).toBeTruthy();
  // Takes over the resolve function of the pending reply. The request stays open until the test
  // calls it, which gives time to see the retry button busy.
  let arrive = (_: unknown) => {};
  answer = () => new Promise((resolve) => (arrive = resolve));
  await press('btn-retry');
  await waitFor(() => expect(screen.getByTestId('btn-retry')).toBeBusy());
  await act(async () => arrive(page(20)));
  expect(await screen.findByText('۲۱ قلم بدهی باز')).toBeTruthy();

  answer = fail;
  await fireEvent(screen.getByTestId('debts-list'), 'endReached');
  await screen.findByTestId('btn-debts-retry-page');
  // Reaching the end again while the page has failed must send nothing; only the retry button may.
  await fireEvent(screen.getByTestId('debts-list'), 'endReached');
  answer = () => page(1);
  await press('btn-debts-retry-page');
  await waitFor(() => expect(screen.queryByTestId('btn-debts-retry-page')).toBeNull());
  const starts = () => asked().map(({ agGridRequest }) => agGridRequest.startRow);
  // In order: the failed first load, its retry, the failed second page, and its retry. A fifth
  // entry would mean that the second endReached had asked too.
  expect(starts()).toEqual([0, 0, 20, 20]);

  // A refresh reads all that is on the screen.
  answer = () => page(20);
  await act(async () => screen.getByTestId('debts-list').props.refreshControl.props.query.refetch());
  // The two new entries are the refresh, which reads both loaded pages from their starts at 0 and
  // 20.
  expect(starts()).toEqual([0, 0, 20, 20, 0, 20]);
});

const LATE: DebtRow = { amount: 5000, paymentDate: '2026-11-02', paymentDeadline: -18, flag: -1 };

// Each label lists the parts in the card's speaking order. The rows differ in where a part comes
// from: bucket 4 is named by the shared labels, the seller's own bucket text wins over bucket 2,
// and bucket 9 has no label and is left out. The third row has no name, so its description takes
// that place.
test.each<[string, DebtVariantKey, DebtRow, string]>([
  [
    'a supplier',
    'payable',
    { ...LATE, buyerDetailName: 'مهرگان', agingBucket: 4 },
    'مهرگان، ۱۸ روز تاخیر، ۵٬۰۰۰ ریال، سررسید ۱۴۰۵/۰۸/۱۱، ۲۲ تا ۳۰ روز',
  ],
  [
    'a seller',
    'buyer',
    {
      ownerBusinessName: 'البرز',
      ownerCity: 'کرج',
      flag: 1,
      paymentDeadline: 15,
      agingBucket: 2,
      agingBucketDesc: 'تازه',
    },
    'البرز، کرج، ۱۵ روز مانده، — ریال، سررسید —، تازه',
  ],
  [
    'a nameless debt without a deadline',
    'payable',
    { ...LATE, paymentDeadline: null, description: 'چک', agingBucket: 9 },
    'چک، ۵٬۰۰۰ ریال، سررسید ۱۴۰۵/۰۸/۱۱',
  ],
  ['a bare debt of today', 'payable', { flag: 0, paymentDeadline: 0 }, '—، امروز، — ریال، سررسید —'],
])('the card of %s says what is known', async (_, variant, row, label) => {
  await showWidget(<DebtCard variant={variant} row={row} />);
  expect(screen.getByLabelText(label)).toBeTruthy();
  // None of the rows carries a penalty, so its line must be absent.
  expect(screen.queryByText(/^جریمه/)).toBeNull();
  // A description that serves as the name isn't said twice.
  expect(screen.queryAllByText('چک').length).toBeLessThan(2);
});
