import { preferences } from '@/core/preferences';
import { fatalErrors } from '@/platform/fatalErrors';

export type CrashRecord = {
  /** ISO 8601, UTC. */
  at: string;
  screen: string | null;
  name: string;
  message: string;
  stack: string;
};

const KEY = 'lastCrash';
const MESSAGE_LENGTH = 500;
const STACK_LINES = 8;
/** How long the end of the app may wait for the record. */
const WRITE_MS = 800;

let installed = false;
let currentScreen: string | null = null;

export function setCrashScreen(path: string | null): void {
  currentScreen = path;
}

export function crashEntryOf(thrown: unknown, moment: Date, screen: string | null): CrashRecord {
  const { name, message, stack } = thrown instanceof Error ? thrown : new Error(String(thrown));
  return {
    at: moment.toISOString(),
    screen,
    name,
    message: message.slice(0, MESSAGE_LENGTH),
    stack: (stack ?? '').split('\n').slice(0, STACK_LINES).join('\n'),
  };
}

/** From now on a fatal error is written down before the app dies of it. */
export function installCrashLog(): void {
  const previous = fatalErrors.currentHandler();
  if (installed || !previous) return;
  installed = true;
  fatalErrors.replaceHandler((error, isFatal) => {
    if (!isFatal) {
      previous(error, isFatal);
      return;
    }
    let isPassedOn = false;
    const passOn = () => {
      if (isPassedOn) return;
      isPassedOn = true;
      previous(error, isFatal);
    };
    setTimeout(passOn, WRITE_MS);
    preferences.set(KEY, JSON.stringify(crashEntryOf(error, new Date(), currentScreen))).then(passOn, passOn);
  });
}

/** Gives the stored crash, once. */
export async function takeLastCrash(): Promise<CrashRecord | null> {
  const text = await preferences.get(KEY);
  if (text === null) return null;
  await preferences.set(KEY, null);
  try {
    return JSON.parse(text) as CrashRecord | null;
  } catch {
    return null;
  }
}
