import { edgesTouched, type FrameBox, overlapOf, type ReceiptDetection } from './detection';

/** When the camera takes the photo by itself, and what it tells the user until then. */
export type CaptureHint = 'searching' | 'closer' | 'farther' | 'hold' | 'ready';

export type CaptureState = {
  box: FrameBox | null;
  /** Frames in a row in which the receipt stayed where it was. */
  steady: number;
  hint: CaptureHint;
  /** The greatest sharpness since it lies still. */
  sharpest: number;
  /** The last sharpness values of that time, oldest first. */
  recent: readonly number[];
};

export const INITIAL_CAPTURE: CaptureState = {
  box: null,
  steady: 0,
  hint: 'searching',
  sharpest: 0,
  recent: [],
};

const MIN_CAPTURE_AREA = 0.3;
const STEADY_OVERLAP = 0.85;
const STEADY_FRAMES = 4;
const SHARP_SHARE = 0.85;
const SETTLED_SPREAD = 1.15;

export const CAPTURE_HINT_TEXT = {
  searching: 'رسید را روی زمینهٔ تیره بگذارید تا کامل در کادر دیده شود.',
  closer: 'کمی نزدیک‌تر بگیرید.',
  farther: 'کمی دورتر بگیرید تا همهٔ رسید در کادر باشد.',
  hold: 'رسید پیدا شد؛ گوشی را ثابت نگه دارید…',
  ready: 'در حال گرفتن عکس…',
} as const satisfies Record<CaptureHint, string>;

export const FOCUSING_TEXT = 'در حال فوکوس روی رسید…';

const RECEIPT = 'رسید';

/** The camera's texts speak of a receipt: for another paper its name stands there. */
export const textOf = (text: string, paper: string = RECEIPT): string => text.replaceAll(RECEIPT, paper);

/** The lens has stopped hunting: the last values lie close together. */
export function focusSettled(sharpness: readonly number[]): boolean {
  if (sharpness.length < STEADY_FRAMES) return false;
  const least = Math.min(...sharpness);
  return least > 0 && Math.max(...sharpness) / least <= SETTLED_SPREAD;
}

export function nextCapture(state: CaptureState, detection: ReceiptDetection | null): CaptureState {
  if (!detection) return INITIAL_CAPTURE;
  const { box, area, sharpness } = detection;
  if (edgesTouched(box) >= 3) return { ...INITIAL_CAPTURE, box, hint: 'farther' };
  if (area < MIN_CAPTURE_AREA) return { ...INITIAL_CAPTURE, box, hint: 'closer' };

  const stayed = state.box !== null && overlapOf(state.box, box) >= STEADY_OVERLAP;
  const run = stayed ? state : INITIAL_CAPTURE;
  const steady = run.steady + 1;
  const sharpest = Math.max(run.sharpest, sharpness);
  const recent = [...run.recent, sharpness].slice(-STEADY_FRAMES);
  const isReady = steady >= STEADY_FRAMES && sharpness >= SHARP_SHARE * sharpest && focusSettled(recent);
  return { box, steady, hint: isReady ? 'ready' : 'hold', sharpest, recent };
}
