export type FatalErrorHandler = (error: unknown, isFatal?: boolean) => void;

/** The one place where errors that nobody caught arrive. */
export type FatalErrorsPlatform = {
  /** Nothing where the platform has no such place. */
  currentHandler(): FatalErrorHandler | undefined;
  replaceHandler(handler: FatalErrorHandler): void;
};
