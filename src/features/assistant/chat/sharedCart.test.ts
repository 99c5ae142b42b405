/*
 * Runs `updateCart` against a served preview of the baskets and checks which request the first
 * change sends. Adding must lead to one POST, and taking a line out to one PUT.
 */
import { basketFixtures, CATALOG_ITEMS, STORE } from '@/fixtures/buying';
import { servePreview } from '@/testing/preview';
import { addToCart, removeFromCart } from './cartLines';
import { updateCart } from './sharedCart';

const [PUMP, VALVE_COVER] = CATALOG_ITEMS.map((item) => item.marketSourceBaseItemId) as [string, string];
const cover = { product_id: 'p', msbi_id: VALVE_COVER, name: 'درپوش' };

test.each<[string, Parameters<typeof updateCart>[0]['change']]>([
  ['POST order/selectedItems/add', (lines) => addToCart(lines, cover, 3)],
  ['PUT order/orderDetail', (lines) => removeFromCart(lines, PUMP)],
])('a first press sends %s', async (request, change) => {
  const { sent } = servePreview(basketFixtures());
  await updateCart({ ownerNetworkId: STORE.ownerNetworkId, change, isOwnSession: () => true });
  // The update reads the basket first, so the GET requests are left out of the comparison.
  const writes = sent.map(({ method, url }) => `${method} ${url}`).filter((one) => !/^GET/.test(one));
  expect(writes).toEqual([request]);
});
