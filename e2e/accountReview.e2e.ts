import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import { test } from 'node:test';
import { appUnderTest, SELLER } from './harness';

const app = appUnderTest();

async function fileAfter(testID: string) {
  const download = app.page.waitForEvent('download');
  await app.tap(testID);
  const file = await download;
  return { name: file.suggestedFilename(), content: await readFile(await file.path()) };
}

test('an accountant goes from the account groups down to one document, and takes files along', async () => {
  await app.signIn(SELLER);
  await app.tap('tab-more');
  await app.type('input-more-search', 'مرور حساب');
  await app.tap('more-item-accountReview');
  await app.tap('account-review-account-0');
  await app.tap('account-review-level-2');
  await app.tap('account-review-account-1');
  await app.tap('account-review-level-3');
  await app.tap('account-review-account-0');
  await app.tap('account-review-level-4');
  await app.type('input-account-review-detail-search', '۱۰۰۱');
  await app.closeKeyboard();
  await app.see('۱ تفصیلی');

  const workbook = await fileAfter('btn-account-review-detail-download');
  assert.match(workbook.name, /تفصیلی\.xlsx$/);
  assert.equal(workbook.content.subarray(0, 2).toString(), 'PK');
  const turnover = await fileAfter('btn-account-review-turnover-0');
  assert.match(turnover.name, /^عملکرد مالی مشتری ۱۰۰۱ \d{8}-\d{4}\.csv$/);
  await app.control('rules', { path: '*/excel/download', status: 200, description: 'ردیفی نیست.' });
  await app.tap('btn-account-review-detail-download');
  await app.see('ردیفی نیست.');

  await app.tap('account-review-detail-0');
  await app.tap('account-review-level-5');
  const { content } = await fileAfter('btn-account-review-document-export');
  const [head, ...lines] = content.toString().split('\r\n');
  assert.match(head ?? '', /^\ufeffشماره سند موقت,شماره سند دائم,/);
  await app.see(`${lines.length.toLocaleString('fa')} ردیف سند`);

  await app.tap('account-review-document-0');
  await app.seeScreen('card-document-header');
  await app.see(/^ردیف‌های سند/);
  await app.tap('btn-back');
  // The way back is no new visit, but the next one from the menu is.
  await app.seeScreen('account-review-selected-4');
  await app.tap('btn-back');
  await app.tap('more-item-accountReview');
  await app.seeScreen('account-review-account-0');
  assert.equal(await app.page.getByTestId('account-review-selection').count(), 0);
});
