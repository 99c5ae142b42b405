/*
 * Renders the customer card list and detail screens against a simulated server and checks what
 * they show and which requests they send. Each test signs in with fixture answers, overrides those
 * it cares about, and gets back a function that reads the bodies sent so far. Answers that wait,
 * fail or change between calls bring the screens into their loading, error and retry states.
 * Summary, details and print are answered separately, so the tests can tell which part was asked
 * for and how often.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { customerCardFixtures, DEMO_PARTIES } from '@/fixtures/customerCards';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, type SentRequest } from '@/testing/server';
import { CUSTOMER_CARD_MENU_PATH } from './access';
import { CustomerCardDetailScreen } from './detail/CustomerCardDetailScreen';
import { CustomerCardListScreen } from './list/CustomerCardListScreen';

type Answers = Parameters<typeof answerRequests>[0];

/**
 * Keyed by method and path like the answers of a test, so that an override replaces the fixture of
 * the same request.
 */
const fixtures: Answers = Object.fromEntries(
  customerCardFixtures().map(({ path, reply }) => [`POST ${path}`, ({ body }) => reply(body, path)]),
);
const SUMMARY = 'POST credit/customerCard/summary';
const DETAILS = 'POST credit/customerCard/details';
const PRINT = 'POST credit/customerCard/print';
/**
 * The cast drops the possible undefined of the two elements; the fixtures have to hold at least
 * two parties.
 */
const [FIRST, SECOND] = DEMO_PARTIES as [(typeof DEMO_PARTIES)[0], (typeof DEMO_PARTIES)[0]];

/**
 * Fails after 20 ms and not at once, so the screen spends a moment waiting before the request is
 * lost.
 */
const lose = async () => {
  await new Promise((resolve) => setTimeout(resolve, 20));
  throw new Error('lost');
};

async function sign(answers: Answers = {}, menus = [CUSTOMER_CARD_MENU_PATH]): Promise<SentRequest[]> {
  // Later spreads win: a test's own answers replace the fixtures, and both can replace the two
  // sign-in answers above them.
  const sent = answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => menus.map((path) => ({ path })),
    ...fixtures,
    ...answers,
  });
  await signInBuyer();
  return sent;
}

async function showList(answers?: Answers) {
  const sent = await sign(answers);
  await showInApp(<CustomerCardListScreen />);
  // Filters `sent` anew at each call, so requests made after rendering are seen as well.
  return () => sent.filter(({ url }) => url === 'credit/remain').map(({ body }) => body);
}

