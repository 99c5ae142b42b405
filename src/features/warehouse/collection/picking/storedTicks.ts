import { preferences } from '@/core/preferences';
import type { ShopId } from '@/core/queries';

const PREFIX = 'collection.picked.';
const GROUP = 'group.';

/** Where the ticks of one requisition are kept. */
export const pickedKey = (requisitionHeaderId: string) => PREFIX + requisitionHeaderId;

/** Where those of a group are kept, in whatever order it was chosen. */
export const groupPickedKey = (requisitionHeaderIds: readonly string[]) =>
  PREFIX + GROUP + [...requisitionHeaderIds].sort().join(',');

const idsOf = (key: string) => key.slice(PREFIX.length).replace(GROUP, '').split(',');

/** The keys that hold ticks. The store can't list them, and each business has a list of requisitions of its own. */
const indexKey = (shop: ShopId) => `collection.pickedKeys.${shop}`;

async function readIndex(shop: ShopId): Promise<string[]> {
  try {
    const keys: unknown = JSON.parse((await preferences.get(indexKey(shop))) ?? '[]');
    return Array.isArray(keys) ? keys.filter((key) => typeof key === 'string') : [];
  } catch {
    return [];
  }
}

const writeIndex = (shop: ShopId, keys: readonly string[]) =>
  preferences.set(indexKey(shop), keys.length ? JSON.stringify(keys) : null);

/** One write after another, so that the last tick is the one that stays. */
let last: Promise<void> = Promise.resolve();
function inTurn(task: () => Promise<void>): Promise<void> {
  last = last.then(task);
  return last;
}

export const storeTicks = (shop: ShopId, key: string, ids: Iterable<string>) =>
  inTurn(async () => {
    const ticked = [...ids];
    await preferences.set(key, ticked.length ? JSON.stringify(ticked) : null);
    const keys = await readIndex(shop);
    if (keys.includes(key) === ticked.length > 0) return;
    await writeIndex(shop, ticked.length ? [...keys, key] : keys.filter((other) => other !== key));
  });

/**
 * Forgets the ticks of what has left the list: should it come back, it is collected anew. Those of a group don't tell
 * whose goods they were, and go with the first of its requisitions.
 */
export const forgetTicksOfGone = (shop: ShopId, presentIds: ReadonlySet<string>) =>
  inTurn(async () => {
    const keys = await readIndex(shop);
    const gone = keys.filter((key) => !idsOf(key).every((id) => presentIds.has(id)));
    if (!gone.length) return;
    for (const key of gone) await preferences.set(key, null);
    await writeIndex(
      shop,
      keys.filter((key) => !gone.includes(key)),
    );
  });
