export type PrintingPlatform = {
  /** Hands a page to the system's print dialog. Fails when the page cannot be printed. */
  printHtml(html: string): Promise<void>;
};
