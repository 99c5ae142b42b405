/**
 * Writes that the phone has given up and that may still be carried out: whatever is written to the same record meanwhile
 * would be replaced by them.
 */
import { sessionEnd } from '../session/session';
import { markShown } from './failures';

/** So long after its time-out a write may still be carried out. */
export const LATE_MS = 40_000;
const FIRST_LOOK_MS = 1_000;
const LONGEST_PAUSE_MS = 5_000;

/** From the whole to the part: `['basket', basketId, 'item', itemId]`. */
export type RecordName = readonly unknown[];

export type LateTry = {
  readonly record: RecordName;
  /** Resolves when it has arrived, or can't arrive any more, or its session is over. */
  readonly over: Promise<void>;
  /** Looks whether it has arrived. */
  look: () => Promise<void>;
  end: (hasArrived?: boolean) => void;
  /** When it was seen to have arrived. */
  arrivedAt?: number;
};

const tries = new Set<LateTry>();

/** One is a part of the other, or they are the same. */
export const concern = (one: RecordName, other: RecordName): boolean =>
  one.slice(0, other.length).every((part, index) => JSON.stringify(part) === JSON.stringify(other[index]));

export const lateTriesFor = (record: RecordName): LateTry[] =>
  [...tries].filter((late) => concern(late.record, record));

export const isOpen = (late: LateTry | undefined): late is LateTry => !!late && tries.has(late);

/** Looks again and again for a write that has just timed out. `hasArrived` may fail: then it isn't known yet. */
export function awaitLate(record: RecordName, hasArrived: () => Promise<boolean>): LateTry {
  let finish = () => {};
  const over = new Promise<void>((resolve) => {
    finish = resolve;
  });
  let timer: ReturnType<typeof setTimeout>;
  const end = (isThere = false) => {
    if (isThere) late.arrivedAt ??= Date.now();
    tries.delete(late);
    clearTimeout(timer);
    clearTimeout(last);
    finish();
  };
  const late: LateTry = {
    record,
    over,
    end,
    async look() {
      const isThere = await hasArrived().catch((failure) => {
        markShown(failure);
        return false;
      });
      if (isThere) end(true);
    },
  };
  const lookIn = (pause: number) => {
    timer = setTimeout(async () => {
      await late.look();
      if (tries.has(late)) lookIn(Math.min(2 * pause, LONGEST_PAUSE_MS));
    }, pause);
  };
  const last = setTimeout(() => end(), LATE_MS);
  tries.add(late);
  lookIn(FIRST_LOOK_MS);
  // Another business has records of its own.
  void sessionEnd().then(() => end());
  return late;
}
