/*
 * Turns each written file into a blob behind an object URL, and remembers the URL by name so that
 * the next write under that name can revoke it.
 */
import type { FilesPlatform } from './files.types';

const addresses = new Map<string, string>();

/** The browser keeps the files in memory, under addresses of this page. */
export const files: FilesPlatform = {
  async writeToCache(name, content, mimeType) {
    const pieces: Blob[] = [];
    for (const piece of content) {
      pieces.push(new Blob([piece]));
      // The timer lets the page handle input and drawing between pieces.
      await new Promise((resolve) => setTimeout(resolve));
    }
    const replaced = addresses.get(name);
    if (replaced) URL.revokeObjectURL(replaced);
    const uri = URL.createObjectURL(new Blob(pieces, { type: mimeType }));
    addresses.set(name, uri);
    return { uri, name, mimeType };
  },
};
