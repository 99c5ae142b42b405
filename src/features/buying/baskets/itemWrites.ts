import { defineWrite } from '@/core/writes/defineWrite';
import type { FieldKind } from '@/core/writes/field';
import { fieldOf, isOwnValue, writeField } from '@/core/writes/fields';
import { removal } from '@/core/writes/kinds';
import { type Opening, type Write, WriteStopped } from '@/core/writes/write';
import type { BuyingKind } from '../../orders/kinds';
import { type AddedItem, addItems, deleteLine, fetchAllLines, fetchBasketLines, updateLineQty } from './api';
import { EMPTY_LINE_QUERY } from './lineQuery';
import { openNewBasket, unfinishedBaskets } from './newBasket';
import type { BasketLine } from './records';

const BASKET_NOT_CREATED = 'سبد ساخته نشد؛ دوباره تلاش کنید.';
const ADDED_BEFORE =
  'تلاش پیشین شما انجام شده است و این کالا در سبد خودش است. اگر سبد دیگری هم با آن می‌خواهید، دوباره بزنید.';
const LINE_GONE = 'این ردیف از سبد حذف شده است؛ تعداد را دوباره وارد کنید.';
const FOUND_LINES = 50;

/**
 * An item in a basket. With its kind and store it is one of the gallery: added where it isn't there, and taken out at 0.
 * Without them it is a line of the basket, which stays at 0, and stays away once it is gone.
 */
export type ItemInBasket = {
  orderHeaderId: string;
  itemId: string;
  /** Of its line, where one is known: so the service need not give the whole basket. */
  orderDetailId?: string;
  /** Of a further line of the item: that one alone is meant, and has a field of its own. */
  furtherLineId?: string;
  partNumber?: string | null;
  /** What the user knows the item by, where its line isn't known. */
  itemName?: string | null;
  kind?: BuyingKind;
  ownerNetworkId?: string;
  /** At 0 its line stays in the basket. */
  keepZero?: boolean;
};

/** What an item takes from the line in which it is shown. */
export const shownInLine = (line: BasketLine | undefined) => ({
  partNumber: line?.partNumber,
  furtherLineId: line?.isFurther ? line.orderDetailId : undefined,
});

export const itemOfLine = (orderHeaderId: string, line: BasketLine) => ({
  orderHeaderId,
  itemId: line.msbiId || line.orderDetailId,
  orderDetailId: line.orderDetailId,
  itemName: line.itemDesc,
  ...shownInLine(line),
});

async function findLine(
  { orderHeaderId, partNumber }: ItemInBasket,
  isWanted: (line: BasketLine) => boolean,
): Promise<BasketLine | undefined> {
  if (partNumber) {
    const query = { ...EMPTY_LINE_QUERY, partNumber };
    const { lines } = await fetchBasketLines(orderHeaderId, 1, FOUND_LINES, query);
    const line = lines.findLast(isWanted);
    if (line) return line;
  }
  // A search proves that a line is there, but not that it isn't.
  return (await fetchAllLines(orderHeaderId)).lines.findLast(isWanted);
}

/** By its id where the caller knows it; otherwise by its item. */
function readLine(input: ItemInBasket) {
  const id = input.orderDetailId ?? input.furtherLineId;
  return findLine(input, ({ orderDetailId, msbiId }) =>
    id ? orderDetailId === id : msbiId === input.itemId,
  );
}

const itemsOf = (orderHeaderId: string) => ['basket', orderHeaderId, 'items'];
const recordOf = ({ orderHeaderId, itemId, furtherLineId }: ItemInBasket) => [
  ...itemsOf(orderHeaderId),
  furtherLineId ?? itemId,
];
const qtyRecord = (item: ItemInBasket) => [...recordOf(item), 'qty'];

/** How many of an item a line of a basket holds, or is to: one field, on whichever screen it is typed. */
export const basketQty: FieldKind<ItemInBasket, number, { line?: BasketLine }> = {
  record: qtyRecord,
  nameOf: ({ partNumber, itemName }) => `تعداد «${partNumber || itemName || 'این کالا'}»`,
  async read(item) {
    const line = await readLine(item);
    return line || item.kind ? { line } : null;
  },
  valueOf: ({ line }) => line?.qty ?? 0,
  async send(qty, { orderHeaderId, itemId, furtherLineId, kind, ownerNetworkId = '', keepZero }, { line }) {
    const isInGallery = !!kind;
    if (line && (qty > 0 || keepZero || !isInGallery)) await updateLineQty(line.orderDetailId, qty);
    else if (line) await deleteLine(orderHeaderId, line.orderDetailId);
    else if (furtherLineId) throw new WriteStopped(LINE_GONE);
    else if (isInGallery) {
      const items = [{ marketSourceBaseItemId: itemId, orderQty: qty }];
      await addItems(kind, { ownerNetworkId, orderHeaderId, items });
    }
    return null;
  },
};

