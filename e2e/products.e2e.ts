import { test } from 'node:test';
import { CATALOG_ITEMS } from '../src/fixtures/buying';
import { appUnderTest, BUYER, SELLER } from './harness';

const app = appUnderTest();
const [PUMP] = CATALOG_ITEMS;

test('a seller finds an item and reprices it, which the item, its log and the list show', async () => {
  await app.signIn(SELLER);
  await app.tap('tab-products');
  await app.see('۵۷ کالا');
  await app.type('input-products-search', PUMP?.partNumber ?? '');
  await app.closeKeyboard();
  await app.see(/^۱ کالا برای/);
  await app.tap(`product-${PUMP?.itemId}`);
  await app.seeScreen('chart-price-trend');
  await app.tap('btn-change-price');

  // A tap first, as a finger does: the price loses its separators then.
  await app.tap('input-sale-price');
  await app.type('input-sale-price', '۲۵۱۰۰٫۵');
  await app.tap('btn-times-thousand');
  await app.see('بیست و پنج میلیون و صد هزار و پانصد ریال');
  await app.seeScreen('pricing-loss-warning');
  await app.tap('btn-save-pricing');
  await app.page.getByTestId('card-summary').getByText('۲۵٬۱۰۰٬۵۰۰').waitFor();

  await app.tap('btn-change-price');
  await app.see('۳۴٬۴۹۶٬۰۰۰ ← ۲۵٬۱۰۰٬۵۰۰ ریال');
  await app.tap('btn-back');
  await app.tap('btn-back');
  await app.page.getByTestId(`product-${PUMP?.itemId}`).getByText('۲۵٬۱۰۰٬۵۰۰').waitFor();
});

test('whoever may not price an item is led back to it', async () => {
  await app.signIn(BUYER);
  await app.seeScreen('app-bottom-bar');
  await app.open(`/products/${PUMP?.itemId}/pricing`);
  await app.seeScreen('screen-product-detail');
});
