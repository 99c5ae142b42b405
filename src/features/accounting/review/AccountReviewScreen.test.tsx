/*
 * Drives the whole account review screen through its menu check, with requests answered from
 * fixtures and files caught in memory. `show` sets the answers, signs in and renders; the tests
 * then press and type by test ID, and check both the screen and the bodies that were sent. Files
 * and toasts are kept at module level, so they are reset before each test.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { accountReviewFixtures } from '@/fixtures/accountReview';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { AccountReviewScreen } from './AccountReviewScreen';
import { ACCOUNT_REVIEW_EXCEL_ROLE, ACCOUNT_REVIEW_MENU_PATH, DOCUMENTS_MENU_PATH } from './levels';

/**
 * Jest hoists `jest.mock` above this line and lets its factory refer to outer variables only when
 * their names begin with `mock`.
 */
const mockWritten: [name: string, text: string][] = [];
jest.mock('@/platform/files', () => ({
  files: {
    async writeToCache(name: string, content: Iterable<Uint8Array>) {
      // The chunks are joined before decoding, because a Persian letter takes several bytes and
      // could be split between two chunks.
      mockWritten.push([name, new TextDecoder().decode(Buffer.concat([...content]))]);
    },
  },
}));
jest.mock('@/platform/sharing', () => ({ sharing: { isAvailable: async () => true, share: jest.fn() } }));

type Answers = Parameters<typeof answerRequests>[0];
/**
 * Keys have the form 'POST account/list', the same as the overrides given to `show`, so a test can
 * replace one answer by its key.
 */
const FIXTURES: Answers = Object.fromEntries(
  accountReviewFixtures().map(({ method, path, reply }) => [
    `${method} ${path}`,
    ({ body }: { body: unknown }) => reply(body, path),
  ]),
);
const ALL_MENUS = [ACCOUNT_REVIEW_MENU_PATH, DOCUMENTS_MENU_PATH];

/**
 * Later spreads win: a test's own answers replace the fixtures, and both may replace the role and
 * menu answers. The answers are in place before signing in, so requests are answered from then on.
 */
async function show(answers: Answers = {}, menus = ALL_MENUS, roles = [ACCOUNT_REVIEW_EXCEL_ROLE]) {
  const sent = answerRequests({
    'POST check': () => ({ roleList: roles }),
    'GET menus': () => menus.map((path) => ({ path })),
    ...FIXTURES,
    ...answers,
  });
  await signInBuyer();
  await showInApp(<AccountReviewScreen />);
  // Filters `sent` at each call, so a test may ask again after a further step and see the newer
  // requests.
  const bodiesOf = (path: string) =>
    sent.filter(({ url }) => url === path).map(({ body }) => body as Record<string, unknown>);
  return { sent, bodiesOf };
}

/**
 * Waits for the element to appear, whereas `type` needs its field to be on the screen already.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);
/**
 * Throws inside an answer, which makes that request fail with a server error carrying this
 * message.
 */
const refuse = (message: string) => {
  throw new ApiError('server', message);
};
beforeEach(() => {
  // Emptied in place, as the file mock holds on to this same array.
  mockWritten.length = 0;
  expireToast(currentToast()?.id ?? 0);
});

test('asks for nothing without its menu', async () => {
  const { sent } = await show({}, [DOCUMENTS_MENU_PATH]);
  await screen.findByText('منوی «مرور حساب‌ها» برای حساب شما فعال نیست.');
  // Sorted, since the order of the two requests is not what matters. Any request for accounts or
  // fiscal years would make the list longer and fail the test.
  expect(sent.map(({ url }) => url).sort()).toEqual(['check', 'menus']);
});

test('a selection narrows the next level, shows as a chip and is taken back', async () => {
  const { bodiesOf } = await show();
  await press('account-review-account-0');
  await press('account-review-level-2');
  expect(await screen.findByLabelText('انتخاب کل موجودی نقد')).toBeTruthy();
  expect(bodiesOf('account/list').at(-1)).toMatchObject({ level: 2, parentAccountIds: ['g1'] });
  // One selection has its own chip to remove it; the button that clears all appears from the
  // second one on.
  expect(screen.queryByTestId('account-review-selected-clear')).toBeNull();
  await press('account-review-account-1');
  expect(screen.getByText('کل: حساب‌های دریافتنی ×')).toBeTruthy();
  // The tab is ticked because its level now holds a selection, not because it is the open one.
  expect(screen.getByText('کل ✓')).toBeTruthy();
  await press('account-review-selected-clear');
  expect(screen.queryByTestId('account-review-selection')).toBeNull();
  await screen.findByTestId('account-review-account-1');
  // Level 2 is still open, but with the group gone its accounts are asked for without a parent.
  expect(bodiesOf('account/list').at(-1)).not.toHaveProperty('parentAccountIds');
});

