import type { Page } from 'playwright-core';
import { type Bench, type Measure, median, withPage } from '../measure';

const ROUNDS = 9;

/** The page notes when an element is first there: what the browser still does to tell of it doesn't count. */
export const watchFor = (page: Page, testID: string) =>
  page.addInitScript(`new MutationObserver((_, observer) => {
    if (!document.querySelector('[data-testid="${testID}"]')) return;
    observer.disconnect();
    window.seenAt = performance.now();
  }).observe(document, { childList: true, subtree: true });`);

/** Opens an address; gives the time from the navigation until the element that is watched for. */
export async function loadTime(page: Page, url: string): Promise<number> {
  await page.goto(url, { waitUntil: 'commit' });
  const seenAt = await page.waitForFunction(() => (window as { seenAt?: number }).seenAt);
  return (await seenAt.jsonValue()) ?? Number.NaN;
}

async function load({ browser }: Bench, url: string, testID: string) {
  return withPage(browser, async (page) => {
    let bytes = 0;
    page.on('response', async (response) => {
      if (!response.url().endsWith('.js')) return;
      const size = Number(response.headers()['content-length']);
      bytes += size || (await response.body().catch(() => Buffer.alloc(0))).length;
    });
    await watchFor(page, testID);
    const time = await loadTime(page, url);
    await page.waitForTimeout(50);
    return { time, bytes };
  });
}

/**
 * From the navigation until the sign-in screen takes a mobile number, and the script loaded until then, against a
 * blank page with the same router and framework. The rounds alternate, so that noise meets both alike. The logo
 * that plays above the ready screen for its fixed three seconds is not counted.
 */
export async function measureStartUp(bench: Bench): Promise<Measure[]> {
  const app: { time: number; bytes: number }[] = [];
  const blank: typeof app = [];
  for (let round = 0; round < ROUNDS; round++) {
    blank.push(await load(bench, bench.blank, 'blank'));
    app.push(await load(bench, `${bench.app}/login`, 'input-mobile'));
  }
  const timeOf = (runs: typeof app) => median(runs.map(({ time }) => time));
  const bytesOf = (runs: typeof app) => median(runs.map(({ bytes }) => bytes));
  return [
    { name: 'sign-in screen usable', value: timeOf(app), unit: 'ms' },
    { name: 'blank page', value: timeOf(blank), unit: 'ms' },
    { name: 'time against the blank page', value: timeOf(app) / timeOf(blank), unit: '×', limit: 1.3 },
    { name: 'script until the sign-in screen', value: bytesOf(app) / 1024, unit: 'KiB' },
    { name: 'script of the blank page', value: bytesOf(blank) / 1024, unit: 'KiB' },
    { name: 'script against the blank page', value: bytesOf(app) / bytesOf(blank), unit: '×', limit: 1.6 },
  ];
}
