import { test } from 'node:test';
import { appUnderTest, BUYER, SELLER } from './harness';
const app = appUnderTest();
const S=(n:string)=>app.page.screenshot({path:`/tmp/assvc/${n}.png`});
async function open(m:string){ await app.control('assistant', { pace: { wordMs: 5, eventMs: 20 } }); await app.signIn(m); await app.seeScreen('app-bottom-bar'); await app.open('/assistant'); await app.seeScreen('assistant-welcome');}
async function ask(t:string){ await app.type('input-assistant-question', t); await app.tap('btn-assistant-send'); }
test('receipt', async () => {
  await open(SELLER);
  await app.page.waitForTimeout(2500);
  await S('welcome');
  await app.tap('btn-assistant-menu');
  const chooser = app.page.waitForEvent('filechooser');
  await app.tap('btn-assistant-attach');
  await (await chooser).setFiles({ name: 'receipt.png', mimeType: 'image/png', buffer: await app.page.screenshot() });
  await app.page.waitForTimeout(1500);
  await S('cropper');
  await app.tap('btn-receipt-send');
  await app.tap('assistant-reply-بله، ثبت کن');
  await app.page.waitForTimeout(1500);
  await S('questions');
  const q=(part:string)=>app.page.locator(`[data-testid^="assistant-receipt-questions-"][data-testid$="-${part}"]`).last();
  await q('counterparty').getByText('فروشگاه نگین').click();
  await q('account').getByText(/بانک آفتاب/).click();
  await q('submit').click();
  await app.tap('assistant-pinned-card-confirm');
  await app.see('رسید دریافت ثبت شد.');
  await S('registered');
  await app.page.locator('[data-testid^="assistant-confirm-"][data-testid$="-receipt"]').last().click();
  await app.page.waitForTimeout(2500);
  await app.page.setViewportSize({width:390,height:1800});
  await app.page.waitForTimeout(500);
  await S('receipt');
});
