import { test } from 'node:test';
import { CREDIT_TYPES } from '../src/fixtures/credits';
import { appUnderTest, SELLER, TRAINEE } from './harness';

const app = appUnderTest();
const SEASONAL = CREDIT_TYPES.find(({ meaning }) => meaning === 'اعتبار فصلی')?.id;
const CUSTOMER = '44444444-0000-4000-8000-000000000001';

test('a seller gives a customer credit, and takes it back', async () => {
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/credit-management');
  await app.type('input-credits-search', '۱۰۰۱');
  await app.tap(`btn-credit-customer-${CUSTOMER}`);
  await app.tap(`btn-credit-add-${CUSTOMER}`);
  await app.tap(`credit-form-type-${SEASONAL}`);
  await app.type('input-credit-amount', '۲۵۰۰۰۰۰۰۰٫۰۰');
  await app.tap('btn-credit-save');
  await app.see('تا تاریخ را انتخاب کنید.');
  await app.tap('input-credit-to');
  await app.tap('input-credit-to-calendar-next-month');
  await app.page.getByTestId('input-credit-to-calendar').getByText('۲۰', { exact: true }).click();
  await app.tap('input-credit-to-confirm');
  await app.tap('btn-credit-save');
  await app.page.getByTestId('credit-amount-active').getByText('۷۵۰ میلیون').waitFor();
  await app.see('اعتبارهای تعریف‌شده (۵)');

  await app.page.getByText('پایان اعتبار', { exact: true }).first().click();
  await app.tap('btn-credit-confirm');
  await app.page.getByTestId('credit-amount-active').getByText('۵۰۰ میلیون').waitFor();
});

test('whoever may not add credit sees none', async () => {
  await app.signIn(TRAINEE);
  await app.seeScreen('app-bottom-bar');
  await app.open('/credit-management');
  await app.tap(`btn-credit-customer-${CUSTOMER}`);
  await app.see(/نقش «افزودن اعتبار» لازم است/);
});
