/*
 * Renders the sheet against canned server replies and checks what the buyer sees and what `onAdd`
 * receives. Apart from the last one, the tests go through `show`, which mounts the sheet with
 * default props that a test may override and hands back the requests that were sent. The last test
 * calls the helpers of `itemDetails` directly, so it needs neither a server nor a render.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, linesOf } from '@/testing/server';
import { compatibleVehicles, ownCategories, picturesOf } from './itemDetails';
import { ProductInfoSheet, type ProductInfoSheetProps } from './ProductInfoSheet';

jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

/**
 * Carries no `marketSourceBaseItemId`, without which the sheet draws no order bar of its own;
 * tests that need the bar add the id 'm'. Since it lists a vehicle, the sheet's search for
 * vehicles stays off.
 */
const ITEM = {
  title: 'لنت ترمز',
  partNumber: 'BP-12',
  price: 1_000_000,
  batchSize: 12,
  vehicles: [{ id: 'v', title: 'پژو ۲۰۶' }],
  categories: 'پژو ۲۰۶، ترمز',
};

async function show(props: Partial<ProductInfoSheetProps>) {
  // Both drafts belong to the store that `show` passes and hold the item 'm', 12 and 24 of it,
  // which makes the 36 that the first test expects.
  const lines = (qty: number) => () => ({ list: [{ orderDetailId: 'd', msbiId: 'm', qty }] });
  const draft = (orderHeaderId: string) => ({ orderHeaderId, storeId: 'store' });
  const sent = answerRequests({
    'GET order/orderHeaderSummery': () => [draft('one'), draft('two')],
    'GET order/orderHeaderListSummery/one': lines(12),
    'GET order/orderHeaderListSummery/two': lines(24),
  });
  await render(
    <ProductInfoSheet item={ITEM} kind="goods" ownerNetworkId="store" onClose={jest.fn()} {...props} />,
    { wrapper: queryFrame(createTestClient()) },
  );
  return sent;
}

test('an item is added with the quantity of its bar', async () => {
  const onAdd = jest.fn();
  await show({ item: { ...ITEM, marketSourceBaseItemId: 'm' }, onAdd });
  expect(await screen.findByText('جمع ۱۲ عدد · در سبد: ۳۶ عدد')).toBeTruthy();
  // 12 pieces at 1,000,000 make 12,000,000. The pattern includes the word joiner that `RialAmount`
  // puts after each thousands separator.
  expect(screen.getByTestId('product-info-total')).toHaveTextContent(/۱۲٬\u2060۰۰۰٬\u2060۰۰۰ ریال/);
  await fireEvent.press(screen.getByTestId('product-info-qty-plus'));
  await fireEvent.press(screen.getByTestId('btn-product-info-add'));
  // One press of plus went up by a batch, from 12 to 24. The second argument is set too, because
  // the buyer changed the quantity.
  expect(onAdd).toHaveBeenCalledWith(24, 24);
});

test.each([
  [null, 'افزودن به سبد', 'جمع ۱۲ عدد'],
  [0, 'افزودن به سبد', 'جمع ۱۲ عدد'],
  [12_000_000, 'ذخیرهٔ تعداد', 'جمع ۱۲۰۰۰۰۰۰ عدد'],
])(
  'where the basket holds %p of it, the bar starts there, and the button says so',
  async (held, title, sum) => {
    const onAdd = jest.fn();
    await show({ item: { ...ITEM, marketSourceBaseItemId: 'm' }, onAdd, held });
    expect(await screen.findByText(new RegExp(`^${sum} · `))).toBeTruthy();
    const button = screen.getByTestId('btn-product-info-add');
    // With null the basket's content is still unknown, so the button waits and there is nothing to
    // press.
    if (held === null) return expect(button).toBeBusy();
    expect(button).toHaveTextContent(title);
    await fireEvent.press(button);
    // A held 0 falls back to the batch of 12, while 12,000,000 is kept. `chosen` stays undefined
    // because nobody touched the quantity.
    return expect(onAdd).toHaveBeenCalledWith(held || 12, undefined);
  },
);

test('an item that is only looked at asks for no basket', async () => {
  const sent = await show({});
  expect(screen.queryByTestId('product-info-order-bar')).toBeNull();
  expect(linesOf(sent).filter((line) => line.includes('order/'))).toEqual([]);
});

test('shows the prices of a basket line and the bar of the caller', async () => {
  await show({
    onAdd: jest.fn(),
    pricing: { unit: 1000, percent: 12.5, unitNet: 875 },
    bar: <Text>bar</Text>,
  });
  expect(screen.getByTestId('product-info-price-before')).toHaveTextContent('۱٬۰۰۰');
  expect(screen.getByText('۱۲.۵٪')).toBeTruthy();
  expect(screen.getByTestId('product-info-price-net')).toHaveTextContent('۸۷۵ ریال');
  expect(screen.getByText('bar')).toBeTruthy();
  expect(screen.queryByTestId('product-info-order-bar')).toBeNull();
});

test.each([
  [{ isSalePolicy: true }, 'سیاست فروش'],
  [{ price: null }, 'استعلام قیمت'],
])('without a price (%j) there is no total', async (part, text) => {
  await show({ item: { ...ITEM, marketSourceBaseItemId: 'm', ...part }, onAdd: jest.fn() });
  // Waiting for the basket note proves that the order bar is there, so the absent total is not due
  // to an absent bar.
  expect(await screen.findByText(/در سبد/)).toBeTruthy();
  expect(screen.getByText(text)).toBeTruthy();
  expect(screen.queryByTestId('product-info-total')).toBeNull();
});

test('works out pictures, vehicles and categories', () => {
  expect(picturesOf([], { coverImagePath: 'a', imagePaths: ['b', 'a', ''] })).toEqual(['a', 'b']);
  const features = [
    { name: 'خودروی سازگار', value: 'پراید، تیبا,' },
    { name: 'رنگ', value: 'قرمز' },
  ];
  expect(compatibleVehicles([], features)).toEqual(['پراید', 'تیبا']);
  expect(compatibleVehicles(['سمند', 'سمند'], features)).toEqual(['سمند']);
  const uses = { vehicles: [{ id: '1', title: 'دنا' }], places: [{ id: '2', title: 'موتور' }] };
  // One name goes because it is among the vehicles and two because `uses` has them; the repeated
  // one is left once.
  expect(ownCategories('ترمز,سمند، دنا,موتور,ترمز', ['سمند'], uses)).toEqual(['ترمز']);
});
