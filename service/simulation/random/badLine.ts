import { AsyncLocalStorage } from 'node:async_hooks';
import { ApiError } from '@/core/http/envelope';
import type { Network } from '../world';
import { atOnce, inTime } from './time';

type Fate = {
  delay?: number;
  isLost?: boolean;
  isAnswerLost?: boolean;
  /** The network goes with it. */
  isLast?: boolean;
  status?: 400 | 503 | 504;
};

/** What befalls a request that writes. */
export const FATES: Readonly<Record<string, Fate>> = {
  'is slow': { delay: 3_000 },
  'is late by 5 s': { delay: 25_000 },
  'is late by 35 s': { delay: 55_000 },
  'never arrives, and times out': { delay: Number.POSITIVE_INFINITY },
  'never gets past the gateway': { delay: Number.POSITIVE_INFINITY, status: 504 },
  'arrives, and its answer is lost': { isAnswerLost: true },
  'arrives, and the network goes': { isAnswerLost: true, isLast: true },
  'is lost with the network': { isLost: true, isLast: true },
  'is lost': { isLost: true },
  'is refused': { status: 400 },
  'meets a busy service': { status: 503 },
};
export const READING_FATES = [
  'is slow',
  'is lost',
  'never arrives, and times out',
  'never gets past the gateway',
  'is refused',
] as const;
/** How long the phone waits for an answer. */
const GIVES_UP_MS = 20_000;

const cut = () => new ApiError('network', 'قطع');
/** What a gateway says that has waited in vain: nothing was refused. */
export const GATEWAY_TEXT = 'مشکلی پیش آمد!';
const tooLate = ({ status }: Fate) =>
  status ? new ApiError('server', GATEWAY_TEXT, { status }) : new ApiError('timeout', 'دیر');
const refused = (status: number) =>
  new ApiError(status === 503 ? 'unavailable' : 'business', 'پذیرفته نشد', { status });

/** `send`: a request leaves the phone; gives what happens when it arrives. */
export function createBadLine(send: <Reply>(act: () => Reply | Promise<Reply>) => () => Promise<Reply>) {
  let isConnected = true;
  let next: Fate = {};
  let nextReading: Fate = {};
  let readAt = 0;
  const goodLine = new AsyncLocalStorage<boolean>();

  const network: Network = {
    // What is read is as it stands when the answer leaves the service: nothing is decided from anything older.
    async read(ask) {
      if (goodLine.getStore()) return atOnce(ask);
      const fate = nextReading;
      const { delay = 0, isLost, status } = fate;
      nextReading = {};
      // Those that go out together come back together.
      readAt = Math.max(readAt, Date.now() + Math.min(delay, GIVES_UP_MS));
      if (readAt > Date.now()) await inTime(readAt - Date.now());
      if (delay > GIVES_UP_MS) throw tooLate(fate);
      if (isLost || !isConnected) throw cut();
      if (status) throw refused(status);
      return atOnce(ask);
    },
    async write(act) {
      if (goodLine.getStore()) return atOnce(act);
      const fate = next;
      const { delay = 0, isLost, isAnswerLost, isLast, status } = fate;
      next = {};
      if (isLost && isLast) isConnected = false;
      if (isLost || !isConnected) throw cut();
      if (status && !delay) throw refused(status);
      const arrive = send(act);
      if (delay > GIVES_UP_MS) {
        if (delay < Number.POSITIVE_INFINITY) setTimeout(arrive, delay);
        await inTime(GIVES_UP_MS);
        throw tooLate(fate);
      }
      if (delay) await inTime(delay);
      const reply = await arrive();
      if (isLast) isConnected = false;
      if (isAnswerLost || !isConnected) throw cut();
      return reply;
    },
  };

  return {
    network,
    /** For a colleague, the check itself, and whoever lays things out. */
    onGoodLine: <Result>(task: () => Result | Promise<Result>): Promise<Result> =>
      goodLine.run(true, async () => task()),
    isConnected: () => isConnected,
    connect(isOn: boolean) {
      isConnected = isOn;
    },
    befall(fate: string) {
      next = FATES[fate] ?? {};
    },
    befallReading(fate: string) {
      nextReading = FATES[fate] ?? {};
    },
    mend() {
      [next, nextReading, isConnected] = [{}, {}, true];
    },
  };
}
