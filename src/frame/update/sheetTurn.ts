import { useEffect, useState } from 'react';
import { createObservable, useObservable } from '@/core/observable';

const holder = createObservable<object | null>(null);

/** Sheets that come by themselves show one after another. Tells one that wants to show whether it is its turn. */
export function useSheetTurn(wantsToShow: boolean): boolean {
  const [self] = useState(() => ({}));
  const current = useObservable(holder);

  useEffect(() => {
    if (wantsToShow && !current && !holder.get()) holder.set(self);
  }, [wantsToShow, current, self]);

  useEffect(() => {
    if (!wantsToShow) return;
    return () => {
      if (holder.get() === self) holder.set(null);
    };
  }, [wantsToShow, self]);

  return wantsToShow && current === self;
}
