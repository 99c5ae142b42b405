import assert from 'node:assert/strict';
import { test } from 'node:test';
import { appUnderTest, SELLER } from './harness';

const app = appUnderTest();
const MOBILE = '09350000077';

test('a seller defines a customer, finds, changes and deletes it', async () => {
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/buyer-info');
  await app.tap('btn-buyer-add');
  await app.tap('btn-buyer-kind-private');
  await app.type('input-buyer-first', 'نیما');
  await app.type('input-buyer-last', 'آذری');
  await app.type('input-buyer-national-code', '۰۰۱۲۳۴۵۶۷۸');
  await app.type('input-buyer-mobile', '+98 935 000 0077');
  await app.type('input-buyer-address', 'خیابان یک');
  await app.tap('btn-buyer-save');
  await app.see('استان را انتخاب کنید.');
  await app.tap('buyer-province-search');
  await app.tap('buyer-province-option-8');
  await app.tap('buyer-city-search');
  await app.tap('buyer-city-option-802');
  await app.tap('btn-buyer-save');
  await app.page.getByTestId('sheet-buyer-form').waitFor({ state: 'detached' });

  await app.type('input-buyer-search', MOBILE);
  await app.page.getByLabel('نیما آذری', { exact: true }).click();
  await app.page.getByTestId('buyer-detail-address').getByText('میبد').waitFor();
  await app.tap('btn-buyer-edit');
  await app.type('input-buyer-nick', 'نیما یزدی');
  await app.tap('btn-buyer-save');
  await app.see('نام مستعار: نیما یزدی');

  await app.page.getByLabel('نیما آذری', { exact: true }).click();
  await app.tap('btn-buyer-delete');
  await app.tap('btn-buyer-delete-confirm');
  await app.see('مشتری‌ای با این مشخصات پیدا نشد.');
});

test('a customer who is opened right after saving shows what was saved, in every list', async () => {
  const openCustomer = () => app.page.getByLabel('مهدی رضایی', { exact: true }).first().click();
  const assertShown = async () =>
    assert.match(await app.page.getByTestId('buyer-detail-profile').innerText(), /آقا مهدی/);
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/buyer-info');
  await app.see('مهدی رضایی');
  await app.tap('buyer-tabs-private');
  await openCustomer();
  await app.tap('btn-buyer-edit');
  await app.type('input-buyer-nick', 'آقا مهدی');
  await app.control('rules', { path: '*/erp/api/*', delayMs: 1500, times: 100 });
  await app.tap('btn-buyer-save');
  await app.page.getByTestId('sheet-buyer-form').waitFor({ state: 'detached' });
  await openCustomer();
  await assertShown();

  await app.tap('sheet-buyer-detail-close');
  await app.tap('buyer-tabs-all');
  await openCustomer();
  await assertShown();
});

test('a supplier is looked up by its national id', async () => {
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/vendor-list');
  await app.tap('btn-vendor-add');
  await app.type('input-vendor-national-id', '۱۴۰۰۱۲۳۴۵۶۷');
  await app.page.waitForFunction(
    () =>
      document.querySelector<HTMLInputElement>('[data-testid=input-vendor-name]')?.value === 'تولیدی البرز',
  );
  await app.tap('btn-vendor-save');
  await app.page.getByTestId('vendor-list').getByText('تولیدی البرز').waitFor();
});

test('a customer is found by first and last name, a debt by its code and by its invoice', async () => {
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/buyer-info');
  await app.type('input-buyer-search', 'مهدي رضایی');
  await app.page.getByLabel('مهدی رضایی', { exact: true }).first().waitFor();

  await app.open('/reports-debts');
  await app.see('۴۵ قلم بدهی باز');
  await app.type('input-debts-search', '۵۰۲');
  await app.closeKeyboard();
  await app.see('۲۲ قلم بدهی باز');
  await app.type('input-debts-search', '۴۴۰۱');
  await app.closeKeyboard();
  await app.see('۱ قلم بدهی باز');
});
