/*
 * Checks the quarter-turn and crop geometry against numbers that can be worked out by hand. The
 * turn tests share one photo and one box, and the crop tests put the same photo into an area of
 * 360 by 600 points.
 */
import { moveRect } from './cropBox';
import { fitPicture, resizeRect, startingBox, toPixels, toScreen } from './cropGeometry';
import { boxOnTurned, degreesOf, turnBox, turnsOf, turnTransform } from './turns';

const PHOTO = { width: 4000, height: 3000 };
const BOX = { x: 100, y: 200, w: 1000, h: 500 };
/**
 * One clockwise turn: x is 3000 - (200 + 500) = 2300, and y is the old x.
 */
const RIGHT = { x: 2300, y: 100, w: 500, h: 1000 };
/**
 * One turn the other way: y is 4000 - (100 + 1000) = 2900, and x is the old y.
 */
const LEFT = { x: 200, y: 2900, w: 500, h: 1000 };

test('a count of turns may be negative or above three', () => {
  // The remainder of a negative number is negative in JavaScript: -1 % 4 is -1, and adding 4 gives
  // 3.
  expect([-4, -1, 0, 4, 7].map(turnsOf)).toEqual([0, 3, 0, 0, 3]);
  expect(degreesOf(-1)).toBe(270);
});

test('a box follows the picture', () => {
  expect(turnBox(BOX, PHOTO, 1)).toEqual(RIGHT);
  expect(turnBox(BOX, PHOTO, -1)).toEqual(LEFT);
  // Here -1 runs as three clockwise turns and must still end at `LEFT`.
  expect([0, 1, -1, 4].map((steps) => boxOnTurned(BOX, PHOTO, steps))).toEqual([BOX, RIGHT, LEFT, BOX]);
});

test.each([
  [0, { width: 4000, height: 3000, dx: 0, dy: 0, degrees: 0 }],
  [1, { width: 3000, height: 4000, dx: 3000, dy: 0, degrees: 90 }],
  [2, { width: 4000, height: 3000, dx: 4000, dy: 3000, degrees: 180 }],
  [-1, { width: 3000, height: 4000, dx: 0, dy: 4000, degrees: 270 }],
])('the drawing transform of %i turns', (steps, transform) => {
  expect(turnTransform(PHOTO, steps)).toEqual(transform);
});

describe('the crop frame', () => {
  const fit = fitPicture(PHOTO, { width: 360, height: 600 })!;
  // The scale is 360 / 4000 = 0.09, so this box is 324 by 243 points and begins at x 18, y 178.5.
  const rect = toScreen(startingBox(PHOTO, 0.05), fit);

  test('the picture touches the area on one axis, once its size is known', () => {
    expect(fit.bounds).toEqual({ x: 0, y: 165, w: 360, h: 270 });
    expect(fitPicture(PHOTO, { width: 0, height: 0 })).toBeNull();
    // Dividing by zero gives an infinite scale, which is refused just as a scale of 0 is.
    expect(fitPicture({ width: 0, height: 0 }, { width: 360, height: 600 })).toBeNull();
  });

  test('a moved box stops at the edge and keeps its size', () => {
    expect(moveRect(rect, -900, 900, fit.bounds)).toEqual({ ...rect, x: 0, y: 435 - rect.h });
  });

  test('a corner stops at the edge of the picture and at the smallest side', () => {
    const outwards = toPixels(resizeRect(rect, 'tl', -900, -900, fit, 40), fit);
    expect(outwards).toMatchObject({ x: 0, y: 0 });
    // The smallest side of 40 pixels is 3.6 points here. The top left corner stays at pixel 200.
    const inwards = toPixels(resizeRect(rect, 'br', -900, -900, fit, 40), fit);
    expect(inwards.x).toBeCloseTo(200);
    expect(inwards.w).toBeCloseTo(40);
    expect(inwards.h).toBeCloseTo(40);
  });
});
