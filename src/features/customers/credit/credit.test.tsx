/*
 * Runs the whole credit screen against a fake server and checks what the user sees and which
 * requests go out. Each test starts with `open`, which sets the answers, signs in a buyer and
 * renders the screen, and then opens a customer by its header. Answers are functions, so a test
 * can change its local variables midway and the next request sees the new state.
 */
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests, linesOf } from '@/testing/server';
import { CONFIRMED_RECEIPT_STATE } from '../../orders/payments';
import { CreditManagementScreen } from './CreditManagementScreen';
import type { CreditLine } from './records';
import { CREDIT_MENU_PATH, CREDIT_ROLES, GUARANTEE_CHEQUE_CREDIT_TYPE } from './rules';

/**
 * An active credit with a confirmed guarantee cheque, the most restricted kind: it can be ended
 * but not deleted, and its type and amount are locked. Tests that need another kind override
 * single fields.
 */
const LINE: CreditLine = {
  creditId: 'c',
  ownerNetworkId: 'a',
  creditType: GUARANTEE_CHEQUE_CREDIT_TYPE,
  amount: 1000,
  fromDate: '2026-03-21T00:00:00',
  toDate: '2026-06-21T00:00:00',
  isActive: true,
  receiptId: 'r',
  receiptState: CONFIRMED_RECEIPT_STATE,
};
const TYPES = [
  { id: 'regular', meaning: 'عادی' },
  { id: GUARANTEE_CHEQUE_CREDIT_TYPE, meaning: 'چک تضمین' },
];
type Answers = Parameters<typeof answerRequests>[0];

/**
 * The defaults allow everything: all credit roles, the menu entry and two customers. Answers
 * passed in are spread last, so they replace a default with the same key. The requests are
 * answered before the sign-in, which needs them. `sent` collects the requests for later checks.
 */
async function open(answers: Answers = {}) {
  const sent = answerRequests({
    'POST check': () => ({ roleList: Object.values(CREDIT_ROLES) }),
    'GET menus': () => [{ path: CREDIT_MENU_PATH }],
    'GET ownerNetworkCredit': () => ({
      list: [
        { ownerNetworkId: 'a', detailOwnerBusinessName: 'آرمان', remainingActiveCredit: 5 },
        { ownerNetworkId: 'b', detailOwnerBusinessName: 'بهار' },
      ],
    }),
    'POST credit/list': () => ({ list: [LINE] }),
    'POST listByDomain': () => TYPES,
    ...answers,
  });
  await signInBuyer();
  const { queryClient } = await showInApp(<CreditManagementScreen />);
  return { sent, queryClient };
}
/**
 * The list can draw a header a second time while it sticks to the top, so several elements may
 * carry this id and the first is taken.
 */
const headerOf = (id: string) => screen.getAllByTestId(`btn-credit-customer-${id}`)[0]!;
const openCustomer = async (id: string) => {
  await screen.findAllByTestId(`btn-credit-customer-${id}`);
  await fireEvent.press(headerOf(id));
};

test('nothing is asked for once the access is known to be refused', async () => {
  const { sent, queryClient } = await open({ 'GET menus': () => [] });
  expect(await screen.findByText('دسترسی ندارید')).toBeTruthy();
  // Compared as a count before and after, not with zero, since the customers may have been asked
  // for before the access was known.
  const requests = () => linesOf(sent).filter((line) => line === 'GET ownerNetworkCredit').length;
  const before = requests();
  // Invalidating makes active queries fetch again, and the empty timeout gives such a request time
  // to go out. Without that wait the count would be compared too early and the test would pass
  // regardless.
  await act(async () => {
    await queryClient.invalidateQueries();
    await new Promise((resolve) => setTimeout(resolve));
  });
  expect(requests()).toBe(before);
});

test('whoever may not add credit sees the figures and no credits', async () => {
  // The role to edit alone is not enough: without the role to add, no credit permission holds, so
  // the list of credits is not even requested.
  const { sent } = await open({ 'POST check': () => ({ roleList: [CREDIT_ROLES.editCredit] }) });
  await openCustomer('a');
  expect(await screen.findByText(/نقش «افزودن اعتبار» لازم است/)).toBeTruthy();
  expect(screen.getByTestId('credit-figure-cheques')).toBeTruthy();
  expect(linesOf(sent)).not.toContain('POST credit/list');
});

test('one customer is open at a time, also while it is filtered out', async () => {
  await open();
  await openCustomer('a');
  await screen.findByTestId('credit-row-c');
  // The search leaves only customer b, so the open customer a disappears with its credits.
  // Clearing the search brings it back still open, as the open id is kept apart from the filter.
  await fireEvent.changeText(screen.getByTestId('input-credits-search'), 'بهار');
  expect(screen.queryByTestId('credit-row-c')).toBeNull();
  await fireEvent.changeText(screen.getByTestId('input-credits-search'), '');
  expect(await screen.findByTestId('credit-row-c')).toBeTruthy();
  await openCustomer('b');
  await within(screen.getByTestId('credit-customer-b')).findByTestId('credit-row-c');
  // Both customers get the same credit from the fake server, so the check has to look inside each
  // customer to tell which one is open.
  expect(within(screen.getByTestId('credit-customer-a')).queryByTestId('credit-figure-cheques')).toBeNull();
});

