/*
 * Renders the basket screen and its campaign sheet against faked server replies and checks what
 * the buyer can read and press. Each test declares its replies by method and path before
 * rendering, and the screen tests also set the route first, because the screen reads its basket
 * from there. A new query client is made for each test and cleared at its end, so no cached reply
 * reaches the next one.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { moveKeyboard } from '@/testing/keyboard';
import { createTestClient, queryFrame } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { orderCategoryFor } from '../../../orders/kinds';
import { BasketCampaignSheet } from './BasketCampaignSheet';
import { BasketDetailScreen } from './BasketDetailScreen';

// Jest's Babel plugin hoists this above the imports, so the screen gets the fake session. It holds
// a shop id and nothing else.
jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

test('while one types, the figures of the basket leave their room to the lines', async () => {
  answerRequests({
    'GET order/orderHeaderListSummery/o': () => ({ header: {}, list: [], totalRecords: 0 }),
    'GET order/orderHeaderSummery': () => [],
  });
  await standAt({ params: { id: 'o', storeId: 's', kind: 'service' } });
  const client = createTestClient();
  await render(<BasketDetailScreen />, { wrapper: queryFrame(client) });

  expect(await screen.findByText('این سبد خدمتی ندارد.')).toBeVisible();
  expect(screen.getByTestId('basket-summary-details')).toBeVisible();
  await fireEvent.changeText(screen.getByTestId('input-basket-search-add'), 'ل');
  // A height of 300 stands for an open keyboard and 0 for a closed one. The summary card comes
  // back at 0 although the letter is still in the field, so it is the typing that hides it and not
  // the text.
  await moveKeyboard(300);
  expect(screen.queryByTestId('card-basket-summary')).toBeNull();
  await moveKeyboard(0);
  expect(screen.getByTestId('basket-summary-details')).toBeVisible();
  client.clear();
});

test('whoever confirms a basket reads the name of its seller, whatever the address says', async () => {
  // While true, the basket is listed under the service category alone, with its own seller,
  // although the address names goods and another store.
  let isDraft = true;
  answerRequests({
    'GET order/orderHeaderListSummery/o': () => ({ header: { itemCount: 1 }, list: [], totalRecords: 1 }),
    'GET order/orderHeaderSummery': ({ params }) =>
      isDraft && (params as { category: string }).category === orderCategoryFor('service')
        ? [{ orderHeaderId: 'o', storeId: 's', storeName: 'نگین' }]
        : [],
  });
  await standAt({ params: { id: 'o', storeId: 'other', storeName: 'دیگری', kind: 'goods' } });
  const client = createTestClient();
  await render(<BasketDetailScreen />, { wrapper: queryFrame(client) });
  await screen.findByText('نگین');
  await waitFor(() => expect(screen.getByTestId('btn-basket-send')).toBeEnabled());
  await fireEvent.press(screen.getByTestId('btn-basket-send'));
  expect(await screen.findByText(/برای «نگین» ارسال می‌شوند/)).toBeVisible();
  expect(screen.queryByTestId('basket-send-warehouse')).toBeNull();
  // A try whose answer was lost has sent it.
  isDraft = false;
  // The new read no longer lists the basket, so the header falls back to the name in the address,
  // while the open sheet keeps the row it had.
  await act(() => client.invalidateQueries());
  expect(await screen.findByText('دیگری')).toBeVisible();
  expect(screen.getByText(/برای «نگین» ارسال می‌شوند/)).toBeVisible();
  await screen.unmount();
  client.clear();
});

test('a basket opened by its id alone leads to the goods of its own seller', async () => {
  answerRequests({
    'GET order/orderHeaderListSummery/o': () => ({ header: {}, list: [], totalRecords: 0 }),
    'GET order/orderHeaderSummery': () => [{ orderHeaderId: 'o', storeId: 's', storeName: 'نگین' }],
  });
  // The address has no storeId, so the seller in the link checked below can come only from the
  // summary row.
  await standAt({ params: { id: 'o', kind: 'service' } });
  const client = createTestClient();
  await render(<BasketDetailScreen />, { wrapper: queryFrame(client) });
  expect(await screen.findByText('نگین')).toBeVisible();
  await fireEvent.press(screen.getByTestId('btn-basket-from-gallery'));
  expect(router.dismissTo.mock.lastCall?.[0]).toMatchObject({ params: { seller: 's', basket: 'o' } });
  client.clear();
});

test('why a voucher was refused is not said of another code', async () => {
  // The campaign reply carries no voucher, so a refused code differs from what is stored and its
  // failure is shown.
  answerRequests({
    'GET ownerNetwork': () => [{ ownerNetworkId: 's', masterOwnerId: 'x' }],
    'GET salesCampaign/buyer/order/o': () => ({}),
    'POST salesCampaign/buyer/voucher/all': () => [],
    'POST salesCampaign/buyer/voucher/redeem': () => {
      throw new Error('refused');
    },
  });
  const client = createTestClient();
  await render(<BasketCampaignSheet orderHeaderId="o" storeId="s" isOpen onClose={jest.fn()} />, {
    wrapper: queryFrame(client),
  });
  await fireEvent.changeText(await screen.findByTestId('input-basket-voucher-code'), 'A');
  await fireEvent.press(screen.getByTestId('btn-basket-voucher-redeem'));
  // The sheet's general text is expected here, not the message of the thrown error.
  const refusal = 'عملیات طرح فروش انجام نشد.';
  expect(await screen.findByText(refusal)).toBeVisible();
  // One more letter is enough to make it another code, which resets the error without a new
  // request.
  await fireEvent.changeText(screen.getByTestId('input-basket-voucher-code'), 'AB');
  expect(screen.queryByText(refusal)).toBeNull();
  client.clear();
});
