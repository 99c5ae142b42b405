import { createObservable, useObservable } from '@/core/observable';
import { preferences } from '@/core/preferences';

type Stored<T> = { value: T; loaded: boolean };

type StoredChoiceOptions<T> = {
  key: string;
  /** What a stored text means; null stands for nothing stored. */
  parse: (text: string | null) => T;
  /** The text to store; null removes the preference. */
  format: (value: T) => string | null;
};

/** A choice of the installation that all its users share. It is read once, when the first of them appears. */
export function createStoredChoice<T>({ key, parse, format }: StoredChoiceOptions<T>) {
  const state = createObservable<Stored<T>>({ value: parse(null), loaded: false });
  let reading: Promise<void> | undefined;

  async function readStored() {
    const value = parse(await preferences.get(key));
    // A choice made meanwhile is newer than the stored one.
    if (!state.get().loaded) state.set({ value, loaded: true });
  }

  function read(): Promise<void> {
    reading ??= readStored();
    return reading;
  }

  const readWhenFollowed = {
    get: state.get,
    subscribe(listener: (stored: Stored<T>) => void) {
      read();
      return state.subscribe(listener);
    },
  };

  return {
    useChoice: () => useObservable(readWhenFollowed),
    /** The choice as soon as it is known, for whoever doesn't draw it. */
    async current(): Promise<T> {
      await read();
      return state.get().value;
    },
    async choose(value: T): Promise<void> {
      state.set({ value, loaded: true });
      await preferences.set(key, format(value));
    },
  };
}
