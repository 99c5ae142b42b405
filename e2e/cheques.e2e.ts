import { test } from 'node:test';
import { toPersianDigits } from '../src/core/text/digits';
import type { Cheque } from '../src/features/accounting/cheques/records';
import { RECEIVED_STATE } from '../src/features/accounting/cheques/rules';
import { appUnderTest, SELLER } from './harness';

const app = appUnderTest();

test('a received cheque goes to the bank, is collected and taken back a step', async () => {
  const ask = await app.askAs(SELLER);
  const held = { isReceipt: true, chequeState: [RECEIVED_STATE] };
  const [first] = (await ask<{ list: Cheque[] }>('fin/cheque/list', held)).list;
  const serial = toPersianDigits(first?.chequeSerial ?? '');
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/search-checks');
  await app.type('input-cheque-search', serial);
  await app.closeKeyboard();
  await app.see('۱ چک');
  const cheque = app.page.getByRole('button', { name: new RegExp(`^چک شماره ${serial}`) });
  const isIn = (state: string) => cheque.getByText(state).waitFor();

  await cheque.click();
  await app.tap('btn-cheque-action-handover');
  await app.tap('btn-cheque-action-confirm');
  await app.see('حساب بانکی را انتخاب کنید.');
  await app.tap('select-cheque-bank');
  await app.page
    .getByText(/^بانک آفتاب/)
    .last()
    .click();
  await app.tap('btn-cheque-action-confirm');
  await app.see('واگذاری چک به بانک انجام شد.');
  await isIn('واگذار شده به بانک');

  await cheque.click();
  await app.tap('btn-cheque-action-accept');
  // It is done, though the answer never comes.
  await app.control('rules', { path: '*/cheque/operation', lose: true });
  await app.tap('btn-cheque-action-confirm');
  await app.see('وصول چک انجام شد.');
  await isIn('وصول شده');
  await cheque.click();
  await app.tap('btn-cheque-action-revert');
  await app.tap('btn-cheque-action-confirm');
  await isIn('واگذار شده به بانک');

  await cheque.click();
  await app.tap('btn-cheque-history');
  await app.see('۴ رویداد');
  await app.see('بانک: بانک آفتاب');
});

test('reminders are previewed, sent, and not sent again', async () => {
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/due-reminders');
  await app.tap('btn-run-reminders');
  await app.tap('btn-run-reminders-submit');
  await app.see(/^پیش‌نمایش: .*ثبت خواهد شد/);
  await app.tap('check-run-reminders-dry');
  await app.tap('btn-run-reminders-submit');
  await app.see(/یادآور تازه ثبت شد/);
  await app.tap('btn-run-reminders-submit');
  await app.see(/از قبل اعلام شده‌اند/);
});
