import type { CropBox } from '../../src/design/images/cropBox';

const PNG = 0x89504e47;
const JPEG = 0xffd8;

/** Width and height as the file itself says; nothing for a kind that it doesn't know. */
function sizeOf(bytes: DataView): [width: number, height: number] | null {
  if (bytes.byteLength < 24) return null;
  if (bytes.getUint32(0) === PNG) return [bytes.getUint32(16), bytes.getUint32(20)];
  if (bytes.getUint16(0) !== JPEG) return null;
  for (let place = 2; place + 9 < bytes.byteLength; place += 2 + bytes.getUint16(place + 2)) {
    const marker = bytes.getUint8(place + 1);
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (isFrame) return [bytes.getUint16(place + 7), bytes.getUint16(place + 5)];
  }
  return null;
}

/** Whoever photographs a receipt leaves a margin around it. */
const MARGIN = 0.1;

export function suggestedBox(file: ArrayBuffer): CropBox | null {
  const size = sizeOf(new DataView(file));
  if (!size) return null;
  const [width, height] = size;
  const [x, y] = [Math.round(width * MARGIN), Math.round(height * MARGIN)];
  return { x, y, w: width - 2 * x, h: height - 2 * y };
}
