/**
 * Late tries: the phone has stopped waiting for them, but the service may still carry them out. They would then
 * overwrite what was written to the same record meanwhile.
 */
import { sessionEnd } from '../session/session';
import { skipToast } from './failures';

/** How long after its time-out a write may still be carried out. */
export const LATE_MS = 40_000;
const FIRST_LOOK_MS = 1_000;
const LONGEST_PAUSE_MS = 5_000;

/** Names a record from the whole to the part: `['basket', basketId, 'item', itemId]`. */
export type RecordName = readonly unknown[];

export type LateTry = {
  readonly record: RecordName;
  /** Resolves when the try has arrived, can't arrive any more, or its session has ended. */
  readonly over: Promise<void>;
  /** Reads the record once, and ends the try if it has arrived. */
  look: () => Promise<void>;
  /** Nothing waits for the try any more. */
  end: (hasArrived?: boolean) => void;
  /** When the phone found out that it had arrived. */
  arrivedAt?: number;
};

const tries = new Set<LateTry>();

/** Whether two records are the same, or one is a part of the other. */
export const concern = (one: RecordName, other: RecordName): boolean =>
  one.slice(0, other.length).every((part, index) => JSON.stringify(part) === JSON.stringify(other[index]));

export const lateTriesFor = (record: RecordName): LateTry[] =>
  [...tries].filter((late) => concern(late.record, record));

export const isOpen = (late: LateTry | undefined): late is LateTry => !!late && tries.has(late);

/**
 * For a write that has just timed out: reads again and again until it has arrived or expired. If `hasArrived` fails, it
 * isn't known yet.
 */
export function watchLateTry(record: RecordName, hasArrived: () => Promise<boolean>): LateTry {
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
        skipToast(failure);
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
  // The next session may be one of another business, which has other records.
  void sessionEnd().then(() => end());
  return late;
}
