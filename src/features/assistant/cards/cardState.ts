import { createObservable, type Observable } from '@/core/observable';

/**
 * What was done in a card. A list gives the row of a card to others once it is scrolled away, so this stands beside the
 * rows, with what the card shows: all places that draw the same record share it. Read it with `useObservable`.
 */
export function createCardStates<Shown extends object, State>(initialOf: (shown: Shown) => State) {
  const states = new WeakMap<Shown, Observable<State>>();
  return (shown: Shown): Observable<State> => {
    const known = states.get(shown);
    if (known) return known;
    const state = createObservable(initialOf(shown));
    states.set(shown, state);
    return state;
  };
}
