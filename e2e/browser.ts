import { type Browser, chromium, type Page } from 'playwright-core';
import { BROWSER_NAMES, findOnPath } from '../scripts/programs.mjs';

const TIME_ZONE = 'Asia/Tehran';
// The local service runs in this process: its today must be that of the browser.
process.env.TZ = TIME_ZONE;

export async function launchBrowser(): Promise<Browser> {
  const executablePath = process.env.CHROMIUM_PATH || findOnPath(BROWSER_NAMES);
  if (!executablePath) {
    throw new Error('No Chromium found. Install it, or set CHROMIUM_PATH to the full path of the browser.');
  }
  return chromium.launch({
    executablePath,
    args: [
      '--disable-quic',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
    ],
  });
}

/** Another phone, such as `{"width":360,"height":640,"fontScale":1.3,"bottomBar":48}`: see `e2e/phone/screen.ts`. */
const SETTINGS = JSON.parse(process.env.E2E_PHONE ?? '{}');

/** A page of the size of the phone that the screens are designed for. */
export async function openPhonePage(browser: Browser): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width: SETTINGS.width ?? 390, height: SETTINGS.height ?? 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'fa-IR',
    timezoneId: TIME_ZONE,
  });
  await context.addInitScript((phoneSettings) => Object.assign(window, { phoneSettings }), SETTINGS);
  return context.newPage();
}