async function showCard(answers?: Answers, menus?: string[]) {
  // An undefined `menus` takes the default with the card's menu, while an empty array signs in
  // without any.
  const sent = await sign(answers, menus);
  // The route is set before rendering, since the screen depends on its id. The name given here
  // differs from the party's own, which shows whether a title came from the route or from the
  // reply.
  await standAt({ params: { id: FIRST.detailId, name: 'از فهرست' } });
  await showInApp(<CustomerCardDetailScreen />);
  return (part: string) => sent.filter(({ url }) => url.endsWith(part)).map(({ body }) => body);
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const textIn = (testID: string, text: string | RegExp) =>
  within(screen.getByTestId(testID)).queryByText(text);

describe('the list', () => {
  test('is narrowed by what the service offers, and cleared as a whole', async () => {
    const bodies = await showList();
    expect(await screen.findByText('۴۵ طرف حساب')).toBeTruthy();
    await press('btn-customer-card-filters');
    await press('customer-card-balance-creditor');
    await press('btn-customer-card-filters-apply');
    // Applying the filters leads to a new request some time later, so the last body is polled
    // until it carries the choice.
    await waitFor(() => expect(bodies().at(-1)).toMatchObject({ filters: { balanceStatus: 'creditor' } }));
    await fireEvent.changeText(screen.getByTestId('input-customer-card-search'), ' هیچ ');
    expect(await screen.findByText('طرف حسابی با این فیلترها پیدا نشد.')).toBeTruthy();
    // The blanks around the typed text aren't sent.
    expect(bodies().at(-1)).toMatchObject({ searchText: 'هیچ' });
    // One press removes both the balance filter and the search text, which brings all 45 parties
    // back.
    await press('btn-customer-card-empty-clear');
    expect(await screen.findByText('۴۵ طرف حساب')).toBeTruthy();
    expect(screen.queryByTestId('btn-customer-card-clear')).toBeNull();
  });

  test('shows a row that two pages hold once, and opens its card', async () => {
    const row = { detailId: 'd1', detailName: 'بهار', city: 'ری' };
    // Each page gets this same reply. Two rows out of a total of 4 leave more to load, so reaching
    // the end asks for a second page.
    const bodies = await showList({
      'POST credit/remain': () => ({ list: [row, { detailName: 'بی‌نام' }], totalRecords: 4 }),
    });
    await fireEvent(await screen.findByTestId('customer-card-list'), 'endReached');
    await waitFor(() => expect(bodies()).toHaveLength(2));
    // Of the four rows received, the second `d1` is dropped, while the two rows without an id
    // can't be matched and both stay. That leaves three, the last at index 2.
    expect(await screen.findByTestId('customer-card-row-2')).toBeTruthy();
    expect(screen.getAllByText('بهار | ری')).toHaveLength(1);
    // This reply offers no filters, so there is no button for them.
    expect(screen.queryByTestId('btn-customer-card-filters')).toBeNull();
    await press('customer-card-row-0-view');
    expect(router.push).toHaveBeenCalledWith({
      pathname: '/customer-card-detail',
      params: { id: 'd1', name: 'بهار | ری' },
    });
  });
});

describe('the card', () => {
  test('asks for nothing without its menu', async () => {
    const sent = await showCard({}, []);
    expect(await screen.findByTestId('customer-card-denied')).toBeTruthy();
    // Access is decided before any request for the card goes out.
    expect([...sent('summary'), ...sent('details')]).toEqual([]);
  });

  test('of another counterparty shows nothing of the last one', async () => {
    let isSlow = false;
    await showCard({
      // A promise that never settles keeps the second party loading, so anything still on screen
      // would belong to the first.
      [SUMMARY]: (request) => (isSlow ? new Promise(() => {}) : fixtures[SUMMARY]?.(request)),
      [DETAILS]: (request) => (isSlow ? new Promise(() => {}) : fixtures[DETAILS]?.(request)),
    });
    await press('customer-card-role-0');
    // Either set of digits is accepted for the number in the name.
    expect(screen.getByTestId('customer-card-title')).toHaveTextContent(/بهار ۱$|بهار 1$/);
    isSlow = true;
    await standAt({ params: { id: SECOND.detailId, name: SECOND.detailName } });
    expect(screen.queryByTestId('customer-card-title')).toBeNull();
  });

  test('keeps the last statement until that of another role is there', async () => {
    // Replaced once the held request arrives; calling it then releases the reply.
    let finish = (_: unknown) => {};
    const sent = await showCard({
      [DETAILS]: (request) => {
        const reply = fixtures[DETAILS]?.(request);
        const { statementRole } = request.body as { statementRole: number };
        // Role 1 is answered at once, and a request for another role waits until the test calls
        // `finish`.
        return statementRole === 1 ? reply : new Promise((resolve) => (finish = () => resolve(reply)));
      },
    });
    await press('customer-card-ledger-toggle');
    await press('customer-card-role-0');
    // The new role is already pressed, but its reply is still held, so the closing balance is
    // still that of the customer role.
    expect(screen.getByText('مانده پایان دوره (مشتری)')).toBeTruthy();
    await waitFor(() => expect(sent('details')).toHaveLength(2));
    finish(null);
    expect(await screen.findByText('مانده پایان دوره (همه)')).toBeTruthy();
    // The statement depends on the role and the summary doesn't, so only the details are asked for
    // again.
    expect(sent('summary')).toHaveLength(1);
  });

  test('says which part failed, and retries that part alone', async () => {
    let answer: Answers[string] = lose;
    // Looks `answer` up at each request, so assigning it later changes what the retry meets.
    const sent = await showCard({ [DETAILS]: (request) => answer(request) });
    expect(await screen.findByTestId('customer-card-details-error')).toBeTruthy();
    expect(screen.getByTestId('counterparty-roles')).toBeTruthy();
    expect(screen.queryByTestId('customer-card-aging')).toBeNull();
    let finish = () => {};
    // The retry is held open long enough to see the busy button before it succeeds.
    answer = (request) => new Promise((resolve) => (finish = () => resolve(fixtures[DETAILS]?.(request))));
    await press('btn-retry');
    await waitFor(() => expect(screen.getByTestId('btn-retry')).toBeBusy());
    finish();
    expect(await screen.findByTestId('customer-card-aging')).toBeTruthy();
    expect(screen.queryByTestId('customer-card-details-error')).toBeNull();
    // The summary had succeeded, so it isn't repeated, and the print reply isn't needed as a
    // substitute.
    expect([sent('summary').length, sent('print').length]).toEqual([1, 0]);
  });

  test('comes from the print reply once both parts have failed', async () => {
    // Print fails at first too; otherwise it would fill the card before the error could be seen.
    let print: Answers[string] = lose;
    await showCard({ [SUMMARY]: lose, [DETAILS]: lose, [PRINT]: (request) => print(request) });
    expect(await screen.findByTestId('customer-card-error')).toBeTruthy();
    print = (request) => fixtures[PRINT]?.(request);
    await press('btn-retry');
    expect(await screen.findByTestId('counterparty-roles')).toBeTruthy();
    expect(screen.getByTestId('customer-card-ledger')).toBeTruthy();
    expect(screen.queryByTestId('btn-retry')).toBeNull();
  });

  test('shows the text of a role without a number, and its settled accounts on demand', async () => {
    // The balance comes only as text, so its digits are turned into Persian ones but its comma
    // stays as sent. The single account has a balance of 0 and is hidden until the switch is
    // pressed.
    const role = {
      role: 1,
      roleDesc: 'مشتری',
      isVisible: true,
      balance: '2,500',
      accounts: [{ accountCodeStr: '1301', balance: '0' }],
    };
    await showCard({ [SUMMARY]: () => ({ counterparty: { overall: {}, roles: [role] } }) });
    await press('counterparty-role-1-accounts');
    expect(textIn('counterparty-role-1', '۲,۵۰۰')).toBeTruthy();
    expect(textIn('counterparty-role-1', 'همه حساب‌های این بعد تسویه شده‌اند')).toBeTruthy();
    await press('counterparty-role-1-zero');
    expect(textIn('counterparty-role-1', '۱۳۰۱')).toBeTruthy();
  });

  test('shows the ledger in steps, and begins anew with each search', async () => {
    // The first 25 of 45 rows are sales, so a search for them still finds more than one step of
    // 20.
    const rows = Array.from({ length: 45 }, (_, i) => ({
      rowNumber: i + 1,
      description: i < 25 ? 'فروش' : 'دریافت',
    }));
    await showCard({ [DETAILS]: () => ({ statement: { rows } }) });
    await press('customer-card-ledger-toggle');
    const shown = () => screen.getAllByTestId(/^ledger-row-/).length;
    expect(shown()).toBe(20);
    // 45 rows less the 20 shown leave 25, but a press adds only the next 20.
    await fireEvent.press(screen.getByText('نمایش بیشتر (۲۵ ردیف دیگر)'));
    expect(shown()).toBe(40);
    await fireEvent.changeText(screen.getByTestId('customer-card-ledger-search'), 'فروش');
    expect(await screen.findByText('۲۵ از ۴۵ ردیف')).toBeTruthy();
    // Without a reset, all 25 matches would show, because 40 rows had been opened before the
    // search.
    expect(shown()).toBe(20);
    await fireEvent.changeText(screen.getByTestId('customer-card-ledger-search'), 'هیچ');
    expect(await screen.findByTestId('customer-card-ledger-empty')).toBeTruthy();
  });

  test('a chosen range counts as a filter until it is cleared', async () => {
    const sent = await showCard();
    await press('btn-customer-card-filters');
    await press('customer-card-range-last30');
    await press('btn-customer-card-range-apply');
    await waitFor(() => expect(sent('details')).toHaveLength(2));
    // The first request was made on opening the card; the second carries the chosen start, at
    // midnight.
    expect(sent('details')[1]).toMatchObject({ fromDate: expect.stringMatching(/T00:00:00$/) });
    expect(await screen.findByText('فیلتر (۱)')).toBeTruthy();
    await press('btn-customer-card-filters');
    await press('btn-customer-card-range-clear');
    expect(await screen.findByText('فیلتر')).toBeTruthy();
  });
});
