/*
 * Follows a camera picture on its way to a photo that is taken by itself, with small made-up
 * inputs whose results can be worked out by hand. Raw bytes become grey levels, the detector
 * measures the bright patch in them, and the capture step folds those measurements, frame after
 * frame, into a state with a hint. Painted rectangles feed the detector and the text direction, a
 * mocked image feeds the pixel reader, and the capture tests pass in finished measurements without
 * any picture.
 */
import type { CameraImage, PixelFormat } from '@/platform/documentCamera.types';
import { type CaptureState, focusSettled, INITIAL_CAPTURE, nextCapture } from './capture';
import {
  detectReceipt,
  type FrameBox,
  grownBox,
  largestPatch,
  otsuThreshold,
  overlapOf,
  type ReceiptDetection,
  textDirectionOf,
} from './detection';
import { type GrayFrame, grayOfImage, grayscalePixels } from './pixels';

type Rect = { x: number; y: number; w: number; h: number };

/** A frame of one level, with rectangles painted over it. */
function frame(
  width: number,
  height: number,
  level: number,
  ...rects: (Rect & { level: number })[]
): GrayFrame {
  const data = new Uint8Array(width * height).fill(level);
  // Later rectangles cover earlier ones, so a dark spot is listed after its sheet. The inner
  // `level` is the rectangle's own and hides the parameter.
  for (const { x, y, w, h, level } of rects) {
    for (let row = y; row < y + h; row += 1) data.fill(level, row * width + x, row * width + x + w);
  }
  return { width, height, data };
}

describe('finding the receipt', () => {
  // 60 by 80 is 4800 of 34080 pixels, a share of 0.141 and just over the least area of 0.12. With
  // the height cut to 60 it is 0.106, which is refused below.
  const PAPER = { x: 50, y: 60, w: 60, h: 80, level: 255 };

  it('measures a white sheet on black', () => {
    const found = detectReceipt(frame(160, 213, 0, PAPER));
    expect(found).toEqual({
      box: { x: 50 / 160, y: 60 / 213, w: 0.375, h: 80 / 213 },
      area: 4800 / (160 * 213),
      fill: 1,
      contrast: 255,
      sharpness: 0,
    });
  });

  it('measures sharpness in the whole box, over steps to the right and below', () => {
    // One dark pixel inside the paper: two steps into it, two out of it.
    const found = detectReceipt(
      frame(20, 20, 0, { x: 5, y: 5, w: 10, h: 10, level: 200 }, { x: 8, y: 8, w: 1, h: 1, level: 0 }),
    );
    // The last row and column start no step, so a 10 by 10 box has 9 × 9 starting pixels with two
    // steps each, 162 in all. Four of them meet the dark pixel and differ by 200, which gives
    // about 4.94.
    expect(found?.sharpness).toBeCloseTo((4 * 200) / (2 * 9 * 9));
    expect(found?.fill).toBe(0.99);
  });

  // Each frame should fail for one reason. A plain frame keeps the threshold 127: at 100 no pixel
  // is bright, at 200 there is no rest to contrast with. A level of 144 on 100 is a contrast of
  // 44, one short of 45. The cross has area enough, but fills only 2475 of the 8100 pixels of its
  // box.
  it.each([
    ['a plain dark frame', frame(160, 213, 100)],
    ['a plain bright frame', frame(160, 213, 200)],
    ['a frame too narrow', frame(7, 200, 0, { x: 1, y: 20, w: 5, h: 100, level: 255 })],
    ['a frame of another length', { ...frame(160, 213, 0, PAPER), height: 212 }],
    ['too little contrast', frame(160, 213, 100, { ...PAPER, level: 144 })],
    ['too small a sheet', frame(160, 213, 0, { ...PAPER, h: 60 })],
    ['a sheet over the whole frame', frame(160, 213, 0, { x: 1, y: 1, w: 158, h: 211, level: 255 })],
    [
      'a bright cross',
      frame(99, 99, 0, { x: 5, y: 40, w: 90, h: 15, level: 255 }, { x: 40, y: 5, w: 15, h: 90, level: 255 }),
    ],
  ])('refuses %s', (_name, given) => expect(detectReceipt(given)).toBeNull());

  it('takes the first of two equal sheets, and does not join patches over the edge of a row', () => {
    const sheet = { y: 10, w: 30, h: 60, level: 255 };
    expect(detectReceipt(frame(100, 100, 0, { x: 5, ...sheet }, { x: 60, ...sheet }))?.box.x).toBe(0.05);
    // In rows of three, pixels 2 and 3 are neighbours in the array but lie at opposite ends of two
    // rows. Joined, they would be the largest patch; apart, all patches have one pixel and the
    // first wins.
    const mask = new Uint8Array([0, 0, 1, 1, 0, 0, 0, 1, 0]);
    expect([...largestPatch(mask, 3)]).toEqual([2]);
    expect([...largestPatch(new Uint8Array(9), 3)]).toEqual([]);
  });

  it('parts the levels at the lowest best threshold', () => {
    // Any threshold from 10 to 199 parts these values equally well, and only a strictly better one
    // replaces the first. With a single level one class is always empty, so the starting value 127
    // stays.
    expect(otsuThreshold(new Uint8Array([10, 10, 200, 200]))).toBe(10);
    expect(otsuThreshold(new Uint8Array([100, 100]))).toBe(127);
  });
});

