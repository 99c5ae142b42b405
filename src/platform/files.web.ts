import type { FilesPlatform } from './files.types';

const addresses = new Map<string, string>();

/** The browser keeps the files in memory, under addresses of this page. */
export const files: FilesPlatform = {
  async writeToCache(name, content, mimeType) {
    const replaced = addresses.get(name);
    if (replaced) URL.revokeObjectURL(replaced);
    const uri = URL.createObjectURL(new Blob([content], { type: mimeType }));
    addresses.set(name, uri);
    return { uri, name, mimeType };
  },
};
