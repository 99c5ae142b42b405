/*
 * Runs the gallery route against answers made up per test and checks what a buyer sees and which
 * requests go out. Each test calls `show`, which sets the route, registers the answers, signs a
 * buyer in and renders; it then presses through the screen. The answers for the basket share one
 * mutable line, so a write shows in the next read. Toasts live outside the rendered screen, so
 * tests that read them first expire what an earlier test left.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { SellerCatalogRoute } from './SellerCatalogScreen';

/**
 * One press of plus moves the quantity by `batchSize`, here 6, which the test of the details
 * counts on.
 */
const ITEM = { itemId: 'i', marketSourceBaseItemId: 'm', title: 'لنت ترمز', price: 1000, batchSize: 6 };

/**
 * A search without `pageNumber` gives 0, since `Number(null)` is 0.
 */
const pageOf = (url: string) => Number(new URLSearchParams(url.split('?')[1]).get('pageNumber'));

type Server = {
  /**
   * Left out or 0, the basket starts empty; otherwise it starts with one line of this quantity.
   */
  held?: number;
  refuseAddition?: boolean;
  canOrder?: boolean;
  /**
   * Replaces the usual single page of results, and may throw to let a page fail.
   */
  search?: (page: number) => object;
};

/**
 * Renders the route with its answers in place and returns the requests sent, plus a reader for the
 * searches among them. The params have to stand before the render, because the route reads them
 * while rendering.
 */
async function show(
  params: Record<string, string>,
  { held, refuseAddition = false, canOrder = true, search }: Server = {},
) {
  await standAt({ params });
  // The basket writes the id of the item in another case than the gallery.
  const line = { orderDetailId: 'd', msbiId: 'm', qty: held ?? 6 };
  // Holds the `line` object itself, not a copy: the addition pushes it and the change of quantity
  // mutates it, so the next read of the basket gives the new state.
  const lines: object[] = held ? [line] : [];
  const sent = answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => [{ path: '/buyer/basket' }],
    'GET ownerNetwork': () => [{ ownerNetworkId: 'store', masterOwnerBusinessName: ' فروشگاه یک ' }],
    'GET items/catalog-brands': () => [
      {
        ownerNetworkId: 'store',
        canOrder,
        cards: [
          { kind: 'brand', key: 'b', title: 'برند', logoPath: 'logo', sourceIds: ['t'] },
          { kind: 'brand', key: 'plain', title: 'بی‌نشان', sourceIds: ['s'] },
        ],
      },
    ],
    'GET items/search': ({ url }) =>
      search?.(pageOf(url)) ?? {
        list: [ITEM],
        facets: { categories: [{ id: 'brake', title: 'ترمز' }], brands: [{ id: 'x', title: 'دیگر' }] },
      },
    'GET order/orderHeaderSummery': () => [{ orderHeaderId: 'basket', storeId: 'store', title: 'سبد من' }],
    'GET order/orderHeaderListSummery/basket': () => ({ list: lines }),
    'GET salesCampaign/buyer/order/basket': () => null,
    'GET favoriteList': () => [],
    'POST order/selectedItems/add': () => {
      // Throws before the push, so a refused item is not in the basket when that is read again.
      if (refuseAddition) throw new Error('refused');
      lines.push(line);
    },
    'PUT order/orderDetail': ({ body }) => {
      line.qty = (body as { orderQty: number }).orderQty;
    },
  });
  await signInBuyer();
  await showInApp(<SellerCatalogRoute />);
  // Gives one list of `sourceIds` per search, in the order sent. `getAll` is needed because the
  // parameter is repeated for several sources; `at(-1)` is then the latest search.
  const searches = () =>
    sent
      .filter(({ url }) => url.startsWith('items/search'))
      .map(({ url }) => new URLSearchParams(url.split('?')[1]).getAll('sourceIds'));
  return { searches, sent };
}

test('opens the only store with the brand of the route, with a logo or without; the filter replaces it', async () => {
  const { searches } = await show({ brand: 'plain' });
  // The brand of the route is turned into its source: `plain` has `sourceIds` of `s`, and that is
  // what the search must carry.
  await waitFor(() => expect(searches().at(-1)).toEqual(['s']));
  expect(screen.getByTestId('catalog-brands-b')).toBeTruthy();
  expect(screen.queryByTestId('catalog-brands-plain')).toBeNull();
  expect(screen.getByLabelText('فروشنده: فروشگاه یک، برای تغییر ضربه بزنید')).toBeTruthy();
  await fireEvent.press(await screen.findByTestId('btn-catalog-filter'));
  await fireEvent(await screen.findByTestId('catalog-filter-brand-search'), 'focus');
  await fireEvent.press(screen.getByTestId('catalog-filter-brand-option-x'));
  await fireEvent.press(screen.getByTestId('btn-catalog-filter-apply'));
  // The brand picked in the filter joins the one of the route: the search now sends `s` and `x`
  // together.
  await waitFor(() => expect(searches().at(-1)).toEqual(['s', 'x']));
  await fireEvent.press(screen.getByTestId('btn-catalog-filter'));
  await fireEvent.press(screen.getByTestId('btn-catalog-filter-clear'));
  await screen.findByTestId('btn-catalog-row-i');
  expect(screen.queryByLabelText(/فیلتر فعال/)).toBeNull();
});

