import type { Browser, Page } from 'playwright-core';
import { openPhonePage } from '../e2e/browser';

/** A row of the report; without a limit it only informs. */
export type Measure = { name: string; value: number; unit: string; limit?: number };

export type Bench = {
  browser: Browser;
  /** Addresses of the app with its service, the gallery and the blank page. */
  app: string;
  kit: string;
  blank: string;
};

export function quantile(values: number[], share: number): number {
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
