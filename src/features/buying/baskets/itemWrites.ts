import { useMutation, useQueryClient } from '@tanstack/react-query';
import { lineWritesOf } from '@/core/lineWrites';
import { writeOnce } from '@/core/lostAnswers';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes';
import { isLost } from '@/core/writes/failures';
import type { BuyingKind } from '../../orders/kinds';
import { basketKeys } from '../keys';
import {
  addGalleryItem,
  deleteLine,
  fetchAllLines,
  fetchBasketLines,
  type GalleryAddition,
  updateLineQty,
} from './api';
import { finishNewBasket, openNewBasket } from './newBasket';
import { allLinesQuery } from './queries';
import type { BasketLine, NewBasket } from './records';
import {
  ANY_CHANGE,
  changedLine,
  type LinesChange,
  refreshBaskets,
  refreshDrafts,
  removedLine,
} from './refresh';
import { type GalleryCommit, galleryCommit } from './rules';

const BASKET_NOT_CREATED = 'سبد ساخته نشد؛ دوباره تلاش کنید.';

/**
 * The quantity that was written last to each line, as the screens may still hold the one before it; not a number
 * while the service has not answered.
 */
const writtenQtys = new Map<string, number>();

/** Whether the basket is as a write whose answer was lost was to leave it. */
const becomes = (orderHeaderId: string, isDone: (lines: BasketLine[]) => boolean) => async () =>
  isDone((await fetchAllLines(orderHeaderId)).lines);

async function writeLineQty(orderHeaderId: string, orderDetailId: string, qty: number) {
  writtenQtys.set(orderDetailId, Number.NaN);
  await writeOnce(
    updateLineQty(orderDetailId, qty),
    becomes(orderHeaderId, (lines) =>
      lines.some((line) => line.orderDetailId === orderDetailId && line.qty === qty),
    ),
  );
  writtenQtys.set(orderDetailId, qty);
}

const removeLine = (orderHeaderId: string, orderDetailId: string) =>
  writeOnce(
    deleteLine(orderHeaderId, orderDetailId),
    becomes(orderHeaderId, (lines) => lines.every((line) => line.orderDetailId !== orderDetailId)),
  );

const addItem = (addition: GalleryAddition) =>
  writeOnce(
    addGalleryItem(addition),
    becomes(addition.orderHeaderId, (lines) =>
      lines.some(({ msbiId, qty }) => msbiId === addition.marketSourceBaseItemId && qty === addition.qty),
    ),
  );

/** Whether there is nothing to write to give a line that quantity. */
export const holdsQty = ({ orderDetailId, qty }: BasketLine, wanted: number) =>
  (qty ?? 0) === wanted && (writtenQtys.get(orderDetailId) ?? wanted) === wanted;

/** A line and its name in the queue of the basket's writes. */
type LineInBasket = { orderHeaderId: string; itemId: string; orderDetailId: string };

/**
 * Writes to one item of a basket after the earlier writes to it. The caller waits until the screens hold the
 * change; later writes, and sending, do not.
 */
function useWriteInTurn() {
  const client = useQueryClient();
  const shop = useShopId();
  return async <Result>(
    { orderHeaderId, itemId }: Pick<LineInBasket, 'orderHeaderId' | 'itemId'>,
    write: () => Promise<Result>,
    /** What the write has done to the lines; null for nothing. */
    changeOf: (result: Result) => LinesChange | null,
  ): Promise<Result> => {
    let refreshed: Promise<unknown> | undefined;
    const written = await lineWritesOf(orderHeaderId).write(itemId, async () => {
      try {
        const result = await write();
        const change = changeOf(result);
        // Begins here, so that the next write finds the lines marked as outdated.
        if (change) refreshed = refreshDrafts(client, shop, change);
        return result;
      } catch (error) {
        // Refused: somebody else has changed the basket. Without a connection a new reading would only fail too.
        if (!isLost(error)) refreshDrafts(client, shop);
        throw error;
      }
    });
    await refreshed;
    return written;
  };
}

export function useUpdateLineQty() {
  const writeInTurn = useWriteInTurn();
  return useMutation({
    mutationFn: ({ orderDetailId, qty, ...line }: LineInBasket & { qty: number }) =>
      writeInTurn(
        line,
        () => writeLineQty(line.orderHeaderId, orderDetailId, qty),
        () => changedLine(orderDetailId, qty),
      ),
  });
}

