/*
 * Runs the basket gallery hook against a small fake order server whose lines change with each
 * write. The lines and the campaign must be loaded first, since the campaign decides what a
 * quantity of zero does. The test then adds an item twice at once, sets three others to zero, and
 * compares the writes that reached the server.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { showToast } from '@/design/feedback/toast';
import { createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, linesOf } from '@/testing/server';
import { MANDATORY_ZERO } from '../../orders/campaigns/rules';
import { useBasketGallery, useQtyInGallery } from './basketGallery';

jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));
jest.mock('@/design/feedback/toast', () => ({ showToast: jest.fn() }));

/**
 * Matches writes to orders only; the campaign lookup is a POST too, but its path starts with
 * `salesCampaign`.
 */
const WRITE = /^(POST|PUT|DELETE) order/;

test('one basket takes an item once, keeps campaign lines at zero and refuses to empty mandatory ones', async () => {
  // The handlers below change this array, so later reads see the writes. Order matters: the DELETE
  // handler removes index 2, the plain line, and added lines go to the end.
  const lines = [
    { orderDetailId: 'd1', msbiId: 'mandatory', qty: 3 },
    { orderDetailId: 'd2', msbiId: 'campaign', qty: 4 },
    { orderDetailId: 'd3', msbiId: 'plain', qty: 5 },
  ];
  // Two items belong to the campaign, but only one is mandatory, which separates refusing a zero
  // from keeping a line at zero.
  const condition = (refId: string, isMandatory: boolean) => ({ conditionType: 4, refId, isMandatory });
  const sent = answerRequests({
    'GET order/orderHeaderListSummery/basket': () => ({ list: lines }),
    'GET ownerNetwork': () => [{ ownerNetworkId: 'store', masterOwnerId: 'seller' }],
    'GET salesCampaign/buyer/order/basket': () => ({ salesCampaignId: 'c' }),
    'POST salesCampaign/buyer/available': () => [
      {
        salesCampaignId: 'c',
        title: 'طرح',
        itemConditions: [condition('mandatory', true), condition('campaign', false)],
      },
    ],
    'POST order/selectedItems/add': ({ body }) => {
      const { stores } = body as { stores: { items: { orderQty: number }[] }[] };
      // Stores the quantity that was sent, so the assertion on 6 covers the request as well as the
      // reread.
      lines.push({ orderDetailId: 'new', msbiId: 'new', qty: stores[0]!.items[0]!.orderQty });
    },
    'PUT order/orderDetail': ({ body }) => {
      const { orderDetailId, orderQty } = body as { orderDetailId: string; orderQty: number };
      lines.find((line) => line.orderDetailId === orderDetailId)!.qty = orderQty;
    },
    'DELETE order/orderDetail': () => lines.splice(2, 1),
  });
  const client = createTestClient();
  // With a batch size of 6, the smallest quantity that can be ordered is 6.
  const item = (marketSourceBaseItemId: string) => ({ marketSourceBaseItemId, batchSize: 6 });
  const { result, unmount } = await renderHook(
    () => {
      const basket = useBasketGallery({ orderHeaderId: 'basket', ownerNetworkId: 'store', kind: 'goods' });
      return { basket, added: useQtyInGallery(item('new'), basket) };
    },
    { wrapper: queryFrame(client) },
  );
  // Reads `result.current` at the time of the call, so each write starts from the latest render.
  const setQty = (id: string, qty: number) => result.current.basket.setQty(item(id), qty);
  await waitFor(() => expect(result.current.basket.qtyOf(item('plain'))).toBe(5));
  // Until the campaign is known, the mandatory item would pass as a plain one.
  await waitFor(() => expect(linesOf(sent).some((line) => line.includes('available'))).toBe(true));
  // The wait above ends when the request is sent; this empty step lets its reply reach the hook.
  await act(async () => {});

  // The basket doesn't hold the item and nobody is typing, so there is no quantity to show.
  expect(result.current.added).toBeUndefined();
  const { add } = result.current.basket;
  // Both calls start before either has finished, as with a double tap. The result must be 6, not
  // 12, from a single POST.
  await act(async () => void (await Promise.all([add(item('new')), add(item('new'))])));
  expect(result.current.added?.qty).toBe(6);
  expect(result.current.basket.qtyOf(item('new'))).toBe(6);

  await act(async () => {
    expect(await setQty('mandatory', 0)).toBe(false);
    expect(await setQty('campaign', 0)).toBe(true);
    expect(await setQty('plain', 0)).toBe(true);
  });
  expect(showToast).toHaveBeenCalledWith(MANDATORY_ZERO, 'warning');
  // One add for the two calls, a PUT that leaves the campaign line at zero, and a DELETE for the
  // plain line. The refused mandatory item sends nothing.
  expect(linesOf(sent).filter((line) => WRITE.test(line))).toEqual([
    'POST order/selectedItems/add',
    'PUT order/orderDetail',
    'DELETE order/orderDetail',
  ]);
  // Unmounting comes first, so that no mounted hook still watches the cache when it is cleared.
  await unmount();
  client.clear();
});
