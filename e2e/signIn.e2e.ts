import assert from 'node:assert/strict';
import { test } from 'node:test';
import { BUYER, onEachDevice, PASSWORD, SELLER } from './harness';

onEachDevice((app) => {
  type State = {
    captcha: { answer: string };
    codes: Record<string, string>;
    registrations: Record<string, unknown>[];
    devices: object[];
  };
  const state = async () => (await app.control('state')) as State;
  const type = (text: string) => app.page.keyboard.type(text);

  test('the first start: a wrong password, the right one, and what the app asks once', async () => {
    await app.page.context().grantPermissions(['notifications']);
    await app.open();
    await app.seeScreen('app-intro');
    await app.tap('login-method-password');
    await app.type('input-mobile', '۰۹۱۲۰۰۰۰۰۰۲');
    await app.type('input-password', 'wrong');
    await app.tap('btn-login');
    await app.seeScreen('login-error');

    await app.type('input-password', PASSWORD);
    await app.tap('btn-login');
    await app.tap('btn-whats-new-close');
    await app.tap('btn-push-allow');
    await app.tap('tab-more');
    await app.seeScreen('screen-more');
    assert.equal((await state()).devices.length, 1);
  });

  test('a code signs in, after the captcha', async () => {
    await app.open('/login');
    await app.type('input-mobile', SELLER);
    // The login screen moves on to the answer by itself, and the next one to the code.
    await app.page.locator('[data-testid="input-captcha"]:focus').waitFor();
    await type('12');
    await type('34');
    const { answer: refused } = (await state()).captcha;
    await app.tap('btn-send-otp');
    await app.seeScreen('otp-error');
    while ((await state()).captcha.answer === refused) await app.page.waitForTimeout(50);

    await app.type('input-captcha', (await state()).captcha.answer);
    await app.tap('btn-send-otp');
    await app.seeScreen('screen-otp');
    const code = (await state()).codes[SELLER] ?? '';
    await type(code === '1111' ? '2222' : '1111');
    await app.seeScreen('login-error');
    for (const _digit of code) await app.page.keyboard.press('Backspace');
    await type(code);
    await app.seeScreen('app-bottom-bar');
  });

  test('a business asks to join', async () => {
    await app.open('/login');
    await app.tap('btn-register');
    await app.tap('btn-register-seller');
    await app.tap('btn-register-submit');
    await app.see('شهر الزامی می‌باشد');

    const choose = async (field: string, name: string) => {
      await app.tap(`select-register-${field}`);
      await app.page.getByRole('dialog').getByText(name, { exact: true }).click();
    };
    await choose('marketId', 'بازار ابزار و یراق');
    await choose('provinceId', 'یزد');
    await choose('cityId', 'میبد');
    await app.type('input-register-firstName', 'نسرین');
    await app.type('input-register-lastName', 'محمدی');
    await app.type('input-register-nationalCode', '۰۰۱۲۳۴۵۶۷۸');
    await app.type('input-register-mobileNumber', '۰۹۱۲۳۴۵۶۷۸۹');
    await app.type('input-register-address', 'خیابان امام');
    await app.tap('btn-register-submit');
    await app.tap('btn-register-done');
    await app.seeScreen('screen-login');
    const [registration] = (await state()).registrations;
    assert.equal(registration?.nationalCode, '0012345678');
    assert.equal(registration?.cityId, '802');
  });

  test('a session that ends while it is used leads to the sign-in, and back in', async () => {
    await app.signIn(BUYER);
    await app.tap('btn-header-notifications');
    await app.seeScreen('notifications-list');
    await app.control('tokens', { expireAccess: true, revokeRefresh: true });
    await app.tap('notification-dev-1');
    await app.seeScreen('screen-login');
    await app.type('input-mobile', SELLER);
    await app.type('input-password', PASSWORD);
    await app.tap('btn-login');
    await app.see('رضا کریمی');
  });
});
