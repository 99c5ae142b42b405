/*
 * Checks who may change the price of an item and who sees the change. Refused attempts come first,
 * then a valid one, whose result is read back through the product list and the price log by a
 * colleague, and finally by another business.
 */
import type { PriceLogRow, PriceViewPage } from '../../src/features/products/records';
import { BUYER, SELLER, TRAINEE } from '../accounts';
import { type Call, createTestClient } from '../testClient';

/**
 * Asking by id with a page of one gives that item or undefined, whatever its kind.
 */
const itemOf = async (call: Call, omsbiId: string) =>
  (await call<PriceViewPage>('POST', 'inv/omsbi/prc', { omsbiId, pageNumber: 1, pageSize: 1 })).data.list[0];

test('a new price is refused without the right, and found by all who work in the business', async () => {
  const { signIn } = createTestClient();
  const [buyer, seller, trainee] = [await signIn(BUYER), await signIn(SELLER), await signIn(TRAINEE)];
  const patch = { ownerMarketSourceBaseItemId: 'dev-item-1', salePrice: 40_000_000 };
  const reprice = (call: Call, body: object) => call('PUT', 'inv/ownerMarketSourceBaseItem', body);
  // The three refusals follow the order of the checks: the buyer has the item but lacks the role,
  // the seller sends a negative price, and the last id is in no offer of the seller.
  expect((await reprice(buyer, patch)).status).toBe(403);
  expect((await reprice(seller, { ...patch, salePrice: -1 })).status).toBe(400);
  expect((await reprice(seller, { ...patch, ownerMarketSourceBaseItemId: 'x' })).status).toBe(404);

  // Must be read before the change, as both the log and the buyer's price are compared with it.
  const before = (await itemOf(trainee, 'dev-item-1'))?.salePrice;
  expect((await reprice(seller, patch)).success).toBe(true);
  expect((await itemOf(trainee, 'dev-item-1'))?.salePrice).toBe(40_000_000);
  const log = await trainee<{ list: PriceLogRow[] }>('GET', 'inv/omsbi/dev-item-1/priceLog?pageNumber=1');
  expect(log.data.list[0]).toMatchObject({ salePrice: 40_000_000, prevSalePrice: before });
  // The buyer offers the same item at the same starting price, which has to stay: a price belongs
  // to one business.
  expect((await itemOf(buyer, 'dev-item-1'))?.salePrice).toBe(before);
});