describe('the pixels of a camera picture', () => {
  const LAYOUT: Record<string, string> = {
    RGBA: 'rgb_',
    BGRX: 'bgr_',
    XRGB: '_rgb',
    ABGR: '_bgr',
    RGB: 'rgb',
    BGR: 'bgr',
  };
  const COLOURS = [
    { r: 255, g: 0, b: 0 },
    { r: 0, g: 255, b: 0 },
    { r: 0, g: 0, b: 255 },
    { r: 255, g: 255, b: 255 },
  ];

  /** Two pixels wide and high, with padding after each row. */
  function picture(pixelFormat: PixelFormat, padding = 3) {
    // Each letter is one byte of a pixel. The filler byte becomes 77 and the row padding 99, so a
    // reader that takes either for a colour gets wrong grey levels.
    const order = LAYOUT[pixelFormat] ?? 'rgb_';
    const bytes = [0, 2].flatMap((first) => [
      ...COLOURS.slice(first, first + 2).flatMap((colour) =>
        [...order].map((channel) => colour[channel as 'r'] ?? 77),
      ),
      ...Array<number>(padding).fill(99),
    ]);
    // No row length is given, only the buffer: for RGBA its 22 bytes over 2 rows make 11 a row, 8
    // of pixels and 3 of padding.
    const raw = { buffer: new Uint8Array(bytes).buffer, width: 2, height: 2, pixelFormat };
    const copy = { dispose: jest.fn(), toRawPixelDataAsync: async () => raw };
    const image = { width: 1500, height: 2000, resizeAsync: jest.fn(async () => copy) };
    return { raw, copy, image: image as unknown as CameraImage };
  }

  it.each(Object.keys(LAYOUT) as PixelFormat[])('reads %s with padded rows', async (format) => {
    const { image, copy } = picture(format);
    const gray = await grayOfImage(image);
    expect([...gray.data]).toEqual([76, 150, 29, 255]);
    expect(image.resizeAsync).toHaveBeenCalledWith(160, 213);
    expect(copy.dispose).toHaveBeenCalled();
  });

  it('lets go of the copy when the format is unknown', async () => {
    const { image, copy } = picture('unknown');
    await expect(grayOfImage(image)).rejects.toThrow('grayOfImage: unknown pixel format unknown');
    expect(copy.dispose).toHaveBeenCalled();
  });

  // The source is 1 2 3 over 4 5 6. One clockwise turn brings the left column to the top, read
  // from below: 4 1, then 5 2, then 6 3. A negative count turns the other way.
  it.each([
    [0, 3, 2, [1, 2, 3, 4, 5, 6]],
    [1, 2, 3, [4, 1, 5, 2, 6, 3]],
    [2, 3, 2, [6, 5, 4, 3, 2, 1]],
    [-1, 2, 3, [3, 6, 2, 5, 1, 4]],
  ])('makes a picture grey and turns it by %i', async (turns, width, height, levels) => {
    const buffer = new Uint8Array([1, 2, 3, 4, 5, 6].flatMap((level) => [level, level, level, 255])).buffer;
    const gray = await grayscalePixels({ buffer, width: 3, height: 2, pixelFormat: 'RGBA' }, turns);
    expect(gray).toMatchObject({ width, height, pixelFormat: 'RGBA' });
    expect([...new Uint8Array(gray.buffer)]).toEqual(levels.flatMap((level) => [level, level, level, 255]));
  });
});

