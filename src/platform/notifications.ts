/*
 * Wraps expo-notifications so that callers get plain values: tokens and contents are unpacked from
 * the package's objects, and responses are cut down to id, kind of action and data. `lastResponse`
 * and `onResponse` share that shape, so a response that arrives by both ways can be recognised by
 * its id. Each subscription returns the function that ends it.
 */
import * as Notifications from 'expo-notifications';
import type { NotificationResponse, NotificationsPlatform } from './notifications.types';

const responseOf = (response: Notifications.NotificationResponse): NotificationResponse => ({
  id: response.notification.request.identifier,
  isDefaultAction: response.actionIdentifier === Notifications.DEFAULT_ACTION_IDENTIFIER,
  data: response.notification.request.content.data,
});

export const notifications: NotificationsPlatform = {
  presentInForeground() {
    // Without a handler, the package doesn't show notifications that arrive while the app is in
    // the foreground.
    Notifications.setNotificationHandler({
      handleNotification: async () => ({
        shouldShowBanner: true,
        shouldShowList: true,
        shouldPlaySound: true,
        shouldSetBadge: true,
      }),
    });
  },
  async createChannel({ id, name }) {
    // Android fixes the importance when the channel is first created; a later call with the same
    // id can rename it but not raise it.
    await Notifications.setNotificationChannelAsync(id, {
      name,
      importance: Notifications.AndroidImportance.HIGH,
    });
  },
  isPermitted: async () => (await Notifications.getPermissionsAsync()).status === 'granted',
  requestPermission: async () => (await Notifications.requestPermissionsAsync()).status === 'granted',
  deviceToken: async () => (await Notifications.getDevicePushTokenAsync()).data,
  unregister: () => Notifications.unregisterForNotificationsAsync(),
  onDeviceToken(callback) {
    const subscription = Notifications.addPushTokenListener((token) => callback(token.data));
    return () => subscription.remove();
  },
  onReceived(callback) {
    const subscription = Notifications.addNotificationReceivedListener((notification) =>
      callback(notification.request.content.data),
    );
    return () => subscription.remove();
  },
  lastResponse() {
    // The package keeps this response until it is cleared, so repeated calls give the same one.
    const response = Notifications.getLastNotificationResponse();
    return response ? responseOf(response) : null;
  },
  onResponse(callback) {
    const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
      callback(responseOf(response)),
    );
    return () => subscription.remove();
  },
  forgetLastResponse: () => Notifications.clearLastNotificationResponse(),
};
