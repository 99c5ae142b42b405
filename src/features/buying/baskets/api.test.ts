/*
 * Checks what the basket requests send and how their replies are read, against a fake server.
 * `answerRequests` maps a method and path to a reply and hands back the list of requests sent,
 * which the tests inspect afterwards.
 */
import { answerRequests } from '@/testing/server';
import { orderCategoryFor } from '../../orders/kinds';
import { addBasket, fetchBasketLines, fetchBaskets } from './api';
import { EMPTY_LINE_QUERY } from './lineQuery';
import { DRAFT_STATE_ID } from './rules';

test('lists the drafts of a kind', async () => {
  const sent = answerRequests({ 'GET order/orderHeaderSummery': () => ({ list: [{ orderHeaderId: 'a' }] }) });
  expect(await fetchBaskets('service')).toEqual([{ orderHeaderId: 'a' }]);
  expect(sent[0]?.params).toEqual({
    orderStateId: DRAFT_STATE_ID,
    isInTejor: true,
    category: orderCategoryFor('service'),
  });
});

// The slash in 'a/b' must be escaped in the path, or it would split into two segments, while the
// `ohId` parameter keeps the raw id. The null reply also shows that the header, lines and total
// fall back to empty values.
test('encodes the id of a basket and sends no empty filter', async () => {
  const sent = answerRequests({ 'GET order/orderHeaderListSummery/a%2Fb': () => null });
  expect(await fetchBasketLines('a/b', 2, 50, EMPTY_LINE_QUERY)).toEqual({
    header: {},
    lines: [],
    totalRecords: 0,
  });
  expect(sent[0]?.params).toEqual({ ohId: 'a/b', pageNumber: 2, pageSize: 50 });
});

test('creates a basket with the fields that were filled, and tells whether the server commented', async () => {
  // Handed out in order, one per post: the first has no message, the second has one.
  const replies = [
    { success: true, data: null },
    { success: true, message: { description: 'شد' } },
  ];
  const sent = answerRequests({ 'POST order': () => replies.shift() });
  // A title of spaces is trimmed to nothing and left out of the body, whereas the missing owner
  // source is still sent, as null.
  const silent = await addBasket({ kind: 'goods', ownerNetworkId: 'store', title: '  ' });
  const commented = await addBasket({
    kind: 'goods',
    ownerNetworkId: 'store',
    title: ' t ',
    defaultListHeaderId: 'l',
    requestedOwnerSourceId: 's',
  });
  expect([silent, commented].map(({ hadMessage }) => hadMessage)).toEqual([false, true]);
  const base = { ownerNetworkId: 'store', category: orderCategoryFor('goods') };
  expect(sent.map(({ body }) => body)).toEqual([
    { ...base, requestedOwnerSourceId: null },
    { ...base, requestedOwnerSourceId: 's', defaultListHeaderId: 'l', title: 't' },
  ]);
});
