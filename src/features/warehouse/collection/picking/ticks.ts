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
  /** Quantities that the service doesn't hold yet. A tick outlives a restart only together with them. */
  const typed = new Map<string, number>();
  const asTyped = (parts: PickedQuantities): PickedQuantities =>
    Object.fromEntries(
      Object.entries(parts).map(([id, part]) => [id, { ...part, qty: typed.get(id) ?? part.qty }]),
    );

  const store = () => {
    // Before the stored ones are known this would overwrite them.
    if (!isRestored) return;
    const all = Object.fromEntries(Object.entries(picked.get()).map(([id, parts]) => [id, asTyped(parts)]));
    void storeTicks(shop, key, Object.keys(all), all);
  };
  const set = (next: PickedLines) => {
    picked.set(next);
    store();
  };
  const untick = (lineId: string) => {
    const { [lineId]: _, ...others } = picked.get();
    set(others);
  };
  const entryOf = (partId: string) => Object.entries(picked.get()).find(([, parts]) => parts[partId]);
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
      if (isTicked(line)) untick(id);
      else set({ ...picked.get(), [id]: line.parts });
    },
    counts: {
      /** `qty`: what is to be stored; undefined while it can't be read. */
      type(partId: string, qty?: number) {
        if (qty === undefined) typed.delete(partId);
        else typed.set(partId, qty);
        if (entryOf(partId)) store();
      },
      /** Whoever has gathered the goods corrects their number: the tick stays. `asked`: what was typed for it. */
      correct(partId: string, qty: number, asked: number) {
        if (typed.get(partId) === asked) typed.delete(partId);
        const [id, parts] = entryOf(partId) ?? [];
        const part = parts?.[partId];
        if (id && part) set({ ...picked.get(), [id]: { ...parts, [partId]: { ...part, qty } } });
      },
      /** What was gathered isn't what the service holds: the line has to be ticked again. */
      refuse(partId: string) {
        typed.delete(partId);
        const [id] = entryOf(partId) ?? [];
        if (id) untick(id);
      },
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
  const { toggle, counts, gathered } = ticks;
  return { ticked, toggle, counts, gathered };
}

export type CountsOfTicks = ReturnType<typeof createTicks>['counts'];
