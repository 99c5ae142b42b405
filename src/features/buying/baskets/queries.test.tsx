/*
 * Drives the basket hooks against a small order service held in memory, and checks both what the
 * hooks give and which requests they send. Additions to a new basket are made to fail at a chosen
 * moment, and the drafts left on the server tell whether a repeated try made a second basket.
 * Further tests sum up an item over the drafts of a store, and page through a long basket to see
 * which pages a write reads again. They share one query client, so each test depends on the
 * clean-up after the one before.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { comeToRest, createTestClient, queryFrame } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import type { CatalogAddition } from './itemWrites';
import { EMPTY_LINE_QUERY } from './lineQuery';
import { LINES_PAGE_SIZE, useBasketLines, useSellerBasketQtys } from './queries';
import { useAddCatalogItem, useDeleteLine, useWriteBasketQty } from './useItemWrites';

// The hooks under test need a shop for their query keys; a fixed profile spares the tests a
// session provider.
jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

const client = createTestClient();
// Clearing comes last, so that whatever settles while the client comes to rest is thrown away too,
// and the next test starts without cached baskets.
afterEach(async () => {
  await comeToRest(client);
  client.clear();
});

const show = <Result,>(hook: () => Result) => renderHook(hook, { wrapper: queryFrame(client) });

/**
 * Thrown from inside a handler, so what the handler did to the drafts before it stays done, while
 * the caller only sees a lost connection.
 */
const fail = () => {
  throw new ApiError('network', 'lost');
};

type Line = { orderDetailId: string; msbiId: string; qty: number };
type Draft = {
  orderHeaderId: string;
  storeId: string;
  lines: Line[];
  isRejected?: boolean;
  isCampaignBasket?: boolean;
  title?: string;
};

/** A server that keeps baskets; `lose` names what happens to the next additions. */
function basketServer(drafts: Draft[], lose: ('before' | 'after')[] = []) {
  // Looks the basket up when the request comes, not when the routes are set up, so one that is
  // pushed later is found too.
  const linesAnswer = (id: string) => () => ({
    list: drafts.find(({ orderHeaderId }) => orderHeaderId === id)?.lines,
  });
  return answerRequests({
    'GET order/orderHeaderSummery': () =>
      drafts.map(({ lines, ...draft }) => ({ ...draft, itemCount: lines.length })),
    'GET order/orderHeaderListSummery/old': linesAnswer('old'),
    'GET order/orderHeaderListSummery/second': linesAnswer('second'),
    'GET order/orderHeaderListSummery/new1': linesAnswer('new1'),
    'GET order/orderHeaderListSummery/new2': linesAnswer('new2'),
    'POST order': ({ body }) => {
      const { ownerNetworkId } = body as { ownerNetworkId: string };
      // The id counts the drafts that are there before the push: with `old` alone the first is
      // `new1`, the next `new2`. The answer carries no id, so the client has to find the basket by
      // comparing the lists before and after.
      drafts.push({ orderHeaderId: `new${drafts.length}`, storeId: ownerNetworkId, lines: [] });
    },
    'POST order/selectedItems/add': ({ body }) => {
      // Each addition uses up one entry; once the list is empty, additions go through.
      const loss = lose.shift();
      if (loss === 'before') fail();
      const [store] = (
        body as {
          stores: { orderHeaderId: string; items: { marketSourceBaseItemId: string; orderQty: number }[] }[];
        }
      ).stores;
      const item = store!.items[0]!;
      drafts
        .find(({ orderHeaderId }) => orderHeaderId === store!.orderHeaderId)!
        .lines.push({ orderDetailId: 'line', msbiId: item.marketSourceBaseItemId, qty: item.orderQty });
      // The line is in the basket by now, so this failure loses the answer and not the addition.
      if (loss === 'after') fail();
    },
    'PUT order/orderDetail': ({ body }) => {
      const { orderDetailId, orderQty } = body as { orderDetailId: string; orderQty: number };
      // Lines added above share the id `line`, so a quantity written to it changes in each draft
      // that holds one.
      for (const { lines } of drafts)
        for (const line of lines) if (line.orderDetailId === orderDetailId) line.qty = orderQty;
    },
  });
}

