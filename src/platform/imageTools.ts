/*
 * Reads and encodes pixels with Nitro images and takes decoding from the shared module. Each
 * native image lives for one call only and is disposed of even when its conversion fails.
 */
import { File } from 'expo-file-system';
import { Images } from 'react-native-nitro-image';
import type { ImageToolsPlatform } from './imageTools.types';
import { decode } from './imageToolsDecode';

export const imageTools: ImageToolsPlatform = {
  decode,
  async readPixels(uri) {
    const image = await Images.loadFromFileAsync(uri);
    try {
      // Without this `await`, `finally` would dispose of the image while its pixels are still
      // being read.
      return await image.toRawPixelDataAsync();
    } finally {
      image.dispose();
    }
  },
  async encodePixels(pixels, quality) {
    const image = await Images.loadFromRawPixelDataAsync(pixels);
    try {
      return new Uint8Array((await image.toEncodedImageDataAsync('jpg', quality)).buffer);
    } finally {
      image.dispose();
    }
  },
  fileSize: async (uri) => new File(uri).size,
  deleteFile: async (uri) => new File(uri).delete(),
};
