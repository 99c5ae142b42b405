export type SplashPlatform = {
  /** Keeps the splash screen up until `hide`. */
  keep(): void;
  hide(): void;
};
