import { toPersianDigits } from '@/core/text/digits';
import { change, type Edit, removal } from '@/core/writes/kinds';
import { defineWrite, type Form, type Write, WriteStopped } from '@/core/writes/write';
import type { BuyingKind } from '../../orders/kinds';
import { type AddedItem, addItems, deleteLine, fetchAllLines, fetchBasketLines, updateLineQty } from './api';
import { EMPTY_LINE_QUERY } from './lineQuery';
import { openNewBasket, unfinishedBaskets } from './newBasket';
import type { BasketLine } from './records';
import { type GalleryCommit, galleryCommit } from './rules';

const BASKET_NOT_CREATED = 'سبد ساخته نشد؛ دوباره تلاش کنید.';
const ADDED_BEFORE =
  'تلاش پیشین شما انجام شده است و این کالا در سبد خودش است. اگر سبد دیگری هم با آن می‌خواهید، دوباره بزنید.';
const FOUND_LINES = 50;

/** An item of a basket, and its name in the queue of the basket's writes. */
type ItemInBasket = {
  orderHeaderId: string;
  itemId: string;
  /** Of its line, where one is known: so the service need not give the whole basket. */
  partNumber?: string | null;
  /** What the user knows the item by, where its line isn't known. */
  itemName?: string | null;
};
type LineInBasket = ItemInBasket & { orderDetailId: string };
type Qty = { qty: number };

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
export const readLine = (input: ItemInBasket & { orderDetailId?: string }) =>
  findLine(input, ({ orderDetailId, msbiId }) =>
    input.orderDetailId ? orderDetailId === input.orderDetailId : msbiId === input.itemId,
  );

const itemsOf = (orderHeaderId: string) => ['basket', orderHeaderId, 'items'];

const qtyField = {
  record: ({ orderHeaderId, itemId }: ItemInBasket) => [...itemsOf(orderHeaderId), itemId],
  names: { qty: 'تعداد' },
  textOf: (_: 'qty', { qty }: Qty) => toPersianDigits(qty),
  isOneField: true,
};

type LineQtyEdit = LineInBasket & Edit<Qty>;
type LineRemoval = LineInBasket & {
  /** What the user knows of its quantity: what the screen has read, and what they have typed since. */
  knownQtys: readonly number[];
};
type ItemQtyEdit = ItemInBasket &
  Edit<Qty> & {
    kind: BuyingKind;
    ownerNetworkId: string;
    /** Holds the line in the basket at quantity 0. */
    keepZero?: boolean;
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

const setItemQty = change<ItemQtyEdit, Qty, { line?: BasketLine }, GalleryCommit | null>({
  ...qtyField,
  read: async (input) => ({ line: await readLine(input) }),
  valuesOf: ({ line }) => ({ qty: line?.qty ?? 0 }),
  async send({ qty }, { kind, ownerNetworkId, orderHeaderId, itemId, keepZero }, { line }) {
    const commit = galleryCommit(itemId, qty, new Map(line && [[itemId, line]]), keepZero);
    if (commit?.kind === 'add') {
      const items = [{ marketSourceBaseItemId: itemId, orderQty: qty }];
      await addItems(kind, { ownerNetworkId, orderHeaderId, items });
    } else if (commit?.kind === 'update') await updateLineQty(commit.orderDetailId, commit.qty);
    else if (commit) await deleteLine(orderHeaderId, commit.orderDetailId);
    return commit;
  },
  found: () => null,
});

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
  form: Form = {},
): Promise<{ orderHeaderId: string }> {
  const left = await unfinishedBaskets.find(purpose, { kind, itemId });
  if (left?.held && left.filling?.form !== form) {
    unfinishedBaskets.finish(purpose);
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
    await setItemQty({ ...item, seen: { qty: line?.qty ?? 0 }, typed: { qty } }, form);
  }
  unfinishedBaskets.finish(purpose);
  return { orderHeaderId };
}

const addToNewBasket: Write<CatalogAddition, { orderHeaderId: string }> = (addition, form) => {
  const { kind, ownerNetworkId } = addition;
  const open = async () =>
    (await openNewBasket({ kind, ownerNetworkId }, { failure: BASKET_NOT_CREATED })).orderHeaderId;
  return addToOwnBasket(addition, { purpose: ['item', kind, ownerNetworkId], open }, form);
};

export const itemWrites = {
  /** Of a line that the user sees: where it is gone, it stays so. */
  setLineQty: change<LineQtyEdit, Qty, BasketLine, void>({
    ...qtyField,
    read: readLine,
    valuesOf: ({ qty }) => ({ qty: qty ?? 0 }),
    send: ({ qty }, { orderDetailId }) => updateLineQty(orderDetailId, qty),
  }),

  removeLine: removal<LineRemoval, BasketLine, void>({
    record: ({ orderHeaderId, itemId, orderDetailId }) => [...itemsOf(orderHeaderId), itemId, orderDetailId],
    read: readLine,
    differs: ({ qty }, { knownQtys }) =>
      !knownQtys.includes(qty ?? 0) &&
      `در این فاصله تعداد این قلم به ${toPersianDigits(qty ?? 0)} تغییر کرده است؛ حذف نشد. اگر باز هم حذف می‌کنید، دوباره بزنید.`,
    send: ({ orderHeaderId, orderDetailId }) => deleteLine(orderHeaderId, orderDetailId),
  }),

  /** Makes the basket hold that many of the item; gives what that took, or null where it held them already. */
  setItemQty,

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
  }),

  addToNewBasket,
};
