import { test } from 'node:test';
import { formatMoney } from '../src/design/format/money';
import { type CommissionOverview, LINE_KIND } from '../src/features/commission/records';
import { appUnderTest, SELLER, TRAINEE } from './harness';

const app = appUnderTest();

test('a salesperson sees what was earned, and the statement of the last month before its approval', async () => {
  const ask = await app.askAs(SELLER);
  const { live } = await ask<CommissionOverview>('sal/commission/my', {});
  const amount = live?.lines.find(({ kind }) => kind === LINE_KIND.salesperson)?.commission;
  await app.signIn(SELLER);
  await app.tap('tab-more');
  await app.type('input-more-search', 'پورسانت من');
  await app.tap('more-item-myCommission');
  await app.page
    .getByTestId('commission-open-0-amount')
    .getByText(`${formatMoney(amount)} ریال`)
    .waitFor();
  await app.tap('commission-open-0-toggle');
  await app.see('نرخ پورسانت');

  await app.tap('btn-commission-statement');
  await app.tap('btn-commission-statement-show');
  await app.seeScreen('commission-statement-draft');
  await app.see('برگشت از فروش');
  await app.tap('sheet-commission-statement-close');
  await app.tap('btn-back');
  await app.seeScreen('screen-more');
});

test('who sells nothing, and a server without commissions, are told apart', async () => {
  await app.signIn(TRAINEE);
  await app.seeScreen('app-bottom-bar');
  await app.open('/my-commission');
  await app.seeScreen('commission-not-salesperson');
  await app.control('rules', { path: '*/commission/my', status: 404 });
  await app.open('/my-commission');
  await app.seeScreen('commission-not-deployed');
});
