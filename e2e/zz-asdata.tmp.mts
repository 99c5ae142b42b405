import { launchBrowser, openPhonePage } from '/work/main/e2e/browser.ts';
import { startService } from '/work/main/service/start.ts';
import { PASSWORD, SELLER, BUYER } from '/work/main/service/accounts.ts';
import { frameOf } from '/work/main/src/fixtures/assistant.ts';
const { url, close } = await startService({ port: 48211, findFreePort: true, buildFolder: '/tmp/asdata/web', log: () => {} });
const only = process.argv[2];
const browser = await launchBrowser();
async function phone(mobile: string) {
  const page = await openPhonePage(browser); if (process.argv[3]) await page.setViewportSize({ width: 300, height: 650 });
  page.on('pageerror', (e) => console.log('PAGEERROR', e.message));
  page.on('console', (m) => m.type() === 'error' && console.log('ERR', m.text().slice(0, 300)));
  page.setDefaultTimeout(10000);
  await fetch(`${url}/control/assistant`, { method: 'POST', body: JSON.stringify({ pace: { wordMs: 1, eventMs: 1 } }) });
  await page.addInitScript(() => { localStorage['tejor.pref.push.enabled'] ??= 'off'; localStorage['tejor.pref.whatsNew.seenVersion'] ??= '999.0.0'; });
  const id = (t: string) => page.locator(`[data-testid="${t}"]:visible`).first();
  await page.goto(`${url}/login`);
  await id('login-method-password').click();
  await id('input-mobile').fill(mobile); await id('input-password').fill(PASSWORD); await id('btn-login').click();
  await id('app-bottom-bar').waitFor();
  await page.goto(`${url}/assistant`);
  await id('btn-assistant-send').waitFor();
  await page.getByTestId('app-intro').waitFor({ state: 'hidden' });
  let n = 0;
  const shot = async (name: string) => { await page.waitForTimeout(600); await page.screenshot({ path: `/tmp/asdata/shots/${name}.png` }); };
  const ask = async (text: string) => { await id('input-assistant-question').fill(text); await id('btn-assistant-send').click(); await page.waitForTimeout(1500); };
  const card = async (event: string, data: object) => {
    await page.route('**/chat/messages', (route) => route.fulfill({ contentType: 'text/event-stream', body: [{ event, data }, { event: 'done', data: {} }].map(frameOf as any).join('') }), { times: 1 });
    await ask('نشان بده');
  };
  const last = (part: string) => page.locator(`[data-testid^="assistant-"][data-testid$="${part}"]:visible`).last();
  return { page, id, shot, ask, card, last };
}
const scenes: Record<string, () => Promise<void>> = {
  async press() {
    const { page, shot, card, last } = await phone(SELLER);
    await card('table', { title: 'سهم', columns: [{ key: 'n', label: 'نام' }, { key: 'm', label: 'مبلغ', type: 'money' }], default_view: 'chart', rows: [['الف', 5], ['ب', 3], ['پ', 0], ['ت', 2.5]].map(([n, m]) => ({ n, m })), chart: { type: 'pie', types: ['bar'], x: 'n', series: [{ key: 'm', label: 'مبلغ' }] } });
    const d = last('-chart'); console.log(await d.getAttribute('data-testid'), await d.boundingBox());
    const svg = page.locator('svg[height="220"]').last(); const b = (await svg.boundingBox())!; console.log(b);
    console.log(await page.evaluate(([x, y]) => { const e = document.elementFromPoint(x, y)!; return e.outerHTML.slice(0, 200); }, [b.x + b.width / 2 + 40, b.y + 110]));
    await last('-expand').click(); await page.waitForTimeout(800); await last('-close').click(); await page.waitForTimeout(900);
    console.log(await page.evaluate(([x, y]) => document.elementFromPoint(x, y)!.outerHTML.slice(0, 100), [b.x + b.width / 2 + 40, b.y + 110]));
    await page.mouse.click(b.x + b.width / 2 + 40, b.y + 110); await shot('q1');
    await page.touchscreen.tap(b.x + b.width / 2 + 40, b.y + 110); await page.mouse.click(b.x + b.width / 2 - 40, b.y + 130); await shot('q2');
    await last('chart-type-bar').click(); await shot('q3');
  },
  async tables() {
    const { page, shot, ask, card, last } = await phone(SELLER);
    await ask('فروش'); await shot('t1-chart');
    for (const k of ['line', 'area', 'stacked_bar', 'radar']) { const c = last(`chart-type-${k}`); if (await c.count()) { await c.click(); await shot(`t2-${k}`); } }
    await last('-expand').click(); await shot('t3-modal'); await last('modal-view-table').click(); await shot('t4-modal-table');
    await last('modal-view-cards').click(); await shot('t5-modal-cards');
    await last('-close').click(); await page.waitForTimeout(700);
    await ask('سه فاکتور آخر'); await shot('t6-orders');
    await last('-view-cards').click(); await shot('t7-cards');
    await card('table', { title: 'جدول بلند با عنوانی که در یک خط جا نمی‌شود و ادامه دارد', columns: [{ key: 'n', label: 'نام', type: 'text' }, { key: 'm', label: 'مبلغ', type: 'money' }, { key: 'p', label: 'درصد', type: 'percent' }], rows: Array.from({ length: 10000 }, (_, i) => ({ n: `کالای ${i}`, m: i % 7 ? i * 12345678901 : null, p: i / 8 - 3 })), total: { m: 123456789012345 }, total_label: 'جمع کل', truncated: true, note: 'یادداشت', chart: { type: 'bar', types: ['line'], x: 'n', series: [{ key: 'p', label: 'درصد' }] } });
    await shot('t8-long'); await last('-view-chart').click(); await shot('t9-longchart');
    await last('-expand').click(); await shot('t10-longmodal');
    await last('-close').click(); await page.waitForTimeout(700);
    await card('table', { title: 'سهم', columns: [{ key: 'n', label: 'نام' }, { key: 'm', label: 'مبلغ', type: 'money' }], default_view: 'chart', rows: [['الف', 5], ['ب', 3], ['پ', 0], ['ت', 2.5]].map(([n, m]) => ({ n, m })), chart: { type: 'pie', types: ['bar'], x: 'n', series: [{ key: 'm', label: 'مبلغ' }] } });
    await shot('t11-pie');
    const d = last('-chart'); const b = (await d.boundingBox())!; await page.mouse.click(b.x + b.width / 2 + 40, b.y + 110); await shot('t12-pie-pressed');
  },
  async products() {
    const { page, id, shot, ask, card, last } = await phone(BUYER);
    await ask('فیلتر داری؟'); await shot('p1');
    await page.locator('[data-testid^="product-add-"]:visible').first().click(); await shot('p2-add');
    await page.locator('[data-testid^="btn-product-add-confirm"]:visible').first().click(); await page.waitForTimeout(1500); await shot('p3-added');
    await page.locator('[data-testid^="product-image-"]:visible').first().click(); await page.waitForTimeout(800); await shot('p4-info');
    await id('btn-product-info-back').click(); await page.waitForTimeout(600);
    await last('-add-all').click(); await page.waitForTimeout(1500); await shot('p5-all');
    await ask('مقایسه قیمت فیلتر'); await shot('p6-compare');
    await card('products', { items: [{ product_id: 'x', name: 'کالای بسیار بلند با نامی که در دو خط هم جا نمی‌شود و باز هم ادامه دارد تا سه خط — برند', brand: 'برند', part_number: 'AB-1234-XYZ/99', unit_price_rial: 123456789012345, max_price_rial: 223456789012345 }] }); await shot('p7-one');
  },
  async receipts() {
    const { page, id, shot, ask, card, last } = await phone(SELLER);
    await id('btn-assistant-menu').click();
    const chooser = page.waitForEvent('filechooser');
    await id('btn-assistant-attach').click();
    await (await chooser).setFiles({ name: 'r.png', mimeType: 'image/png', buffer: await page.screenshot() });
    await id('btn-receipt-send').click(); await page.waitForTimeout(1500); await shot('r0'); 
    await page.locator('[data-testid^="assistant-receipt-"][data-testid$="-amount"]').first().scrollIntoViewIfNeeded(); await page.mouse.move(150, 350); await page.mouse.wheel(0, -150); await shot('r1');
    await last('-prepare').scrollIntoViewIfNeeded(); await shot('r2');
    await last('-prepare').click(); await page.waitForTimeout(800); await last('-question').scrollIntoViewIfNeeded(); await shot('r3');
    await page.locator('[data-testid*="-option-"]:visible').first().click(); await page.waitForTimeout(800); await last('-question').scrollIntoViewIfNeeded();  await shot('r4');
    await page.locator('[data-testid*="-option-"]:visible').first().click(); await page.waitForTimeout(800); await last('-card').scrollIntoViewIfNeeded(); await shot('r5');
    await last('-card-confirm').click(); await page.waitForTimeout(1000); await shot('r6');
    await ask('گزارش سرجمع رسید'); await shot('r7');
  },
};
for (const [name, scene] of Object.entries(scenes)) if (!only || only === name) await scene().catch((e) => console.log(name, e.message.slice(0, 600)));
await browser.close(); close(); process.exit(0);