test.each([
  [false, 'به سبد «سبد من» اضافه شد.'],
  [true, undefined],
])('says that an item was added only when it was (refused: %s)', async (refused, text) => {
  // The id falls back to 0 when no toast is up, so the call works on a first run too.
  expireToast(currentToast()?.id ?? 0);
  // The title in the route differs from the one the service gives the basket. The expected toast
  // names the latter, so it shows which of the two is used.
  await show({ basket: 'basket', basketTitle: 'سبد دیگری' }, { refuseAddition: refused });
  await fireEvent.press(await screen.findByTestId('btn-catalog-row-i'));
  await fireEvent.press(await screen.findByTestId('btn-product-info-add'));
  // Either branch waits for the row to settle: after a refusal its add button is there, after an
  // addition the quantity in the basket stands there.
  if (refused) await waitFor(() => expect(screen.getByTestId('btn-catalog-row-add-i')).toBeTruthy());
  else expect(await screen.findByTestId('catalog-basket-qty-i')).toBeTruthy();
  await waitFor(() => expect(currentToast()?.text).toBe(text));
  // Lets updates that are still pending run inside `act`, so that none lands after the test has
  // ended.
  await act(async () => {});
});

test('the details of an item begin with what the basket holds, and say what became of that', async () => {
  expireToast(currentToast()?.id ?? 0);
  const { sent } = await show({ basket: 'basket' }, { held: 12_000_000 });
  // Keeps the writes to orders only; the sign-in check is a POST too and would otherwise count.
  const writes = () => linesOf(sent).filter((one) => /^(PUT|POST|DELETE) order/.test(one));
  const open = async () => {
    await fireEvent.press(await screen.findByTestId('btn-catalog-row-i'));
    return screen.findByText('ذخیرهٔ تعداد');
  };
  await screen.findByTestId('catalog-basket-qty-i');
  // Saves at once with the quantity untouched. The sheet must go without a request and without a
  // toast, which the next two expectations check.
  await fireEvent.press(await open());
  await waitFor(() => expect(screen.queryByTestId('btn-product-info-add')).toBeNull());
  expect([writes(), currentToast()]).toEqual([[], null]);
  await open();
  // One step of `batchSize`: 12,000,000 + 6 = 12,000,006, the number the toast has to show in
  // Persian digits.
  await fireEvent.press(screen.getByTestId('product-info-qty-plus'));
  await fireEvent.press(screen.getByTestId('btn-product-info-add'));
  await waitFor(() => expect(currentToast()?.text).toBe('تعداد در سبد «سبد من» ۱۲۰۰۰۰۰۶ شد.'));
  expect(writes()).toEqual(['PUT order/orderDetail']);
});

test('a store that takes no orders offers none in the details of an item either', async () => {
  await show({}, { canOrder: false });
  // The notice proves that the answer with `canOrder` false has arrived before the details are
  // opened.
  await screen.findByTestId('catalog-cannot-order');
  await fireEvent.press(await screen.findByTestId('btn-catalog-row-i'));
  // Without waiting for the sheet, the missing button would prove nothing: it is missing while the
  // sheet is closed as well.
  await screen.findByTestId('sheet-product-info');
  expect(screen.queryByTestId('btn-product-info-add')).toBeNull();
  await act(async () => {});
});

test('says that nothing was found', async () => {
  // The answer has neither facets nor page counts, so the message must come from the empty list
  // alone.
  await show({}, { search: () => ({ list: [] }) });
  expect(await screen.findByText('کالایی با این جستجو یا فیلتر پیدا نشد.')).toBeTruthy();
});

test('keeps the items when a page fails, asks for that page at the retry only, and shows no item twice', async () => {
  const asked: number[] = [];
  await show(
    {},
    {
      search: (page) => {
        asked.push(page);
        // The page is noted before this check, so the second request is the one that fails: page
        // 2, which is asked for without any scrolling in the test.
        if (asked.length === 2) throw new ApiError('server', 'خراب');
        return {
          list: page === 1 ? [ITEM] : [ITEM, { ...ITEM, itemId: 'j' }],
          totalPages: 2,
          currentPage: page,
        };
      },
    },
  );
  expect(await screen.findByText('خراب')).toBeTruthy();
  expect(screen.getByTestId('btn-catalog-row-i')).toBeTruthy();
  expect(asked).toEqual([1, 2]);
  await fireEvent.press(screen.getByTestId('btn-retry'));
  await screen.findByTestId('btn-catalog-row-j');
  // Page 2 repeats item `i` and adds `j`, yet `i` must stay a single row.
  expect(screen.getAllByTestId('btn-catalog-row-i')).toHaveLength(1);
  // The retry asks for page 2 again and leaves page 1 alone.
  expect(asked).toEqual([1, 2, 2]);
});
