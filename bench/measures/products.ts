import type { Page } from 'playwright-core';
import { SELLER } from '../../service/accounts';
import type { PriceViewRequest } from '../../src/features/products/list/request';
import type { PriceViewItem } from '../../src/features/products/records';
import { type Bench, byId, type Measure, reply, scrollTo, signIn, withPage } from '../measure';

const PRODUCTS = 1000;
const MOST_ALIVE = 60;
/** The write and what is read of the item again; the pages of the list would be 50 more. */
const MOST_REQUESTS = 10;

async function serveLongList(page: Page): Promise<void> {
  const rows: PriceViewItem[] = Array.from({ length: PRODUCTS }, (_, i) => ({
    itemNumber: `long-${i + 1}`,
    itemDesc: `کالای شماره p${i + 1}.`,
    salePrice: 1_000_000 + i,
  }));
  await page.route('**/omsbi/prc*', (route) => {
    const { omsbiId, pageNumber, pageSize } = route.request().postDataJSON() as PriceViewRequest;
    const found = omsbiId ? rows.filter(({ itemNumber }) => itemNumber === omsbiId) : rows;
    const data = {
      list: found.slice((pageNumber - 1) * pageSize, pageNumber * pageSize),
      totalRecords: found.length,
      totalPages: Math.ceil(found.length / pageSize),
    };
    return reply(route, data);
  });
  await page.route('**/ownerMarketSourceBaseItem', (route) => {
    const { ownerMarketSourceBaseItemId: id, ...changes } = route.request().postDataJSON();
    Object.assign(rows.find(({ itemNumber }) => itemNumber === id) ?? {}, changes);
    return reply(route, null);
  });
}

export const measureProducts = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await serveLongList(page);
    await page.goto(`${bench.app}/products`);
    await byId(page, 'product-long-1').waitFor();
    const alive = await scrollTo(page, 'products-list', '[data-testid^="product-long-"]', `p${PRODUCTS}.`);

    await byId(page, `product-long-${PRODUCTS}`).click();
    await byId(page, 'btn-change-price').click();
    await byId(page, 'input-sale-price').click();
    await byId(page, 'input-sale-price').fill('7000000');
    let requests = 0;
    page.on('request', (request) => {
      if (request.resourceType() !== 'image') requests += 1;
    });
    const start = Date.now();
    await byId(page, 'btn-save-pricing').click();
    await byId(page, 'btn-change-price').waitFor();
    const saved = Date.now() - start;
    return [
      {
        name: `cards alive at most, ${PRODUCTS} products scrolled end to end`,
        value: alive,
        unit: '',
        limit: MOST_ALIVE,
      },
      { name: `saving a price, ${PRODUCTS} products loaded`, value: saved, unit: 'ms' },
      { name: 'requests of that', value: requests, unit: '', limit: MOST_REQUESTS },
    ];
  });