export function useDeleteLine() {
  const writeInTurn = useWriteInTurn();
  return useMutation({
    mutationFn: ({ orderDetailId, ...line }: LineInBasket) =>
      writeInTurn(
        line,
        () => removeLine(line.orderHeaderId, orderDetailId),
        () => removedLine(orderDetailId),
      ),
  });
}

export type CatalogAddition = {
  kind: BuyingKind;
  ownerNetworkId: string;
  /** Without it the item goes into a new basket. */
  orderHeaderId?: string | null;
  marketSourceBaseItemId: string;
  qty: number;
};

async function addToNewBasket(addition: CatalogAddition): Promise<string> {
  const { kind, ownerNetworkId, marketSourceBaseItemId: itemId, qty } = addition;
  const input: NewBasket = { kind, ownerNetworkId };
  // A lost answer may hide that the item did arrive: then it is the only line.
  let arrived: BasketLine | undefined;
  const { orderHeaderId } = await openNewBasket(input, {
    failure: BASKET_NOT_CREATED,
    isUntouched: async (basket) => {
      if (!basket.itemCount) return true;
      const { lines } = await fetchBasketLines(basket.orderHeaderId, 1, 2);
      arrived = lines.length === 1 && lines[0]?.msbiId === itemId ? lines[0] : undefined;
      return !!arrived;
    },
  });
  if (!arrived) {
    await addItem({ kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId: itemId, qty });
  } else if (arrived.qty !== qty) {
    await writeLineQty(orderHeaderId, arrived.orderDetailId, qty);
  }
  finishNewBasket(input);
  return orderHeaderId;
}

/** Gives the basket that the item went into. */
export function useAddCatalogItem() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite({
    write: async (addition: CatalogAddition): Promise<{ orderHeaderId: string }> => {
      const { orderHeaderId } = addition;
      if (!orderHeaderId) return { orderHeaderId: await addToNewBasket(addition) };
      await addItem({ ...addition, orderHeaderId });
      return { orderHeaderId };
    },
    outdates: () => refreshBaskets(client, shop),
  });
}

export type ItemQtyChange = {
  kind: BuyingKind;
  ownerNetworkId: string;
  orderHeaderId: string;
  marketSourceBaseItemId: string;
  qty: number;
  /** Holds the line in the basket at quantity 0. */
  keepZero?: boolean;
};
export type ItemQtyOutcome = 'added' | 'updated' | 'removed' | 'unchanged';

function changeOf(commit: GalleryCommit | null): LinesChange | null {
  if (!commit) return null;
  if (commit.kind === 'add') return ANY_CHANGE;
  return commit.kind === 'update'
    ? changedLine(commit.orderDetailId, commit.qty)
    : removedLine(commit.orderDetailId);
}

const OUTCOMES = { add: 'added', update: 'updated', remove: 'removed' } as const;

/**
 * Sets the quantity of an item in a basket and gives what that came to. A change waits for the earlier ones of
 * the same item and for the lines as they left them, so that a double tap adds the item once.
 */
export function useSetItemQty() {
  const client = useQueryClient();
  const shop = useShopId();
  const writeInTurn = useWriteInTurn();

  async function apply(change: ItemQtyChange): Promise<GalleryCommit | null> {
    const { kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId, qty, keepZero } = change;
    const { lines } = await client.fetchQuery({
      ...allLinesQuery(shop, orderHeaderId),
      staleTime: MINUTE_MS / 2,
    });
    const line = lines.findLast(({ msbiId }) => msbiId === marketSourceBaseItemId);
    const lineOfItem = new Map(line && [[marketSourceBaseItemId, line]]);
    const commit = galleryCommit(marketSourceBaseItemId, qty, lineOfItem, keepZero);
    try {
      if (commit?.kind === 'add') {
        await addItem({ kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId, qty });
      } else if (commit?.kind === 'update') {
        await writeLineQty(orderHeaderId, commit.orderDetailId, commit.qty);
      } else if (commit) {
        await removeLine(orderHeaderId, commit.orderDetailId);
      }
    } catch (error) {
      // The answer may have been lost on its way: the next change has to read the lines first.
      await client.invalidateQueries({
        queryKey: basketKeys.allLines(shop, orderHeaderId),
        refetchType: 'none',
      });
      throw error;
    }
    return commit;
  }

  return useMutation({
    mutationFn: async (change: ItemQtyChange): Promise<ItemQtyOutcome> => {
      const item = { orderHeaderId: change.orderHeaderId, itemId: change.marketSourceBaseItemId };
      const commit = await writeInTurn(item, () => apply(change), changeOf);
      return commit ? OUTCOMES[commit.kind] : 'unchanged';
    },
  });
}
