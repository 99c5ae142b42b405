import { type PictureSize, turnTransform } from '@/design/images/turns';
import type { CameraImage, PixelFormat, RawPixels } from '@/platform/documentCamera.types';

/** One byte for each pixel (0 black to 255 white), row by row from the top. */
export type GrayFrame = PictureSize & { data: Uint8Array };

const GRAY_WIDTH = 160;
/** How long a picture may keep the app from drawing. */
const FRAME_MS = 8;

const RED = 0.299;
const GREEN = 0.587;
const BLUE = 0.114;

/** Where the colours of a pixel stand among its bytes. */
const CHANNELS: Partial<Record<PixelFormat, readonly [r: number, g: number, b: number, bytes: number]>> = {
  RGBA: [0, 1, 2, 4],
  RGBX: [0, 1, 2, 4],
  BGRA: [2, 1, 0, 4],
  BGRX: [2, 1, 0, 4],
  ARGB: [1, 2, 3, 4],
  XRGB: [1, 2, 3, 4],
  ABGR: [3, 2, 1, 4],
  XBGR: [3, 2, 1, 4],
  RGB: [0, 1, 2, 3],
  BGR: [2, 1, 0, 3],
};

function channelsOf({ pixelFormat }: RawPixels) {
  const channels = CHANNELS[pixelFormat];
  if (!channels) throw new Error(`grayOfImage: unknown pixel format ${pixelFormat}`);
  return channels;
}

function grayOfPixels(pixels: RawPixels): GrayFrame {
  const { buffer, width, height } = pixels;
  const [r, g, b, step] = channelsOf(pixels);
  const bytes = new Uint8Array(buffer);
  const stride = Math.floor(bytes.length / height);
  const data = new Uint8Array(width * height);
  let to = 0;
  for (let row = 0; row < height; row += 1) {
    for (let x = 0, at = row * stride; x < width; x += 1, at += step) {
      data[to] = RED * bytes[at + r]! + GREEN * bytes[at + g]! + BLUE * bytes[at + b]! + 0.5;
      to += 1;
    }
  }
  return { width, height, data };
}

/** A small grey copy of a camera picture. The caller keeps the picture, and disposes of it. */
export async function grayOfImage(image: CameraImage, width = GRAY_WIDTH): Promise<GrayFrame> {
  const height = Math.max(1, Math.round((image.height / image.width) * width));
  const copy = await image.resizeAsync(width, height);
  try {
    return grayOfPixels(await copy.toRawPixelDataAsync());
  } finally {
    copy.dispose();
  }
}

const pause = () => new Promise((resolve) => setTimeout(resolve));

/**
 * The picture in grey, turned clockwise by quarter turns. It has millions of pixels: the loop over a row calls
 * nothing, and between the rows the app gets its turn, so that it draws and answers meanwhile.
 */
export async function grayscalePixels(pixels: RawPixels, steps: number): Promise<RawPixels> {
  const [r, g, b, step] = channelsOf(pixels);
  const bytes = new Uint8Array(pixels.buffer);
  const stride = Math.floor(bytes.length / pixels.height);
  const { width, height, dx, dy, degrees } = turnTransform(pixels, steps);
  const cos = [1, 0, -1, 0][degrees / 90]!;
  const sin = [0, 1, 0, -1][degrees / 90]!;
  // Where the first pixel lands, and how far apart its neighbours to the right and below land.
  const first = dx + (cos - sin - 1) / 2 + (dy + (sin + cos - 1) / 2) * width;
  const right = cos + sin * width;
  const below = cos * width - sin;
  // One word holds the four equal-looking bytes of a pixel: three times the grey level, then opaque.
  const words = new Uint32Array(width * height);
  const drawRow = (y: number) => {
    const end = y * stride + pixels.width * step;
    for (let at = y * stride, to = first + y * below; at < end; at += step, to += right) {
      const level = (RED * bytes[at + r]! + GREEN * bytes[at + g]! + BLUE * bytes[at + b]! + 0.5) | 0;
      words[to] = level * 0x010101 + 0xff000000;
    }
  };
  let pausedAt = Date.now();
  for (let y = 0; y < pixels.height; y += 1) {
    drawRow(y);
    if (Date.now() - pausedAt < FRAME_MS) continue;
    await pause();
    pausedAt = Date.now();
  }
  return { buffer: words.buffer, width, height, pixelFormat: 'RGBA' };
}
