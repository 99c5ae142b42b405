import type { Context } from 'hono';
import { PRICING_RULE } from '../../src/features/products/pricing/rules';
import { type PricingPatch, SHOW_PRICE_DOMAIN } from '../../src/features/products/records';
import { createProducts, productFixtures, SHOW_PRICE_OPTIONS } from '../../src/fixtures/products';
import { businessOf, requireRole } from '../access';
import type { Area } from '../context';
import { storeOf } from '../orders/catalog';
import { perBusiness } from '../perBusiness';
import { no, ok, refusal } from '../replies';
import { readBody, type ServiceEnv } from '../requests';

const NUMBERS = ['salePrice', 'mrq', 'batchSize', 'cartonQty'] as const;

/** What each business sells, with the goods of its store in the catalog first. */
export const productsArea: Area = ({ area, serveFixtures }) => {
  const productsOf = perBusiness((business) =>
    createProducts(storeOf(business)?.items.filter(({ kind }) => kind === 'goods')),
  );
  const ofUser = (c: Context<ServiceEnv>) => productsOf(businessOf(c));
  const inv = area('inv');

  serveFixtures((business) => productFixtures(productsOf(business)));

  inv.put('ownerMarketSourceBaseItem', async (c, next) => {
    const patch = await readBody<PricingPatch>(c);
    const item = ofUser(c).find(patch.ownerMarketSourceBaseItemId);
    if (!item) throw refusal(404);
    const [role] = PRICING_RULE[ofUser(c).isService(item) ? 'service' : 'goods'].anyRole;
    requireRole(c, role);
    for (const field of NUMBERS) {
      const value = patch[field];
      if (value !== undefined && !(typeof value === 'number' && value >= 0)) throw no('مقدار درست نیست.');
    }
    return next();
  });

  // Other areas answer these paths too.
  area('public').post('listByDomain', async (c, next) =>
    (await readBody(c)).domain === SHOW_PRICE_DOMAIN ? ok(SHOW_PRICE_OPTIONS) : next(),
  );
  inv.post('warehouseOmsbi/list', async (c, next) => {
    const { ownerMarketSourceBaseItemId: id } = await readBody<PricingPatch>(c);
    return id && ofUser(c).find(id) ? ok({ list: ofUser(c).warehousesOf(id) }) : next();
  });
  area('sal').post('report/itemCustomerSalesAnalytics', async (c, next) => {
    const { partId, ownerNetworkId } = await readBody<{ partId: string; ownerNetworkId: string | null }>(c);
    return partId && !ownerNetworkId && ofUser(c).find(partId) ? ok(ofUser(c).salesOf(partId)) : next();
  });
};
