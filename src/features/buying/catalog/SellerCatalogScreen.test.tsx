import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { SellerCatalogRoute } from './SellerCatalogScreen';

let mockParams: Record<string, string> = {};
jest.mock('expo-router', () => ({
  router: { navigate: jest.fn(), push: jest.fn() },
  useLocalSearchParams: () => mockParams,
}));

const ITEM = { itemId: 'i', marketSourceBaseItemId: 'm', title: 'لنت ترمز', price: 1000, batchSize: 6 };

async function show(params: Record<string, string>, { refuseAddition = false, canOrder = true } = {}) {
  mockParams = params;
  const lines: object[] = [];
  const sent = answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => [{ path: '/buyer/basket' }],
    'GET ownerNetwork': () => [{ ownerNetworkId: 'store', masterOwnerBusinessName: ' فروشگاه یک ' }],
    'GET items/catalog-brands': () => [
      {
        ownerNetworkId: 'store',
        canOrder,
        cards: [{ kind: 'brand', key: 'b', title: 'برند', logoPath: 'logo', sourceIds: ['s'] }],
      },
    ],
    'GET items/search': () => ({
      list: [ITEM],
      facets: { categories: [{ id: 'brake', title: 'ترمز' }], brands: [{ id: 'x', title: 'دیگر' }] },
    }),
    'GET order/orderHeaderSummery': () => [],
    'GET order/orderHeaderListSummery/basket': () => ({ list: lines }),
    'GET salesCampaign/buyer/order/basket': () => null,
    'GET favoriteList': () => [],
    'POST order/selectedItems/add': () => {
      if (refuseAddition) throw new Error('refused');
      lines.push({ orderDetailId: 'd', msbiId: 'm', qty: 6 });
    },
  });
  await signInBuyer();
  await showInApp(<SellerCatalogRoute />);
  return () =>
    sent
      .filter(({ url }) => url.startsWith('items/search'))
      .map(({ url }) => new URLSearchParams(url.split('?')[1]).getAll('sourceIds'));
}

test('opens the only store with the brand of the route, which the filter replaces', async () => {
  const searches = await show({ brand: 'b' });
  await waitFor(() => expect(searches().at(-1)).toEqual(['s']));
  expect(screen.getByLabelText('فروشنده: فروشگاه یک، برای تغییر ضربه بزنید')).toBeTruthy();
  await fireEvent.press(await screen.findByTestId('btn-catalog-filter'));
  await fireEvent(await screen.findByTestId('catalog-filter-brand-search'), 'focus');
  await fireEvent.press(screen.getByTestId('catalog-filter-brand-option-x'));
  await fireEvent.press(screen.getByTestId('btn-catalog-filter-apply'));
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
  expireToast(currentToast()?.id ?? 0);
  await show({ basket: 'basket', basketTitle: 'سبد من' }, { refuseAddition: refused });
  await fireEvent.press(await screen.findByTestId('btn-catalog-row-i'));
  await fireEvent.press(await screen.findByTestId('btn-product-info-add'));
  if (refused) await waitFor(() => expect(screen.getByTestId('btn-catalog-row-add-i')).toBeTruthy());
  else expect(await screen.findByTestId('catalog-basket-qty-i')).toBeTruthy();
  await waitFor(() => expect(currentToast()?.text).toBe(text));
  await act(async () => {});
});

test('a store that takes no orders offers none in the details of an item either', async () => {
  await show({}, { canOrder: false });
  await screen.findByTestId('catalog-cannot-order');
  await fireEvent.press(await screen.findByTestId('btn-catalog-row-i'));
  await screen.findByTestId('sheet-product-info');
  expect(screen.queryByTestId('btn-product-info-add')).toBeNull();
  await act(async () => {});
});
