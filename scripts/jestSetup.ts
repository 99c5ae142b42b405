/** What the phone supplies is replaced by stores in memory, and by a phone without notifications. */
function mockStore() {
  const values = new Map<string, string>();
  return {
    values,
    get: jest.fn(async (key: string) => values.get(key) ?? null),
    set: jest.fn(async (key: string, value: string) => void values.set(key, value)),
    remove: jest.fn(async (key: string) => void values.delete(key)),
  };
}

jest.mock('@/platform/keyValueStore', () => ({ keyValueStore: mockStore() }));
jest.mock('@/platform/secureStore', () => ({ secureStore: mockStore() }));
jest.mock('@/platform/notifications', () => ({
  notifications: {
    presentInForeground: jest.fn(),
    createChannel: jest.fn(async () => {}),
    isPermitted: jest.fn(async () => false),
    requestPermission: jest.fn(async () => false),
    deviceToken: jest.fn(async () => null),
    unregister: jest.fn(async () => {}),
    onDeviceToken: jest.fn(() => () => {}),
    onReceived: jest.fn(() => () => {}),
    lastResponse: jest.fn(() => null),
    onResponse: jest.fn(() => () => {}),
    forgetLastResponse: jest.fn(),
  },
}));
jest.mock('expo-router', () => jest.requireActual('../src/testing/router').expoRouter);
jest.mock('@/frame/navigation/openTab', () => ({
  useIsOpenTab: jest.requireActual('../src/testing/router').expoRouter.useIsFocused,
}));
