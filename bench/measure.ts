import type { Browser, Locator, Page, Route } from 'playwright-core';
import { openPhonePage } from '../e2e/browser';
import { PASSWORD } from '../service/accounts';

/** A row of the report; without a limit it only informs. */
export type Measure = { name: string; value: number; unit: string; limit?: number };

export type Bench = {
  browser: Browser;
  /** Addresses of the app with its service, the gallery and the blank page. */
  app: string;
  kit: string;
  blank: string;
};

function quantile(values: number[], share: number): number {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor(share * sorted.length))] ?? Number.NaN;
}

export const median = (values: number[]) => quantile(values, 0.5);

export async function withPage<T>(browser: Browser, run: (page: Page) => Promise<T>): Promise<T> {
  const page = await openPhonePage(browser);
  try {
    return await run(page);
  } finally {
    await page.context().close();
  }
}

export const byId = (page: Page, testID: string) => page.locator(`[data-testid="${testID}"]:visible`).first();

/** Answers in the place of the service. */
export const reply = (route: Route, data: object | null) =>
  route.fulfill({ json: { success: true, data, message: null } });

/** Asks the service's control area for a change. */
export async function control<T>({ app }: Bench, path: string, body: object): Promise<T> {
  const response = await fetch(`${app}/control/${path}`, { method: 'POST', body: JSON.stringify(body) });
  if (!response.ok) throw new Error(`The service refused ${path}: ${await response.text()}`);
  return ((await response.json()) as { data: T }).data;
}

export async function signIn(page: Page, { app }: Bench, mobileNumber: string) {
  await page.addInitScript(() => {
    localStorage['tejor.pref.push.enabled'] ??= 'off';
    localStorage['tejor.pref.whatsNew.seenVersion'] ??= '999.0.0';
    localStorage['tejor.pref.catalogLayout'] ??= 'grid';
  });
  await page.goto(`${app}/login`);
  await byId(page, 'login-method-password').click();
  await byId(page, 'input-mobile').fill(mobileNumber);
  await byId(page, 'input-password').fill(PASSWORD);
  await byId(page, 'btn-login').click();
  await byId(page, 'app-bottom-bar').waitFor();
}

/** Scrolls a list until it shows a text; gives the most cards alive on the way. */
export const scrollTo = (page: Page, listTestID: string, card: string, text: string) =>
  page.evaluate(
    async ([list, cards, wanted]) => {
      const scroller = [
        ...document.querySelectorAll(`[data-testid="${list}"], [data-testid="${list}"] *`),
      ].find((element) => element.scrollHeight > element.clientHeight + 1000 && element.clientHeight > 0);
      if (!scroller) throw new Error('The list does not scroll.');
      let mostAlive = 0;
      while (!scroller.textContent.includes(wanted)) {
        scroller.scrollTop += 1500;
        await new Promise(requestAnimationFrame);
        mostAlive = Math.max(mostAlive, document.querySelectorAll(cards).length);
      }
      return mostAlive;
    },
    [listTestID, card, text] as const,
  );

/** From now on the page notes how long it is busy. It reports tasks of 50 ms and more alone. */
export const watchLongTasks = (page: Page) =>
  page.evaluate(() => {
    const tasks: number[] = [];
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries()) tasks.push(entry.duration);
    }).observe({ type: 'longtask' });
    Object.assign(window, { longTasks: tasks });
  });

/** Since the watch began or was last cleared; without a long task 0. */
export const longestTask = (page: Page) =>
  page.evaluate(() => Math.max(0, ...(window as unknown as { longTasks: number[] }).longTasks));

const ROUNDS = 6;

/**
 * How long the page is busy after a key typed into a search: the 95th percentile over the text, typed several
 * times. A task that is too short to be reported counts as none.
 */
export async function busyAfterKeys(page: Page, input: Locator, text: string): Promise<number> {
  await watchLongTasks(page);
  const longest: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    await input.fill('');
    await page.waitForTimeout(200);
    for (const key of text) {
      await page.evaluate(() => {
        (window as unknown as { longTasks: number[] }).longTasks.length = 0;
      });
      await input.pressSequentially(key);
      await page.waitForTimeout(120);
      longest.push(await longestTask(page));
    }
  }
  return quantile(longest, 0.95);
}
