/*
 * Writes a cache file piece by piece through one open handle, which is closed even when a write
 * fails.
 */
import { File, Paths } from 'expo-file-system';
import type { FilesPlatform } from './files.types';

export const files: FilesPlatform = {
  async writeToCache(name, content, mimeType) {
    const file = new File(Paths.cache, name);
    // Removed first, because `create` fails on an existing file.
    if (file.exists) file.delete();
    file.create();
    const handle = file.open();
    try {
      for (const piece of content) await handle.writeBytes(piece);
    } finally {
      handle.close();
    }
    return { uri: file.uri, name, mimeType };
  },
};
