/*
 * Tests the cheque screen from the outside: it is rendered in the app with scripted server
 * answers, then driven by test ids. show() builds the common start, and each test overrides the
 * answers it cares about. Assertions look at what is on screen, which bodies were sent and which
 * toast is current. Several tests hold an answer back or make it fail after the server has taken
 * the change, to check what the user sees in between.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast, expireToast, showToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import type { Cheque, ChequeEditBody, ChequeListBody } from './records';
import { DEPOSITED_TO_BANK_STATE, ISSUED_STATE, RECALLED_STATE, RECEIVED_STATE } from './rules';
import { SearchChecksScreen } from './SearchChecksScreen';

/**
 * The only fixture with a document. The slash in documentId makes it visible whether the id
 * reaches the router unaltered.
 */
const RECEIVED: Cheque = {
  chequeId: 'in',
  chequeSerial: '11',
  chequeSeries: 'A',
  chequeState: RECEIVED_STATE,
  chequeAmount: 5000,
  chequeDate: '2026-11-05T00:00:00',
  documentId: 'd/1',
  documentNoStr: '7',
};
const ISSUED: Cheque = { chequeId: 'out', chequeSerial: '22', chequeState: ISSUED_STATE };
const ACCOUNTS = [
  { detailId: 'bank-1', bankName: 'آفتاب' },
  { detailId: 'bank-2', bankName: 'کوهستان' },
];

/**
 * Taken from the helper's own parameter, so the overrides stay in step with what answerRequests
 * accepts.
 */
type Answers = Parameters<typeof answerRequests>[0];

/**
 * Signs in, renders the screen and returns once the first cheque and the states are there. The
 * given answers are spread last, so they replace the defaults for the same route. An overridden
 * cheque/list must still yield a cheque with id 'in' at first, or the wait below fails.
 */
async function show(answers: Answers = {}) {
  const sent = answerRequests({
    'POST cheque/list': ({ body }) => ({ list: [(body as ChequeListBody).isReceipt ? RECEIVED : ISSUED] }),
    'POST listByDomain': () => [
      { id: RECEIVED_STATE, meaning: 'نزد صندوق' },
      { id: DEPOSITED_TO_BANK_STATE, meaning: 'نزد بانک' },
    ],
    'POST ownerbank/list': () => ({ list: ACCOUNTS }),
    ...answers,
  });
  await signInBuyer();
  await showInApp(<SearchChecksScreen />);
  await screen.findByTestId('cheque-in');
  // Opens and closes the filter once to make sure the states have been loaded; otherwise a test
  // could go on while they are still on their way.
  await press('btn-cheque-filter');
  await screen.findByText('نزد بانک');
  await press('sheet-cheque-filters-close');
  return {
    // Filters at the time of the call, so a test can ask again after further presses. The path is
    // matched without the method.
    sentTo: (path: string) => sent.filter(({ url }) => url === path).map(({ body }) => body),
  };
}