describe('taking the photo by itself', () => {
  const BOX: FrameBox = { x: 0.2, y: 0.2, w: 0.6, h: 0.6 };
  const seen = (sharpness: number, change: Partial<ReceiptDetection> = {}): ReceiptDetection => ({
    box: BOX,
    area: 0.36,
    fill: 1,
    contrast: 100,
    sharpness,
    ...change,
  });
  const stateAfter = (...frames: (ReceiptDetection | null)[]) =>
    frames.reduce<CaptureState>(nextCapture, INITIAL_CAPTURE);
  const afterSharpness = (...values: number[]) => stateAfter(...values.map((value) => seen(value)));

  // Ready needs four steady frames whose greatest and least sharpness differ by a factor of at
  // most 1.15, here 11 / 10. In the fourth case the last four agree, but 15 is below 0.85 × 20 =
  // 17. Zeros never count as settled.
  it.each([
    ['ready', [10, 11, 10.5, 10.8]],
    ['hold', [10, 11, 10.5]],
    ['hold', [10, 12, 10, 10]],
    // Settled, but less sharp than it has been.
    ['hold', [20, 15, 15, 15, 15]],
    ['hold', [0, 0, 0, 0, 0]],
  ])('says %s after the sharpness %j', (hint, values) => {
    expect(afterSharpness(...values).hint).toBe(hint);
  });

  it('asks for another distance; the edges count before the size', () => {
    // The box reaches the left, top and right edges. Its area of 0.2 alone would give "closer", so
    // the order of the two checks decides.
    const touching = seen(10, { box: { x: 0, y: 0, w: 1, h: 0.2 }, area: 0.2 });
    expect(stateAfter(touching).hint).toBe('farther');
    const small = stateAfter(seen(10), seen(10), seen(10, { area: 0.29 }));
    expect(small).toMatchObject({ hint: 'closer', steady: 0, recent: [] });
    expect(nextCapture(small, seen(10))).toMatchObject({ hint: 'hold', steady: 1 });
  });

  it('starts again when the receipt moves or is lost', () => {
    // A shift of 0.1 leaves an overlap of 0.30 / 0.42 = 0.71, under the 0.85 that counts as lying
    // still. The old sharpness of 30 must go too, or the new run could not reach its share of it.
    const moved = seen(10, { box: { ...BOX, x: 0.3 } });
    expect(stateAfter(seen(30), seen(30), seen(30), moved)).toMatchObject({
      steady: 1,
      sharpest: 10,
      recent: [10],
    });
    expect(stateAfter(seen(10), null)).toBe(INITIAL_CAPTURE);
  });

  it('compares and grows boxes', () => {
    expect(overlapOf(BOX, BOX)).toBeCloseTo(1);
    expect(overlapOf(BOX, { x: 0.9, y: 0.9, w: 0.1, h: 0.1 })).toBe(0);
    // Two boxes without area have a union of 0; the answer is 0 rather than NaN.
    expect(overlapOf({ ...BOX, w: 0 }, { ...BOX, w: 0 })).toBe(0);
    const grown = grownBox({ x: 0.01, y: 0.5, w: 0.5, h: 0.49 });
    expect([grown.x, grown.x + grown.w, grown.y, grown.y + grown.h]).toEqual([0, 0.53, 0.48, 1]);
    expect(focusSettled([10, 11, 10])).toBe(false);
  });
});

describe('the direction of the text', () => {
  const WHOLE = { x: 0, y: 0, w: 1, h: 1 };
  const lines = Array.from({ length: 12 }, (_, line) => ({ x: 10, y: 5 + line * 8, w: 80, h: 3, level: 20 }));
  // The same lines with their axes swapped, so only the direction differs between the first two
  // cases. In the last case the box is so narrow that 6 columns remain inside its margins, fewer
  // than the 8 needed.
  const turned = lines.map(({ x, y, w, h, level }) => ({ x: y, y: x, w: h, h: w, level }));

  it.each([
    ['level', frame(100, 100, 230, ...lines), WHOLE],
    ['sideways', frame(100, 100, 230, ...turned), WHOLE],
    [null, frame(100, 100, 230), WHOLE],
    [null, frame(160, 160, 230, ...lines), { x: 0.1, y: 0.1, w: 0.04, h: 0.8 }],
  ])('is %s', (direction, given, box) => expect(textDirectionOf(given, box)).toBe(direction));
});
