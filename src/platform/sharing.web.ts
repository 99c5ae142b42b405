import type { SharingPlatform } from './sharing.types';

function download(uri: string, name: string) {
  const link = document.createElement('a');
  link.href = uri;
  link.download = name;
  link.click();
}

/** Phones' browsers have a share sheet, for some kinds of files; everything else is downloaded. */
export const sharing: SharingPlatform = {
  isAvailable: async () => true,
  async share({ uri, name, mimeType }) {
    const content = await (await fetch(uri)).blob();
    const data = { files: [new File([content], name, { type: mimeType })], title: name };
    if (!navigator.canShare?.(data)) return download(uri, name);
    try {
      await navigator.share(data);
    } catch (error) {
      // `AbortError`: the user closed the sheet. Other errors, as for a tap too long ago, lead to the download.
      if (!(error instanceof DOMException && error.name === 'AbortError')) download(uri, name);
    }
  },
};
