/*
 * Runs the buying hooks against a scripted server and a real query client, so that caching,
 * refetching and retries take part. `basketServer` keeps its baskets in the array a test passes
 * in: the hooks change it through requests, and the test then reads the array to see what really
 * arrived. Other tests script single answers and count the requests sent.
 */
import type { QueryClient } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, linesOf } from '@/testing/server';
import { useItemInfo } from './items/queries';
import {
  type CatalogAddition,
  useAddCatalogItem,
  useBasketLines,
  useCatalogTree,
  useDeleteBasket,
  useSellerBasketQtys,
  useSetItemQty,
} from './queries';
import { useBuyerActionCountState, useRequestRevision } from './tracking/queries';

jest.mock('@/core/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

/**
 * Made anew for each test, since a cached answer from an earlier one would keep a request from
 * being sent.
 */
let client: QueryClient;
beforeEach(() => {
  client = createTestClient();
});

afterEach(() => client.clear());

/**
 * The comma after `Result` is needed: in a tsx file `<Result>` alone would be read as an element.
 */
const show = <Result,>(hook: () => Result) => renderHook(hook, { wrapper: queryFrame(client) });

/**
 * Thrown from within an answer, it makes that request fail.
 */
const fail = () => {
  throw new Error('lost');
};

type Line = { orderDetailId: string; msbiId: string; qty: number };
type Draft = {
  orderHeaderId: string;
  storeId: string;
  lines: Line[];
  isRejected?: boolean;
  isCampaignBasket?: boolean;
};

/** A server that keeps baskets; `lose` names what happens to the next additions. */
function basketServer(drafts: Draft[], lose: ('before' | 'after')[] = []) {
  // Looks the basket up when the request comes, not when the routes are set up, so that `new1` is
  // found once it has been made.
  const linesAnswer = (id: string) => () => ({
    list: drafts.find(({ orderHeaderId }) => orderHeaderId === id)?.lines,
  });
  return answerRequests({
    'GET order/orderHeaderSummery': () =>
      drafts.map(({ lines, ...draft }) => ({ ...draft, itemCount: lines.length })),
    'GET order/orderHeaderListSummery/old': linesAnswer('old'),
    'GET order/orderHeaderListSummery/second': linesAnswer('second'),
    'GET order/orderHeaderListSummery/new1': linesAnswer('new1'),
    'POST order': ({ body }) => {
      const { ownerNetworkId } = body as { ownerNetworkId: string };
      // Numbered by the baskets there are before the push: beside `old` the first becomes `new1`,
      // the next `new2`. The answer carries no id, so the hook has to learn it from the summary.
      drafts.push({ orderHeaderId: `new${drafts.length}`, storeId: ownerNetworkId, lines: [] });
    },
    'POST order/selectedItems/add': ({ body }) => {
      // Each addition uses up one entry; once the list is empty, additions succeed.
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
      // The line is stored by now and only the answer is lost, so a retry that simply added again
      // would double it.
      if (loss === 'after') fail();
    },
    'PUT order/orderDetail': ({ body }) => {
      const { orderDetailId, orderQty } = body as { orderDetailId: string; orderQty: number };
      // Ids aren't unique here, as every added line is called `line`; a change reaches all lines
      // of that id in every basket.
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

  test('leaves the baskets that the store already has alone', async () => {
    const drafts: Draft[] = [{ orderHeaderId: 'old', storeId: 'store', lines: [] }];
    basketServer(drafts);
    const { result } = await show(useAddCatalogItem);
    await act(async () => {
      expect(await result.current.mutateAsync(addition)).toEqual({ orderHeaderId: 'new1' });
    });
    // The item went into the second basket although `old` is of the same store and empty.
    expect(drafts.map(({ lines }) => lines.length)).toEqual([0, 1]);
  });

  test.each(['before', 'after'] as const)(
    'a retry goes on with the basket when the addition was lost %s it arrived',
    async (loss) => {
      const drafts: Draft[] = [{ orderHeaderId: 'old', storeId: 'store', lines: [] }];
      basketServer(drafts, [loss]);
      const { result } = await show(useAddCatalogItem);
      await act(async () => {
        await expect(result.current.mutateAsync(addition)).rejects.toThrow();
        expect(await result.current.mutateAsync(addition)).toEqual({ orderHeaderId: 'new1' });
      });
      // Still two baskets and one line of 2, whichever way the first attempt was lost: the retry
      // neither made another basket nor added the item twice.
      expect(drafts).toHaveLength(2);
      expect(drafts[1]?.lines).toEqual([{ orderDetailId: 'line', msbiId: 'item', qty: 2 }]);
      await act(async () => {
        // After a success the basket is no longer remembered, so the same addition starts a new
        // one.
        expect(await result.current.mutateAsync(addition)).toEqual({ orderHeaderId: 'new2' });
      });
    },
  );

  test('fails when the server made no basket', async () => {
    // The summary is as empty after the POST as before it, so there is no new basket to be found.
    answerRequests({ 'GET order/orderHeaderSummery': () => [], 'POST order': () => null });
    const { result } = await show(useAddCatalogItem);
    await act(async () => {
      await expect(result.current.mutateAsync(addition)).rejects.toThrow('سبد ساخته نشد؛ دوباره تلاش کنید.');
    });
  });
});

test('a double tap adds an item once, and each change tells what it came to', async () => {
  const drafts: Draft[] = [{ orderHeaderId: 'old', storeId: 'store', lines: [] }];
  basketServer(drafts);
  const { result } = await show(useSetItemQty);
  const change = {
    kind: 'goods',
    ownerNetworkId: 'store',
    orderHeaderId: 'old',
    marketSourceBaseItemId: 'item',
  } as const;
  await act(async () => {
    // The three start without waiting for each other, yet each is judged by what the one before
    // left: no line gives "added", 1 over 1 "unchanged", 2 over 1 "updated". Judged all at once,
    // they would each find an empty basket.
    const outcomes = [1, 1, 2].map((qty) => result.current.mutateAsync({ ...change, qty }));
    expect(await Promise.all(outcomes)).toEqual(['added', 'unchanged', 'updated']);
  });
  expect(drafts[0]?.lines).toEqual([{ orderDetailId: 'line', msbiId: 'item', qty: 2 }]);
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
  // 2 + 3 = 5, of which 3 are in the campaign basket. The rejected basket and the one of store `x`
  // don't count.
  expect([result.current?.all.get('item'), result.current?.inCampaign.get('item')]).toEqual([5, 3]);
  // The summary and the lines of the two baskets that count; the others aren't read.
  expect(sent).toHaveLength(3);
});

test('loads the lines of a basket to the last page', async () => {
  // The pages are empty, so the end can only be told from `totalRecords`: one page doesn't cover
  // 100, two do.
  answerRequests({ 'GET order/orderHeaderListSummery/o': () => ({ list: [], totalRecords: 100 }) });
  const { result } = await show(() => useBasketLines('o'));
  await waitFor(() => expect(result.current.hasNextPage).toBe(true));
  await act(async () => void (await result.current.fetchNextPage()));
  await waitFor(() => expect(result.current.data?.pages).toHaveLength(2));
  expect(result.current.hasNextPage).toBe(false);
});

test('a failed read of the brand is an error that can be tried again, not an empty catalog', async () => {
  let isDown = true;
  answerRequests({
    'GET items/catalog-groups': ({ url }) => {
      // Only a request that names the brand's sources fails; one without them would be answered
      // even while `isDown` is set.
      if (isDown && url.includes('marketSourceIds')) fail();
      return [{ groupItemId: 'g', description: 'g' }];
    },
  });
  const brand = { sellerItemsOnly: false, sourceIds: [], galleryOthersOnly: false, marketSourceIds: ['m'] };
  const { result } = await show(() => useCatalogTree('store', 'goods', brand));
  await waitFor(() => expect(result.current).toMatchObject({ isError: true, categories: [] }));
  // The answer reads this flag at each request, so the refetch meets a working server.
  isDown = false;
  await act(async () => result.current.refetch());
  await waitFor(() =>
    expect(result.current).toMatchObject({ isError: false, categories: [{ id: 'g', disabled: false }] }),
  );
});

test('a revision stands even when the drafts cannot be read afterwards', async () => {
  answerRequests({ 'PUT order/orderStateChange': () => null, 'GET order/orderHeaderSummery': fail });
  const { result } = await show(useRequestRevision);
  await act(async () => {
    // The state change has gone through, so the failed read may only cost the basket. A rejection
    // would make the revision look undone.
    expect(await result.current.mutateAsync({ orderHeaderId: 'o' })).toEqual({
      hadMessage: false,
      basket: null,
    });
  });
});

test('puts the information of an item together from both of its records', async () => {
  const sent = answerRequests({
    'GET referenceImage': () => [],
    'GET legacyItemImages': () => ['/legacy'],
    'POST baseItemFeature/list': ({ body }) =>
      'baseItemId' in (body as object)
        ? [
            { featureName: 'رنگ', value: 'سبز' },
            { featureName: 'وزن', value: '1' },
            { featureName: 'x', value: '' },
          ]
        : [{ featureName: 'رنگ', value: 'آبی' }],
    'GET referenceLangDesc': ({ params }) =>
      (params as { tableName: string }).tableName === 'BaseItems'
        ? [{ fieldName: 'ShortDesc', desc: 'base' }]
        : [
            { fieldName: 'ShortDesc', desc: null },
            { fieldName: 'Article', desc: 'own' },
          ],
  });
  const item = { baseItemId: 'b', marketSourceBaseItemId: 'm', marketAbbreviation: 'M', oemPartNumber: '1' };
  const { result } = await show(() => useItemInfo(item));
  await waitFor(() => expect(result.current.images).toEqual(['/legacy']));
  await waitFor(() => expect(result.current.descriptionsLoading).toBe(false));
  // The seller's record is asked without `baseItemId` and wins where both name a feature, hence
  // the second colour. Weight comes from the base record, and `x` is dropped for its empty value.
  expect(result.current.features).toEqual([
    { name: 'رنگ', value: 'آبی' },
    { name: 'وزن', value: '1' },
  ]);
  // A null text doesn't hide the base one, so `short` is "base"; `long` is in neither record.
  expect(result.current.descriptions).toEqual({ short: 'base', long: null, article: 'own' });
  // Images, features and descriptions from two records each make six; the legacy images are the
  // seventh.
  expect(sent).toHaveLength(7);
});

test('counts the requests that wait for the buyer again after every write', async () => {
  let count = 1;
  const sent = answerRequests({ 'GET order/buyerActionCount': () => count, 'DELETE order': () => null });
  // Both hooks share one client, so the count is still on screen, and its query active, when the
  // deletion ends.
  const { result } = await show(() => ({ state: useBuyerActionCountState(), remove: useDeleteBasket() }));
  await waitFor(() => expect(result.current.state).toEqual({ count: 1, loaded: true }));
  count = 0;
  await act(async () => void (await result.current.remove.mutateAsync('o')));
  await waitFor(() => expect(result.current.state.count).toBe(0));
  // The second count must come after the DELETE; read earlier, it could still hold the old number.
  expect(linesOf(sent)).toEqual(['GET order/buyerActionCount', 'DELETE order', 'GET order/buyerActionCount']);
});
