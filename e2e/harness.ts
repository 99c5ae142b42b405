import { mkdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { after, afterEach, before, beforeEach, describe } from 'node:test';
import type { Browser, Page } from 'playwright-core';
import { PASSWORD } from '../service/accounts';
import { startService } from '../service/start';
import { launchBrowser, openPhonePage, type PhoneSettings } from './browser';

const root = resolve(__dirname, '..');
/** Another folder serves those who test beside somebody else. */
const builds = process.env.E2E_BUILDS ?? join(root, 'dist');
/** The Android app, on the phone of `e2e/phone`; the app for the browser; the widget gallery, which is for it too. */
type Build = 'phone' | 'web' | 'kit';
/** Journeys go through the Android app; `E2E_DEVICE=browser` sends them through the one for the browser. */
const USUAL: Build = process.env.E2E_DEVICE === 'browser' ? 'web' : 'phone';
/** A sheet takes no tap that follows so soon at the place of the one that has opened it. */
const DOUBLE_TAP_MS = 500;
/** After a tap, a sheet that it opens is there within this time. */
const OPENING_MS = 120;
const SHEETS = '.window, [aria-modal="true"]';
/** Without the phone's main window. */
const NEW_SHEETS = ':is(.window[data-tag], [aria-modal="true"]):not([data-seen])';
const FIRST_PORT = 43_000;
/** The answers to what the app asks or tells once per installation. */
const ANSWERED = { 'tejor.pref.push.enabled': 'off', 'tejor.pref.whatsNew.seenVersion': '999.0.0' };

export {
  ACCOUNTANT,
  BUYER,
  MANAGER_IN_SETUP,
  NEW_USER,
  OWNER_OF_TWO,
  PASSWORD,
  SELLER,
  TRAINEE,
  WAREHOUSEMAN,
} from '../service/accounts';

/** One person's phone. */
export type Phone = {
  page: Page;
  open: (path?: string) => Promise<void>;
  tap: (testID: string) => Promise<void>;
  type: (testID: string, text: string) => Promise<void>;
  /** Sends the keyboard away, as somebody does whom it hides something from. */
  closeKeyboard: () => Promise<void>;
  see: (text: string | RegExp) => Promise<void>;
  seeScreen: (testID: string) => Promise<void>;
  /** Leaves the app for another one, or comes back to it. */
  bringToFront: (isInFront: boolean) => Promise<void>;
  /**
   * Signs in as somebody who has used the app before: nothing offers itself over the screens, and no intro covers them.
   */
  signIn: (mobile: string) => Promise<void>;
  shot: (name: string) => Promise<void>;
};

export type Ask = <T>(path: string, body?: object) => Promise<T>;

export type App = Phone & {
  /** The address of the build and the service. */
  url: string;
  /** Asks the service's control area (`service/control.ts`); with a body it changes something. */
  control: (path: string, body?: object) => Promise<unknown>;
  /** Signs in past the app; gives what asks the service as that person. With a body it posts. */
  askAs: (mobile: string) => Promise<Ask>;
  /** A further phone on the same service. */
  another: (settings?: PhoneSettings) => Promise<Phone>;
};

const askWith =
  (url: string, token = ''): Ask =>
  async <T>(path: string, body?: object) => {
    const reply = await fetch(`${url}/erp/api/${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { authorization: `Bearer ${token}` },
      body: body && JSON.stringify(body),
    });
    return ((await reply.json()) as { data: T }).data;
  };

async function openPhone(
  browser: Browser,
  url: string,
  pageErrors: Error[],
  settings?: PhoneSettings,
): Promise<Phone> {
  const page = await openPhonePage(browser, settings);
  page.on('pageerror', (error) => {
    // A test that fails before its end would hide them.
    console.error(error);
    pageErrors.push(error);
  });
  page.setDefaultTimeout(30_000);
  // The tabs that were left stay drawn behind the open one, inert; a row stays below its heading that sticks, clear.
  const live = page.locator(':not([inert] *, [style*="opacity: 0;"] *)').filter({ visible: true });
  const byId = (testID: string) => page.getByTestId(testID).and(live).first();
  let lastTap = 0;
  const isInSheet = (testID: string) =>
    byId(testID).evaluate(
      (el, sheets) => !!el.closest(sheets) && document.querySelectorAll(sheets).length > 1,
      SHEETS,
    );
  /** A tap on a sheet that still slides up would miss. */
  async function lookAtNewSheets() {
    const areNew = await page.evaluate((newSheets) => {
      const sheets = document.querySelectorAll<HTMLElement>(newSheets);
      for (const sheet of sheets) sheet.dataset.seen = '';
      return sheets.length > 0;
    }, NEW_SHEETS);
    if (areNew) await page.waitForTimeout(DOUBLE_TAP_MS);
  }
  const phone: Phone = {
    page,
    open: async (path = '/') => void (await page.goto(url + path)),
    async tap(testID) {
      await byId(testID).waitFor();
      // A click that the intro catches is tried again after scrolling, which moves what lies below.
      await page.getByTestId('app-intro').waitFor({ state: 'hidden' });
      // A person looks at a sheet before they tap on it, also at one that has come by itself.
      await lookAtNewSheets();
      const soon = lastTap + DOUBLE_TAP_MS - Date.now();
      if (soon > 0 && (await isInSheet(testID))) await page.waitForTimeout(soon);
      const sheets = await page.locator(SHEETS).count();
      lastTap = Date.now();
      await byId(testID).click();
      // The phone hears of it a little later than the page, but before a person's next key.
      await page.evaluate(() => new Promise(requestAnimationFrame));
      const opened = page.locator(SHEETS).nth(sheets);
      const hasOpened = await opened.waitFor({ state: 'attached', timeout: OPENING_MS }).then(
        () => true,
        () => false,
      );
      if (hasOpened) await lookAtNewSheets();
    },
    async type(testID, text) {
      // An amount changes its text when it gets the focus, and would lose what `fill` has selected.
      await byId(testID).focus();
      await byId(testID).fill(text);
    },
    async closeKeyboard() {
      if (await page.locator('#keyboard').isVisible()) await page.keyboard.press('Escape');
    },
    see: (text) => page.getByText(text).and(live).first().waitFor(),
    seeScreen: (testID) => byId(testID).waitFor(),
    bringToFront: (isInFront) =>
      page.evaluate(
        (value) => {
          Object.defineProperty(document, 'visibilityState', { value, configurable: true });
          document.dispatchEvent(new Event('visibilitychange'));
        },
        isInFront ? 'visible' : 'hidden',
      ),
    async signIn(mobile) {
      await page.addInitScript((answers) => {
        for (const [key, answer] of Object.entries(answers)) localStorage[key] ??= answer;
        // It would cover the app for three seconds at each start.
        const sheet = new CSSStyleSheet();
        sheet.replaceSync('[data-testid="app-intro"] { display: none !important }');
        document.adoptedStyleSheets.push(sheet);
      }, ANSWERED);
      await phone.open('/login');
      await phone.tap('login-method-password');
      await phone.type('input-mobile', mobile);
      await phone.type('input-password', PASSWORD);
      await phone.tap('btn-login');
      // Whoever opens another page before has not signed in.
      await page.getByTestId('btn-login').waitFor({ state: 'detached' });
    },
    async shot(name) {
      mkdirSync(join(root, 'e2e/output'), { recursive: true });
      await page.screenshot({ path: join(root, 'e2e/output', `${name}.png`) });
    },
  };
  return phone;
}

/**
 * A browser on a service of its own for each test of a file. `app` may be used inside the tests only.
 * A test fails when a page throws.
 */
export function appUnderTest(build = USUAL): App {
  const app = {} as App;
  let browser: Browser;
  let service: Awaited<ReturnType<typeof startService>>;
  let pageErrors: Error[];

  before(async () => {
    browser = await launchBrowser();
  });
  after(() => browser.close());

  beforeEach(async () => {
    service = await startService({
      port: FIRST_PORT + Math.floor(Math.random() * 10_000),
      findFreePort: true,
      buildFolder: join(builds, build),
      log: () => {},
    });
    const { url } = service;
    pageErrors = [];
    Object.assign(app, await openPhone(browser, url, pageErrors), {
      url,
      another: (settings?: PhoneSettings) => openPhone(browser, url, pageErrors, settings),
      async askAs(mobileNumber: string) {
        const login = { mobileNumber, password: PASSWORD };
        const { token } = await askWith(url)<{ token: string }>('sec/login', login);
        return askWith(url, token);
      },
      async control(path: string, body?: object) {
        const init = {
          method: 'POST',
          headers: { 'content-type': 'application/json' },
          body: JSON.stringify(body),
        };
        const reply = await fetch(`${url}/control/${path}`, body && init);
        if (!reply.ok) throw new Error(`The service refused ${path}: ${await reply.text()}`);
        return ((await reply.json()) as { data: unknown }).data;
      },
    });
  });

  afterEach(async () => {
    await Promise.all(browser.contexts().map((context) => context.close()));
    service.close();
    if (pageErrors.length) throw new AggregateError(pageErrors, `The page threw: ${pageErrors[0]?.message}`);
  });
  return app;
}

/** For what the app in the browser must do as well: it is what `npm start` shows. */
export function onEachDevice(journeys: (app: App) => void): void {
  if (USUAL === 'phone') describe('on the phone', () => journeys(appUnderTest('phone')));
  describe('in the browser', () => journeys(appUnderTest('web')));
}
