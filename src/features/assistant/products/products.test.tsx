/*
 * Renders the product card with small made-up results and checks what a buyer reads, presses and
 * is told afterwards. The quick replies are the exception: they are tested as a plain function,
 * without a screen. Callbacks are jest mocks, so a test decides itself whether the cart or the
 * next page answers, fails or stays pending. The paging tests share one result, page 1 of 3 with a
 * query, since without a query no further page is offered.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import type { AssistantProduct, ProductsResult } from '../protocol/records';
import { ProductsCard } from './ProductsCard';
import { shortcutRepliesFor } from './shortcutReplies';

// Jest lifts this call above the imports, so whatever they load gets the mock too.
jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));

// Every pattern of a question has to match. The third answer has a space before its question mark
// and the fourth has vowel signs, yet both fit; the fifth names both sources but asks nothing, so
// it gets no replies.
test.each([
  ['این رسید دریافت را ثبت کنم؟', ['بله، ثبت کن']],
  ['این سفارش را ثبت کنم؟', []],
  ['فروشگاه نگین؛ همین مشتری است ؟', ['بله']],
  ['داخلِ شبکه بخرم یا از منبعِ بیرونی؟', ['خرید داخل شبکه', 'از منبع بیرونی']],
  ['داخل شبکه یا منبع بیرونی.', []],
  ['', []],
])('quick replies to %j', (answer, replies) => {
  expect(shortcutRepliesFor(answer).map(({ text }) => text)).toEqual(replies);
});

const product = (id: string, fields: Partial<AssistantProduct> = {}): AssistantProduct => ({
  product_id: id,
  name: `لنت ${id}`,
  ...fields,
});
const show = (products: ProductsResult, props: Partial<Parameters<typeof ProductsCard>[0]> = {}) =>
  showInApp(<ProductsCard testID="card" products={products} {...props} />);
/**
 * Lets promises that have already settled run their handlers inside act, so the toast is there
 * before it is read.
 */
const rest = () => act(async () => {});

beforeEach(() => signInBuyer());

// The brand is cut off only where the name ends with it: the first product loses it, the second
// ends with another one and keeps its full name.
test('a product shows its name without its brand, and what it costs', async () => {
  await show({
    items: [
      product('1', { name: 'لنت — آریا', brand: 'آریا', unit_price_rial: 10, max_price_rial: 20 }),
      product('2', { name: 'لنت — بهران', brand: 'آریا', max_price_rial: 20 }),
    ],
    total_matches: 12,
  });
  for (const text of ['۱۲ کالا پیدا کردم', 'لنت', 'لنت — بهران', 'تا ۲۰ ریال', 'قیمت ندارد']) {
    expect(screen.getAllByText(text).length).toBeGreaterThan(0);
  }
});

// With a minimum of 6, a typed 1 stays visible but 6 are added, and an empty field adds 6 as well.
// Six digits are held at 99,999.
test.each([
  ['1', '۱', 6],
  ['', '', 6],
  ['۱۲', '۱۲', 12],
  ['123456', '۹۹۹۹۹', 99_999],
  ['1,250.00', '۱۲۵۰', 1250],
  ['12.5', '۶', 6],
])('%j typed as the quantity stands as %j, and adds %i', async (typed, shown, added) => {
  const onAddToCart = jest.fn();
  await show({ items: [product('1', { min_order_qty: 6 })] }, { onAddToCart });
  await fireEvent.press(screen.getByTestId('product-add-1'));
  expect(screen.getByLabelText('کم کردن تعداد')).toBeDisabled();
  await fireEvent.changeText(screen.getByTestId('product-qty-1'), typed);
  expect(screen.getByTestId('product-qty-1').props.value).toBe(shown);
  await fireEvent.press(screen.getByTestId('btn-product-add-confirm-1'));
  expect(onAddToCart).toHaveBeenCalledWith(expect.objectContaining({ product_id: '1' }), added);
});

test('adding all tells what the cart took', async () => {
  const onAddAllToCart = jest.fn().mockResolvedValueOnce({ added: 1, already: 1 });
  const items = [product('1', { min_order_qty: 4 }), product('2')];
  await show({ items }, { onAddAllToCart });
  await fireEvent.press(screen.getByTestId('card-add-all'));
  await rest();
  // The minimum of 4 is the quantity of the first product; the second has no minimum and goes in
  // as 1.
  expect(onAddAllToCart.mock.calls[0][0].map(({ qty }: { qty: number }) => qty)).toEqual([4, 1]);
  expect(currentToast()?.text).toBe('۱ قلم به سبد اضافه شد؛ ۱ قلم از قبل در سبد بود');

  // Two products were sent, one was added and none was there before, so 2 - 1 - 0 = 1 is reported
  // as not added.
  onAddAllToCart.mockResolvedValueOnce({ added: 1, already: 0 });
  await fireEvent.press(screen.getByTestId('card-add-all'));
  await rest();
  expect(currentToast()).toMatchObject({ tone: 'warning', text: expect.stringContaining('۱ قلم اضافه نشد') });
});

const PAGE = { query: 'لنت', page: 1, pages: 3, items: [product('1')] };

test('pages are asked for one at a time, and a failed one says so', async () => {
  // Replaced when onPage runs, so it rejects the request only if called after the press.
  let fail = () => {};
  const onPage = jest.fn(() => new Promise<void>((_, reject) => (fail = () => reject(new Error('lost')))));
  await show(PAGE, { onPage });
  expect(screen.getByLabelText('صفحهٔ قبلی')).toBeDisabled();
  await fireEvent.press(screen.getByLabelText('صفحهٔ بعدی'));
  // The request for page 2 is still pending, so this press is dropped and page 3 is not asked for.
  await fireEvent.press(screen.getByLabelText('صفحهٔ آخر'));
  await act(async () => fail());
  expect(onPage.mock.calls).toEqual([[2]]);
  expect(screen.getByText('بارگذاری این صفحه انجام نشد. دوباره تلاش کنید.')).toBeOnTheScreen();
  expect(screen.getByLabelText('صفحهٔ آخر')).toBeEnabled();
});

test('after a failure only scrolling asks for more', async () => {
  const onLoadMore = jest.fn().mockRejectedValue(new Error('lost'));
  await show(PAGE, { onLoadMore });
  const list = () => screen.getByTestId('card-list');
  const resize = (height: number) => fireEvent(list(), 'contentSizeChange', 300, height);
  const scroll = (y: number) =>
    fireEvent.scroll(list(), {
      nativeEvent: {
        contentOffset: { x: 0, y },
        layoutMeasurement: { width: 300, height: 460 },
        contentSize: { width: 300, height: 1000 },
      },
    });
  // The short list is already near its end without scrolling, so the first request goes out and
  // fails.
  await resize(150);
  const calls = onLoadMore.mock.calls.length;
  expect(calls).toBe(1);
  // The failure is still shown, so a new height alone does not ask again.
  await resize(160);
  expect(onLoadMore).toHaveBeenCalledTimes(calls);
  // 1000 - 460 - 100 leaves 440 below the view, too far from the end; at 500 only 40 are left,
  // under the limit of 120.
  await scroll(100);
  expect(onLoadMore).toHaveBeenCalledTimes(calls);
  await scroll(500);
  expect(onLoadMore).toHaveBeenCalledTimes(calls + 1);
});
