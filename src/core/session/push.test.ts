/*
 * Covers where links lead, the registration for push messages, the opening of notifications and
 * the removal of the phone at a sign-out. The platform modules are mocks, while the push code
 * itself runs as it is. That code keeps the opened ids, the device id and a running removal in
 * module variables, which carry over from one test to the next.
 */
import { keyValueStore } from '@/platform/keyValueStore';
import { notifications } from '@/platform/notifications';
import { api } from '../http/services';
import { nextTask } from '../nextTask';
import { pathOfSystemLink } from './appPath';
import {
  fcmPushProvider,
  leavePush,
  parsePushPayload,
  pushDeviceId,
  routeOfPush,
  settlePushRemoval,
} from './push';

// The provider is chosen when the push module loads. With another name than 'fcm' the last test
// would never reach `notifications.unregister`.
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

// Only the scheme at the very start is replaced, so an address inside the query stays whole. Up to
// three slashes go with it; one more would leave a path starting with '//', which leads to the
// start.
it.each([
  ['tejorix://orders/12?kind=a%26b', '/orders/12?kind=a%26b'],
  ['com.tejorix.mobile:///orders/12', '/orders/12'],
  ['tejorix:/orders?url=http://a', '/orders?url=http://a'],
  ['tejorix://', '/'],
  ['/', '/'],
  ['tejorix://///%25', '/'],
  ['tejorix://\\|', '/'],
  ['tejorix://\t\\|', '/'],
  ['tejorix://?__expo_url=http://', '/?__expo_url=http://'],
])('the link %j of the system leads to %s', (link, path) => expect(pathOfSystemLink(link)).toBe(path));

it('goes on without a token that does not come', async () => {
  jest.useFakeTimers();
  jest.mocked(notifications.isPermitted).mockResolvedValue(true);
  // This promise never settles, so only the limit of 10,000 ms can end the wait: at 9,999 nothing
  // has happened, and one millisecond later the result is null.
  jest.mocked(notifications.deviceToken).mockReturnValueOnce(new Promise(() => {}));
  const registered = jest.fn();
  fcmPushProvider.register().then(registered);
  await jest.advanceTimersByTimeAsync(9_999);
  expect(registered).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(registered).toHaveBeenCalledWith(null);
  jest.useRealTimers();
});

it('opens each notification once, though the system tells again of the one that started the app', async () => {
  const opened: (string | null)[] = [];
  const response = (id: string | undefined, link: string) => ({ id, isDefaultAction: true, data: { link } });
  // Plays one start of the app: `launch` is what the system reports as the last response, and the
  // later taps come through the listener.
  const start = async (launch: ReturnType<typeof response>, ...later: ReturnType<typeof response>[]) => {
    jest.mocked(notifications.lastResponse).mockReturnValueOnce(launch);
    fcmPushProvider.onOpen(({ link }) => opened.push(link));
    // The listener that the `onOpen` call just above has registered.
    const [tell] = jest.mocked(notifications.onResponse).mock.lastCall ?? [];
    for (const tap of later) tell?.(tap);
    // Whether an id is new is found out asynchronously, after `onOpen` has returned.
    await nextTask();
  };
  await start(response('a', '/1'), response('a', '/1'), response('b', '/2'));
  // 'a' is still remembered from the first start. Responses without an id cannot be told apart, so
  // both of them open, and neither is noted in the store.
  await start(response('a', '/1'), response(undefined, '/3'), response(undefined, '/3'));
  expect(opened).toEqual(['/1', '/2', '/3', '/3']);
  expect(await keyValueStore.get('tejor.pref.push.opened')).toBe('a\nb');
});

it('reads payloads of any shape', () => {
  expect(parsePushPayload({ userMessageId: ' 7 ', link: ' ' })).toEqual({ userMessageId: '7', link: null });
  expect(parsePushPayload('text')).toEqual({ userMessageId: null, link: null });
});

it('makes one device id, also for calls that overlap', async () => {
  // The second call comes before the first has finished reading the store. Both wait for the same
  // promise, so only one id is made.
  const [first, second] = await Promise.all([pushDeviceId(), pushDeviceId()]);
  expect(first).toBe(second);
  // The third group starts with the fixed 4. The fourth starts with 8, 9, a or b, as `(digit &
  // 0x3) | 0x8` gives 8 to 11.
  expect(first).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
});

it('ends the registration of the phone later when a sign-out could not', async () => {
  const unregister = jest.mocked(notifications.unregister);
  api.user.defaults.adapter = () => Promise.reject(new Error('no network'));
  unregister.mockRejectedValueOnce(new Error('no network'));
  await leavePush('secret');
  // `leavePush` has started a removal without awaiting it. This call joins that one, hence a
  // single `unregister`, which fails and leaves the removal owed.
  await settlePushRemoval();
  expect(unregister).toHaveBeenCalledTimes(1);
  // What is noted for later must not contain the access token.
  expect(JSON.stringify(jest.mocked(keyValueStore.set).mock.calls)).not.toContain('secret');

  // This time the removal succeeds and the note is erased. The next call finds nothing owed, so
  // the count stops at 2.
  await settlePushRemoval();
  await settlePushRemoval();
  expect(unregister).toHaveBeenCalledTimes(2);
});
