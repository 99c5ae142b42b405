import { useEffect, useState } from 'react';
import { createObservable, useObservable } from '@/core/observable';
import { preferences } from '@/core/preferences';
import { type ShopId, useShopId } from '@/core/queries';
import { type PickLine, parsePicked, type TickedIds } from './rules';
import { storeTicks } from './storedTicks';

function createTicks(shop: ShopId, key: string) {
  const ticked = createObservable<TickedIds>(new Set());
  let isRestored = false;
  return {
    ticked,
    toggle(id: string) {
      const next = new Set(ticked.get());
      if (!next.delete(id)) next.add(id);
      ticked.set(next);
      // Before the stored ones are known this would overwrite them.
      if (isRestored) void storeTicks(shop, key, next);
    },
    async restore(lines: readonly PickLine[]) {
      if (isRestored) return;
      const stored = parsePicked(await preferences.get(key), lines);
      if (isRestored) return;
      isRestored = true;
      const early = ticked.get();
      ticked.set(new Set([...stored, ...early]));
      if (early.size) void storeTicks(shop, key, ticked.get());
    },
  };
}

/** The ticks of a picking screen. They outlive it, and a restart. `lines` once they are known. */
export function useTicks(key: string, lines: readonly PickLine[] | undefined) {
  const shop = useShopId();
  const [ticks] = useState(() => createTicks(shop, key));
  useEffect(() => {
    if (lines) void ticks.restore(lines);
  }, [ticks, lines]);
  return { ticked: useObservable(ticks.ticked), toggle: ticks.toggle };
}