test('a search keeps the totals, and each level begins with an empty one', async () => {
  await show();
  await screen.findByText('۲ حساب');
  await type('input-account-review-search', 'هیچ');
  await screen.findByText('۰ حساب');
  expect(screen.getByTestId('account-review-accounts-empty')).toBeTruthy();
  expect(screen.queryByTestId('btn-account-review-export')).toBeNull();
  // The sum of both debits, 12,500,000 and 25,000,000, although the search has left no account in
  // the list.
  expect(within(screen.getByTestId('account-review-totals')).getByText('۳۷,۵۰۰,۰۰۰')).toBeTruthy();
  await press('account-review-level-2');
  await screen.findByTestId('account-review-account-0');
  // The tab is keyed by its level, so changing the level mounts a new one with an empty search.
  expect(screen.getByTestId('input-account-review-search').props.value).toBe('');
});

test('the file of accounts holds the columns that the summary hides', async () => {
  await show();
  expect(
    within(await screen.findByTestId('account-review-account-0')).queryByText('نام حساب والد'),
  ).toBeNull();
  await press('btn-account-review-export');
  await waitFor(() => expect(mockWritten).toHaveLength(1));
  const [name, text] = mockWritten[0] ?? [];
  // `\d` matches Latin digits only, so the time stamp in the name must be Latin while the cells
  // below are in Persian digits.
  expect(name).toMatch(/^مرور حساب‌ها - گروه \d{8}-\d{4}\.csv$/);
  // Grouped amounts contain commas and are therefore quoted; the plain zero is not. A missing
  // parent name is written as a dash.
  expect(text?.split('\r\n')).toEqual([
    'ردیف,کد حساب,نام حساب,نام حساب والد,بدهکار,بستانکار,مانده بدهکار,مانده بستانکار',
    '۱,۱,دارایی‌های جاری,—,"۱۲,۵۰۰,۰۰۰","۴,۰۰۰,۰۰۰","۸,۵۰۰,۰۰۰",۰',
    '۲,۳,بدهی‌های جاری,—,"۲۵,۰۰۰,۰۰۰","۸,۰۰۰,۰۰۰","۱۷,۰۰۰,۰۰۰",۰',
  ]);
});

test('a reversed range of numbers is not applied; clearing takes back every filter', async () => {
  const { bodiesOf } = await show();
  await press('btn-account-review-filters');
  await type('input-account-review-from-code', '۱۰');
  // One bound is typed in Persian digits and one in Latin, and 10 against 9 must be compared as
  // numbers: as text, '10' would sort before '9'.
  await type('input-account-review-to-code', '9');
  await press('check-account-review-unbalanced');
  await press('btn-account-review-apply');
  expect(screen.getByText('از شماره نباید بزرگ‌تر از تا شماره باشد.')).toBeTruthy();
  // The summary still reads "no filter", so the refused values never reached the screen's filters.
  expect(screen.getByText('بدون فیلتر')).toBeTruthy();
  await type('input-account-review-to-code', '');
  await press('btn-account-review-apply');
  // An emptied bound leaves the range open. The box ticked before the refused attempt is still
  // ticked, so the sheet kept its draft.
  await waitFor(() =>
    expect(bodiesOf('account/list').at(-1)).toMatchObject({ fromCode: 10, withUnBalanced: true }),
  );
  await screen.findByTestId('account-review-account-0');
  await press('btn-account-review-filters');
  await press('btn-account-review-reset');
  expect(screen.getByText('بدون فیلتر')).toBeTruthy();
});

test('parties are searched once the typing rests, and clearing waits likewise', async () => {
  const { bodiesOf } = await show();
  await press('account-review-level-4');
  await screen.findByTestId('account-review-detail-2');
  const asked = () => bodiesOf('detail/list').map(({ filterModel }) => filterModel);
  await type('input-account-review-detail-search', '۲۰');
  // Checked right after typing: only the first, unfiltered request has gone out so far.
  expect(asked()).toEqual([{}]);
  await waitFor(() => expect(asked().at(-1)).toHaveProperty('detailCode.filter', '20'));
  await type('input-account-review-detail-search', '');
  await press('account-review-record-type-Vendor');
  // The four requests are: no filter, code 20, code 20 with the role, then the role alone.
  // Choosing a role is sent at once with the old search, and the cleared search follows after its
  // wait.
  await waitFor(() => expect(asked()).toHaveLength(4));
  const role = { filterType: 'set', values: ['Vendor'] };
  expect(asked().slice(2)).toEqual([
    { detailCode: expect.anything(), recordType: role },
    { recordType: role },
  ]);
  await screen.findByTestId('account-review-detail-2');
});

