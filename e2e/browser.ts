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

/** See `e2e/phone/screen.ts`. */
export type PhoneSettings = { width?: number; height?: number; fontScale?: number; bottomBar?: number };

/** For all journeys at once: `E2E_PHONE='{"width":360,"height":640,"fontScale":1.3,"bottomBar":48}' npm run e2e`. */
const USUAL: PhoneSettings = JSON.parse(process.env.E2E_PHONE ?? '{}');

/** A page of the size of the phone that the screens are designed for, or of another one. */
export async function openPhonePage(browser: Browser, phone = USUAL): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width: phone.width ?? 390, height: phone.height ?? 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'fa-IR',
    timezoneId: TIME_ZONE,
  });
  await context.addInitScript((phoneSettings) => Object.assign(window, { phoneSettings }), phone);
  return context.newPage();
}