type LineRemoval = ItemInBasket & {
  orderDetailId: string;
  /** How many the user saw when asked. */
  seenQty: number;
};
type ItemsAddition = {
  kind: BuyingKind;
  ownerNetworkId: string;
  orderHeaderId: string;
  items: readonly AddedItem[];
};
export type CatalogAddition = {
  kind: BuyingKind;
  ownerNetworkId: string;
  marketSourceBaseItemId: string;
  qty: number;
};

type OwnBasket = {
  /** What the basket is for besides the item. */
  purpose: readonly unknown[];
  title?: string;
  /** Makes it, and gives its id. */
  open: () => Promise<string>;
};

/** Puts an item into a basket that is made for it, and gives that one. */
export async function addToOwnBasket(
  { kind, ownerNetworkId, marketSourceBaseItemId: itemId, qty }: CatalogAddition,
  { purpose, title, open }: OwnBasket,
  form: Opening = {},
): Promise<{ orderHeaderId: string }> {
  const left = await unfinishedBaskets.find(purpose, { kind, itemId });
  if (left?.held && left.filling?.form !== form) {
    unfinishedBaskets.finish(left.orderHeaderId);
    throw new WriteStopped(ADDED_BEFORE);
  }
  const orderHeaderId = left?.orderHeaderId ?? (await open());
  const qtys = [...(left?.filling?.itemId === itemId ? left.filling.qtys : []), qty];
  unfinishedBaskets.keep(purpose, { orderHeaderId, title, filling: { itemId, qtys, form } });
  const items = [{ marketSourceBaseItemId: itemId, orderQty: qty }];
  const wasThere = await itemWrites.addItems({ kind, ownerNetworkId, orderHeaderId, items }, form);
  if (wasThere) {
    // By an earlier try, with the quantity that was typed then, or by the campaign, without one.
    const item = { kind, ownerNetworkId, orderHeaderId, itemId };
    const line = await readLine(item);
    await writeField(fieldOf(basketQty, item), qty, { seen: line?.qty ?? 0 });
  }
  unfinishedBaskets.finish(orderHeaderId);
  return { orderHeaderId };
}

const addToNewBasket: Write<CatalogAddition, { orderHeaderId: string }> = (addition, form) => {
  const { kind, ownerNetworkId } = addition;
  const open = () => openNewBasket({ kind, ownerNetworkId, failure: BASKET_NOT_CREATED });
  return addToOwnBasket(addition, { purpose: ['item', kind, ownerNetworkId], open }, form);
};

export const itemWrites = {
  removeLine: removal<LineRemoval, BasketLine, void>({
    record: recordOf,
    read: readLine,
    seen: ({ seenQty }) => ({ تعداد: seenQty }),
    facts: ({ qty }, line) => (isOwnValue(qtyRecord(line), qty ?? 0) ? {} : { تعداد: qty ?? 0 }),
    send: ({ orderHeaderId, orderDetailId }) => deleteLine(orderHeaderId, orderDetailId),
  }),

  /**
   * Of what the basket holds by now, nothing is added again. The service takes all of the rest or none. Tells whether
   * all was there already.
   */
  addItems: defineWrite<ItemsAddition, BasketLine[], boolean>({
    record: ({ orderHeaderId }) => itemsOf(orderHeaderId),
    read: async ({ orderHeaderId }) => (await fetchAllLines(orderHeaderId)).lines,
    judge(lines, { kind, ownerNetworkId, orderHeaderId, items }) {
      const there = new Set(lines.map(({ msbiId }) => msbiId));
      const missing = items.filter(({ marketSourceBaseItemId }) => !there.has(marketSourceBaseItemId));
      if (!missing.length) return { found: true };
      return {
        async send() {
          await addItems(kind, { ownerNetworkId, orderHeaderId, items: missing });
          return false;
        },
      };
    },
    async sendUnread({ kind, ...store }) {
      await addItems(kind, store);
      return false;
    },
  }),

  addToNewBasket,
};
