import { preferences } from '@/core/preferences';
import type { ShopId } from '@/core/queries';
import type { PickedQuantities } from './rules';

const PREFIX = 'collection.picked.';
const GROUP = 'group.';

/** Where the ticks of one requisition are kept. */
export const pickedKey = (requisitionHeaderId: string) => PREFIX + requisitionHeaderId;

/** Where those of a group are kept, in whatever order it was chosen. */
export const groupPickedKey = (requisitionHeaderIds: readonly string[]) =>
  PREFIX + GROUP + [...requisitionHeaderIds].sort().join(',');

const idsOf = (key: string) => key.slice(PREFIX.length).replace(GROUP, '').split(',');

/** What was gathered for each ticked line. */
export type PickedLines = Readonly<Record<string, PickedQuantities>>;
type Index = Readonly<Record<string, PickedLines>>;

/** The keys that hold ticks. The store can't list them, and each business has a list of requisitions of its own. */
const indexKey = (shop: ShopId) => `collection.pickedKeys.${shop}`;

async function readIndex(shop: ShopId): Promise<Index> {
  try {
    const index: unknown = JSON.parse((await preferences.get(indexKey(shop))) ?? '{}');
    // Earlier versions kept the keys alone.
    if (Array.isArray(index)) return Object.fromEntries(index.map((key) => [String(key), {}]));
    return index && typeof index === 'object' ? (index as Index) : {};
  } catch {
    return {};
  }
}

const writeIndex = (shop: ShopId, entries: readonly (readonly [string, PickedLines])[]) =>
  preferences.set(indexKey(shop), entries.length ? JSON.stringify(Object.fromEntries(entries)) : null);

export const readPickedLines = async (shop: ShopId, key: string): Promise<PickedLines> =>
  (await readIndex(shop))[key] ?? {};

const inUse = new Map<string, unknown>();

/**
 * The ticks of a picking screen as it uses them. They stay for whoever leaves it and returns, as what was typed there may
 * be stored meanwhile.
 */
export function ticksInUse<Ticks>(shop: ShopId, key: string, create: () => Ticks): Ticks {
  const name = `${shop} ${key}`;
  if (!inUse.has(name)) inUse.set(name, create());
  return inUse.get(name) as Ticks;
}

/** One write after another, so that the last tick is the one that stays. */
let last: Promise<void> = Promise.resolve();
function inTurn(task: () => Promise<void>): Promise<void> {
  last = last.then(task);
  return last;
}

export function storeTicks(
  shop: ShopId,
  key: string,
  ticked: readonly string[],
  picked: PickedLines = {},
): Promise<void> {
  return inTurn(async () => {
    await preferences.set(key, ticked.length ? JSON.stringify(ticked) : null);
    const others = Object.entries(await readIndex(shop)).filter(([other]) => other !== key);
    await writeIndex(shop, ticked.length ? [...others, [key, picked]] : others);
  });
}

/** For what was collected. */
export function forgetTicks(shop: ShopId, key: string): Promise<void> {
  inUse.delete(`${shop} ${key}`);
  return storeTicks(shop, key, []);
}

/**
 * Forgets the ticks of what has left the list: should it come back, it is collected anew. Those of a group stay for the
 * others, as they tell for which quantities and in which round they were made; ones of earlier versions don't.
 */
export const forgetTicksOfGone = (shop: ShopId, presentIds: ReadonlySet<string>) =>
  inTurn(async () => {
    const index = Object.entries(await readIndex(shop));
    const present = index.filter(([key, picked]) => {
      const isTelling = Object.values(picked).every((parts) => Object.keys(parts).length > 0);
      const isThere = (id: string) => presentIds.has(id);
      return isTelling && Object.keys(picked).length ? idsOf(key).some(isThere) : idsOf(key).every(isThere);
    });
    if (present.length === index.length) return;
    for (const entry of index) {
      if (present.includes(entry)) continue;
      inUse.delete(`${shop} ${entry[0]}`);
      await preferences.set(entry[0], null);
    }
    await writeIndex(shop, present);
  });
