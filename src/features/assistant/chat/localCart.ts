import { createObservable, type Observable } from '@/core/observable';
import { preferences } from '@/core/preferences';
import type { CartChange, CartUpdate } from './cartLines';
import type { CartLine } from './records';

type LocalCart = {
  lines: Pick<Observable<readonly CartLine[]>, 'get' | 'subscribe'>;
  update(change: CartChange): Promise<CartUpdate>;
};

const isLine = (line: Partial<CartLine> | null) => !!line?.product_id && Number.isFinite(line.qty);

function linesIn(text: string | null): CartLine[] {
  try {
    const lines = JSON.parse(text ?? '[]');
    return Array.isArray(lines) ? lines.filter(isLine) : [];
  } catch {
    return [];
  }
}

function createLocalCart(key: string): LocalCart {
  const lines = createObservable<readonly CartLine[]>([]);
  const loaded = preferences.get(key).then((text) => lines.set(linesIn(text)));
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

/** The cart of a user on this phone: always the same one, so that none is written over what another holds. */
export function localCartOf(userId: string | null | undefined): LocalCart {
  const key = `assistant.cart.${userId || 'anon'}`;
  const cart = carts.get(key) ?? createLocalCart(key);
  carts.set(key, cart);
  return cart;
}
