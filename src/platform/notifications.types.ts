export type NotificationResponse = {
  /** Of the notification; responses that are told twice share it. */
  id?: string;
  /** False when one of the notification's action buttons was used. */
  isDefaultAction: boolean;
  data: unknown;
};

type Unsubscribe = () => void;

export type NotificationsPlatform = {
  presentInForeground(): void;
  createChannel(channel: { id: string; name: string }): Promise<void>;
  isPermitted(): Promise<boolean>;
  requestPermission(): Promise<boolean>;
  deviceToken(): Promise<unknown>;
  unregister(): Promise<void>;
  onDeviceToken(callback: (token: unknown) => void): Unsubscribe;
  onReceived(callback: (data: unknown) => void): Unsubscribe;
  /** The response that started the app, as long as it has not been forgotten. */
  lastResponse(): NotificationResponse | null;
  onResponse(callback: (response: NotificationResponse) => void): Unsubscribe;
  forgetLastResponse(): void;
};
