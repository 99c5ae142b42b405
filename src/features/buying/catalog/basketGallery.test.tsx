import { act, renderHook, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { showToast } from '@/design/feedback/toast';
import { createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, linesOf } from '@/testing/server';
import { MANDATORY_ZERO } from '../../orders/campaigns/rules';
import { useBasketGallery } from './basketGallery';

jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));
jest.mock('@/design/feedback/toast', () => ({ showToast: jest.fn() }));

const WRITE = /^(POST|PUT|DELETE) order/;

test('one basket takes an item once, keeps campaign lines at zero and refuses to empty mandatory ones', async () => {
  const lines = [
    { orderDetailId: 'd1', msbiId: 'mandatory', qty: 3 },
    { orderDetailId: 'd2', msbiId: 'campaign', qty: 4 },
    { orderDetailId: 'd3', msbiId: 'plain', qty: 5 },
  ];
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
      lines.push({ orderDetailId: 'new', msbiId: 'new', qty: stores[0]!.items[0]!.orderQty });
    },
    'PUT order/orderDetail': ({ body }) => {
      const { orderDetailId, orderQty } = body as { orderDetailId: string; orderQty: number };
      lines.find((line) => line.orderDetailId === orderDetailId)!.qty = orderQty;
    },
    'DELETE order/orderDetail': () => lines.splice(2, 1),
  });
  const client = createTestClient();
  const { result } = await renderHook(
    () => useBasketGallery({ orderHeaderId: 'basket', ownerNetworkId: 'store', kind: 'goods' }),
    {
      wrapper: queryFrame(client),
    },
  );
  const item = (marketSourceBaseItemId: string) => ({ marketSourceBaseItemId, batchSize: 6 });
  await waitFor(() => expect(result.current.qtyOf(item('plain'))).toBe(5));
  await waitFor(() => expect(linesOf(sent).some((line) => line.includes('available'))).toBe(true));
  await act(async () => {});

  let twice: Promise<unknown> = Promise.resolve();
  await act(() => {
    twice = Promise.all([result.current.add(item('new')), result.current.add(item('new'))]);
  });
  expect(result.current.qtyOf(item('new'))).toBe(6);
  await act(async () => {
    expect(await twice).toEqual(['added', 'unchanged']);
  });

  await act(async () => {
    expect(await result.current.setQty(item('mandatory'), 0)).toBe('unchanged');
    expect(await result.current.setQty(item('campaign'), 0)).toBe('updated');
    expect(await result.current.setQty(item('plain'), 0)).toBe('removed');
  });
  expect(showToast).toHaveBeenCalledWith(MANDATORY_ZERO, 'warning');
  expect(linesOf(sent).filter((line) => WRITE.test(line))).toEqual([
    'POST order/selectedItems/add',
    'PUT order/orderDetail',
    'DELETE order/orderDetail',
  ]);
  client.clear();
});

test('names the quantity that the network has kept back', async () => {
  let isAway = false;
  answerRequests({
    'GET order/orderHeaderListSummery/away': () => {
      if (isAway) throw new ApiError('network', 'قطع');
      return { list: [{ orderDetailId: 'd', msbiId: 'pad', qty: 5 }] };
    },
  });
  const client = createTestClient();
  const { result } = await renderHook(
    () => useBasketGallery({ orderHeaderId: 'away', ownerNetworkId: 'store', kind: 'service' }),
    { wrapper: queryFrame(client) },
  );
  const pad = { marketSourceBaseItemId: 'pad', title: 'لنت' };
  await waitFor(() => expect(result.current.qtyOf(pad)).toBe(5));
  isAway = true;
  await act(async () => {
    await expect(result.current.setQty(pad, 8)).rejects.toThrow('تعداد ۸ برای «لنت» ثبت نشد');
  });
  client.clear();
});
