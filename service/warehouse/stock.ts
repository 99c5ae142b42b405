/** Stock cards and the stock of a warehouse, in any fiscal year. */
import { toServerDate } from '../../src/design/format/dates';
import { sum } from '../../src/fixtures/values';
import { MENU_PATHS } from '../../src/frame/navigation/menuPaths';
import { businessOf, requireMenu } from '../access';
import type { Business } from '../accounts';
import { type Books, createBooks } from '../books';
import type { CatalogItem } from '../books/catalog';
import { SUPPLIERS } from '../books/customers';
import type { Movement } from '../books/goods';
import { isWarehouse } from '../books/warehouses';
import { FISCAL_YEARS } from '../business/routes';
import type { Area } from '../context';
import { no, ok, refusal } from '../replies';
import { readBody } from '../requests';

const OPENING = 'موجودی اول دوره';

/** Where a business has bought an item; its stock is that of the first. */
export function listingsOf(item: CatalogItem) {
  // The character codes of the id are added up, so the same item gets the same listings on each
  // call and the cardex route can find them by id. For dev-item-4 the sum is 892, which 4 divides,
  // so it has two listings; dev-item-1 gives 889 and has one.
  const number = [...item.itemId].reduce((total, sign) => total + sign.charCodeAt(0), 0);
  const count = number % 4 ? 1 : 2;
  // The suppliers are neighbours in the list, and the remainder wraps round to its start.
  return Array.from({ length: count }, (_, index) => ({
    purchaseOwnerMarketSourceBaseItemId: `${item.itemId}-p${index + 1}`,
    supplier: SUPPLIERS[(number + index) % SUPPLIERS.length],
  }));
}

/**
 * Cuts both ends to their first ten characters, the day, so that they can be compared as text with
 * the days of movements. An unknown year is refused.
 */
function yearOf(fiscalYearId: unknown) {
  const year = FISCAL_YEARS.find((one) => one.fiscalYearId === fiscalYearId);
  if (!year) throw no('سال مالی پیدا نشد.');
  return {
    start: (year.startFiscalDate ?? '').slice(0, 10),
    end: (year.finishFiscalDate ?? '').slice(0, 10),
  };
}

/** What was there at the start of the year, and what came and went in it. */
function cardOf(
  { goods }: Books,
  item: CatalogItem,
  warehouseId: string,
  { start, end }: ReturnType<typeof yearOf>,
) {
  // Movements of all years are needed here, not just those of the year asked for, because the
  // opening is worked out backwards from the present stock.
  const all = goods.movementsOf(item).filter((movement) => movement.warehouseId === warehouseId);
  const total = (some: readonly Movement[]) => sum(some, ({ qty }) => qty);
  const dayOf = ({ at }: Movement) => toServerDate(at);
  // What the shelf held before its first recorded movement. With 10 on hand now, +4 last year and
  // -2 this year, that is 10 - 2 = 8.
  const before = (item.shelves[warehouseId]?.onHand ?? 0) - total(all);
  // Earlier movements go into the opening: in the same example this year opens with 8 + 4 = 12 and
  // ends with 12 - 2 = 10, the stock on hand. Both ends of the year count as part of it. The sort
  // works on the filtered copy, so the list in the books keeps its order.
  return {
    opening: before + total(all.filter((movement) => dayOf(movement) < start)),
    movements: all
      .filter((movement) => dayOf(movement) >= start && dayOf(movement) <= end)
      .sort((a, b) => Number(a.at) - Number(b.at)),
  };
}

/**
 * The dates only narrow what is shown within the fiscal year; they do not change its opening.
 */
type Card = { fiscalYearId: string; warehouseId: string; fromDate?: string; toDate?: string };
const quantity = (qty: number) => ({ quantity: qty });

function cardexRowsOf(
  books: Books,
  item: CatalogItem,
  { fiscalYearId, warehouseId, fromDate, toDate }: Card,
) {
  const year = yearOf(fiscalYearId);
  const { opening, movements } = cardOf(books, item, warehouseId, year);
  // Runs over the whole year before any row is filtered out, so a shorter period still shows the
  // right balances.
  let balance = opening;
  // A signed quantity becomes two columns, one of them zero. After an opening of 12, a movement of
  // -2 is an export of 2 with a balance of 10.
  const rows = movements.map(({ at, qty, kind, reference, party }) => {
    balance += qty;
    return {
      action: {
        type: kind,
        date: `${toServerDate(at)}T00:00:00`,
        timeStr: at.toTimeString().slice(0, 5),
        partyName: party,
        factorId: reference,
      },
      import: quantity(Math.max(0, qty)),
      export: quantity(Math.max(0, -qty)),
      balance: quantity(balance),
    };
  });
  // The opening stands as an import on the first day of the year.
  const first = {
    action: { type: OPENING, date: `${year.start}T00:00:00`, timeStr: null, partyName: null, factorId: null },
    import: quantity(opening),
    export: quantity(0),
    balance: quantity(opening),
  };
  // Both bounds are inclusive, and an empty one does not limit. The opening row is filtered like
  // the others, so it disappears when fromDate is later than the start of the year.
  return [first, ...rows].filter(({ action: { date } }) => {
    const day = date.slice(0, 10);
    return (!fromDate || day >= fromDate) && (!toDate || day <= toDate);
  });
}

