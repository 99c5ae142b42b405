import { test } from 'node:test';
import { appUnderTest, SELLER, TRAINEE, WAREHOUSEMAN } from './harness';
const app = appUnderTest();
const W = Number(process.env.W ?? 390);
let n = 0;
const shot = async (name: string) => { await app.page.waitForTimeout(500); await app.page.screenshot({ path: `/tmp/sup/shots/${W}-${String(++n).padStart(2,'0')}-${name}.png` }); };
test('look', async () => {
  const ask = await app.askAs(SELLER);
  const list = (await ask<any>('support/ticket/list', {})).list;
  const of = (f: (t: any) => boolean) => list.find(f).ticketId;
  await app.page.setViewportSize({ width: W, height: 844 });
  await app.signIn(SELLER); await app.seeScreen('app-bottom-bar');
  await app.open('/support-tickets'); await app.seeScreen('support-tickets-list'); await app.page.getByTestId('app-intro').waitFor({ state: 'hidden' });
  await shot('list');
  await app.tap('btn-support-filter'); await shot('filter');
  await app.tap('sheet-support-filter-close'); await app.page.waitForTimeout(500);
  await app.tap('btn-support-new'); await shot('new');
  await app.tap('btn-support-new-save'); await shot('new-errors');
  const pic = { name: 's.png', mimeType: 'image/png', buffer: await app.page.screenshot() };
  for (let i = 0; i < 5; i++) {
    const chooser = app.page.waitForEvent('filechooser');
    await app.tap('support-new-photos-files'); await (await chooser).setFiles(pic);
    if (!i) await shot('cropper');
    await app.tap('support-new-photos-cropper-whole'); await app.seeScreen(`support-new-photos-view-${i}`);
  }
  await app.tap('support-new-photos-gallery');
  await shot('new-photos');
  await app.tap('support-new-photos-view-1'); await shot('zoom'); await app.tap('support-new-photos-zoom-close');
  await app.tap('sheet-support-new-close'); await app.page.waitForTimeout(500);
  await app.type('input-support-search', 'tk-۱۴۰۵۰۰۰۱۰۵'); await app.page.waitForTimeout(900); await shot('search');
  const detail = async (id: string, name: string, buttons: [string, string][] = []) => {
    await app.open(`/support-tickets/${id}`); await app.seeScreen('support-ticket-body'); await app.page.getByTestId('app-intro').waitFor({ state: 'hidden' }); await shot(name);
    await app.page.mouse.move(200, 500); await app.page.mouse.wheel(0, 3000); await shot(name + '-end');
    for (const [b, s] of buttons) { await app.tap(b); await shot(name + '-' + s); await app.tap(`${s}-close`); await app.page.waitForTimeout(400); }
  };
  await detail(of((t) => !t.ticketNo), 'draft', [['btn-support-delete-draft', 'sheet-support-delete-draft']]);
  await detail(of((t) => t.approvalStateId.startsWith('92d4')), 'pending', [['btn-support-approve', 'sheet-support-approve'], ['btn-support-reject', 'sheet-support-reject']]);
  await detail(of((t) => t.statusId.startsWith('d371')), 'waiting', [['btn-support-status', 'sheet-support-status'], ['btn-support-cancel', 'sheet-support-cancel']]);
  await app.page.mouse.wheel(0, -3000);
  await app.tap('support-ticket-tabs-history'); await shot('history');
  await app.open('/support-contact'); await app.seeScreen('screen-support-contact'); await app.page.getByTestId('app-intro').waitFor({ state: 'hidden' }); await shot('contact');
  await app.open('/support-tickets/none'); await app.see('درخواست پیدا نشد'); await app.page.getByTestId('app-intro').waitFor({ state: 'hidden' }); await shot('gone');
  const other = await app.another(); await other.signIn(WAREHOUSEMAN); await other.seeScreen('app-bottom-bar'); await other.open('/support-tickets'); await other.see('دسترسی ندارید');
  await other.page.screenshot({ path: `/tmp/sup/shots/${W}-denied.png` });
});
