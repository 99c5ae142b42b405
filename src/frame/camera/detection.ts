import type { GrayFrame } from './pixels';

/** Fractions of the frame, from its left and top edges whatever the direction of the screen. */
export type FrameBox = { x: number; y: number; w: number; h: number };

export type ReceiptDetection = {
  box: FrameBox;
  /** Share of the frame that the paper covers. */
  area: number;
  /** Share of its bounding box that the paper fills. */
  fill: number;
  /** How much brighter the paper is than the rest, in grey levels. */
  contrast: number;
  /** Mean step between neighbouring pixels of the box: it grows as the print comes into focus. */
  sharpness: number;
};

const MIN_AREA = 0.12;
const MIN_FILL = 0.55;
const MIN_CONTRAST = 45;
const WHOLE_FRAME = 0.98;
const MIN_SIDE = 8;
const EDGE_MARGIN = 0.01;
const BOX_MARGIN = 0.02;
const INNER_MARGIN = 0.08;
const DARK_LEVEL = 0.72;
const MIN_DARK_SHARE = 0.01;
const SIDEWAYS_RATIO = 1.4;

/** Otsu's method: the level that parts the grey values best into a dark and a bright class. */
export function otsuThreshold(values: Uint8Array): number {
  const counts = new Uint32Array(256);
  for (let i = 0; i < values.length; i += 1) counts[values[i]!]! += 1;
  let total = 0;
  for (let level = 0; level < 256; level += 1) total += level * counts[level]!;

  let threshold = 127;
  let best = 0;
  let darkCount = 0;
  let darkSum = 0;
  for (let level = 0; level < 256; level += 1) {
    darkCount += counts[level]!;
    darkSum += level * counts[level]!;
    if (darkCount === 0) continue;
    const brightCount = values.length - darkCount;
    if (brightCount === 0) break;
    const distance = darkSum / darkCount - (total - darkSum) / brightCount;
    const separation = darkCount * brightCount * distance * distance;
    if (separation > best) {
      best = separation;
      threshold = level;
    }
  }
  return threshold;
}

/** The pixels of the largest connected patch of a mask of 0 and 1; of equal ones, the one met first. */
export function largestPatch(mask: Uint8Array, width: number): Int32Array {
  const seen = new Uint8Array(mask.length);
  // Every pixel enters once, so one array holds all patches one after the other, each its own queue.
  const found = new Int32Array(mask.length);
  let end = 0;
  let bestStart = 0;
  let bestEnd = 0;
  const visit = (pixel: number) => {
    if (!mask[pixel] || seen[pixel]) return;
    seen[pixel] = 1;
    found[end] = pixel;
    end += 1;
  };
  for (let seed = 0; seed < mask.length; seed += 1) {
    const start = end;
    visit(seed);
    for (let next = start; next < end; next += 1) {
      const pixel = found[next]!;
      const column = pixel % width;
      if (column > 0) visit(pixel - 1);
      if (column < width - 1) visit(pixel + 1);
      if (pixel >= width) visit(pixel - width);
      if (pixel + width < mask.length) visit(pixel + width);
    }
    if (end - start > bestEnd - bestStart) {
      bestStart = start;
      bestEnd = end;
    }
  }
  return found.subarray(bestStart, bestEnd);
}

