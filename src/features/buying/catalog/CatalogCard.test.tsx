/*
 * Renders the card through one helper that fills in the props a test does not care about, then
 * checks the price text, the lock on the add button and the badges. Where a test shows a second
 * card it unmounts the first, so that a lookup by text or test id meets a single card.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { showInApp } from '@/testing/render';
import { CatalogCard, type CatalogCardProps } from './CatalogCard';

const ITEM = { itemId: 'i', marketSourceBaseItemId: 'm', title: 'شمع', price: 1000 };

async function show(patch: Partial<CatalogCardProps> = {}) {
  const onAdd = jest.fn();
  const card = { item: ITEM, ownerNetworkId: 'store', imageSize: 100, onInfo: jest.fn(), onAdd, ...patch };
  await showInApp(<CatalogCard {...card} />);
  return onAdd;
}

// Jest's Babel plugin lifts this call above the imports, so the card gets the empty stub although
// its import stands earlier in the text.
jest.mock('../items/FavoriteButton', () => ({ FavoriteButton: () => null }));

// A quantity of 0 falls back to a factor of 1 and shows the price of one piece, while 3 gives 3 ×
// 1000 = 3000.
test.each([
  ['۱٬۰۰۰ ریال', {}],
  ['۳٬۰۰۰ ریال', { basketQty: 3 }],
  ['۱٬۰۰۰ ریال', { basketQty: 0 }],
  ['سیاست فروش', { item: { ...ITEM, isSalePolicy: true } }],
  ['استعلام قیمت', { item: { ...ITEM, price: null } }],
])('shows the price %s', async (price, patch) => {
  await show(patch);
  expect(screen.getByText(price)).toBeTruthy();
});

test('can be added only from a store that takes orders, and only with an id', async () => {
  // Looks the button up anew at each press, as the card of the press before may be unmounted. The
  // lookup throws when there is no button, so the refused cases also prove that it stays in place,
  // disabled.
  const press = () => fireEvent.press(screen.getByTestId('btn-catalog-add-i'));
  const onAdd = await show();
  await press();
  expect(onAdd).toHaveBeenCalledTimes(1);
  for (const patch of [{ canOrder: false }, { item: { ...ITEM, marketSourceBaseItemId: null } }]) {
    await screen.unmount();
    const refused = await show(patch);
    await press();
    expect(refused).not.toHaveBeenCalled();
  }
});

test('names the campaign only beside a quantity in the baskets', async () => {
  await show({ campaignTitles: ['یلدا'], addedQty: 0 });
  expect(screen.queryByText('در طرح')).toBeNull();
  await screen.unmount();
  await show({ campaignTitles: ['یلدا'], addedQty: 4 });
  expect(screen.getByText('۴ عدد در سبد')).toBeTruthy();
  expect(screen.getByText('در طرح')).toBeTruthy();
});
