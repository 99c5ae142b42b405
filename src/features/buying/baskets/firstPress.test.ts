/*
 * Presses the writes of the buying screens once and checks that a single write request leaves.
 * `PRESSES` pairs a press with the request it must send; `screens` first does the reads whose
 * results the presses hand back as `seen`. `serveBaskets` answers from the preview fixtures but
 * refuses chosen GETs, and `writesTo` strips the reads from the log, so one array comparison
 * catches a lost, doubled or wrong write. A second table sends writes with no reads beforehand and
 * with GETs that name a basket refused.
 */
import { ApiError } from '@/core/http/envelope';
import { fetchWarehouses } from '@/core/lookups/warehouses';
import { fieldOf, writeField } from '@/core/writes/fields';
import { basketFixtures, CAMPAIGN, CATALOG_ITEMS, STORE } from '@/fixtures/buying';
import { servePreview } from '@/testing/preview';
import type { SentRequest } from '@/testing/server';
import { campaignWrites } from '../campaigns/writes';
import { toggleFavorite } from '../items/favorites';
import { fetchAllLines, fetchBasketHeader, fetchBaskets } from './api';
import { basketQty, itemOfLine, itemWrites } from './itemWrites';
import { contentsOf } from './rules';
import { basketWrites } from './writes';

const [PLAIN, OF_CAMPAIGN] = ['dev-basket-plain', 'dev-basket-campaign'];
/**
 * Taken by position, and the cast is not checked at run time: the first two entries of
 * `CATALOG_ITEMS` decide which item is which.
 */
const [PUMP, VALVE_COVER] = CATALOG_ITEMS.map((item) => item.marketSourceBaseItemId) as [string, string];
const { ownerNetworkId } = STORE;
const kind = 'goods';
/**
 * Some reads are POSTs, so the method alone doesn't tell. `POST salesCampaign/buyer/preview` is
 * dropped here, while `POST salesCampaign/buyer/order` counts as a write.
 */
const READS = /^(GET |POST (order\/orderStateList|salesCampaign\/buyer\/(available|preview)))/;

/** The baskets of the preview. The service tells a buyer nothing of the order behind one, and takes every write. */
function serveBaskets(refuses = /^order\/orderHeaderId\//) {
  return servePreview(basketFixtures(), (reply, { method, url }) => {
    // Only GETs are refused; a write whose url matches still gets its reply.
    if (method === 'GET' && refuses.test(url)) throw new ApiError('forbidden', 'دسترسی ندارید.');
    return reply();
  });
}

/** What the screens have read before somebody presses. */
async function screens() {
  const drafts = await fetchBaskets(kind);
  const warehouses = await fetchWarehouses({});
  const basketOf = async (id: string) => {
    const { lines } = await fetchAllLines(id);
    // The basket needs at least one line in the fixtures, or `itemOfLine` fails on undefined.
    return {
      row: drafts.find(({ orderHeaderId }) => orderHeaderId === id)!,
      contents: contentsOf(await fetchBasketHeader(id)),
      line: { ...itemOfLine(id, lines[0]!), seenQty: lines[0]?.qty ?? 0 },
    };
  };
  return {
    plain: await basketOf(PLAIN!),
    ofCampaign: await basketOf(OF_CAMPAIGN!),
    warehouseId: warehouses[0]!.warehouseId,
    nameOf: (id: string | null) =>
      warehouses.find(({ warehouseId }) => warehouseId === id)?.warehouseName ?? undefined,
  };
}
type Screens = Awaited<ReturnType<typeof screens>>;

/**
 * `warehouseId` comes after the spread, so it replaces the one in the contents.
 */
const send =
  (name: 'plain' | 'ofCampaign') =>
  ({ [name]: { row, contents }, warehouseId, nameOf }: Screens) =>
    basketWrites.send({
      orderHeaderId: row.orderHeaderId,
      seen: { ...contents, warehouseId },
      isEstimated: name === 'ofCampaign',
      nameOf,
    });

/**
 * With `kind` set, `basketQty` treats the item as one of the gallery: 1 of `VALVE_COVER`, which
 * has no line here, goes out as an addition and not as a line update.
 */
const inPlain = { kind, ownerNetworkId, orderHeaderId: PLAIN! } as const;