describe('adding an item to a new basket', () => {
  const addition: CatalogAddition = {
    kind: 'goods',
    ownerNetworkId: 'store',
    marketSourceBaseItemId: 'item',
    qty: 2,
  };

  // `old` would fit the addition by its store, its missing title and its emptiness. It is passed
  // over because it was in the list before the basket was made.
  test('leaves the baskets that the store already has alone', async () => {
    const drafts: Draft[] = [{ orderHeaderId: 'old', storeId: 'store', lines: [] }];
    basketServer(drafts);
    const { result } = await show(useAddCatalogItem);
    await act(async () => {
      expect(await result.current.mutateAsync(addition)).toEqual({ orderHeaderId: 'new1' });
    });
    expect(drafts.map(({ lines }) => lines.length)).toEqual([0, 1]);
  });

  test.each(['before', 'after'] as const)(
    'makes one basket with one line when the addition is lost %s it arrives',
    async (loss) => {
      const drafts: Draft[] = [{ orderHeaderId: 'old', storeId: 'store', lines: [] }];
      basketServer(drafts, [loss]);
      const { result } = await show(useAddCatalogItem);
      await act(async () => {
        // Only an addition that never arrived is reported as failed. One that arrived is
        // recognised within the same call, which then resolves with `new1`.
        if (loss === 'before') await expect(result.current.mutateAsync(addition)).rejects.toThrow();
        expect(await result.current.mutateAsync(addition)).toEqual({ orderHeaderId: 'new1' });
      });
      // `old` and `new1`: the try after a failure went on with the basket that the failed one had
      // left empty.
      expect(drafts).toHaveLength(2);
      expect(drafts[1]?.lines).toEqual([{ orderDetailId: 'line', msbiId: 'item', qty: 2 }]);
      // Once the item has arrived the basket is finished, so the same addition again is a new wish
      // and gets a basket of its own.
      await act(async () => {
        expect(await result.current.mutateAsync(addition)).toEqual({ orderHeaderId: 'new2' });
      });
    },
  );

  // Each change makes `unfinishedBaskets.find` pass over `new1`: `pump` is another item, 24 is not
  // the quantity 2 that was tried, and the title no longer equals the empty one it was made with.
  test.each([
    ['filled', { lines: [{ orderDetailId: 'l', msbiId: 'pump', qty: 24 }] }],
    ['filled with more of it', { lines: [{ orderDetailId: 'l', msbiId: 'item', qty: 24 }] }],
    ['renamed', { title: 'خودم' }],
  ])('what a failed try has left is no new basket once it was %s', async (_, change) => {
    const drafts: Draft[] = [{ orderHeaderId: 'old', storeId: 'store', lines: [] }];
    basketServer(drafts, ['before']);
    const { result } = await show(useAddCatalogItem);
    await act(async () => {
      await expect(result.current.mutateAsync(addition)).rejects.toThrow();
      // Changes the draft on the server behind the client's back, so only a fresh read before the
      // second try can show it.
      Object.assign(drafts[1]!, change);
      expect(await result.current.mutateAsync(addition)).toEqual({ orderHeaderId: 'new2' });
    });
  });

  test('where a lost try turns out done, another sheet is told so before it makes one more', async () => {
    const drafts: Draft[] = [{ orderHeaderId: 'old', storeId: 'store', lines: [] }];
    basketServer(drafts, ['before']);
    const first = await show(useAddCatalogItem);
    await act(async () => {
      await expect(first.result.current.mutateAsync(addition)).rejects.toThrow();
    });
    // The addition that was reported as lost arrives after all, with the very item and quantity
    // that were sent.
    drafts[1]!.lines.push({ orderDetailId: 'line', msbiId: 'item', qty: 2 });
    const { result } = await show(useAddCatalogItem);
    await act(async () => {
      // The first call from the second sheet only reports that the earlier try is done, and makes
      // no basket. Calling again after that counts as wanting one more, hence `new2`.
      await expect(result.current.mutateAsync(addition)).rejects.toThrow('تلاش پیشین شما انجام شده است');
      expect(drafts).toHaveLength(2);
      expect(await result.current.mutateAsync(addition)).toEqual({ orderHeaderId: 'new2' });
    });
  });

  test('fails when the server made no basket', async () => {
    // The request to make a basket succeeds, but the list stays empty, so there is no new draft to
    // take an id from.
    answerRequests({ 'GET order/orderHeaderSummery': () => [], 'POST order': () => null });
    const { result } = await show(useAddCatalogItem);
    await act(async () => {
      await expect(result.current.mutateAsync(addition)).rejects.toThrow('سبد ساخته نشد؛ دوباره تلاش کنید.');
    });
  });
});

test('sums up an item over the open baskets of a store', async () => {
  const line = (qty: number): Line[] => [{ orderDetailId: 'l', msbiId: 'item', qty }];
  const sent = basketServer([
    { orderHeaderId: 'old', storeId: 'store', lines: line(2) },
    { orderHeaderId: 'second', storeId: 'store', lines: line(3), isCampaignBasket: true },
    { orderHeaderId: 'back', storeId: 'store', lines: line(9), isRejected: true },
    { orderHeaderId: 'elsewhere', storeId: 'x', lines: line(9) },
  ]);
  const { result } = await show(() => useSellerBasketQtys('goods', 'store'));
  await waitFor(() => expect(result.current).not.toBeNull());
  // 2 + 3 = 5 over the two open baskets, 3 of them in the campaign one. The nines stay out: one
  // basket was sent back, the other belongs to another store.
  expect([result.current?.all.get('item'), result.current?.inCampaign.get('item')]).toEqual([5, 3]);
  // One read of the list and one for each of the two open baskets; the lines of the others are not
  // asked for.
  expect(sent).toHaveLength(3);
});

