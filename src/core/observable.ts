import { useSyncExternalStore } from 'react';

export type Observable<T> = {
  get(): T;
  set(value: T): void;
  subscribe(listener: (value: T) => void): () => void;
};

/** A value that many read and follow. Subscribers are told in the order in which they came. */
export function createObservable<T>(initial: T): Observable<T> {
  let current = initial;
  const listeners = new Set<{ notify: (value: T) => void }>();
  return {
    get: () => current,
    set(value) {
      current = value;
      for (const listener of [...listeners]) listener.notify(value);
    },
    subscribe(notify) {
      const listener = { notify };
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}

export function useObservable<T>(observable: Pick<Observable<T>, 'get' | 'subscribe'>): T {
  return useSyncExternalStore(observable.subscribe, observable.get, observable.get);
}

/** Calls `listener` when any of the sources changes. Returns the function that unsubscribes from all of them. */
export function subscribeAll(
  sources: readonly Pick<Observable<unknown>, 'subscribe'>[],
  listener: () => void,
): () => void {
  const ends = sources.map((source) => source.subscribe(listener));
  return () => {
    for (const end of ends) end();
  };
}
