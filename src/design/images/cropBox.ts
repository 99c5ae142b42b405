/** A rectangle: left, top, width and height, in pixels of a picture or in points on the screen. */
export type CropBox = { x: number; y: number; w: number; h: number };

/** Moves a box and keeps it inside the bounds; its size never changes. */
export function moveRect(box: CropBox, dx: number, dy: number, bounds: CropBox): CropBox {
  return {
    ...box,
    x: Math.min(Math.max(box.x + dx, bounds.x), bounds.x + bounds.w - box.w),
    y: Math.min(Math.max(box.y + dy, bounds.y), bounds.y + bounds.h - box.h),
  };
}