describe("a party's turnover", () => {
  // Opens the parties and asks for the first one's turnover file; each test passes only the
  // answers that differ.
  const ask = async (answers: Answers) => {
    const { bodiesOf } = await show(answers);
    await press('account-review-level-4');
    await press('btn-account-review-turnover-0');
    return bodiesOf;
  };

  test('is a file of its own columns, credit before debit', async () => {
    const bodiesOf = await ask({});
    await waitFor(() => expect(mockWritten).toHaveLength(1));
    const [name, text] = mockWritten[0] ?? [];
    expect(name).toMatch(/^عملکرد مالی مشتری ۲۰۰۰۱ /);
    expect(text?.split('\r\n')[0]).toBe('شماره سند موقت,تاریخ,شرح سند,بستانکار,بدهکار,مانده,تشخیص,توضیحات');
    expect(bodiesOf('document/detail')).toEqual([
      expect.objectContaining({ detailId: 'd1', fiscalYearId: 1405, fromLevel: 4, pageNumber: 1 }),
    ]);
  });

  test('is no file without any', async () => {
    // An empty turnover is reported by a toast, and nothing may be written to the cache.
    await ask({ 'POST document/detail': () => ({ list: [] }) });
    await waitFor(() => expect(currentToast()?.text).toBe('گردشی برای این تفصیلی پیدا نشد.'));
    expect(mockWritten).toEqual([]);
  });

  test.each([
    ['none is defined', () => ({ list: [] }), 'سال مالی پیش‌فرض تعریف نشده است.'],
    ['it could not be read', () => refuse('سرور پاسخ نداد'), 'سرور پاسخ نداد'],
  ])('names the fiscal year as the reason when %s', async (_, reply, message) => {
    // Both cases end in a toast: an empty list gets the screen's own text, while a failed read
    // shows the server's message.
    await ask({ 'GET FiscalYear': reply });
    await waitFor(() => expect(currentToast()?.text).toBe(message));
  });
});

test('without the role there are neither downloads nor turnover files', async () => {
  await show({}, ALL_MENUS, []);
  await press('account-review-level-4');
  // The row is awaited first; before it loads, the buttons would be absent anyway and the checks
  // below would prove nothing.
  await screen.findByTestId('account-review-detail-0');
  expect(screen.queryByTestId('btn-account-review-detail-download')).toBeNull();
  expect(screen.queryByTestId('btn-account-review-turnover-0')).toBeNull();
});

test('a line goes on with its document, and opens it where the menu is held', async () => {
  await show();
  await press('account-review-level-5');
  const next = within(await screen.findByTestId('account-review-document-1'));
  // The document number is wrapped in Unicode isolates (U+2066 and U+2069), which keep it left to
  // right inside the Persian sentence.
  expect(next.getByText('ادامهٔ سند \u2066۱۴۰۵-۱۰۴\u2069')).toBeTruthy();
  // The second line of a document does not repeat its status and date, but still shows its own
  // account code.
  expect(next.queryByText('تایید شده')).toBeNull();
  expect(next.queryByText('تاریخ')).toBeNull();
  expect(next.getByText('کد حساب')).toBeTruthy();
  await press('account-review-document-2');
  expect(router.push).toHaveBeenCalledWith({ pathname: '/documents/[id]', params: { id: 'doc2' } });
});

test('without the documents menu a line is no button', async () => {
  await show({}, [ACCOUNT_REVIEW_MENU_PATH]);
  await press('account-review-level-5');
  await screen.findByTestId('account-review-document-0');
  expect(screen.queryByText('مشاهده سند')).toBeNull();
  // The press goes to a line without a handler, so no navigation may follow.
  await press('account-review-document-0');
  expect(router.push).not.toHaveBeenCalled();
});

test('a page that fails keeps the rows before it, and is asked for again', async () => {
  // Read at each request, so setting it to false repairs the service between the first try and the
  // retry.
  let isBroken = true;
  const { bodiesOf } = await show({
    'POST document/detail': ({ body }) => {
      const { pageNumber } = body as { pageNumber: number };
      if (pageNumber === 2 && isBroken) refuse('خراب');
      // 20 rows with a total of 21 leave one for a second page, so reaching the end asks for page
      // 2.
      return { list: Array.from({ length: pageNumber === 1 ? 20 : 1 }, () => ({})), totalRecords: 21 };
    },
  });
  await press('account-review-level-5');
  await screen.findByTestId('account-review-document-0');
  await fireEvent(screen.getByTestId('account-review-document-0'), 'endReached');
  isBroken = false;
  await press('btn-account-review-document-retry');
  // Page 2 is asked for twice and page 1 once: the retry does not load the earlier rows again.
  await waitFor(() =>
    expect(bodiesOf('document/detail').map(({ pageNumber }) => pageNumber)).toEqual([1, 2, 2]),
  );
});

test('each visit of the tab begins anew', async () => {
  await show();
  await press('account-review-account-0');
  await screen.findByTestId('account-review-selection');
  // Takes the focus from the screen and gives it back, as when the user leaves the tab and
  // returns.
  await standAt({ isFocused: false });
  await standAt({});
  await screen.findByTestId('account-review-account-0');
  expect(screen.queryByTestId('account-review-selection')).toBeNull();
});
