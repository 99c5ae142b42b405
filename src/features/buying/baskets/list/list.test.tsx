/*
 * Tests the sheet for a new basket and the choice between the two basket views. The sheet runs
 * against canned answers keyed by method and path, with a fresh query client for each test. The
 * view hook runs alone, with its input held in a variable that the test changes before rendering
 * again.
 */
import type { QueryClient } from '@tanstack/react-query';
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { createTestClient, queryFrame } from '@/testing/render';
import { standAt } from '@/testing/router';
import { answerRequests, writesOf } from '@/testing/server';
import { AddBasketSheet } from './AddBasketSheet';
import { useBasketView } from './basketView';

// Stands in for the signed-in session, so no provider is needed around the sheet.
jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

let client: QueryClient;
// A client per test keeps cached answers from leaking into the next one.
beforeEach(() => {
  client = createTestClient();
});
afterEach(() => client.clear());

/**
 * Reads `client` when called, so it must be used inside a test, after `beforeEach` has run.
 */
const show = (element: ReactElement) => render(element, { wrapper: queryFrame(client) });
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
/**
 * Throws in place of an answer, so that creating the basket fails.
 */
const refuse = () => {
  throw new Error('refused');
};

// Campaign 'c' belongs to seller y, whose only store is s2. Picking it without a store must
// therefore send s2, not s1.
test('a campaign of another seller takes the new basket to a store of that seller', async () => {
  const sent = answerRequests({
    'GET ownerNetwork': () => [
      { ownerNetworkId: 's1', masterOwnerId: 'x', masterOwnerBusinessName: 'الف' },
      { ownerNetworkId: 's2', masterOwnerId: 'y', masterOwnerBusinessName: 'ب' },
    ],
    'GET salesCampaign/buyer/mine': () => [
      { sellerOwnerId: 'y', campaigns: [{ salesCampaignId: 'c', title: 'طرح' }] },
    ],
    'GET defaultlistHeaders/list/s2': () => [],
    'GET ownerSource/buyerSelectable': () => [],
    'GET order/orderHeaderSummery': () => [],
    'POST order': refuse,
  });
  await show(<AddBasketSheet kind="goods" onClose={jest.fn()} />);
  // Saved with nothing chosen, to bring up the message about the missing seller.
  await press('btn-basket-add-save');
  // At its field and by the button.
  expect(await screen.findAllByText('انتخاب فروشنده الزامی است.')).toHaveLength(2);
  await fireEvent.changeText(screen.getByTestId('input-basket-add-title'), 'خودم');
  // The campaign's title replaces the typed one here, and the typed one returns when the campaign
  // is dropped at the end.
  await fireEvent.press(await screen.findByTestId('select-basket-add-campaign-c'));
  expect(screen.getByTestId('input-basket-add-title').props.value).toBe('طرح');
  await press('btn-basket-add-save');
  await waitFor(() => expect(writesOf(sent)).toHaveLength(1));
  expect(writesOf(sent)[0]).toMatchObject({ ownerNetworkId: 's2', title: 'طرح' });
  await press('select-basket-add-campaign-none');
  expect(screen.getByTestId('input-basket-add-title').props.value).toBe('خودم');
});

// The refusal for s1 shows an error, which must vanish as soon as s2 is chosen, before another
// attempt to save.
test('what one seller has refused is not said of another', async () => {
  answerRequests({
    'GET ownerNetwork': () => [
      { ownerNetworkId: 's1', masterOwnerId: 'x', masterOwnerBusinessName: 'الف' },
      { ownerNetworkId: 's2', masterOwnerId: 'y', masterOwnerBusinessName: 'ب' },
    ],
    'GET defaultlistHeaders/list/s1': () => [],
    'GET defaultlistHeaders/list/s2': () => [],
    'GET ownerSource/buyerSelectable': () => [],
    'GET order/orderHeaderSummery': () => [],
    'POST order': refuse,
  });
  await show(<AddBasketSheet kind="service" onClose={jest.fn()} />);
  // The search field is focused first; the store options are pressed after that.
  await fireEvent(await screen.findByTestId('basket-add-store-search'), 'focus');
  await press('basket-add-store-option-s1');
  await press('btn-basket-add-save');
  expect(await screen.findByTestId('basket-add-error')).toBeVisible();
  await press('basket-add-store-option-s2');
  expect(screen.queryByTestId('basket-add-error')).toBeNull();
  await screen.unmount();
});

test('the basket tab shows the drafts where it takes long to learn what waits for the buyer', async () => {
  // The hook's callback reads this variable on each render, so assigning it and rendering again
  // feeds in new counts.
  let actions = { count: 0, loaded: false };
  const { result, rerender } = await renderHook(() => useBasketView(actions));
  expect(result.current[0]).toBeNull();
  // The longer timeout leaves room for the hook's own wait before it settles for the drafts.
  await waitFor(() => expect(result.current[0]).toBe('draft'), { timeout: 3_000 });
  // Two waiting requests would suggest tracking on a fresh visit, but this visit has already been
  // decided.
  actions = { count: 2, loaded: true };
  await rerender({});
  // Whoever has begun to read them is left there.
  expect(result.current[0]).toBe('draft');
});

test('each visit of the basket tab decides anew what it shows', async () => {
  let actions = { count: 0, loaded: false };
  const { result, rerender } = await renderHook(() => useBasketView(actions));
  // Sets focus, route parameters and count, renders again, and returns the view then shown.
  const visit = async (isFocused: boolean, count: number, params = {}) => {
    await standAt({ isFocused, params });
    actions = { count, loaded: true };
    await rerender({});
    return result.current[0];
  };
  expect(result.current[0]).toBeNull();
  expect(await visit(true, 2)).toBe('tracking');
  // What waits for the buyer changes under his eyes; the view stays.
  expect(await visit(true, 0)).toBe('tracking');
  // The setter is called outside an event, so `act` is needed for the update to be applied before
  // the next check.
  await act(async () => result.current[1]('draft'));
  expect(await visit(true, 3)).toBe('draft');
  // Losing focus drops the held view. That is why the next visit goes back to tracking with 3
  // waiting, although the drafts were picked by hand before.
  await visit(false, 3);
  expect(await visit(true, 3)).toBe('tracking');
  await visit(false, 3);
  // The origin outweighs the count: 3 are waiting, yet the drafts are shown.
  expect(await visit(true, 3, { from: 'assistant' })).toBe('draft');
});
