/*
 * Runs the product screens against answers given in place of the server, and checks what they
 * show, what they send and where they lead. The tests call serve before signing in, and set the
 * route before drawing a screen that needs one. The server's state lives in local variables, such
 * as a price or a flag for a lost connection, which the handlers read and change. A test can thus
 * alter the server's behaviour between two steps on the screen.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { ProductDetailScreen } from './detail/ProductDetailScreen';
import { productsKeys } from './keys';
import { ProductsScreen } from './list/ProductsScreen';
import { PricingScreen } from './pricing/PricingScreen';
import type { PriceViewItem } from './records';

const ITEM: PriceViewItem = { itemNumber: 'a', itemDesc: 'پمپ', salePrice: 1000, mrq: 2, showPrice: 'shown' };
const PAGE = { list: [ITEM], totalRecords: 1, totalPages: 1 };
type Answers = Parameters<typeof answerRequests>[0];

/**
 * The test's own answers are spread last, so they replace the default under the same key and leave
 * the rest. The returned array holds the requests sent; tests filter it by url or method, or empty
 * it to start counting anew.
 */
function serve(answers: Answers = {}) {
  return answerRequests({
    'POST check': () => ({ roleList: ['Pricing'] }),
    'GET menus': () => [],
    'POST omsbi/prc': () => PAGE,
    'POST listByDomain': () => [{ id: 'shown', meaning: 'نمایش قیمت' }],
    'GET omsbi/a/priceLog': () => ({ list: [] }),
    'POST warehouseOmsbi/list': () => ({ list: [] }),
    'POST report/itemCustomerSalesAnalytics': () => ({ lastSales: [] }),
    ...answers,
  });
}

describe('the list', () => {
  test('shows a row once that shifts between pages, and asks for a failed page again when told to', async () => {
    let isDown = true;
    const sent = serve({
      'POST omsbi/prc': ({ body }) => {
        const { pageNumber } = body as { pageNumber: number };
        // The second row has no itemNumber, so it is shown but pressing it must lead nowhere. Page
        // 2 holds item 'a' once more, as happens when rows shift between two reads.
        if (pageNumber === 1)
          return { list: [ITEM, { itemDesc: 'بی‌شناسه' }], totalRecords: 3, totalPages: 2 };
        // With page 1 already loaded, this failure must leave its rows on screen beside the retry
        // button.
        if (isDown) throw new Error('no connection');
        return { list: [ITEM, { itemNumber: 'b', itemDesc: 'واشر' }], totalRecords: 3, totalPages: 2 };
      },
    });
    await signInBuyer();
    await showInApp(<ProductsScreen />);
    await fireEvent(await screen.findByTestId('products-list'), 'endReached');
    const retry = await screen.findByTestId('btn-list-retry');
    expect(screen.getAllByText('پمپ')).toHaveLength(1);
    isDown = false;
    await fireEvent.press(retry);
    expect(await screen.findByText('واشر')).toBeTruthy();
    expect(screen.getAllByText('پمپ')).toHaveLength(1);
    // The three requests are page 1, the failed page 2 and page 2 again. A fourth would mean that
    // the retry also read page 1, or that the query had tried again by itself.
    expect(sent.filter(({ url }) => url === 'omsbi/prc')).toHaveLength(3);

    await fireEvent.press(screen.getByText('بی‌شناسه'));
    expect(router.push).not.toHaveBeenCalled();
    await fireEvent.press(screen.getByText('واشر'));
    expect(router.push).toHaveBeenCalledWith(expect.objectContaining({ params: { id: 'b', kind: 'goods' } }));
  });
});

describe('an item', () => {
  test('may be priced by whoever holds the right for its kind', async () => {
    serve();
    await signInBuyer();
    await standAt({ params: { id: 'a', kind: 'service' } });
    await showInApp(<ProductDetailScreen />);
    expect(await screen.findByTestId('card-sales')).toBeTruthy();
    // The role 'Pricing' from serve isn't enough for a service, so the button is missing here.
    // Without a kind in the address the item counts as goods, and the same role does show the
    // button.
    expect(screen.queryByTestId('card-stock')).toBeNull();
    expect(screen.queryByTestId('btn-change-price')).toBeNull();
    // This moves the screen that is already drawn to another address, so it must follow the route
    // without being mounted again.
    await standAt({ params: { id: 'a' } });
    expect(await screen.findByTestId('btn-change-price')).toBeTruthy();

    await standAt({ params: { id: 'a', kind: 'service' } });
    await showInApp(<PricingScreen />);
    // Opening the pricing address directly doesn't get round the missing right: the screen leads
    // back to the item and keeps its kind.
    await waitFor(() =>
      expect(router.replace).toHaveBeenCalledWith(
        expect.objectContaining({ pathname: '/products/[id]', params: { id: 'a', kind: 'service' } }),
      ),
    );
  });

  test('that the business lacks is not found', async () => {
    // The request succeeds with an empty list, so this is the case of a missing item and not of a
    // failed read.
    serve({ 'POST omsbi/prc': () => ({ list: [] }) });
    await signInBuyer();
    await standAt({ params: { id: 'x' } });
    await showInApp(<ProductDetailScreen />);
    expect(await screen.findByText('کالا پیدا نشد')).toBeTruthy();
  });
});