/** Finds a sheet of paper on a darker surface: the largest bright patch, if it looks like one. */
export function detectReceipt({ width, height, data }: GrayFrame): ReceiptDetection | null {
  if (width < MIN_SIDE || height < MIN_SIDE || data.length !== width * height) return null;
  const threshold = otsuThreshold(data);
  const patch = largestPatch(
    data.map((value) => (value > threshold ? 1 : 0)),
    width,
  );
  if (patch.length === 0) return null;

  let left = width;
  let right = 0;
  let top = height;
  let bottom = 0;
  let patchSum = 0;
  for (let i = 0; i < patch.length; i += 1) {
    const pixel = patch[i]!;
    const column = pixel % width;
    const row = (pixel - column) / width;
    if (column < left) left = column;
    if (column > right) right = column;
    if (row < top) top = row;
    if (row > bottom) bottom = row;
    patchSum += data[pixel]!;
  }
  let frameSum = 0;
  for (let i = 0; i < data.length; i += 1) frameSum += data[i]!;

  const rest = data.length - patch.length;
  const contrast = rest === 0 ? 0 : patchSum / patch.length - (frameSum - patchSum) / rest;
  const boxWidth = right - left + 1;
  const boxHeight = bottom - top + 1;
  const area = patch.length / data.length;
  const fill = patch.length / (boxWidth * boxHeight);
  const isWholeFrame = boxWidth >= WHOLE_FRAME * width && boxHeight >= WHOLE_FRAME * height;
  if (area < MIN_AREA || fill < MIN_FILL || contrast < MIN_CONTRAST || isWholeFrame) return null;

  let steps = 0;
  for (let row = top; row < bottom; row += 1) {
    for (let at = row * width + left, end = row * width + right; at < end; at += 1) {
      const value = data[at]!;
      steps += Math.abs(value - data[at + 1]!) + Math.abs(value - data[at + width]!);
    }
  }
  const pairs = 2 * (boxWidth - 1) * (boxHeight - 1);
  return {
    box: { x: left / width, y: top / height, w: boxWidth / width, h: boxHeight / height },
    area,
    fill,
    contrast,
    sharpness: pairs === 0 ? 0 : steps / pairs,
  };
}

/** Intersection over union: 1 for the same box, 0 for boxes apart. */
export function overlapOf(a: FrameBox, b: FrameBox): number {
  const w = Math.max(0, Math.min(a.x + a.w, b.x + b.w) - Math.max(a.x, b.x));
  const h = Math.max(0, Math.min(a.y + a.h, b.y + b.h) - Math.max(a.y, b.y));
  const union = a.w * a.h + b.w * b.h - w * h;
  return union > 0 ? (w * h) / union : 0;
}

export function grownBox(box: FrameBox, margin = BOX_MARGIN): FrameBox {
  const x = Math.max(0, box.x - margin);
  const y = Math.max(0, box.y - margin);
  return {
    x,
    y,
    w: Math.min(1, box.x + box.w + margin) - x,
    h: Math.min(1, box.y + box.h + margin) - y,
  };
}

/** How many edges of the frame the box reaches, 0 to 4. */
export function edgesTouched({ x, y, w, h }: FrameBox): number {
  const atStart = [x, y].filter((edge) => edge <= EDGE_MARGIN);
  const atEnd = [x + w, y + h].filter((edge) => edge >= 1 - EDGE_MARGIN);
  return atStart.length + atEnd.length;
}

/** How uneven the counts are: lines of text leave gaps between them. */
function spreadOf(counts: Uint32Array): number {
  const mean = counts.reduce((sum, count) => sum + count, 0) / counts.length;
  if (counts.length < 3 || !(mean > 0)) return 0;
  const variance = counts.reduce((sum, count) => sum + (count - mean) ** 2, 0) / counts.length;
  return variance / mean ** 2;
}

/** Whether the lines of text in the box run across ("level") or from top to bottom; null when there is no telling. */
export function textDirectionOf(
  { width, height, data }: GrayFrame,
  { x, y, w, h }: FrameBox,
): 'level' | 'sideways' | null {
  const left = Math.floor(width * (x + INNER_MARGIN * w));
  const right = Math.ceil(width * (x + (1 - INNER_MARGIN) * w));
  const top = Math.floor(height * (y + INNER_MARGIN * h));
  const bottom = Math.ceil(height * (y + (1 - INNER_MARGIN) * h));
  if (right - left < MIN_SIDE || bottom - top < MIN_SIDE) return null;

  const pixels = (right - left) * (bottom - top);
  let sum = 0;
  for (let row = top; row < bottom; row += 1) {
    for (let column = left; column < right; column += 1) sum += data[row * width + column]!;
  }
  const darkLevel = (DARK_LEVEL * sum) / pixels;
  const rows = new Uint32Array(bottom - top);
  const columns = new Uint32Array(right - left);
  let dark = 0;
  for (let row = top; row < bottom; row += 1) {
    for (let column = left; column < right; column += 1) {
      if (data[row * width + column]! >= darkLevel) continue;
      rows[row - top]! += 1;
      columns[column - left]! += 1;
      dark += 1;
    }
  }
  if (dark < MIN_DARK_SHARE * pixels) return null;
  return spreadOf(columns) >= SIDEWAYS_RATIO * spreadOf(rows) ? 'sideways' : 'level';
}
