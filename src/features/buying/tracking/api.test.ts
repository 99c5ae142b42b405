/*
 * Checks how requests are addressed and how odd replies are read, with a fake server that answers
 * by method and path.
 */
import { answerRequests } from '@/testing/server';
import { fetchReceivingWarehouse, fetchTrackingItems, fetchTrackingTotals, requestRevision } from './api';

test('encodes ids in paths', async () => {
  // The key holds the path without its query string; the full address is checked below through the
  // recorded request.
  const sent = answerRequests({ 'GET order/orderConfirmdList/s%3F': () => ({}) });
  expect(await fetchTrackingTotals('a&b', 's?')).toBeNull();
  expect(sent[0]?.url).toBe('order/orderConfirmdList/s%3F?orderHeaderId=a%26b&allList=true');
});

test('reads replies of unexpected shapes as empty', async () => {
  // The text 'true' must not pass for the boolean. Of the columns, only qty has a field that the
  // screen does not draw itself.
  answerRequests({
    'GET order/orderHeaderId/o': () => ({ needsMirrorWarehouse: 'true' }),
    'GET order/orderConfirmdListDetail/o': () => ({
      meta: [{ field: 'actions' }, { field: 'rowNumber' }, { headerName: 'x' }, { field: 'qty' }],
    }),
  });
  expect(await fetchReceivingWarehouse('o')).toEqual({ isMissing: false, warehouseId: null });
  expect(await fetchTrackingItems('o')).toEqual({
    list: [],
    meta: [{ field: 'qty', headerName: 'qty' }],
    shipCities: null,
  });
});

test('tells whether the server commented on a revision', async () => {
  // Handed out in order, one per call: the first reply carries a message, the second does not.
  const replies = [
    { success: true, message: { description: 'شد' } },
    { success: true, data: null },
  ];
  answerRequests({ 'PUT order/orderStateChange': () => replies.shift() });
  expect(await requestRevision({ orderHeaderId: 'o' })).toEqual({ hadMessage: true });
  expect(await requestRevision({ orderHeaderId: 'o' })).toEqual({ hadMessage: false });
});