describe('repricing', () => {
  test('saves once, though the answer gets lost, and goes back', async () => {
    let salePrice = ITEM.salePrice;
    const sent = serve({
      'POST omsbi/prc': () => ({ ...PAGE, list: [{ ...ITEM, salePrice }] }),
      'PUT ownerMarketSourceBaseItem': () => {
        // The price is stored before the timeout is thrown, so the change took place and only its
        // answer is lost. A read after this gives 12.5, by which the write can tell that it need
        // not be sent again.
        salePrice = 12.5;
        throw new ApiError('timeout', 'دیر شد');
      },
    });
    await signInBuyer();
    await standAt({ params: { id: 'a' } });
    await showInApp(<PricingScreen />);
    const field = await screen.findByTestId('input-sale-price');
    await fireEvent.press(screen.getByTestId('btn-save-pricing'));
    expect(screen.getByText('تغییری برای ثبت وجود ندارد.')).toBeTruthy();
    // Typing 7 and then the first price again leaves no difference, so saving gives the same
    // message and sends no PUT.
    await fireEvent.changeText(field, '7');
    await fireEvent.changeText(field, '1000');
    await fireEvent.press(screen.getByTestId('btn-save-pricing'));
    expect(await screen.findByText('تغییری برای ثبت وجود ندارد.')).toBeTruthy();
    await fireEvent.changeText(field, '۱۲٫۵');
    // Both submits happen before a new drawing, so a guard that waits for new state would let the
    // second one through. The single PUT below shows that it is stopped.
    await act(async () => {
      // Before the form can be drawn anew.
      field.props.onSubmitEditing();
      field.props.onSubmitEditing();
    });
    await waitFor(() => expect(router.dismissTo).toHaveBeenCalledTimes(1));
    expect(sent.filter(({ method }) => method === 'PUT').map(({ body }) => body)).toEqual([
      { ownerMarketSourceBaseItemId: 'a', salePrice: 12.5 },
    ]);
  });

  test('takes back a price that may have arrived', async () => {
    let isCut = false;
    let { salePrice } = ITEM;
    serve({
      'POST omsbi/prc': () => {
        if (isCut) throw new ApiError('network', 'قطع');
        return { ...PAGE, list: [{ ...ITEM, salePrice }] };
      },
      'PUT ownerMarketSourceBaseItem': ({ body }) => {
        // The sent price is stored before the failure. With 7000 the PUT fails and isCut makes the
        // reads fail as well, so the write can't find out whether the price arrived. Sending 1000
        // leaves isCut false and succeeds.
        ({ salePrice } = body as typeof ITEM);
        isCut = salePrice !== ITEM.salePrice;
        if (isCut) throw new ApiError('network', 'قطع');
      },
    });
    await signInBuyer();
    await standAt({ params: { id: 'a' } });
    await showInApp(<PricingScreen />);
    const field = await screen.findByTestId('input-sale-price');
    const first = field.props.value;
    await fireEvent.changeText(field, '7000');
    await fireEvent.press(screen.getByTestId('btn-save-pricing'));
    await screen.findByTestId('pricing-error');
    // The server now holds 7000, though the form began with 1000. Typing the first price again
    // must therefore be sent, and not be taken for no change.
    isCut = false;
    await fireEvent.changeText(screen.getByTestId('input-sale-price'), first);
    await fireEvent.press(screen.getByTestId('btn-save-pricing'));
    await waitFor(() => expect(router.dismissTo).toHaveBeenCalled());
    expect(salePrice).toBe(ITEM.salePrice);
  });

  test('changes the item in a long list, and reads none of its pages again', async () => {
    let salePrice = ITEM.salePrice;
    const sent = serve({
      'POST omsbi/prc': () => ({ ...PAGE, list: [{ ...ITEM, salePrice }] }),
      'PUT ownerMarketSourceBaseItem': () => {
        salePrice = 7000;
      },
    });
    await signInBuyer();
    await standAt({ params: { id: 'a' } });
    const { queryClient } = await showInApp(
      <>
        <ProductsScreen />
        <PricingScreen />
      </>,
    );
    const field = await screen.findByTestId('input-sale-price');
    await screen.findByTestId('product-a');
    // Fifty loaded pages stand for a list scrolled far down, with the item only at index 30. They
    // are written straight into the cache, so no requests are needed to get there.
    const pages = Array.from({ length: 50 }, (_, page) => ({
      list: page === 30 ? [ITEM] : [{ itemNumber: `other-${page}` }],
      totalRecords: 50,
      totalPages: 50,
    }));
    const lists = { queryKey: productsKeys.lists('shop') };
    await act(async () => {
      queryClient.setQueriesData(lists, { pages, pageParams: pages.map((_, page) => page + 1) });
    });
    await fireEvent.changeText(field, '7000');
    // Forgets the requests made while drawing, so that only those of the save are compared.
    sent.length = 0;
    await fireEvent.press(screen.getByTestId('btn-save-pricing'));
    await waitFor(() => expect(router.dismissTo).toHaveBeenCalled());
    // The item alone, before it is changed and after.
    const read = sent.filter(({ url }) => url === 'omsbi/prc').map(({ body }) => body);
    // A third request to this url, such as one for a page of the list, would make the two arrays
    // differ in length.
    expect(read).toEqual(Array(2).fill(expect.objectContaining({ omsbiId: 'a' })));
    const data = queryClient.getQueriesData<{ pages: typeof pages }>(lists)[0]?.[1];
    expect(data?.pages[30]?.list).toEqual([{ ...ITEM, salePrice: 7000 }]);
  });

  test('shows what was saved although the item cannot be read again', async () => {
    let isDown = false;
    const lastPrice = { prc: 14_000, profit: 0.2, changeType: 'positive' };
    serve({
      'POST omsbi/prc': () => {
        if (isDown) throw new Error('no connection');
        return { ...PAGE, list: [{ ...ITEM, lastPrice }] };
      },
      'PUT ownerMarketSourceBaseItem': () => {
        // The save succeeds and the reads of the item after it fail, so the new price can only
        // come from what useUpdatePricing puts into the cache.
        isDown = true;
      },
    });
    await signInBuyer();
    await standAt({ params: { id: 'a' } });
    const { queryClient } = await showInApp(<PricingScreen />);
    await fireEvent.changeText(await screen.findByTestId('input-sale-price'), '7000');
    await fireEvent.press(screen.getByTestId('btn-save-pricing'));
    await waitFor(() => expect(router.dismissTo).toHaveBeenCalled());
    // The profit follows the new price: (7000 − 14,000) / 14,000 = −0.5, which also turns
    // changeType from 'positive' to 'negative'.
    expect(queryClient.getQueryData(productsKeys.item('shop', 'goods', 'a'))).toEqual({
      ...ITEM,
      salePrice: 7000,
      lastPrice: { prc: 14_000, profit: -0.5, changeType: 'negative' },
    });
  });

  test('keeps what was typed when the service refuses, and shows what others have changed', async () => {
    let item = ITEM;
    serve({
      'POST omsbi/prc': () => ({ ...PAGE, list: [item] }),
      'PUT ownerMarketSourceBaseItem': ({ body }) => {
        const { salePrice } = body as PriceViewItem;
        const isRefused = salePrice === 900;
        // A price of 900 is refused, and the item turns into what someone else made of it: 1100
        // with an mrq of 6. Another price is stored on top of the current item.
        item = isRefused ? { ...ITEM, salePrice: 1100, mrq: 6 } : { ...item, salePrice };
        return isRefused && { success: false, message: { description: 'قیمت تغییر کرده است.' } };
      },
    });
    await signInBuyer();
    await standAt({ params: { id: 'a' } });
    await showInApp(<PricingScreen />);
    await fireEvent.changeText(await screen.findByTestId('input-sale-price'), '900');
    await fireEvent.press(screen.getByTestId('btn-save-pricing'));
    expect(await screen.findByTestId('pricing-error')).toBeTruthy();
    expect(await screen.findByText('۱٬۱۰۰')).toBeTruthy();
    // The field that was typed in keeps its text, while the untouched mrq takes over the new 6.
    expect(screen.getByTestId('input-sale-price').props.value).toBe('900');
    expect(screen.getByTestId('input-mrq').props.value).toBe('6');
    expect(router.dismissTo).not.toHaveBeenCalled();

    // The first price is another one by now.
    await fireEvent.changeText(screen.getByTestId('input-sale-price'), '1000');
    await fireEvent.press(screen.getByTestId('btn-save-pricing'));
    // The message names the sale price and its present value of 1,100, so the user knows what
    // would be overwritten. One more press stores 1000.
    expect(await screen.findByText(/«قیمت فروش» به «۱٬۱۰۰»/)).toBeTruthy();
    await fireEvent.press(screen.getByTestId('btn-save-pricing'));
    await waitFor(() => expect(router.dismissTo).toHaveBeenCalled());
    expect(item).toMatchObject({ salePrice: 1000, mrq: 6 });
  });
});
