/*
 * Runs five writes of a basket against a server that loses its first answer, and checks that each
 * hook finds out whether the write arrived. One that did must count as done after a single
 * request; one that did not must fail and succeed when tried again. `losingServer` keeps the
 * drafts, the warehouse and the order state that can be read back, and `useEveryWrite` puts the
 * writes under names, so the same two tests serve them all. The last test takes the case that
 * reading back can't decide.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { comeToRest, createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, linesOf } from '@/testing/server';
import { ORDER_STATE } from '../../orders/orderState';
import {
  useAddBasket,
  useBaskets,
  useDeleteBasket,
  useSendBasket,
  useSetWarehouse,
  useUpdateBasketTitle,
} from './queries';
import { contentsOf } from './rules';

jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

const client = createTestClient();
afterEach(async () => {
  await comeToRest(client);
  client.clear();
});

const BASKET = { kind: 'goods', orderHeaderId: 'o' } as const;

type Draft = { orderHeaderId: string; storeId: string; title?: string };

/** Loses the answer to the first write, which arrives or not. */
function losingServer(arrives: boolean) {
  let drafts: Draft[] = [{ orderHeaderId: 'o', storeId: 's' }];
  let warehouseId: unknown;
  let lost = false;
  // Wraps the effect of a write. The first call has it only if `arrives`, and throws either way;
  // later calls have it and answer null. So with `arrives` false, the first changes nothing and
  // the second does the work.
  const write = (work: (body: Record<string, unknown>) => void) => (request: { body: unknown }) => {
    if (lost || arrives) work(request.body as Record<string, unknown>);
    if (lost) return null;
    lost = true;
    throw new ApiError('network', 'late');
  };
  let orderState: string | null = ORDER_STATE.draft;
  // Sending and deleting both take the basket off the drafts. They differ in the state left
  // behind: another state for a sent one, null for one that no longer exists.
  const leaveFor = (state: string | null) =>
    write(() => {
      drafts = drafts.filter(({ orderHeaderId }) => orderHeaderId !== 'o');
      orderState = state;
    });
  const sent = answerRequests({
    'GET order/orderHeaderSummery': ({ params }) =>
      (params as { category: string }).category.startsWith('b7') ? drafts : [],
    'GET order/orderHeaderListSummery/o': () => ({ header: { warehouseId } }),
    'GET order/orderHeaderId/o': () => orderState && { orderState },
    'POST order/orderStateList': () => [],
    'POST order': write(({ ownerNetworkId }) => {
      drafts.push({ orderHeaderId: `new${drafts.length}`, storeId: String(ownerNetworkId) });
    }),
    'PUT order': write((change) => {
      // Kept twice, because the warehouse is read back from the header and the title from the list
      // of drafts.
      warehouseId = change.warehouseId;
      Object.assign(drafts[0]!, change);
    }),
    'DELETE order': leaveFor(null),
    'PUT order/orderStateChange': leaveFor(ORDER_STATE.purchaseRequest),
  });
  // The list of order states is asked for by POST but changes nothing, so it is left out along
  // with the GETs.
  return { writes: () => linesOf(sent).filter((line) => !/^GET|orderStateList$/.test(line)).length };
}

const useEveryWrite = () => {
  const baskets = useBaskets('goods');
  const [add, title, warehouse, send, remove] = [
    useAddBasket('goods'),
    useUpdateBasketTitle(),
    useSetWarehouse(),
    useSendBasket(),
    useDeleteBasket(),
  ];
  return {
    baskets,
    add: () => add.mutateAsync({ kind: 'goods', ownerNetworkId: 's' }),
    title: () => title.mutateAsync({ ...BASKET, seen: { title: '' }, typed: { title: ' خرید ' } }),
    warehouse: () =>
      warehouse.mutateAsync({
        ...BASKET,
        seen: { warehouseId: null },
        typed: { warehouseId: 'w' },
        nameOf: () => undefined,
      }),
    // The header of this server tells no totals, so the contents of an empty one are what the
    // buyer has seen.
    send: () => send.mutateAsync({ ...BASKET, seen: contentsOf({}) }),
    remove: () => remove.mutateAsync({ ...BASKET, seen: { orderHeaderId: 'o', storeId: 's' } }),
  };
};

describe.each(['add', 'title', 'warehouse', 'send', 'remove'] as const)('%s, its answer lost', (name) => {
  const show = async () => {
    const { result } = await renderHook(useEveryWrite, { wrapper: queryFrame(client) });
    await waitFor(() => expect(result.current.baskets.isSuccess).toBe(true));
    return result;
  };

  test('counts as done where it has arrived', async () => {
    const { writes } = losingServer(true);
    const result = await show();
    // `void` drops the result, so that the callback resolves to nothing for each of the writes.
    await act(async () => void (await result.current[name]()));
    expect(writes()).toBe(1);
    // Starting from one draft, adding makes 2, a change leaves 1, and sending or deleting leaves
    // 0. A write repeated after the lost answer would show in the count above.
    const count = { add: 2, title: 1, warehouse: 1, send: 0, remove: 0 }[name];
    await waitFor(() => expect(result.current.baskets.data).toHaveLength(count));
  });

  test('fails where it has not, and can be tried again', async () => {
    const { writes } = losingServer(false);
    const result = await show();
    await act(async () => {
      await expect(result.current[name]()).rejects.toThrow('late');
      await result.current[name]();
    });
    expect(writes()).toBe(2);
  });
});

test("a basket without a title that appears after a cut may be anybody's: the user is asked", async () => {
  const drafts: Draft[] = [];
  // The cut also fails the reading of the drafts, so the hook can't check at once whether its
  // basket was made.
  let isConnected = true;
  const lose = () => {
    throw new ApiError('network', 'lost');
  };
  const sent = answerRequests({
    'GET order/orderHeaderSummery': () => (isConnected ? drafts : lose()),
    'POST order': () => {
      // Once there is a draft, a write is accepted without adding one; only the number of requests
      // matters here.
      if (drafts.length) return null;
      isConnected = false;
      return lose();
    },
  });
  const { result } = await renderHook(useEveryWrite, { wrapper: queryFrame(client) });
  // Gives the message of a failure instead of rejecting, so a press can be compared or ignored.
  const press = () => act(() => result.current.add().catch(({ message }) => message));
  await press();
  isConnected = true;
  // Same store and no title, just like the basket asked for: nothing tells whether it came from
  // the lost write.
  drafts.push({ orderHeaderId: 'theirs', storeId: 's' });
  expect(await press()).toContain('شاید همان ثبت شما باشد');
  await press();
  // The first press and the third; the second only asked, and pressing again after the question
  // counts as the answer.
  expect(linesOf(sent).filter((line) => line === 'POST order')).toHaveLength(2);
});
