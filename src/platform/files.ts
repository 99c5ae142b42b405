import { File, Paths } from 'expo-file-system';
import type { FilesPlatform } from './files.types';

export const files: FilesPlatform = {
  async writeToCache(name, content, mimeType) {
    const file = new File(Paths.cache, name);
    if (file.exists) file.delete();
    file.create();
    await file.write(content);
    return { uri: file.uri, name, mimeType };
  },
};