// The server has no answer for the lines of `unreadable`. The sum has to settle at 2 from `old`
// instead of staying null.
test('a basket that cannot be read leaves what the others hold', async () => {
  const draft = { storeId: 'store', lines: [{ orderDetailId: 'l', msbiId: 'item', qty: 2 }] };
  basketServer([
    { ...draft, orderHeaderId: 'old' },
    { ...draft, orderHeaderId: 'unreadable' },
  ]);
  const { result } = await show(() => useSellerBasketQtys('goods', 'store'));
  await waitFor(() => expect(result.current?.all.get('item')).toBe(2));
});

describe('a basket of many pages', () => {
  const idOf = (index: number) => `line${index}`;

  /** 250 lines on five pages, all loaded. */
  async function showLongBasket(hook = () => useBasketLines('o')) {
    const lines = Array.from({ length: 250 }, (_, index) => ({ orderDetailId: idOf(index), qty: 1 }));
    const sent = answerRequests({
      'GET order/orderHeaderListSummery/o': ({ params }) => {
        const { pageNumber, pageSize } = params as { pageNumber: number; pageSize: number };
        // Pages count from 1: page 3 starts at index 100 and holds `line100` to `line149`, so
        // `line120` is at index 20 in it.
        const start = (pageNumber - 1) * pageSize;
        return { list: lines.slice(start, start + pageSize), totalRecords: lines.length };
      },
      'PUT order/orderDetail': ({ body }) => {
        const { orderDetailId, orderQty } = body as { orderDetailId: string; orderQty: number };
        lines.find((line) => line.orderDetailId === orderDetailId)!.qty = orderQty;
      },
      'DELETE order/orderDetail': ({ body }) => {
        const { orderDetailId } = body as { orderDetailId: string };
        lines.splice(
          lines.findIndex((line) => line.orderDetailId === orderDetailId),
          1,
        );
      },
    });
    // The list and the writes live in one render, so the pages are mounted and loaded while a
    // write outdates them.
    const shown = await show(() => ({ lines: hook(), write: useWriteBasketQty(), remove: useDeleteLine() }));
    await waitFor(() => expect(shown.result.current.lines.isSuccess).toBe(true));
    while (shown.result.current.lines.hasNextPage) {
      await act(async () => void (await shown.result.current.lines.fetchNextPage()));
    }
    // Emptied in place, because `pagesRead` looks at this same array: from here on it tells only
    // what the writes caused.
    sent.length = 0;
    const pagesRead = () =>
      sent.flatMap(({ params }) => {
        // Writes and reads of another page size yield an empty array, which `flatMap` drops.
        const { pageNumber, pageSize } = (params ?? {}) as { pageNumber?: number; pageSize?: number };
        return pageSize === LINES_PAGE_SIZE && pageNumber ? pageNumber : [];
      });
    return { ...shown, pagesRead };
  }
  const line = (index: number) => ({
    orderHeaderId: 'o',
    itemId: idOf(index),
    orderDetailId: idOf(index),
  });

  test('is loaded to the last page, and a change reads again what it touched', async () => {
    const { result, pagesRead } = await showLongBasket();
    const pages = () => result.current.lines.data!.pages;
    expect(pages()).toHaveLength(5);
    await act(async () => void (await result.current.write(line(120), 1, 7)));
    // `line120` is on page 3; page 1 is read along with it because it brings the totals.
    expect(pagesRead()).toEqual([1, 3]);
    await waitFor(() => expect(pages()[2]?.lines[20]?.qty).toBe(7));

    await act(async () => void (await result.current.remove.mutateAsync({ ...line(160), seenQty: 1 })));
    // The first two entries belong to the change above. `line160` was on page 4, and its removal
    // moves up all that follows, so page 5 is read too, while pages 2 and 3 are left alone.
    expect(pagesRead().slice(2)).toEqual([1, 4, 5]);
    expect(pages().flatMap(({ lines }) => lines)).toHaveLength(249);
  });

  // In this order a new quantity can move a line to another page, so knowing the page that held it
  // is not enough.
  test('a list in the order of the quantities is read again as a whole', async () => {
    const byQty = { ...EMPTY_LINE_QUERY, sortField: 'qty' };
    const { result, pagesRead } = await showLongBasket(() => useBasketLines('o', byQty));
    await act(async () => void (await result.current.write(line(120), 1, 7)));
    expect(pagesRead()).toEqual([1, 2, 3, 4, 5]);
  });
});