/**
 * Waits for the element, unlike type below, which needs its input to be on screen already.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);
const isGone = (testID: string) => waitFor(() => expect(screen.queryByTestId(testID)).toBeNull());
const startAction = async (action: string) => {
  await press('cheque-in');
  await press(`btn-cheque-action-${action}`);
};

// The current toast lives in a module store that outlasts a test. The id falls back to 0 when
// there is none.
beforeEach(() => expireToast(currentToast()?.id ?? 0));

test('no received cheque stands among the issued ones while those are read', async () => {
  // Filled in once the issued cheques are requested, so the test decides when that read ends.
  let answer = (_: object) => {};
  await show({
    'POST cheque/list': ({ body }) =>
      (body as ChequeListBody).isReceipt ? { list: [RECEIVED] } : new Promise((done) => (answer = done)),
  });
  await press('cheque-tabs-outgoing');
  // Checked while the second read is still open: cheques of the other direction must not stand in
  // for the missing answer.
  expect(screen.queryByTestId('cheque-in')).toBeNull();
  await act(async () => answer({ list: [ISSUED] }));
  expect(await screen.findByTestId('cheque-out')).toBeTruthy();
});

test('a search and the states that were applied narrow the list; both are taken back at once', async () => {
  const { sentTo } = await show({
    'POST cheque/list': ({ body }) => {
      const { chequeState, searchText = '' } = body as ChequeListBody;
      // The id spells out the request: the number of states, then the search text. One state and
      // '۱۱' give cheque-1۱۱, so finding a card proves which request it answers. RECEIVED stays in
      // the answer because show() waits for it.
      return [RECEIVED, { ...ISSUED, chequeId: `${chequeState.length}${searchText}` }];
    },
  });
  await press('btn-cheque-filter');
  await press(`check-cheque-state-${DEPOSITED_TO_BANK_STATE}`);
  // Closed without applying, so this tick must be forgotten. If it survived, the next apply would
  // send two states and the card would be cheque-2.
  await press('sheet-cheque-filters-close');
  await press('btn-cheque-filter');
  await press(`check-cheque-state-${RECEIVED_STATE}`);
  await press('btn-cheque-filters-apply');
  await screen.findByTestId('cheque-1');
  await type('input-cheque-search', ' ۱۱ ');
  // The text was typed with spaces around it and is expected without them.
  const narrowed = { isReceipt: true, chequeState: [RECEIVED_STATE], detailId: null, searchText: '۱۱' };
  await screen.findByTestId('cheque-1۱۱');
  // Earlier requests went out for the first view and for the states, so the last one is compared.
  expect(sentTo('cheque/list').at(-1)).toEqual(narrowed);
  await press('btn-cheque-clear-filters');
  // The field and the clear button are checked without waiting, as they must react before the new
  // list arrives.
  expect(screen.getByTestId('input-cheque-search').props.value).toBe('');
  expect(screen.queryByTestId('btn-cheque-clear-filters')).toBeNull();
  expect(await screen.findByTestId('cheque-0')).toBeTruthy();
});

test('opened for one party it shows their cheques alone, and goes back to where it was opened', async () => {
  // Must come before show(), because the party is read from the route when the screen renders.
  await standAt({ params: { detailId: 'party' } });
  router.canGoBack.mockReturnValue(true);
  const { sentTo } = await show();
  // The whole array is compared, so a second request would fail the test as well.
  expect(sentTo('cheque/list')).toEqual([{ isReceipt: true, chequeState: [], detailId: 'party' }]);
  expect(screen.getByTestId('cheques-party-note')).toBeTruthy();
  await press('btn-back');
  expect(router.back).toHaveBeenCalled();
});

describe('an action', () => {
  test('asks for what it lacks, and is done once the list was read again', async () => {
    let reread = () => {};
    let reads = 0;
    const { sentTo } = await show({
      'PUT cheque/operation': () => null,
      'POST cheque/list': () => {
        // Read 1 fills the screen and read 2 comes before the action is sent. Read 3 follows the
        // action and is held until reread() is called.
        reads += 1;
        // For the screen, and before the action is sent.
        if (reads <= 2) return { list: [RECEIVED] };
        return new Promise(
          (done) => (reread = () => done({ list: [{ ...RECEIVED, chequeStateDesc: 'نزد بانک' }] })),
        );
      },
    });
    await startAction('handover');
    // Confirmed without a bank account on purpose, to get the message that asks for one.
    await press('btn-cheque-action-confirm');
    expect(screen.getByTestId('cheque-action-error')).toHaveTextContent('حساب بانکی را انتخاب کنید.');
    await press('select-cheque-bank');
    await fireEvent.press(await screen.findByText('کوهستان'));
    await press('btn-cheque-action-confirm');
    // From here the action has been accepted but the list has not come back. The sheet must still
    // be busy and no toast may show, since success is announced after the reread.
    await waitFor(() => expect(reads).toBe(3));
    expect(sentTo('cheque/operation')).toEqual([
      { chequeId: 'in', operation: 1, bankDetailId: 'bank-2', currentState: RECEIVED_STATE },
    ]);
    expect(screen.getByTestId('btn-cheque-action-cancel')).toBeDisabled();
    expect(currentToast()).toBeNull();
    await act(async () => reread());
    await isGone('sheet-cheque-action');
    expect(screen.getByText('نزد بانک')).toBeTruthy();
    expect(currentToast()?.text).toBe('واگذاری چک به بانک انجام شد.');
  });

  test('hands a cheque over to the only account there is', async () => {
    const { sentTo } = await show({
      'POST ownerbank/list': () => ACCOUNTS.slice(0, 1),
      'PUT cheque/operation': () => null,
    });
    await startAction('handover');
    // With a single account there is nothing to pick, so the test waits for its name to appear and
    // confirms without opening the select.
    await screen.findByText('آفتاب');
    await press('btn-cheque-action-confirm');
    await isGone('sheet-cheque-action');
    expect(sentTo('cheque/operation')).toEqual([expect.objectContaining({ bankDetailId: 'bank-1' })]);
  });

  test('whose answer got lost is done once the list shows it', async () => {
    let cheque = RECEIVED;
    await show({
      'POST cheque/list': () => [cheque],
      'PUT cheque/operation': () => {
        // The record changes before the error is thrown: the server did the work and the answer
        // got lost. Reading the list again shows the new state, which must count as success.
        cheque = { ...RECEIVED, chequeState: RECALLED_STATE, chequeStateDesc: 'مسترد شده' };
        throw new ApiError('timeout', 'دیر شد');
      },
    });
    await startAction('reject');
    await press('btn-cheque-action-confirm');
    expect(await screen.findByText('مسترد شده')).toBeTruthy();
    await isGone('sheet-cheque-action');
    expect(currentToast()?.text).toBe('استرداد چک انجام شد.');
  });

  test('leaves the word to the server, and stays open with what it refused', async () => {
    let isRefused = true;
    // A refusal arrives as a normal answer with success false, not as a thrown error. The same
    // handler accepts once isRefused is turned off.
    await show({
      'PUT cheque/operation': () => ({
        success: !isRefused,
        data: null,
        message: { description: isRefused ? 'دیر شده است' : 'چک پس داده شد' },
      }),
    });
    await startAction('reject');
    await press('btn-cheque-action-confirm');
    expect(await screen.findByText('دیر شده است')).toBeTruthy();
    isRefused = false;
    // Puts up a toast with the server's wording before the second try. The last expectation would
    // fail if the sheet laid its own wording over it.
    await act(async () => showToast('چک پس داده شد'));
    await press('btn-cheque-action-confirm');
    await isGone('sheet-cheque-action');
    expect(currentToast()?.text).toBe('چک پس داده شد');
  });
});

test('an edit names each missing field, sends nothing when nothing has changed, and is sent once', async () => {
  let cheque = RECEIVED;
  const { sentTo } = await show({
    'POST cheque/list': () => [cheque],
    'PUT cheque': ({ body }) => {
      // Amount and date have other names in the edit body than in the record, so they are mapped
      // by hand and the rest is copied. This makes the next read show the edit.
      const { amount, chequeDateTime, ...sent } = body as ChequeEditBody;
      cheque = { ...cheque, ...sent, chequeAmount: amount, chequeDate: chequeDateTime };
      // It has arrived all the same.
      throw new ApiError('timeout', 'دیر شد');
    },
  });
  await press('cheque-in');
  await press('btn-cheque-edit');
  await press('btn-cheque-edit-save');
  expect(screen.getByText('تغییری در چک داده نشده است.')).toBeTruthy();
  // Typing and then emptying the description must bring the form back to unchanged.
  await type('input-cheque-description', 'نو');
  await type('input-cheque-description', '');
  await press('btn-cheque-edit-save');
  expect(await screen.findByText('تغییری در چک داده نشده است.')).toBeTruthy();
  // A single space has to count as missing, just like the emptied amount.
  await type('input-cheque-series', ' ');
  await type('input-cheque-amount', '');
  await press('btn-cheque-edit-save');
  expect(screen.getByTestId('cheque-edit-message')).toHaveTextContent('سری الزامی است.');
  // The message names one missing field at a time: once the series is filled, it moves on to the
  // amount without another save.
  await type('input-cheque-series', 'ب');
  expect(screen.queryByText('سری الزامی است.')).toBeNull();
  expect(screen.getByTestId('cheque-edit-message')).toHaveTextContent('مبلغ الزامی است.');
  expect(sentTo('cheque')).toEqual([]);
  await type('input-cheque-amount', '6000');
  await press('btn-cheque-edit-save');
  await isGone('sheet-cheque-edit');
  // One entry in the array shows that the lost answer did not lead to a second send.
  expect(sentTo('cheque')).toEqual([expect.objectContaining({ chequeSeries: 'ب', amount: 6000 })]);
});

test('a cheque leads to the document that records it', async () => {
  await show();
  await press('cheque-in');
  await press('link-cheque-document');
  // The id is passed as a route parameter and not built into the path, so 'd/1' keeps its slash.
  expect(router.push).toHaveBeenCalledWith({ pathname: '/documents/[id]', params: { id: 'd/1' } });
  await isGone('sheet-cheque-detail');
});