const PRESSES: [name: string, sent: string, press: (screens: Screens) => Promise<unknown>][] = [
  [
    'rename a basket',
    'PUT order',
    ({ plain: { row } }) =>
      basketWrites.rename({ ...inPlain, seen: { title: row.title ?? '' }, typed: { title: 'نو' } }),
  ],
  [
    'delete a basket',
    'DELETE order',
    ({ ofCampaign: { row } }) => basketWrites.delete({ kind, orderHeaderId: row.orderHeaderId, seen: row }),
  ],
  [
    'choose the warehouse',
    'PUT order',
    ({ warehouseId, nameOf }) =>
      basketWrites.setWarehouse({
        orderHeaderId: PLAIN!,
        seen: { warehouseId: null },
        typed: { warehouseId },
        nameOf,
      }),
  ],
  ['send a basket', 'PUT order/orderStateChange', send('plain')],
  ['send a basket of a campaign', 'PUT order/orderStateChange', send('ofCampaign')],
  ['take out a line', 'DELETE order/orderDetail', ({ plain: { line } }) => itemWrites.removeLine(line)],
  [
    'type a quantity',
    'PUT order/orderDetail',
    ({ plain: { line } }) => writeField(fieldOf(basketQty, line), 5, { seen: line.seenQty }),
  ],
  [
    'type a quantity in the gallery',
    'PUT order/orderDetail',
    ({ ofCampaign: { row, line } }) => {
      // The later `orderHeaderId` replaces that of `inPlain`. No line id or part number is given,
      // so `readLine` goes through the whole basket for `PUMP`; as it finds a line there, 24 goes
      // out as a PUT and not as an addition.
      const item = { ...inPlain, orderHeaderId: row.orderHeaderId, itemId: PUMP };
      return writeField(fieldOf(basketQty, item), 24, { seen: line.seenQty });
    },
  ],
  [
    'add an item from the gallery',
    'POST order/selectedItems/add',
    () => writeField(fieldOf(basketQty, { ...inPlain, itemId: VALVE_COVER }), 1, { seen: 0 }),
  ],
  [
    'tie a basket to a campaign',
    'POST salesCampaign/buyer/order',
    () => campaignWrites.tie({ orderHeaderId: PLAIN!, salesCampaignId: CAMPAIGN.salesCampaignId }),
  ],
  [
    'redeem a voucher',
    'POST salesCampaign/buyer/voucher/redeem',
    () =>
      campaignWrites.redeem({
        orderHeaderId: OF_CAMPAIGN!,
        seen: { voucherCode: null },
        typed: { voucherCode: 'AUTUMN-10' },
      }),
  ],
  [
    'mark a favourite',
    `POST favoriteList/${PUMP}`,
    () => toggleFavorite({ marketSourceBaseItemId: PUMP, ownerNetworkId, on: true }),
  ],
];

const writesTo = ({ sent }: { sent: SentRequest[] }) =>
  sent.map(({ method, url }) => `${method} ${url}`).filter((one) => !READS.test(one));

test.each(PRESSES)('a first press sends: %s', async (_, sent, press) => {
  const service = serveBaskets();
  await press(await screens());
  expect(writesTo(service)).toEqual([sent]);
});

const items = [{ marketSourceBaseItemId: VALVE_COVER, orderQty: 1 }];
// The names in `PRESSES` select here: /warehouse|tie/ takes two of them, so renaming a press can
// drop or add a case ("quantities" contains "tie"). Those two use no more of the screens than
// `warehouseId` and `nameOf`, which is why a stub will do.
test.each<[string, () => Promise<unknown>]>([
  ['POST order/selectedItems/add', () => itemWrites.addItems({ ...inPlain, items })],
  ...PRESSES.flatMap(([name, sent, press]): [string, () => Promise<unknown>][] =>
    /warehouse|tie/.test(name) ? [[sent, () => press({ warehouseId: 'w', nameOf: String } as never)]] : [],
  ),
  [
    'PUT order/orderStateChange',
    () => basketWrites.send({ orderHeaderId: PLAIN!, seen: undefined, nameOf: () => undefined }),
  ],
])('%s goes out where the service tells nothing of the basket', async (sent, press) => {
  // Both basket ids contain `dev-basket`, so GETs with either in the url fail, not just those of
  // the header.
  const service = serveBaskets(/dev-basket/);
  await press();
  expect(writesTo(service)).toEqual([sent]);
});
