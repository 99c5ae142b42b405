/*
 * Renders payment sections against prepared server answers and checks what the user sees and what
 * is sent. A typical test registers its answers by method and path, mounts a section, types into
 * fields found by their test identifier, and presses a button once it is enabled. `answerRequests`
 * hands back the list of sent requests, which grows while the section works, so bodies are
 * examined after the screen shows that the write is over.
 */
import { focusManager } from '@tanstack/react-query';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast } from '@/design/feedback/toastStore';
import { links } from '@/platform/links';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { PaymentChannelContext } from '../channel';
import { ChequeSection } from './ChequeSection';
import { NoChequeSection } from './NoChequeSection';
import { OnlineSection } from './OnlineSection';
import { PosSection } from './PosSection';
import { VoucherSection } from './VoucherSection';

// Jest lifts these mocks above the imports, so the sections already get the fake `links.open` when
// they load.
jest.mock('@/platform/links', () => ({ links: { open: jest.fn() } }));
jest.mock('@/platform/imageTools', () => ({}));

/**
 * Spread first in the sections, so that a test can put its own `onChanged` or `orderPaymentId`
 * after it. The default answers null, as for an order without a plan.
 */
const ROW = { orderHeaderId: 'o', orderPaymentId: 'row', onChanged: async () => null };
const type = async (testID: string, text: string) =>
  fireEvent.changeText(await screen.findByTestId(testID), text);
/**
 * Waits, because a button may depend on lists that are still being loaded.
 */
const isEnabled = (testID: string) => waitFor(() => expect(screen.getByTestId(testID)).toBeEnabled());

test('opens a payment page only when its address is one of the web', async () => {
  // The answer below reads this variable when the request comes, so assigning it later changes the
  // second answer without a new setup.
  let address = 'intent://pay';
  const sent = answerRequests({
    'POST orderPayment/faceToFace/createHeader': () => null,
    'GET gateway/list': () => [{ gatewayId: 'g', title: 'ملت' }],
    'POST gateway': () => address,
  });
  const onChanged = jest.fn(async () => null);
  await showInApp(
    <OnlineSection {...ROW} onChanged={onChanged} counterpartyOrderHeaderId="seller-order" payments={[]} />,
  );
  await type('input-online-amount', '900');
  await isEnabled('btn-online-gateway');
  await fireEvent.press(screen.getByTestId('btn-online-gateway'));
  await waitFor(() => expect(currentToast()?.text).toBe('باز کردن درگاه پرداخت انجام نشد.'));
  expect(links.open).not.toHaveBeenCalled();

  // The same mounted section goes on. `links.open` hasn't been called so far, so the call awaited
  // below can only come from this address.
  address = 'https://pay.example/1';
  await type('input-online-amount', '900');
  await isEnabled('btn-online-gateway');
  await fireEvent.press(screen.getByTestId('btn-online-gateway'));
  await waitFor(() => expect(links.open).toHaveBeenCalledWith(address));
  // Whoever comes back from there has paid, or not.
  expect(onChanged).not.toHaveBeenCalled();
  // Losing the focus and getting it back stands for the trip to the payment page. The plan is read
  // again on the return, and once, not on both changes.
  await act(async () => focusManager.setFocused(false));
  await act(async () => focusManager.setFocused(true));
  expect(onChanged).toHaveBeenCalledTimes(1);
  // The order is the counterparty's, `seller-order`, and not the `o` of `ROW`. The typed text
  // '900' leaves as a number.
  expect(sent.at(-1)?.body).toEqual({
    orderPaymentId: 'row',
    orderHeaderId: 'seller-order',
    gatewayId: 'g',
    amount: 900,
  });
});

