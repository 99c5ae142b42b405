import { test } from 'node:test';
import { WAREHOUSES } from '../service/books/warehouses';
import { appUnderTest, BUYER, SELLER, TRAINEE } from './harness';

const [, SHOP] = WAREHOUSES;
const app = appUnderTest();

const DASHBOARDS = [
  { kind: 1, title: 'خلاصه عملکرد کسب‌وکار', figure: 'فروش استان‌ها' },
  { kind: 2, title: 'خلاصه فروش', figure: 'عملکرد مناطق' },
  { kind: 3, title: 'خلاصه عملکرد من و تیم', figure: 'مطالبات گروه' },
  { kind: 4, title: 'خلاصه عملکرد من', figure: 'فروش به تفکیک برند' },
  { kind: 5, title: 'خلاصه مالی', figure: 'بدهکاران برتر' },
  { kind: 6, title: 'خلاصه عملیات انبار', figure: 'عملکرد من' },
  { kind: 7, title: 'خلاصه عملیات انبار', figure: 'عملکرد کارکنان انبار' },
  { kind: 8, title: 'خلاصه عملیات انبار', figure: 'عملکرد کارکنان انبار' },
  { kind: 9, title: 'خلاصه عملیات انبار', figure: 'عملکرد من' },
];

test('whoever manages a business sees each of its dashboards, and finds the last one again', async () => {
  await app.signIn(SELLER);
  for (const { kind, title, figure } of DASHBOARDS) {
    await app.tap(`home-views-${kind}`);
    await app.see(title);
    await app.see(figure);
  }
  await app.tap('home-views-7');
  await app.tap(`home-warehouse-${SHOP.warehouseId}`);
  await app.page.getByTestId('kpi-awaiting').getByText('۱', { exact: true }).waitFor();
  await app.open();
  await app.page.getByTestId('home-warehouse-__all').waitFor();
  await app.tap('home-views-2');
  await app.tap('home-period-today');
  await app.page.getByTestId('kpi-invoices').getByText('۲', { exact: true }).waitFor();
});

test('a brand of the strip opens its store with nothing else in it', async () => {
  await app.signIn(SELLER);
  await app.tap('home-brand-strip-toggle');
  await app.page
    .getByTestId(/^home-brand-(?!strip)/)
    .first()
    .click();
  await app.page.locator('[data-testid^="catalog-brands-"][aria-checked="true"]').waitFor();
});

test('everybody else has a place to land too', async () => {
  await app.signIn(TRAINEE);
  await app.see('خلاصه عملکرد من');
  const buyer = await app.another();
  await buyer.signIn(BUYER);
  await buyer.seeScreen('header-seller-catalog');
});
