export type LinksPlatform = {
  /** Opens an address with the app that the system has for it (a web page, "tel:", "geo:"). Fails when there is none. */
  open(url: string): Promise<void>;
  /** Opens this app's page of the phone's settings. */
  openAppSettings(): Promise<void>;
};
