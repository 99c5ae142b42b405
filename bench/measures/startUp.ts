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

const load = ({ browser }: Bench, url: string, testID: string) =>
  withPage(browser, async (page) => {
    await watchFor(page, testID);
    return loadTime(page, url);
  });

/**
 * From the navigation until the sign-in screen takes a mobile number, against a blank page with the same router and
 * framework. The rounds alternate, so that noise meets both alike. The logo that plays above the ready screen for its
 * fixed three seconds is not counted.
 */
export async function measureStartUp(bench: Bench): Promise<Measure[]> {
  const app: number[] = [];
  const blank: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    blank.push(await load(bench, bench.blank, 'blank'));
    app.push(await load(bench, `${bench.app}/login`, 'input-mobile'));
  }
  return [
    { name: 'sign-in screen usable', value: median(app), unit: 'ms' },
    { name: 'blank page', value: median(blank), unit: 'ms' },
    { name: 'time against the blank page', value: median(app) / median(blank), unit: '×', limit: 1.3 },
  ];
}
