import assert from 'node:assert/strict';
import { test } from 'node:test';
import { appUnderTest, BUYER, NEW_USER, OWNER_OF_TWO } from './harness';

const app = appUnderTest();

const answerOfPhone = (answer: string) =>
  app.page.evaluate((text) => localStorage.setItem('tejorix.deviceAuth', text), answer);

test('one of two businesses, and the change to the other', async () => {
  await app.signIn(OWNER_OF_TWO);
  await app.page.getByRole('button', { name: /تولیدی البرز/ }).click();
  await app.tap('btn-header-user');
  await app.seeScreen('btn-settings-switch-account');

  const tokens: string[] = [];
  let isSwitched = false;
  app.page.on('request', (request) => {
    const token = request.headers().authorization;
    if (token && isSwitched) tokens.push(token);
  });
  app.page.on('response', (response) => {
    if (response.url().endsWith('/switchContext')) isSwitched = true;
  });
  await app.tap('btn-settings-switch-account');
  await app.page.getByRole('button', { name: /فروشگاه مهتاب/ }).click();
  await app.tap('sheet-switch-account-confirm');
  await app.seeScreen('header-seller-catalog');
  await app.see('فروشگاه مهتاب');
  await app.tap('btn-header-notifications');
  await app.seeScreen('notifications-list');
  assert.equal(new Set(tokens).size, 1, 'the old business is asked nothing more');

  await app.tap('tab-more');
  await app.seeScreen('more-group-header-purchase');
  assert.equal(await app.page.getByTestId('more-group-header-sale').count(), 0);
});

test('a new user sets a password first, and signs in with it', async () => {
  const password = 'رمز New 1';
  await app.signIn(NEW_USER);
  await app.see('لطفا برای کاربری خود رمز عبور قرار دهید');
  await app.page.getByLabel('تصویر کد امنیتی').waitFor();
  const { captcha } = (await app.control('state')) as { captcha: { answer: string } };
  await app.type('input-captcha', captcha.answer);
  await app.tap('btn-password-send-code');
  await app.tap('btn-password-dev-otp');
  await app.type('input-password-new', password);
  await app.type('input-password-repeat', password);
  await app.tap('btn-password-submit');
  await app.seeScreen('screen-settings');

  await app.tap('btn-settings-sign-out');
  await app.tap('sheet-sign-out-confirm');
  await app.type('input-mobile', NEW_USER);
  await app.type('input-password', password);
  await app.tap('btn-login');
  await app.seeScreen('header-seller-catalog');
});

test('the locked app opens with the phone’s own lock', async () => {
  await app.signIn(BUYER);
  await app.tap('btn-header-user');
  await answerOfPhone('success');
  await app.tap('switch-app-lock');
  await app.see('قفل اپ روشن شد.');

  await answerOfPhone('lockout');
  await app.page.reload();
  await app.seeScreen('app-lock-note');
  await app.page.keyboard.press('Escape');
  await answerOfPhone('success');
  await app.tap('btn-app-unlock');
  await app.tap('tab-more');

  await answerOfPhone('user_cancel');
  await app.page.reload();
  await app.tap('btn-app-lock-sign-out');
  await app.seeScreen('screen-login');
});

test('whoever leaves while the locked app starts is asked once they are back', async () => {
  const { page } = app;
  await app.signIn(BUYER);
  await app.tap('btn-header-user');
  await answerOfPhone('success');
  await app.tap('switch-app-lock');
  await app.see('قفل اپ روشن شد.');

  // The lock waits for its font, and so for whoever leaves meanwhile.
  let giveFonts = () => {};
  const left = new Promise<void>((resolve) => {
    giveFonts = resolve;
  });
  await page.route('**/*.ttf', async (route) => {
    await left;
    await route.continue();
  });
  await page.reload();
  await page.getByTestId('app-lock-cover').waitFor();
  await app.bringToFront(false);
  giveFonts();
  await app.seeScreen('screen-app-lock');
  await app.bringToFront(true);
  await app.tap('tab-more');
});

test('the bottom bar is arranged, and stays so', async () => {
  await app.signIn(BUYER);
  await app.tap('btn-header-user');
  await app.tap('settings-tabs-layout');
  await app.tap('bottom-bar-slot-1');
  await app.tap('bottom-bar-option-purchaseTracking');
  await app.tap('tab-purchaseTracking');
  await app.seeScreen('screen-purchase-tracking');
  await app.page.reload();
  await app.tap('tab-purchaseTracking');
  await app.tap('btn-header-user');
  await app.tap('settings-tabs-layout');
  await app.tap('btn-bottom-bar-reset');
  await app.tap('tab-sellerCatalog');
});
