type PageOrientation = 'portrait' | 'landscape';

export type PrintingPlatform = {
  /**
   * Hands a page to the system's print dialog. Fails when the page cannot be printed. The phone's dialog opens in the
   * given orientation; a browser goes by the page's own style.
   */
  printHtml(html: string, orientation: PageOrientation): Promise<void>;
};
