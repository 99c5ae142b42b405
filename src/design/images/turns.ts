import type { CropBox } from './cropBox';

/**
 * The geometry of quarter turns. A count of turns grows by one for each clockwise quarter turn and may be
 * negative or above 3.
 */
export type PictureSize = { width: number; height: number };

/** How to draw a turned picture: a surface of this size, its origin shifted, then turned clockwise. */
type TurnTransform = PictureSize & { dx: number; dy: number; degrees: number };

export type TurnDirection = 1 | -1;

export function turnsOf(steps: number): number {
  return ((steps % 4) + 4) % 4;
}

export function degreesOf(steps: number): number {
  return turnsOf(steps) * 90;
}

export function turnedSize({ width, height }: PictureSize, steps: number): PictureSize {
  return turnsOf(steps) % 2 ? { width: height, height: width } : { width, height };
}

/** The box of a picture of that size after one more quarter turn, clockwise for 1. */
export function turnBox({ x, y, w, h }: CropBox, size: PictureSize, direction: TurnDirection): CropBox {
  return direction === 1
    ? { x: size.height - (y + h), y: x, w: h, h: w }
    : { x: y, y: size.width - (x + w), w: h, h: w };
}

/** The box of an unturned picture, carried onto the turned one. Size and box may be in any one unit. */
export function boxOnTurned(box: CropBox, size: PictureSize, steps: number): CropBox {
  let turned = box;
  for (let done = 0; done < turnsOf(steps); done += 1) {
    turned = turnBox(turned, turnedSize(size, done), 1);
  }
  return turned;
}

export function turnTransform(size: PictureSize, steps: number): TurnTransform {
  const { width, height } = size;
  const degrees = degreesOf(steps);
  const origins: Record<number, [dx: number, dy: number]> = {
    0: [0, 0],
    90: [height, 0],
    180: [width, height],
    270: [0, width],
  };
  const [dx, dy] = origins[degrees] ?? [0, 0];
  return { ...turnedSize(size, steps), dx, dy, degrees };
}