test('a buyer transfers from one account to another', async () => {
  // One account, `shared`, is in both lists below: the payer's, asked for without a network id,
  // and the payee's, which also has `theirs`. That makes it possible to choose the same account on
  // both sides.
  const accountsOf = (...ids: string[]) => ids.map((ownerBankDetailId) => ({ ownerBankDetailId }));
  const sent = answerRequests({
    'GET menus': () => [],
    'POST check': () => ({ roleList: [] }),
    'POST orderPayment/createHeader': () => null,
    'POST voucher': () => null,
    'POST ownerbank/payable/list': ({ body }) =>
      (body as { ownerNetworkId: string | null }).ownerNetworkId
        ? accountsOf('shared', 'theirs')
        : accountsOf('shared'),
  });
  await signInBuyer();
  await showInApp(
    <PaymentChannelContext value={{ channel: 'buyer', payeeOwnerNetworkId: 'seller' }}>
      <VoucherSection {...ROW} remain={900} payments={[]} />
    </PaymentChannelContext>,
  );
  await type('input-voucher-amount', '900');
  await type('input-voucher-tracking', '12');
  // Places count from the end, so that matching texts ahead of the open list don't shift them.
  // With two payee accounts, -2 is `shared` and -1 is `theirs`.
  const choosePayee = async (place: number) => {
    await fireEvent.press(screen.getByTestId('select-voucher-payee'));
    const options = await screen.findAllByText(/شعبه/);
    await fireEvent.press(options.at(place)!);
  };
  // The test never picks the payer's account: its single one, `shared`, is already taken, so this
  // choice collides with it.
  await choosePayee(-2);
  expect(await screen.findByText('حساب بانکی پرداخت‌کننده و گیرنده نمی‌توانند یکی باشند.')).toBeTruthy();
  expect(screen.getByTestId('voucher-draft-save')).toBeDisabled();
  await choosePayee(-1);
  await isEnabled('voucher-draft-save');
  await fireEvent.press(screen.getByTestId('voucher-draft-save'));
  // The form closes when the voucher is accepted; until then the body might not have been sent.
  await waitFor(() => expect(screen.queryByTestId('voucher-draft-save')).toBeNull());
  expect(sent.find(({ url }) => url === 'voucher')?.body).toEqual({
    orderPaymentTermId: 'row',
    amount: '900',
    voucherDesc: '12',
    ownerBankDetailId: 'shared',
    payeeOwnerBankDetailId: 'theirs',
  });
});

test('what is typed in a payment stands still while it is saved, and after a refusal', async () => {
  // Does nothing until the request arrives and puts its own `reject` here. Until `refuse` is
  // called, the save stays pending.
  let refuse = () => {};
  answerRequests({
    'POST orderPayment/faceToFace/createHeader': () => null,
    'POST pos/list': () => [{ detailId: 'pos', detailName: 'ملت', isActive: true }],
    'POST posPayment': () =>
      new Promise((_, reject) => {
        refuse = () => reject(new ApiError('business', 'نشد'));
      }),
  });
  await showInApp(<PosSection {...ROW} remain={900} payments={[]} />);
  // Looks the fields up anew at each call, since props taken from an earlier render would be out
  // of date.
  const fields = () => ['input-pos-amount', 'input-pos-tracking'].map((testID) => screen.getByTestId(testID));
  await type('input-pos-amount', '900');
  await type('input-pos-tracking', '555');
  await isEnabled('pos-draft-save');
  await fireEvent.press(screen.getByTestId('pos-draft-save'));
  await waitFor(() => expect(fields().map(({ props }) => props.editable)).toEqual([false, false]));
  expect(screen.getByTestId('select-pos-terminal')).toBeDisabled();

  await act(async () => refuse());
  // The draft outlives the refusal. The tracking number is kept in Latin digits and shown in
  // Persian ones, hence '۵۵۵' for the typed '555'.
  await waitFor(() => expect(fields().map(({ props }) => props.editable)).toEqual([true, true]));
  expect(fields().map(({ props }) => props.value)).toEqual(['900', '۵۵۵']);
});

test('no period without a due day is settled without a cheque', async () => {
  const period = { ...ROW, remain: 900, savedDueDate: null };
  await showInApp(
    <>
      <NoChequeSection {...period} orderPaymentId="undated" dueDateMiladi={null} />
      <NoChequeSection {...period} orderPaymentId="dated" dueDateMiladi="2026-01-25" />
    </>,
  );
  // Both periods are in one render, so the dated button proves that the screen is there and the
  // other one is really left out.
  expect(screen.getByTestId('btn-no-cheque-dated')).toBeEnabled();
  expect(screen.queryByTestId('btn-no-cheque-undated')).toBeNull();
});

test('the codes of a cheque may be typed on a Persian keyboard', async () => {
  answerRequests({ 'GET bankName/list': () => [] });
  await showInApp(<ChequeSection {...ROW} remain={900} payments={[]} withDate />);
  await type('input-cheque-chequeSerial', 'A/۱۲');
  await fireEvent.press(screen.getByTestId('cheque-draft-save'));
  // The complaint about the empty series shows that the check has run. Without it, the missing
  // complaint about the serial would prove nothing.
  expect(await screen.findByText('سری چک الزامی است.')).toBeTruthy();
  expect(screen.queryByText('سریال چک نامعتبر است.')).toBeNull();
});
