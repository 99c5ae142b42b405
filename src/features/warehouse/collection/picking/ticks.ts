import { useEffect, useState } from 'react';
import { createObservable, useObservable } from '@/core/observable';
import { preferences } from '@/core/preferences';
import { type ShopId, useShopId } from '@/core/queries';
import { isPickedAs, type PickedQuantities, type PickLine, parsePicked } from './rules';
import { type PickedLines, readPickedLines, storeTicks, ticksInUse } from './storedTicks';

/** A line, and what it is made up of. */
export type PickedLine = PickLine & { parts: PickedQuantities };

/** Ticks that earlier versions have stored don't tell what was gathered. */
function isStillPicked(picked: PickedQuantities | undefined, { parts }: PickedLine): boolean {
  if (!picked) return false;
  if (!Object.keys(picked).length) return true;
  // It may have been gathered for others besides, who have moved on since.
  return Object.entries(parts).every(([id, { asked, qty, round }]) =>
    isPickedAs(picked[id], { assignmentQty: asked, qty }, round),
  );
}

function createTicks(shop: ShopId, key: string) {
  const picked = createObservable<PickedLines>({});
  let lines: readonly PickedLine[] = [];
  let isRestored = false;

  const set = (next: PickedLines) => {
    picked.set(next);
    // Before the stored ones are known this would overwrite them.
    if (isRestored) void storeTicks(shop, key, Object.keys(next), next);
  };
  const isTicked = (line: PickedLine) => isStillPicked(picked.get()[line.requisitionDetailId], line);

  return {
    picked,
    /** What was gathered for the lines that are there. */
    gathered: (): PickedQuantities =>
      Object.assign(
        {},
        ...lines.map((line) => {
          const parts = picked.get()[line.requisitionDetailId];
          return parts && !Object.keys(parts).length ? line.parts : parts;
        }),
      ),
    toggle(id: string) {
      const line = lines.find(({ requisitionDetailId }) => requisitionDetailId === id);
      if (!line) return;
      const { [id]: _, ...others } = picked.get();
      set(isTicked(line) ? others : { ...others, [id]: line.parts });
    },
    /** Whoever has gathered the goods corrects their number: the tick stays. */
    correct(partId: string, qty: number) {
      const entry = Object.entries(picked.get()).find(([, parts]) => parts[partId]);
      const part = entry?.[1][partId];
      if (!entry || !part) return;
      const [id, parts] = entry;
      set({ ...picked.get(), [id]: { ...parts, [partId]: { ...part, qty } } });
    },
    async show(known: readonly PickedLine[]) {
      lines = known;
      if (isRestored) return;
      const [text, stored] = [await preferences.get(key), await readPickedLines(shop, key)];
      if (isRestored) return;
      isRestored = true;
      const early = picked.get();
      const restored = [...parsePicked(text, known)].map((id) => [id, stored[id] ?? {}]);
      const all = { ...Object.fromEntries(restored), ...early };
      if (Object.keys(early).length) set(all);
      else picked.set(all);
    },
  };
}

/** The ticks of a picking screen. They outlive it, and a restart. `lines` once they are known. */
export function useTicks(key: string, lines: readonly PickedLine[] | undefined) {
  const shop = useShopId();
  const [ticks] = useState(() => ticksInUse(shop, key, () => createTicks(shop, key)));
  useEffect(() => {
    if (lines) void ticks.show(lines);
  }, [ticks, lines]);
  const picked = useObservable(ticks.picked);
  const ticked = new Set(
    (lines ?? []).flatMap((line) =>
      isStillPicked(picked[line.requisitionDetailId], line) ? line.requisitionDetailId : [],
    ),
  );
  const { toggle, correct, gathered } = ticks;
  return { ticked, toggle, correct, gathered };
}
