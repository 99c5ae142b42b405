import assert from 'node:assert/strict';
import { test } from 'node:test';
import { BUYER, onEachDevice } from './harness';

onEachDevice((app) => {
  type State = { log: { method: string; path: string; status: number }[] };
  const callsOf = async (path: string) =>
    ((await app.control('state')) as State).log.filter((call) => call.path.endsWith(path));

  test('a session survives a reload', async () => {
    await app.signIn(BUYER);
    await app.seeScreen('app-bottom-bar');
    await app.page.reload();
    await app.seeScreen('app-bottom-bar');
    assert.equal(await app.page.evaluate(() => JSON.stringify(localStorage).includes('accessToken')), false);
  });

  test('an expired token is renewed once for all requests that fail together', async () => {
    await app.signIn(BUYER);
    await app.seeScreen('app-bottom-bar');
    // Nothing of the first page may still be on its way when the token expires, and start a refresh of its own.
    await app.open('/erp/');
    await app.control('tokens', { expireAccess: true });
    await app.open();
    // Shown once the rights are read, with the new token.
    await app.seeScreen('header-seller-catalog');
    await app.page.waitForLoadState('networkidle');
    assert.equal((await callsOf('sec/refreshToken')).length, 1);
    const { log } = (await app.control('state')) as State;
    assert.ok(log.filter(({ status }) => status === 401).length > 1, 'several requests were refused');
  });

  test('a revoked refresh token signs out', async () => {
    await app.signIn(BUYER);
    await app.seeScreen('app-bottom-bar');
    await app.control('tokens', { expireAccess: true, revokeRefresh: true });
    await app.page.reload();
    await app.seeScreen('screen-login');
    await app.page.reload();
    await app.seeScreen('screen-login');
  });

  test('a renewal that the service has timed out signs nobody out', async () => {
    await app.signIn(BUYER);
    await app.seeScreen('app-bottom-bar');
    await app.open('/erp/');
    await app.control('tokens', { expireAccess: true });
    // Not by a rule of the service: the browser itself sends a request again that got a 408.
    await app.page.route('**/sec/refreshToken', (route) => route.fulfill({ status: 408 }));
    await app.open();
    await app.see('مشکلی پیش آمد!');
    // The page tries again by itself, and must not take the new token with it when it is left.
    await app.open('/erp/');
    await app.page.unrouteAll();
    await app.open();
    await app.seeScreen('header-seller-catalog');
  });
});
