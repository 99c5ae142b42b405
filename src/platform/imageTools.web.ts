/*
 * Does the pixel work with canvases: an address is fetched as a blob and drawn to read its pixels,
 * and given pixels are put on a canvas to be encoded as JPEG. Decoding comes from the shared
 * module.
 */
import type { ImageToolsPlatform } from './imageTools.types';
import { decode } from './imageToolsDecode';

function surface(width: number, height: number) {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The browser gives no drawing surface');
  return { canvas, context };
}

const contentOf = async (uri: string) => (await fetch(uri)).blob();

export const imageTools: ImageToolsPlatform = {
  decode,
  async readPixels(uri) {
    const bitmap = await createImageBitmap(await contentOf(uri));
    const { width, height } = bitmap;
    const { context } = surface(width, height);
    context.drawImage(bitmap, 0, 0);
    // The canvas has its own copy by now, so the bitmap's memory can go at once.
    bitmap.close();
    return {
      buffer: context.getImageData(0, 0, width, height).data.buffer,
      width,
      height,
      pixelFormat: 'RGBA',
    };
  },
  async encodePixels({ buffer, width, height }, quality) {
    const { canvas, context } = surface(width, height);
    // `ImageData` throws unless the buffer fits the size exactly at four bytes a pixel: 3×2 pixels
    // need 24 bytes, without padding at the row ends.
    context.putImageData(new ImageData(new Uint8ClampedArray(buffer), width, height), 0, 0);
    const content = await canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 });
    return new Uint8Array(await content.arrayBuffer());
  },
  fileSize: async (uri) => (await contentOf(uri)).size,
  deleteFile: async (uri) => URL.revokeObjectURL(uri),
};
