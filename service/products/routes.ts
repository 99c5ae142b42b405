/*
 * Serves the product screens of a business: the list, the price log, changes of price and
 * quantities, stock by warehouse, and sales figures. Nearly every handler first looks the item up
 * among the offers of the caller's own business. The list and the log answer 404 or an empty page
 * on their own, while the last three handlers pass on what is not theirs with next(), because
 * other areas share those paths. The rows themselves are put together in the module beside this
 * one.
 */
import { PRICING_RULE } from '../../src/features/products/pricing/rules';
import { type PricingPatch, SHOW_PRICE_DOMAIN } from '../../src/features/products/records';
import { SHOW_PRICE_OPTIONS } from '../../src/fixtures/products';
import { businessOf, requireRole } from '../access';
import { personNameOf } from '../accounts';
import { createBooks } from '../books';
import type { Area } from '../context';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody, requireSession } from '../requests';
import { createLocations } from '../warehouse/locations';
import { type ProductsRequest, priceLogOf, productPageOf, salesOf, warehousesOf } from './rows';

/**
 * The fields of a patch that have to be numbers of zero or more when they are sent.
 */
const NUMBERS = ['salePrice', 'mrq', 'batchSize', 'cartonQty'] as const;

/** What each business sells: the goods and services of its store in the catalog. */
export const productsArea: Area = ({ area, use }) => {
  const books = use(createBooks);
  const { goods, orders } = books;
  const locations = use(createLocations);
  const inv = area('inv');
  // Searches only what the caller's business offers, so an item of another store is as good as
  // unknown.
  const find = (c: Asked, id: unknown) => goods.offeredBy(businessOf(c)).find(({ itemId }) => itemId === id);

  inv.post('omsbi/prc', async (c) =>
    ok(productPageOf(books, goods.offeredBy(businessOf(c)), await readBody<ProductsRequest>(c))),
  );
  inv.get('omsbi/:id/priceLog', (c) => {
    const item = find(c, c.req.param('id'));
    if (!item) throw refusal(404);
    const list = priceLogOf(books, item);
    return ok({ list, totalRecords: list.length });
  });
  inv.put('ownerMarketSourceBaseItem', async (c) => {
    const patch = await readBody<PricingPatch>(c);
    // The item has to be found before the role is checked, because goods and services have
    // different rules. That is why an unknown id gives 404 and not 403.
    const item = find(c, patch.ownerMarketSourceBaseItemId);
    if (!item) throw refusal(404);
    const [role] = PRICING_RULE[item.kind].anyRole;
    requireRole(c, role);
    // A field that was not sent passes. Null, text, NaN and negative numbers are refused, and 0 is
    // allowed. The checks all come before the offer is changed, so a refused patch leaves nothing
    // half saved.
    for (const field of NUMBERS) {
      const value = patch[field];
      if (value !== undefined && !(typeof value === 'number' && value >= 0)) throw no('مقدار درست نیست.');
    }
    const { displayPrice } = patch;
    if (displayPrice && !SHOW_PRICE_OPTIONS.some(({ id }) => id === displayPrice)) {
      throw no('نحوهٔ نمایش قیمت درست نیست.');
    }
    // The id only served to find the item and is taken out; the price is called salePrice on the
    // wire and price in the catalog.
    const { ownerMarketSourceBaseItemId: _, salePrice: price, ...more } = patch;
    goods.offer(
      item,
      { ...more, price, displayPrice: displayPrice ?? undefined },
      personNameOf(requireSession(c).account),
    );
    return ok({ isSuccess: true });
  });

  // Other areas answer these paths too.
  area('public').post('listByDomain', async (c, next) =>
    (await readBody(c)).domain === SHOW_PRICE_DOMAIN ? ok(SHOW_PRICE_OPTIONS) : next(),
  );
  inv.post('warehouseOmsbi/list', async (c, next) => {
    // The body decides whose request this is, so it is read before the choice between a reply and
    // next().
    const item = find(c, (await readBody<PricingPatch>(c)).ownerMarketSourceBaseItemId);
    return item ? ok({ list: warehousesOf(item, locations(businessOf(c))) }) : next();
  });
  area('sal').post('report/itemCustomerSalesAnalytics', async (c, next) => {
    const { partId, ownerNetworkId } = await readBody<{ partId: string; ownerNetworkId: string | null }>(c);
    const item = find(c, partId);
    // Without an ownerNetworkId only the figures of the whole year are filled; those of the
    // customer and the city stay at zero.
    return item ? ok(salesOf(orders.ofSeller(businessOf(c)), item, ownerNetworkId)) : next();
  });
};
