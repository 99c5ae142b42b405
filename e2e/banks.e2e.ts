import { test } from 'node:test';
import { shopIdOf } from '../service/accounts';
import { receiptIdOf } from '../service/books/order';
import { seededOrderId } from '../service/books/seed';
import { attach } from './attach';
import { ACCOUNTANT, appUnderTest, SELLER } from './harness';

const app = appUnderTest();
/** The buyer's order whose proforma is out. */
const ORDER = seededOrderId({ shopId: shopIdOf(1) }, 5);

test('an account that is missing in a payment is defined on the way, and the receipt names it', async () => {
  const { page, tap, type, see } = app;
  const choose = async (field: string, text: string) => {
    await tap(field);
    await page.getByTestId(`${field}-picker`).getByText(text, { exact: true }).click();
  };
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');

  // The one account that is paid into is closed.
  await app.open('/bank-accounts');
  await type('input-bank-account-search', 'ir۱۲۰۱۷');
  await page.getByTestId(/^bank-account-[\d-]+$/).click();
  await tap('switch-bank-account-active');
  await tap('btn-bank-account-save');
  await see('حساب بانکی ویرایش شد.');

  await app.open(`/create-invoice/${ORDER}/payment`);
  await choose('select-payment-term', 'همکار - نقدی');
  await tap('payment-voucher-toggle');
  await type('input-voucher-amount', '498746424');
  await type('input-voucher-tracking', '991100');
  await tap('select-voucher-account');
  await page.getByText('ایجاد حساب بانکی').click();

  // The bank has no branch yet either.
  await app.seeScreen('sheet-bank-account-form');
  await tap('btn-bank-account-new-branch');
  await choose('select-bank-branch-bank', 'بانک دریا (بدون شعبه)');
  await type('input-bank-branch-name', 'ساحل');
  await type('input-bank-branch-no', '۷۷۷');
  await type('input-bank-branch-address', 'انزلی');
  await tap('btn-bank-branch-save');
  await see('بانک: بانک دریا (بدون شعبه)');
  await choose('select-bank-account-type', 'جاری');
  await type('input-bank-account-no', '55-1');
  await type('input-bank-account-owner', 'فروشگاه');
  await choose('select-bank-account-currency', 'ریال');
  await type('input-bank-account-amount', '۰');
  await tap('switch-bank-account-active');
  await tap('btn-bank-account-save');
  await see('لطفا شماره شبا را وارد کنید.');
  await type('input-bank-account-sheba', '۹'.repeat(24));
  await tap('btn-bank-account-save');
  await page.getByTestId('sheet-bank-account-form').waitFor({ state: 'detached' });
  await tap('btn-back');

  // The only account is chosen at once.
  await page
    .getByTestId('select-voucher-account')
    .getByText(/بانک دریا/)
    .waitFor();
  await tap('voucher-draft-save');
  const saved = page.getByTestId(/^voucher-[0-9a-f-]{36}$/);
  await saved.waitFor();
  await attach(app, (await saved.getAttribute('data-testid')) ?? '');
  await tap('btn-payment-finalize');
  await tap('btn-finalize-confirm');
  await app.seeScreen('sale-list');

  const accountant = await app.another();
  await accountant.signIn(ACCOUNTANT);
  await accountant.seeScreen('app-bottom-bar');
  await accountant.open(`/receipts/${receiptIdOf({ orderHeaderId: ORDER })}`);
  await accountant.page
    .getByTestId('receipt-summary')
    .getByText(/بانک دریا/)
    .waitFor();
  await accountant.tap('receipt-tabs-instruments');
  const transfer = accountant.page.getByTestId('receipt-instrument-voucher');
  await transfer.getByText('۹۹۱۱۰۰').waitFor();
  // The picture that the seller took: what the service draws for a missing one is square.
  await transfer.getByRole('img').evaluate(async (element) => {
    const picture = element.querySelector('img') ?? (element as HTMLImageElement);
    await picture.decode();
    if (picture.naturalWidth === picture.naturalHeight) throw new Error('Another picture.');
  });
  await accountant.tap('btn-receipt-payment');
  await accountant.page
    .getByTestId('payment-cash')
    .getByText(/۴۹۸,۷۴۶,۴۲۴/)
    .waitFor();
});