/**
 * Read from the request as a Partial: a missing flag counts as false, and a missing warehouse or
 * year goes through the same checks as a wrong one.
 */
type ReportRequest = {
  warehouseId: string;
  fiscalYearId: string;
  onlyInStock: boolean;
  withoutSource: boolean;
  includeImage: boolean;
};

function inventoryOf(books: Books, business: Business, asked: Partial<ReportRequest>) {
  const { warehouseId = '', withoutSource, onlyInStock, includeImage } = asked;
  if (!isWarehouse(warehouseId)) throw refusal(404);
  const year = yearOf(asked.fiscalYearId);
  // Holds and locks are known for the present only, so a year that has already ended reports
  // nothing as blocked.
  const isNow = year.end >= toServerDate(new Date());
  const held = books.orders.heldIn(warehouseId);
  return books.goods.offeredBy(business).flatMap((item) => {
    const shelf = item.shelves[warehouseId];
    // An item without a shelf in this warehouse gives no row at all, unlike one whose shelf is
    // empty.
    if (item.kind !== 'goods' || !shelf) return [];
    const { opening, movements } = cardOf(books, item, warehouseId, year);
    // The opening counts as come in, so that in minus out is the stock at the end of the year: 12
    // + 5 - 2 = 15.
    const came = opening + sum(movements, ({ qty }) => Math.max(0, qty));
    const went = sum(movements, ({ qty }) => Math.max(0, -qty));
    const invQty = came - went;
    // Capped at the stock itself: with 3 in stock, 2 held and 2 locked, 3 are blocked and 0 are
    // free, not -1.
    const blockQty = isNow ? Math.min(invQty, (held.get(item) ?? 0) + shelf.locked) : 0;
    const row = {
      ownerMarketSourceBaseItemId: item.itemId,
      partNumber: item.partNumber,
      baseItemName: item.title,
      display: [item.partNumber, item.title, item.producer].filter(Boolean).join(' / '),
      sourceName: item.producer,
      ...(includeImage && { coverImagePath: item.coverImagePath }),
      invQty,
      onHandOty: invQty - blockQty,
      blockQty,
      sumInQty: came,
      sumOutQty: went,
    };
    if (withoutSource) return onlyInStock && !invQty ? [] : [row];
    const nothing = { invQty: 0, onHandOty: 0, blockQty: 0, sumInQty: 0, sumOutQty: 0 };
    // The first listing carries the whole stock and the others zeros, so adding up the rows does
    // not count an item twice. For index 0 the spread adds nothing. With onlyInStock the further
    // listings drop out.
    return listingsOf(item)
      .map(({ supplier, purchaseOwnerMarketSourceBaseItemId }, index) => ({
        ...row,
        ...(index && nothing),
        purchaseOwnerMarketSourceBaseItemId,
        sellerName: supplier?.nickName,
      }))
      .filter((one) => !onlyInStock || one.invQty);
  });
}

export const stockRoutes: Area = ({ area, use }) => {
  const books = use(createBooks);
  const inv = area('inv');

  inv.post('omsbiCardex', async (c) => {
    requireMenu(c, MENU_PATHS.cardex);
    type Asked = Record<
      'FiscalYearId' | 'WarehouseId' | 'OwnerSourceBaseItemId' | 'FromDate' | 'ToDate',
      string
    >;
    const {
      FiscalYearId = '',
      WarehouseId = '',
      OwnerSourceBaseItemId,
      FromDate,
      ToDate,
    } = await readBody<Asked>(c);
    // Looked up among what this business offers, so an item outside that range answers 404 even if
    // its id exists.
    const item = books.goods.offeredBy(businessOf(c)).find(({ itemId }) => itemId === OwnerSourceBaseItemId);
    if (!item) throw refusal(404);
    const card = { fiscalYearId: FiscalYearId, warehouseId: WarehouseId, fromDate: FromDate, toDate: ToDate };
    return ok({ list: cardexRowsOf(books, item, card) });
  });
  // Takes the id of a listing, where omsbiCardex takes the id of the item itself.
  inv.get('cardex', (c) => {
    requireMenu(c, MENU_PATHS.cardex);
    const {
      fiscalYearId = '',
      warehouseId = '',
      purchaseOwnerSourceBaseItemId: id,
      fromDate,
      toDate,
    } = c.req.query();
    // Listings are not stored, so their ids are made again for each item until one matches.
    for (const item of books.goods.offeredBy(businessOf(c))) {
      const place = listingsOf(item).findIndex((one) => one.purchaseOwnerMarketSourceBaseItemId === id);
      if (place < 0) continue;
      const card = { fiscalYearId, warehouseId, fromDate, toDate };
      // A further listing exists but holds no stock, so its card is empty. This agrees with the
      // zeros in inventoryOf.
      return ok({ list: place ? [] : cardexRowsOf(books, item, card) });
    }
    throw refusal(404);
  });
  // Transfers ask for what can be sent, the report for all there is.
  for (const path of ['warehouse/repInv', 'warehouse/repinv']) {
    inv.post(path, async (c) => {
      requireMenu(c, MENU_PATHS.stock, MENU_PATHS.warehouseTransfer);
      return ok({ list: inventoryOf(books, businessOf(c), await readBody<ReportRequest>(c)) });
    });
  }
};
