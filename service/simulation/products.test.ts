/*
 * Checks that a price change holds up, both in scripted cases with fixed outcomes and in random
 * sessions over the same form. Both start from `openProduct`, which sets the record to a known
 * state through the colleague's PUT and hands back the reader and writer they share.
 */
import { fetchPriceViewItem } from '@/features/products/api';
import { pricingOf } from '@/features/products/pricing/rules';
import { pricingWrites } from '@/features/products/pricing/writes';
import { formGround } from './random/ground';
import { simulateAtRandom } from './random/user';
import { type Kind, simulate } from './simulate';
import type { World } from './world';

async function openProduct({ colleague }: World) {
  const product = { kind: 'goods', id: 'dev-item-1' } as const;
  const put = (patch: object) =>
    colleague('PUT', 'inv/ownerMarketSourceBaseItem', { ownerMarketSourceBaseItemId: product.id, ...patch });
  const read = async () => {
    const item = await fetchPriceViewItem(product.kind, product.id);
    if (!item) throw new Error('The product is gone.');
    return pricingOf(item);
  };
  await put({ salePrice: 1000, mrq: 2 });
  return { product, put, read };
}

const KINDS: Kind[] = [
  {
    name: 'price a product',
    writes: ['PUT inv/ownerMarketSourceBaseItem'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { product, put, read } = await openProduct(world);
      const seen = await read();
      // Both presses carry the same `seen`, so the corrected one of 3000 still names what was read
      // before the first one of 2000.
      const write = (salePrice: number) => (form: object) =>
        pricingWrites.change({ ...product, seen, typed: { salePrice } }, form);
      return {
        press: write(2000),
        // `mrq` is in the text to show a write that touches more than the price: after the
        // colleague's 6, '2000 2' would fail.
        held: async () => {
          const { salePrice, mrq } = await read();
          return `${salePrice} ${mrq}`;
        },
        after: '2000 2',
        corrected: { press: write(3000), after: '3000 2' },
        opposite: { act: () => put({ salePrice: 1500 }), after: '1500 2', stops: true },
        elsewhere: { act: () => put({ mrq: 6 }), after: '2000 6' },
      };
    },
  },
];

simulate(KINDS);

simulateAtRandom([
  {
    name: 'a price',
    // The last value of each list is the colleague's: the user types 2000 or 3000, the colleague
    // puts 1500.
    async open(world) {
      const { read, put, product } = await openProduct(world);
      return formGround({
        read,
        types: { salePrice: [2000, 3000, 1500], mrq: [3, 4, 6] },
        press: (edit, form) => pricingWrites.change({ ...product, ...edit }, form),
        put,
      });
    },
  },
]);
