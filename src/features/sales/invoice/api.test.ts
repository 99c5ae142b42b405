/*
 * Checks how the invoice API functions turn server replies into values, with `answerRequests`
 * standing in for the server and recording what was sent. The first group follows `addLine`
 * through its two sources for the new id, the reply and then the invoice; the later tests cover
 * replies that are empty, of the wrong type or repeated.
 */
import { answerRequests, linesOf } from '@/testing/server';
import { addLine, assignLine, fetchAllBuyers, fetchCatalogPrices, fetchInvoiceSummary } from './api';

const NEW_LINE = {
  orderHeaderId: 'o',
  ownerMarketSourceBaseItemId: 'item',
  marketSourceBaseItemId: 'm',
  orderQty: 2,
};

describe('the id of a new line', () => {
  // `added` is the reply to the POST and `lines` makes the reply to the lookup, which is empty
  // unless a test gives one.
  const answer = (added: unknown, lines: () => unknown = () => null) =>
    answerRequests({ 'POST order/o': () => added, 'GET order/orderHeaderListSummery/o': lines });

  test('is that of the newest line with the item', async () => {
    // Row 9 is another item and drops out, then 7 beats 2. The single request shows that the
    // invoice is not read when the reply already has the id.
    const sent = answer({
      list: [
        { orderDetailId: 'new', itemNumber: 'item', rowNumber: 7 },
        { orderDetailId: 'old', itemNumber: 'item', rowNumber: 2 },
        { orderDetailId: 'other', itemNumber: 'x', rowNumber: 9 },
      ],
    });
    expect(await addLine(NEW_LINE)).toBe('new');
    expect(sent).toHaveLength(1);
  });

  test('is looked for in the invoice when the reply is silent', async () => {
    answer(null, () => ({ list: [{ orderDetailId: 'new', itemNumber: 'item' }] }));
    expect(await addLine(NEW_LINE)).toBe('new');
    // Here both the reply and the invoice lack the item, so the result is null.
    answer({ list: [] });
    expect(await addLine(NEW_LINE)).toBeNull();
  });

  test('may stay unknown, but the line is not reported as refused', async () => {
    // The POST has succeeded by the time the lookup throws, so the call must resolve to null
    // instead of rejecting.
    answer(null, () => {
      throw new Error('lost');
    });
    expect(await addLine(NEW_LINE)).toBeNull();
  });

  test('is never that of another line without an item id', async () => {
    // Without an item id there is nothing to match on, so the one line in the reply is ignored and
    // no lookup follows.
    const sent = answer({ list: [{ orderDetailId: 'x' }] });
    expect(await addLine({ ...NEW_LINE, ownerMarketSourceBaseItemId: undefined })).toBeNull();
    expect(linesOf(sent)).toEqual(['POST order/o']);
  });
});

test('reads only a number as the accepted allocation', async () => {
  const assign = (reply: unknown) => {
    answerRequests({ 'POST assignment': () => reply });
    return assignLine({ orderDetailId: 'l', warehouseId: 'w', qty: 7 });
  };
  // The string '7' gives null like an empty reply: the type is checked and nothing is converted.
  expect([await assign(7), await assign('7'), await assign(null)]).toEqual([7, null, null]);
});

test('reads lists, empty replies and prices as the invoice needs them', async () => {
  answerRequests({
    'GET buyer/lov/1': () => ({ list: [{ shopNetworkId: 'private' }] }),
    'GET buyer/lov/2': () => ({ list: [{ shopNetworkId: 'legal' }] }),
    'GET order/orderConfirmdList/8ecc3937-670b-4506-9583-34ffe6d70f3e': () => ({ list: [] }),
    'GET omsbi': () => ({
      list: [{ itemNumber: 'a', salePrice: 5 }, { itemNumber: 'b' }, { itemNumber: 'a', salePrice: 6 }],
    }),
  });
  expect((await fetchAllBuyers()).map(({ shopNetworkId }) => shopNetworkId)).toEqual(['private', 'legal']);
  expect(await fetchInvoiceSummary('o')).toBeNull();
  // The later price of 'a' replaces 5 with 6 but keeps its first place in the map, and the missing
  // price of 'b' becomes 0.
  expect([...(await fetchCatalogPrices())]).toEqual([
    ['a', 6],
    ['b', 0],
  ]);
});
