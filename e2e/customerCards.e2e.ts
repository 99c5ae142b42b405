import { test } from 'node:test';
import { idOf } from '../service/accounts';
import { toPersianDigits } from '../src/core/text/digits';
import type { CustomerCardDetails } from '../src/features/customers/cards/detail/records';
import { LEDGER_PAGE_SIZE } from '../src/features/customers/cards/detail/rules';
import { CREDIT_TYPES } from '../src/fixtures/credits';
import { appUnderTest, SELLER } from './harness';

const app = appUnderTest();
const SEASONAL = CREDIT_TYPES.find(({ meaning }) => meaning === 'اعتبار فصلی')?.id;
/** Customer 1002, who also supplies the seller. */
const CUSTOMER = idOf(4, 2);

/** The rows of the account, in a role or in all. */
async function ledgerRows(statementRole: number) {
  const ask = await app.askAs(SELLER);
  const card = { detailId: CUSTOMER, statementRole };
  return (await ask<CustomerCardDetails>('fin/credit/customerCard/details', card)).statement?.rows ?? [];
}

async function openList() {
  await app.signIn(SELLER);
  await app.tap('tab-more');
  await app.type('input-more-search', 'کارت حساب');
  await app.tap('more-item-customerCard');
}

test('a creditor is found, and the account read by role and by search', async () => {
  await openList();
  await app.tap('btn-customer-card-filters');
  await app.tap('customer-card-balance-creditor');
  await app.tap('btn-customer-card-filters-apply');
  await app.see('فیلتر (۱)');
  await app.type('input-customer-card-search', '۱۰۰۲');
  await app.closeKeyboard();
  await app.see(/^۱ طرف حساب/);
  await app.tap('customer-card-row-0-view');
  await app.tap('customer-card-ledger-toggle');
  await app.see(
    toPersianDigits(`نمایش بیشتر (${(await ledgerRows(1)).length - LEDGER_PAGE_SIZE} ردیف دیگر)`),
  );
  await app.tap('customer-card-role-2');
  await app.see('مانده پایان دوره (تامین‌کننده)');
  await app.tap('customer-card-role-0');
  const rows = await ledgerRows(0);
  const bought = rows.find(({ documentTypeDesc }) => documentTypeDesc === 'فاکتور خرید');
  await app.type('customer-card-ledger-search', toPersianDigits(`فاکتور خرید ${bought?.documentNoStr}`));
  await app.see(toPersianDigits(`1 از ${rows.length} ردیف`));
  await app.closeKeyboard();
  await app.tap('btn-back');
  await app.seeScreen('customer-card-row-0');
});

test('a list that was read again after a page had failed goes on', async () => {
  await openList();
  await app.seeScreen('customer-card-row-0');
  await app.control('rules', { path: '*/credit/remain', status: 503 });
  await app.page.getByTestId('customer-card-list').hover();
  await app.page.mouse.wheel(0, 9_000);
  await app.seeScreen('btn-customer-card-retry-page');
  await app.bringToFront(false);
  await app.bringToFront(true);
  await app.seeScreen('customer-card-row-20');
});

test('a credit that was just granted stands in the card of the customer', async () => {
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/credit-management');
  await app.type('input-credits-search', '۱۰۰۲');
  await app.tap(`btn-credit-customer-${CUSTOMER}`);
  await app.tap(`btn-credit-add-${CUSTOMER}`);
  await app.tap(`credit-form-type-${SEASONAL}`);
  await app.type('input-credit-amount', '۱۲۳۰۰۰۰۰۰');
  await app.tap('input-credit-to');
  await app.tap('input-credit-to-calendar-next-month');
  await app.page.getByTestId('input-credit-to-calendar').getByText('۲۰', { exact: true }).click();
  await app.tap('input-credit-to-confirm');
  await app.tap('btn-credit-save');
  await app.page.getByTestId('sheet-credit-form').waitFor({ state: 'detached' });

  await app.open(`/customer-card-detail?id=${CUSTOMER}`);
  await app.tap('customer-card-credit-toggle');
  await app.see('۶۲۳٬۰۰۰٬۰۰۰ ریال');
});

test('where both parts of a card fail, it comes from what would be printed', async () => {
  await openList();
  await app.seeScreen('customer-card-row-0');
  await app.control('rules', { path: '*/customerCard/summary', status: 500 });
  await app.control('rules', { path: '*/customerCard/details', status: 500 });
  await app.tap('customer-card-row-0-view');
  await app.seeScreen('customer-card-aging');
  await app.seeScreen('counterparty-roles');
});
