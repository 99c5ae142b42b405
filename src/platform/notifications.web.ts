import type { NotificationResponse, NotificationsPlatform } from './notifications.types';

/**
 * The browser receives no pushes of the service. Notifications come in as events on the window, so that
 * developers and browser tests can play them: `tejorix:notification` with the data, `tejorix:notification-opened`
 * with a response; one that "started the app" lies in `window.launchNotification`.
 */
declare global {
  interface Window {
    launchNotification?: NotificationResponse | null;
  }
}

const RECEIVED = 'tejorix:notification';
const OPENED = 'tejorix:notification-opened';
const TOKEN_KEY = 'tejorix.browserPushToken';

function listen<T>(name: string, callback: (detail: T) => void) {
  const listener = (event: Event) => callback((event as CustomEvent<T>).detail);
  window.addEventListener(name, listener);
  return () => window.removeEventListener(name, listener);
}

const hasNotifications = () => typeof Notification !== 'undefined';

export const notifications: NotificationsPlatform = {
  presentInForeground() {},
  async createChannel() {},
  isPermitted: async () => hasNotifications() && Notification.permission === 'granted',
  requestPermission: async () => hasNotifications() && (await Notification.requestPermission()) === 'granted',
  async deviceToken() {
    const token = window.localStorage.getItem(TOKEN_KEY) ?? `browser-${Math.random().toString(36).slice(2)}`;
    window.localStorage.setItem(TOKEN_KEY, token);
    return token;
  },
  async unregister() {
    window.localStorage.removeItem(TOKEN_KEY);
  },
  onDeviceToken: () => () => {},
  onReceived: (callback) => listen(RECEIVED, callback),
  lastResponse: () => window.launchNotification ?? null,
  onResponse: (callback) => listen(OPENED, callback),
  forgetLastResponse() {
    window.launchNotification = null;
  },
};
