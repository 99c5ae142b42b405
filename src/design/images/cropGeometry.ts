import type { CropBox } from './cropBox';
import type { PictureSize } from './turns';

/** The corners by physical side: top or bottom, left or right. */
export const CORNERS = ['tl', 'tr', 'bl', 'br'] as const;
export type Corner = (typeof CORNERS)[number];

/** How the turned picture lies in the crop area: points per pixel, and its rectangle in points. */
export type PictureFit = { scale: number; bounds: CropBox };

/** `inset` is the part of each side that the box leaves out at either end. */
export function startingBox({ width, height }: PictureSize, inset: number): CropBox {
  const kept = 1 - 2 * inset;
  return { x: inset * width, y: inset * height, w: kept * width, h: kept * height };
}

/** Nothing before the area is measured, or for a picture of unknown size. */
export function fitPicture(picture: PictureSize, area: PictureSize): PictureFit | null {
  const scale = Math.min(area.width / picture.width, area.height / picture.height);
  if (!(scale > 0 && scale < Number.POSITIVE_INFINITY)) return null;
  const w = picture.width * scale;
  const h = picture.height * scale;
  return { scale, bounds: { x: (area.width - w) / 2, y: (area.height - h) / 2, w, h } };
}

export function toScreen({ x, y, w, h }: CropBox, { scale, bounds }: PictureFit): CropBox {
  return { x: bounds.x + x * scale, y: bounds.y + y * scale, w: w * scale, h: h * scale };
}

export function toPixels({ x, y, w, h }: CropBox, { scale, bounds }: PictureFit): CropBox {
  return { x: (x - bounds.x) / scale, y: (y - bounds.y) / scale, w: w / scale, h: h / scale };
}

/** In points on the screen; the handles of a narrower box lie on each other. */
const NARROW_BOX = 24;

/** On a narrow box a finger cannot tell the handles apart: the side that it pulls outwards is the one it means. */
export function pulledCorner(rect: CropBox, corner: Corner, dx: number, dy: number): Corner {
  const top = rect.h < NARROW_BOX ? dy < 0 : corner.startsWith('t');
  const left = rect.w < NARROW_BOX ? dx < 0 : corner.endsWith('l');
  return `${top ? 't' : 'b'}${left ? 'l' : 'r'}`;
}

/** Drags one corner; the smallest side wins over the edge of the picture. */
export function resizeRect(
  rect: CropBox,
  corner: Corner,
  dx: number,
  dy: number,
  { bounds, scale }: PictureFit,
  smallestSide: number,
): CropBox {
  const smallest = smallestSide * scale;
  let left = rect.x;
  let top = rect.y;
  let right = rect.x + rect.w;
  let bottom = rect.y + rect.h;
  if (corner.endsWith('l')) left = Math.min(Math.max(left + dx, bounds.x), right - smallest);
  else right = Math.max(Math.min(right + dx, bounds.x + bounds.w), left + smallest);
  if (corner.startsWith('t')) top = Math.min(Math.max(top + dy, bounds.y), bottom - smallest);
  else bottom = Math.max(Math.min(bottom + dy, bounds.y + bounds.h), top + smallest);
  return { x: left, y: top, w: right - left, h: bottom - top };
}

/** Whole pixels, each number rounded on its own. */
export function roundBox({ x, y, w, h }: CropBox): CropBox {
  return { x: Math.round(x), y: Math.round(y), w: Math.round(w), h: Math.round(h) };
}
