import { notifications } from '@/platform/notifications';
import type { NotificationResponse } from '@/platform/notifications.types';
import { appConfig, defaultHeaders } from '../config';
import { api } from '../http/services';
import { preferences } from '../preferences';
import { isAppPath } from './appPath';

export const NOTIFICATIONS_ROUTE = '/notifications';

const CHANNEL = { id: 'messages', name: 'پیام‌ها' };
const DEVICE_ID_KEY = 'push.deviceId';
const REMOVAL_OWED_KEY = 'push.removalOwed';
const OPENED_KEY = 'push.opened';
/** So many opened notifications are remembered. */
const OPENED_KEPT = 50;
const TOKEN_TIMEOUT_MS = 10_000;
export const SIGN_OUT_TIMEOUT_MS = 5000;

/** The address of this phone for push messages. It has nothing to do with the access token. */
export type PushToken = { provider: 'fcm'; token: string };
export type PushPayload = { userMessageId: string | null; link: string | null };

export type PushProvider = {
  register(): Promise<PushToken | null>;
  /** Makes the `PushToken` invalid. Gives false if that failed, as it does without a network: messages still arrive. */
  unregister(): Promise<boolean>;
  onTokenChange(callback: (token: PushToken) => void): () => void;
  onMessage(callback: (payload: PushPayload) => void): () => void;
  onOpen(callback: (payload: PushPayload) => void): () => void;
};

export function parsePushPayload(data: unknown): PushPayload {
  const record = (typeof data === 'object' && data !== null ? data : {}) as Record<string, unknown>;
  const textOf = (value: unknown) => (typeof value === 'string' && value.trim()) || null;
  return { userMessageId: textOf(record.userMessageId), link: textOf(record.link) };
}

/** The screen that an opened notification leads to; `scheme` is the app's own link scheme. */
export function routeOfPush({ link }: PushPayload, scheme: string): string {
  if (!link) return NOTIFICATIONS_ROUTE;
  if (isAppPath(link)) return link;
  const prefix = `${scheme}://`;
  if (link.toLowerCase().startsWith(prefix.toLowerCase()) && link.length > prefix.length) {
    return `/${link.slice(prefix.length).replace(/^[\s\\/]+/, '')}`;
  }
  return NOTIFICATIONS_ROUTE;
}

const pushTokenOf = (token: unknown): PushToken | null =>
  typeof token === 'string' && token ? { provider: 'fcm', token } : null;

/** Where Google is out of reach its token may never come; `onTokenChange` tells one that comes later. */
const tokenInTime = (): Promise<unknown> =>
  Promise.race([
    notifications.deviceToken(),
    new Promise((resolve) => setTimeout(resolve, TOKEN_TIMEOUT_MS, null)),
  ]);

let opened: Promise<string[]> | undefined;

/**
 * Notes that a notification was opened; false if it was before. Android keeps the one that the app was started by, and
 * hands it over again whenever it brings back an app that it had ended.
 */
async function isFirstOpening(id: string | undefined): Promise<boolean> {
  if (!id) return true;
  opened ??= preferences.get(OPENED_KEY).then((ids) => ids?.split('\n') ?? []);
  const ids = await opened;
  if (ids.includes(id)) return false;
  ids.push(id);
  ids.splice(0, ids.length - OPENED_KEPT);
  preferences.set(OPENED_KEY, ids.join('\n'));
  return true;
}

let presentsInForeground = false;

function presentInForeground() {
  if (presentsInForeground) return;
  notifications.presentInForeground();
  presentsInForeground = true;
}

export const fcmPushProvider: PushProvider = {
  async register() {
    try {
      presentInForeground();
      await notifications.createChannel(CHANNEL);
      const permitted = (await notifications.isPermitted()) || (await notifications.requestPermission());
      return permitted ? pushTokenOf(await tokenInTime()) : null;
    } catch {
      return null;
    }
  },
  async unregister() {
    try {
      await notifications.unregister();
      return true;
    } catch {
      return false;
    }
  },
  onTokenChange: (callback) =>
    notifications.onDeviceToken((token) => {
      const pushToken = pushTokenOf(token);
      if (pushToken) callback(pushToken);
    }),
  onMessage(callback) {
    presentInForeground();
    return notifications.onReceived((data) => callback(parsePushPayload(data)));
  },
  onOpen(callback) {
    const open = async ({ id, isDefaultAction, data }: NotificationResponse) => {
      if (!isDefaultAction) return;
      notifications.forgetLastResponse();
      if (await isFirstOpening(id)) callback(parsePushPayload(data));
    };
    const launch = notifications.lastResponse();
    if (launch) open(launch);
    return notifications.onResponse(open);
  },
};

export const noPush: PushProvider = {
  register: async () => null,
  unregister: async () => true,
  onTokenChange: () => () => {},
  onMessage: () => () => {},
  onOpen: () => () => {},
};

export const getPushProvider = (name: string): PushProvider => (name === 'fcm' ? fcmPushProvider : noPush);

export const pushProvider = getPushProvider(appConfig.pushProvider);

function randomUuid(): string {
  return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => {
    const digit = Math.floor(Math.random() * 16);
    return (place === 'x' ? digit : (digit & 0x3) | 0x8).toString(16);
  });
}

let deviceId: Promise<string> | undefined;

/** Made once and kept for the life of the installation; calls that overlap get the same one. */
export function pushDeviceId(): Promise<string> {
  deviceId ??= (async () => {
    const stored = await preferences.get(DEVICE_ID_KEY);
    if (stored) return stored;
    const made = randomUuid();
    await preferences.set(DEVICE_ID_KEY, made);
    return made;
  })();
  return deviceId;
}

/** Tells the service where to send the user's push messages. */
export async function registerPushDevice({ provider, token }: PushToken): Promise<void> {
  const body = {
    deviceId: await pushDeviceId(),
    platform: 'android',
    provider,
    pushToken: token,
    appVersion: appConfig.version,
  };
  await api.user.post('devices', body, { silentError: true, background: true });
}

/** Has the service forget this phone at a sign-out, by the access token that the session is about to drop. */
async function unregisterPushDevice(accessToken: string): Promise<void> {
  await api.user.post(
    'devices/delete',
    { deviceId: await pushDeviceId() },
    {
      skipAuth: true,
      silentError: true,
      background: true,
      timeout: SIGN_OUT_TIMEOUT_MS,
      headers: { ...defaultHeaders, Authorization: `Bearer ${accessToken}` },
    },
  );
}

/** Has the service forget this phone when the user switches push messages off. */
export async function removePushDevice(): Promise<void> {
  await api.user.post(
    'devices/delete',
    { deviceId: await pushDeviceId() },
    { silentError: true, background: true },
  );
}

let removal: Promise<void> | undefined;

/**
 * Makes the phone's `PushToken` invalid if a sign-out could not: until then the phone may receive the messages of the
 * user who signed out.
 */
export function settlePushRemoval(): Promise<void> {
  removal ??= (async () => {
    const isOwed = (await preferences.get(REMOVAL_OWED_KEY)) !== null;
    if (isOwed && (await pushProvider.unregister())) await preferences.set(REMOVAL_OWED_KEY, null);
  })().finally(() => {
    removal = undefined;
  });
  return removal;
}

/** Stops a session's messages at its sign-out. If that fails or is cut short, `settlePushRemoval` does it later. */
export async function leavePush(accessToken: string): Promise<void> {
  await preferences.set(REMOVAL_OWED_KEY, 'yes');
  await unregisterPushDevice(accessToken).catch(() => {});
  settlePushRemoval();
}
