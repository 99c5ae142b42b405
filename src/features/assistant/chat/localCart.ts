import { plainIds } from '@/core/http/plainIds';
import { createObservable, type Observable } from '@/core/observable';
import { preferences } from '@/core/preferences';
import type { ShopId } from '@/core/queries';
import type { CartChange, CartUpdate } from './cartLines';
import type { CartLine } from './records';

type LocalCart = {
  lines: Pick<Observable<readonly CartLine[]>, 'get' | 'subscribe'>;
  update(change: CartChange): Promise<CartUpdate>;
};

const isLine = (line: Partial<CartLine> | null) => !!line?.product_id && Number.isFinite(line.qty);

function linesIn(text: string | null): CartLine[] {
  try {
    // Earlier versions stored some ids in capital letters.
    const lines = plainIds(JSON.parse(text ?? '[]'));
    return Array.isArray(lines) ? lines.filter(isLine) : [];
  } catch {
    return [];
  }
}

/** Earlier versions kept one cart for all businesses of a user: it goes to the first that needs one. */
async function readStored(key: string, earlierKey: string): Promise<string | null> {
  const own = await preferences.get(key);
  const earlier = own === null && key !== earlierKey ? await preferences.get(earlierKey) : null;
  if (earlier === null) return own;
  await preferences.set(key, earlier);
  await preferences.set(earlierKey, null);
  return earlier;
}

function createLocalCart(key: string, earlierKey: string): LocalCart {
  const lines = createObservable<readonly CartLine[]>([]);
  const loaded = readStored(key, earlierKey).then((text) => lines.set(linesIn(text)));
  let stored: Promise<void> = loaded;
  return {
    lines,
    async update(change) {
      await loaded;
      const before = lines.get();
      const after = change(before);
      lines.set(after);
      stored = stored.then(() => preferences.set(key, after.length ? JSON.stringify(after) : null));
      return { before, after };
    },
  };
}

const carts = new Map<string, LocalCart>();

/**
 * The cart of a user in one business on this phone: always the same one, so that none is written over what another
 * holds.
 */
export function localCartOf(userId: string | null | undefined, shop: ShopId): LocalCart {
  const userKey = `assistant.cart.${userId || 'anon'}`;
  const key = shop ? `${userKey}.${shop}` : userKey;
  const cart = carts.get(key) ?? createLocalCart(key, userKey);
  carts.set(key, cart);
  return cart;
}
