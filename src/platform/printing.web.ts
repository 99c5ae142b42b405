import type { PrintingPlatform } from './printing.types';

/** Only a page of the app's own origin can be printed. That is safe: without "allow-scripts" no script runs. */
const SANDBOX = 'allow-same-origin allow-modals';

let lastFrame: HTMLIFrameElement | undefined;

export const printing: PrintingPlatform = {
  async printHtml(html) {
    // The last page may still be there: not every browser tells when it has printed.
    lastFrame?.remove();
    const frame = document.createElement('iframe');
    lastFrame = frame;
    frame.setAttribute('sandbox', SANDBOX);
    frame.setAttribute('aria-hidden', 'true');
    frame.style.cssText = 'position:fixed;width:0;height:0;border:0;visibility:hidden';
    frame.srcdoc = html;
    const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
    document.body.append(frame);
    try {
      await loaded;
      const page = frame.contentWindow;
      if (!page) throw new Error('The page to print did not open');
      await page.document.fonts.ready;
      // Some browsers return before the dialog has closed, and print nothing when the page is gone by then.
      page.addEventListener('afterprint', () => setTimeout(() => frame.remove()), { once: true });
      page.print();
    } catch (error) {
      frame.remove();
      throw error;
    }
  },
};
