/** Where the items lie in each warehouse. */
import { randomUUID } from 'node:crypto';
import type { ListRequest } from '../../src/fixtures/gridRequest';
import { MENU_PATHS } from '../../src/frame/navigation/menuPaths';
import { businessOf, requireMenu } from '../access';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import type { CatalogItem } from '../books/catalog';
import { isWarehouse, WAREHOUSES, warehouseNameOf } from '../books/warehouses';
import type { Area, ServiceContext } from '../context';
import { listPageOf } from '../listPages';
import { perBusiness } from '../perBusiness';
import { no, ok, refusal } from '../replies';
import { readBody, textOf } from '../requests';

type Place = { warehouseOmsbiId: string; omsbiLocation: string };

const [CENTRAL, SHOP] = WAREHOUSES;
/** Slots of row, column and cell; an item may have several. */
const ADDRESS = /^[^-|]*-[^-|]*-[^|]*(\|[^-|]*-[^-|]*-[^|]*)*$/;

/**
 * Every fourth item, from index 3 on, has no address, and an index that leaves 1 when divided by 5
 * gets two slots. Index 1 gives 2-2-2|3-1-3, the second slot being that of index 8.
 */
function seededAddressOf(index: number): string | null {
  if (index % 4 === 3) return null;
  const slot = (place: number) => `${(place % 6) + 1}-${(place % 4) + 1}-${(place % 3) + 1}`;
  return index % 5 === 1 ? `${slot(index)}|${slot(index + 7)}` : slot(index);
}

export function createLocations({ use }: Pick<ServiceContext, 'use'>) {
  const { goods } = use(createBooks);
  return perBusiness((business: Business) => {
    const places = new Map<string, Place>();
    // One key per warehouse and item, so an item has at most one Place in a warehouse; several
    // slots share its address text.
    const keyOf = (warehouseId: string, { itemId }: CatalogItem) => `${warehouseId}:${itemId}`;
    for (const [index, item] of goods.offeredBy(business).entries()) {
      for (const { warehouseId } of [CENTRAL, SHOP]) {
        // False for what is not goods and null for an item without a seeded address; both are
        // skipped below.
        const omsbiLocation = item.kind === 'goods' && seededAddressOf(index);
        if (omsbiLocation) {
          places.set(keyOf(warehouseId, item), {
            warehouseOmsbiId: `${warehouseId}-${item.itemId}`,
            omsbiLocation,
          });
        }
      }
    }
    return {
      find: (warehouseId: string, item: CatalogItem) => places.get(keyOf(warehouseId, item)),
      // The map is keyed by warehouse and item, so a search by id walks through all places.
      byId: (id: unknown) => [...places.values()].find(({ warehouseOmsbiId }) => warehouseOmsbiId === id),
      // Gives a new id each time. An edit that still names the id of a removed address therefore
      // finds nothing, even if the item has got another address since.
      keep: (warehouseId: string, item: CatalogItem, omsbiLocation: string) =>
        places.set(keyOf(warehouseId, item), { warehouseOmsbiId: randomUUID(), omsbiLocation }),
      remove: (warehouseId: string, item: CatalogItem) => places.delete(keyOf(warehouseId, item)),
    };
  });
}
export type Locations = ReturnType<typeof createLocations>;

type Asked = ListRequest & {
  warehouseId: string;
  ownerMarketSourceBaseItemId: string;
  warehouseOmsbiId: string;
  omsbiLocation: string;
  currentOmsbiLocation: string;
};

function addressFrom(text: unknown): string {
  const address = textOf(text);
  // ADDRESS lets the parts be empty, so "--" has the right shape. The second test asks for at
  // least one character that is neither separator nor space: "1--" passes, "--" does not.
  if (!ADDRESS.test(address) || !/[^-|\s]/.test(address)) throw no('آدرس کالا درست نیست.');
  return address;
}

export const locationRoutes: Area = ({ area, use }) => {
  const { goods } = use(createBooks);
  const locations = use(createLocations);
  const inv = area('inv');

  /** The price screens ask for an item in all warehouses, under the same path. */
  inv.post('warehouseOmsbi/list', async (c, next) => {
    const { warehouseId, ownerMarketSourceBaseItemId: itemId, ...request } = await readBody<Asked>(c);
    // Without a warehouse the request is handed on to the next handler of this path, before the
    // menu check.
    if (!warehouseId) return next();
    requireMenu(c, MENU_PATHS.allocate);
    if (!isWarehouse(warehouseId)) throw refusal(404);
    const business = businessOf(c);
    const own = locations(business);
    // Goods without an address are listed too: their id and address start as null, and the spread
    // of the found place, last in the row, overwrites both. Spreading undefined changes nothing.
    const rows = goods
      .offeredBy(business)
      .filter((item) => item.kind === 'goods' && (!itemId || item.itemId === itemId))
      .map((item) => ({
        ownerMarketSourceBaseItemId: item.itemId,
        ownerMarketSourceBaseItemName: item.title,
        partNumber: item.partNumber,
        vehicles: item.vehicles,
        warehouseId,
        warehouseName: warehouseNameOf(warehouseId),
        warehouseOmsbiId: null,
        omsbiLocation: null,
        ...own.find(warehouseId, item),
      }));
    return ok(listPageOf(rows, request));
  });
  // Shared by adding and deleting, which name a place by item and warehouse. It checks menu access
  // first, then that the business offers the item and that the warehouse exists.
  const find = async (c: Parameters<typeof businessOf>[0]) => {
    requireMenu(c, MENU_PATHS.allocate);
    const body = await readBody<Asked>(c);
    const item = goods
      .offeredBy(businessOf(c))
      .find((one) => one.itemId === body.ownerMarketSourceBaseItemId);
    if (!item || !isWarehouse(body.warehouseId)) throw refusal(404);
    return { item, warehouseId: body.warehouseId, body, own: locations(businessOf(c)) };
  };
  inv.post('warehouseOmsbi', async (c) => {
    const { item, warehouseId, body, own } = await find(c);
    // A second address is refused instead of overwriting the first; changes go through the put
    // route.
    if (own.find(warehouseId, item)) throw no('برای این کالا در این انبار آدرس ثبت شده است.');
    // addressFrom throws before keep is called, so a malformed address stores nothing.
    own.keep(warehouseId, item, addressFrom(body.omsbiLocation));
    return ok();
  });
  inv.put('warehouseOmsbi', async (c) => {
    requireMenu(c, MENU_PATHS.allocate);
    const { warehouseOmsbiId, omsbiLocation, currentOmsbiLocation } = await readBody<Asked>(c);
    // Only the places of the user's own business are searched, so an id from another business
    // counts as removed.
    const place = locations(businessOf(c)).byId(warehouseOmsbiId);
    if (!place) throw no('آدرس این کالا در این فاصله حذف شده است.');
    // The client sends the address it last saw. If two users both saw 1-1-1 and one has saved
    // 2-1-1, the other is refused instead of overwriting it unseen.
    if ((currentOmsbiLocation ?? '') !== place.omsbiLocation) {
      throw no('آدرس این کالا در این فاصله تغییر کرده است؛ صفحه را تازه کنید.');
    }
    // Changes the stored object itself, so the place keeps its id and its key in the map.
    place.omsbiLocation = addressFrom(omsbiLocation);
    return ok();
  });
  inv.post('warehouseOmsbi/del', async (c) => {
    const { item, warehouseId, own } = await find(c);
    // remove passes on what Map.delete returns, which is false when there was no address to
    // delete.
    if (!own.remove(warehouseId, item)) throw no('این کالا در این انبار آدرسی ندارد.');
    return ok();
  });
};
