import { test } from 'node:test';
import { appUnderTest, SELLER } from './harness';

const app = appUnderTest();
const seen = () => app.page.evaluate(() => (window as any).__t as string[]);

for (const [name, to] of [['receivables','/reports-receivables'],['cards','/customer-card'],['sale','/create-invoice']] as const)
  test(name, async () => {
    await app.signIn(SELLER);
    await app.seeScreen('app-bottom-bar');
    await app.open(to);
    await app.page.waitForTimeout(3500);
    await app.shot(`zz-${name}`);
    await app.page.evaluate(() => {
      for (const e of document.querySelectorAll<HTMLElement>('[dir]')) {
        if (![...e.childNodes].some((n) => n.nodeType === 3)) continue;
        const c = getComputedStyle(e);
        (e as any).big = [parseFloat(c.fontSize) * 1.3, parseFloat(c.lineHeight) * 1.3];
      }
      for (const e of document.querySelectorAll<HTMLElement>('[dir]')) if ((e as any).big) { e.style.fontSize = (e as any).big[0] + 'px'; e.style.lineHeight = (e as any).big[1] + 'px'; }
    });
    await app.page.waitForTimeout(300);
    await app.shot(`zz-${name}-big`);
  });
