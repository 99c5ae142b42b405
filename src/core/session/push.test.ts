import { keyValueStore } from '@/platform/keyValueStore';
import { notifications } from '@/platform/notifications';
import { api } from '../http/services';
import { leavePush, parsePushPayload, pushDeviceId, routeOfPush, settlePushRemoval } from './push';

jest.mock('../config', () => {
  const actual = jest.requireActual('../config');
  return { ...actual, appConfig: { ...actual.appConfig, pushProvider: 'fcm' } };
});

it.each([
  ['/orders/12', '/orders/12'],
  ['//orders', '/notifications'],
  ['/\\host/orders', '/notifications'],
  ['/\t/host', '/notifications'],
  ['tejorix:///\\host', '/host'],
  ['TEJORIX://orders/12', '/orders/12'],
  ['tejorix:///orders/12', '/orders/12'],
  ['tejorix://', '/notifications'],
  ['https://elsewhere.example/orders', '/notifications'],
  [null, '/notifications'],
])('an opened notification with the link %s leads to %s', (link, route) => {
  expect(routeOfPush({ userMessageId: null, link }, 'tejorix')).toBe(route);
});

it('reads payloads of any shape', () => {
  expect(parsePushPayload({ userMessageId: ' 7 ', link: ' ' })).toEqual({ userMessageId: '7', link: null });
  expect(parsePushPayload('text')).toEqual({ userMessageId: null, link: null });
});

it('makes one device id, also for calls that overlap', async () => {
  const [first, second] = await Promise.all([pushDeviceId(), pushDeviceId()]);
  expect(first).toBe(second);
  expect(first).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
});

it('ends the registration of the phone later when a sign-out could not', async () => {
  const unregister = jest.mocked(notifications.unregister);
  api.user.defaults.adapter = () => Promise.reject(new Error('no network'));
  unregister.mockRejectedValueOnce(new Error('no network'));
  await leavePush('secret');
  await settlePushRemoval();
  expect(unregister).toHaveBeenCalledTimes(1);
  expect(JSON.stringify(jest.mocked(keyValueStore.set).mock.calls)).not.toContain('secret');

  await settlePushRemoval();
  await settlePushRemoval();
  expect(unregister).toHaveBeenCalledTimes(2);
});