test('a refused end stays open with the reason; a done one shows in the credits and the figures', async () => {
  // `isDown` makes the first attempt fail, and `isEnded` is what the server remembers. Both the
  // customers and the credits are answered from `isEnded`, so the new figure of 7 appears only if
  // both lists are fetched again after the write.
  let [isDown, isEnded] = [true, false];
  await open({
    'POST credit/end': () => {
      if (isDown) throw new Error('no connection');
      isEnded = true;
      return null;
    },
    'GET ownerNetworkCredit': () => ({ list: [{ ownerNetworkId: 'a', activeCredit: isEnded ? 7 : 1000 }] }),
    'POST credit/list': () => ({ list: [{ ...LINE, isActive: !isEnded }] }),
  });
  await openCustomer('a');
  await screen.findByTestId('credit-row-c');
  // The cheque of this credit is confirmed, which rules out deleting but not ending.
  expect(screen.queryByTestId('btn-credit-delete-c')).toBeNull();
  await fireEvent.press(screen.getByTestId('btn-credit-end-c'));
  expect(screen.getByText(/چک تضمین به مشتری عودت/)).toBeTruthy();
  await fireEvent.press(screen.getByTestId('btn-credit-confirm'));
  expect(await screen.findByText('انجام نشد؛ دوباره تلاش کنید.')).toBeTruthy();
  isDown = false;
  await fireEvent.press(screen.getByTestId('btn-credit-confirm'));
  expect(await within(screen.getByTestId('credit-figure-active')).findByText('۷')).toBeTruthy();
  await waitFor(() => expect(screen.queryByTestId('btn-credit-end-c')).toBeNull());
});

test('a write whose answer was lost counts when it has arrived, and none is written twice', async () => {
  // Without a receipt the credit may be deleted, which the end of this test needs.
  let lines: CreditLine[] = [{ ...LINE, receiptId: null }];
  const loseAnswer = () => {
    throw new ApiError('timeout', 'دیر شد');
  };
  let isListDown = true;
  // The list fails only once a second credit exists, so it loads at first and breaks right after
  // the add. The write has then arrived, but neither its own answer nor the list can confirm it.
  const { sent } = await open({
    'POST credit/list': () => (isListDown && lines.length > 1 ? loseAnswer() : { list: lines }),
    'POST credit': ({ body }) => {
      lines = [...lines, { ...(body as CreditLine), creditId: 'new' }];
      return loseAnswer();
    },
    'POST credit/del': () => {
      lines = lines.filter(({ creditId }) => creditId !== 'c');
      return loseAnswer();
    },
  });
  await openCustomer('a');
  await fireEvent.press(await screen.findByTestId('btn-credit-add-a'));
  await fireEvent.press(await screen.findByTestId('credit-form-type-regular'));
  await fireEvent.changeText(screen.getByTestId('input-credit-amount'), '۵۰۰');
  await fireEvent.press(screen.getByTestId('input-credit-to'));
  await fireEvent.press(await screen.findByTestId('input-credit-to-calendar-next-month'));
  await fireEvent.press(screen.getAllByTestId(/^input-credit-to-calendar-day-/)[20]!);
  await fireEvent.press(screen.getByTestId('input-credit-to-confirm'));
  // The server stores the credit, the answer times out and the list fails too, so the form shows
  // an error. On the second save the list answers, the stored credit is found in it, and no second
  // `POST credit` is sent.
  await fireEvent.press(screen.getByTestId('btn-credit-save'));
  expect(await screen.findByTestId('credit-form-error')).toBeTruthy();
  isListDown = false;
  await fireEvent.press(screen.getByTestId('btn-credit-save'));
  expect(await screen.findByTestId('credit-row-new')).toBeTruthy();
  expect(linesOf(sent).filter((line) => line === 'POST credit')).toHaveLength(1);

  // The same for deleting: the answer is lost, but the credit is gone from the list, so the row
  // disappears and the sheet closes.
  await fireEvent.press(screen.getByTestId('btn-credit-delete-c'));
  await fireEvent.press(screen.getByTestId('btn-credit-confirm'));
  await waitFor(() => expect(screen.queryByTestId('credit-row-c')).toBeNull());
  await waitFor(() => expect(screen.queryByTestId('sheet-credit-confirm')).toBeNull());
});

test('the form offers no guarantee cheque for a new credit, and locks that of an old one', async () => {
  // The server's text differs from the one typed below, so finding it proves that the list was
  // fetched again after the save.
  let creditDesc = '';
  const { sent } = await open({
    'PUT credit': () => {
      creditDesc = 'ذخیره‌شده';
      return null;
    },
    'POST credit/list': () => ({ list: [{ ...LINE, creditDesc }] }),
  });
  await openCustomer('a');
  await fireEvent.press(await screen.findByTestId('btn-credit-add-a'));
  expect(await screen.findByTestId('credit-form-type-regular')).toBeTruthy();
  expect(screen.queryByTestId(`credit-form-type-${GUARANTEE_CHEQUE_CREDIT_TYPE}`)).toBeNull();
  await fireEvent.press(screen.getByTestId('btn-credit-save'));
  expect(screen.getByTestId('credit-form-error')).toBeTruthy();
  await fireEvent.press(screen.getByTestId('sheet-credit-form-close'));

  await fireEvent.press(screen.getByTestId('btn-credit-edit-c'));
  // Pressing another type must change nothing, as the credit has a cheque: the body sent below
  // still holds the old type and the stored amount, 1000 as the text '1000'.
  await fireEvent.press(await screen.findByTestId('credit-form-type-regular'));
  expect(screen.getByTestId('input-credit-amount').props.editable).toBe(false);
  await fireEvent.changeText(screen.getByTestId('input-credit-desc'), 'نو');
  await fireEvent.press(screen.getByTestId('btn-credit-save'));
  expect(await screen.findByText('ذخیره‌شده')).toBeTruthy();
  expect(sent.find(({ method }) => method === 'PUT')?.body).toMatchObject({
    creditType: GUARANTEE_CHEQUE_CREDIT_TYPE,
    amount: '1000',
  });
});
