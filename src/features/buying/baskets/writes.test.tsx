import { act, renderHook, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/envelope';
import { comeToRest, createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, linesOf } from '@/testing/server';
import { useBaskets } from './queries';
import {
  useAddBasket,
  useDeleteBasket,
  useSendBasket,
  useSetWarehouse,
  useUpdateBasketTitle,
} from './writes';

jest.mock('@/core/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

const client = createTestClient();
afterEach(async () => {
  await comeToRest(client);
  client.clear();
});

type Draft = { orderHeaderId: string; storeId: string; title?: string };

/** Loses the answer to the first write, which arrives or not. */
function losingServer(arrives: boolean) {
  let drafts: Draft[] = [{ orderHeaderId: 'o', storeId: 's' }];
  let warehouseId: unknown;
  let lost = false;
  const write = (work: (body: Record<string, unknown>) => void) => (request: { body: unknown }) => {
    if (lost || arrives) work(request.body as Record<string, unknown>);
    if (lost) return null;
    lost = true;
    throw new ApiError('timeout', 'late');
  };
  const leave = write(() => {
    drafts = drafts.filter(({ orderHeaderId }) => orderHeaderId !== 'o');
  });
  const sent = answerRequests({
    'GET order/orderHeaderSummery': ({ params }) =>
      (params as { category: string }).category.startsWith('b7') ? drafts : [],
    'GET order/orderHeaderListSummery/o': () => ({ header: { warehouseId } }),
    'POST order': write(({ ownerNetworkId }) => {
      drafts.push({ orderHeaderId: `new${drafts.length}`, storeId: String(ownerNetworkId) });
    }),
    'PUT order': write((change) => {
      warehouseId = change.warehouseId;
      Object.assign(drafts[0]!, change);
    }),
    'DELETE order': leave,
    'PUT order/orderStateChange': leave,
  });
  return { writes: () => linesOf(sent).filter((line) => !line.startsWith('GET')).length };
}

const useEveryWrite = () => {
  const baskets = useBaskets('goods');
  const [add, title, warehouse, send, remove] = [
    useAddBasket(),
    useUpdateBasketTitle(),
    useSetWarehouse(),
    useSendBasket(),
    useDeleteBasket(),
  ];
  return {
    baskets,
    add: () => add.mutateAsync({ kind: 'goods', ownerNetworkId: 's' }),
    title: () => title.mutateAsync({ orderHeaderId: 'o', title: ' خرید ' }),
    warehouse: () => warehouse.mutateAsync({ orderHeaderId: 'o', warehouseId: 'w' }),
    send: () => send.mutateAsync('o'),
    remove: () => remove.mutateAsync('o'),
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
    await act(async () => void (await result.current[name]()));
    expect(writes()).toBe(1);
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
