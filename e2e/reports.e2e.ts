import assert from 'node:assert/strict';
import { test } from 'node:test';
import { FISCAL_YEAR } from '../service/business/routes';
import { monthOf } from '../src/design/calendar/month';
import { amountViewOf, formatMoneyCompact } from '../src/design/format/money';
import type { FollowupRow } from '../src/features/reports/receivables/records';
import { appUnderTest, OWNER_OF_TWO, SELLER } from './harness';

const YEAR = Number(FISCAL_YEAR.fiscalYear);

const app = appUnderTest();

test('what a buyer finds among its debts, the seller follows up as a receivable', async () => {
  const ask = await app.askAs(SELLER);
  const { list } = await ask<{ list: FollowupRow[] }>('fin/receivable/followup', { groupBy: 'customer' });
  const owed = list.find(({ groupLabel }) => groupLabel === 'فروشگاه مهتاب')?.totalAmount;
  await app.signIn(OWNER_OF_TWO);
  await app.page.getByRole('button', { name: /فروشگاه مهتاب/ }).click();
  await app.seeScreen('app-bottom-bar');
  await app.open('/reports-debts');
  await app.see(formatMoneyCompact(owed));

  const seller = await app.another();
  await seller.signIn(SELLER);
  await seller.tap('tab-more');
  await seller.type('input-more-search', 'پیگیری مطالبات');
  await seller.tap('more-item-receivables');
  await seller.seeScreen('receivables-row-0');
  await seller.type('input-receivables-search', 'مهتاب');
  await seller.closeKeyboard();
  await seller.see('۱ ردیف');
  await seller.see('۱ سررسیدگذشته');
  await seller.tap('btn-receivables-filter');
  await seller.tap('receivables-only-overdue');
  await seller.tap('btn-receivables-filters-apply');
  await seller.see(amountViewOf(owed)?.value ?? '');
  await seller.tap('btn-back');
  await seller.seeScreen('screen-more');
});

test('a debt to a supplier is found by its filters, and lies in its month of the cash flow', async () => {
  await app.signIn(OWNER_OF_TWO);
  await app.page.getByRole('button', { name: /تولیدی البرز/ }).click();
  await app.tap('tab-more');
  await app.type('input-more-search', 'بدهی‌ها');
  await app.tap('more-item-debts');
  await app.see('بدهی به تامین‌کنندگان');
  await app.tap('debts-flag-overdue');
  await app.see('۸ قلم بدهی باز');
  await app.tap('btn-debts-filter');
  await app.type('debts-filter-overdue-from', '۶۵');
  await app.tap('btn-debts-filters-apply');
  await app.see('۱ قلم بدهی باز');
  await app.see('۹۵ روز تاخیر');
  await app.tap('btn-debts-clear');
  await app.see('۴۵ قلم بدهی باز');
  await app.tap('btn-back');

  await app.type('input-more-search', 'جریان نقدی');
  await app.tap('more-item-cashFlow');
  // With the one that it owes a seller here.
  await app.see('بدهی (تعهد) (۹ قلم)');
  await app.tap('btn-cash-flow-filter');
  await app.tap('cash-flow-filter-months-24');
  await app.tap('btn-cash-flow-filters-apply');
  await app.see(/بازه ۲۴ ماهه$/);
  await app.tap('btn-back');
  await app.seeScreen('screen-more');
});

test('a manager compares the balance sheet with an earlier period', async () => {
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/reports-financial-statements');
  await app.tap('financial-statements-kind-balance');
  // It balances, unless documents count that lack their other side.
  await app.see('کنترل تراز');
  assert.equal(await app.page.getByTestId('financial-statements-alert-BALANCE_CHECK').count(), 0);
  await app.tap('btn-financial-statements-filter');
  await app.tap('financial-statements-filter-balanced');
  await app.tap('btn-financial-statements-filters-apply');
  await app.seeScreen('financial-statements-alert-BALANCE_CHECK');

  await app.tap('btn-financial-statements-filter');
  await app.tap('financial-statements-filter-compare');
  await app.tap('btn-financial-statements-filters-apply');
  await app.see('برای بازه مقایسه هر دو تاریخ لازم است.');
  const dates = 'financial-statements-filter-compare-period';
  await app.tap(`${dates}-from`);
  await app.tap(`${dates}-calendar-title`);
  for (let { year } = monthOf(new Date()); year > YEAR; year--) await app.tap(`${dates}-calendar-year-prev`);
  await app.tap(`${dates}-calendar-month-1`);
  for (const day of ['01', '31']) await app.tap(`${dates}-calendar-day-${YEAR}-01-${day}`);
  await app.tap(`${dates}-confirm`);
  await app.tap('btn-financial-statements-filters-apply');
  await app.see('تفاوت');
  await app.see(/^مقایسه با/);
});
