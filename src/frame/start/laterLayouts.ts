import { lazy } from 'react';
import { createObservable, useObservable } from '@/core/observable';
import { sessionStore } from '@/core/session';

type Layouts = typeof import('./signedInLayouts');

let layouts: Layouts | undefined;

async function load(): Promise<Layouts> {
  layouts ??= await import('./signedInLayouts');
  return layouts;
}

const settled = createObservable(false);
const settle = () => settled.set(true);

// Whoever starts with a session gets the whole app at once, not one layout after the other.
const unsubscribe = sessionStore.subscribe(({ status }) => {
  unsubscribe();
  if (status === 'signedIn') load().then(settle, settle);
  else settle();
});

/** Whether the navigation may be drawn; without its script a layout says itself what is wrong. */
export const useLayoutsSettled = () => useObservable(settled);

/** React waits for every promise, but not for what answers at once. */
const answerWith = <Answer>(answer: Answer) =>
  // biome-ignore lint/suspicious/noThenProperty: React asks for nothing else
  ({ then: (listener: (answer: Answer) => void) => listener(answer) }) as Promise<Answer>;

const later = <Name extends keyof Layouts>(name: Name) =>
  lazy<Layouts[Name]>(() =>
    layouts ? answerWith({ default: layouts[name] }) : load().then((loaded) => ({ default: loaded[name] })),
  );

export const AppLayout = later('AppLayout');
export const TabsLayout = later('TabsLayout');
