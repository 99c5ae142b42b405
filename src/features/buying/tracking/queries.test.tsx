import { act, renderHook, waitFor } from '@testing-library/react-native';
import { createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, linesOf } from '@/testing/server';
import { useDeleteBasket } from '../baskets/writes';
import { useBuyerActionCountState, useRequestRevision } from './queries';

jest.mock('@/core/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

const client = createTestClient();
afterEach(() => client.clear());

const show = <Result,>(hook: () => Result) => renderHook(hook, { wrapper: queryFrame(client) });

const fail = () => {
  throw new Error('lost');
};

test('a revision stands even when the drafts cannot be read afterwards', async () => {
  answerRequests({ 'PUT order/orderStateChange': () => null, 'GET order/orderHeaderSummery': fail });
  const { result } = await show(useRequestRevision);
  await act(async () => {
    expect(await result.current.mutateAsync({ orderHeaderId: 'o' })).toEqual({
      hadMessage: false,
      basket: null,
    });
  });
});

test('counts the requests that wait for the buyer again after every write', async () => {
  let count = 1;
  const sent = answerRequests({ 'GET order/buyerActionCount': () => count, 'DELETE order': () => null });
  const { result } = await show(() => ({ state: useBuyerActionCountState(), remove: useDeleteBasket() }));
  await waitFor(() => expect(result.current.state).toEqual({ count: 1, loaded: true }));
  count = 0;
  await act(async () => void (await result.current.remove.mutateAsync('o')));
  await waitFor(() => expect(result.current.state.count).toBe(0));
  expect(linesOf(sent)).toEqual(['GET order/buyerActionCount', 'DELETE order', 'GET order/buyerActionCount']);
});
