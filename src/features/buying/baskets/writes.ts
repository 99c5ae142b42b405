import { useQueryClient } from '@tanstack/react-query';
import { writeOnce } from '@/core/lostAnswers';
import { invalidate, useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes';
import { basketKeys, ORDERS_ELSEWHERE } from '../keys';
import {
  addBasket,
  deleteBaskets,
  fetchBasketLines,
  fetchBaskets,
  sendBasket,
  setBasketWarehouse,
  updateBasketTitle,
} from './api';
import { idsOf, newBasketIn } from './newBasket';
import type { BasketRow, NewBasket } from './records';
import { NO_LINE_CHANGED, refreshBaskets, refreshDrafts } from './refresh';

/** Of either kind. */
async function findDraft(orderHeaderId: string): Promise<BasketRow | undefined> {
  const drafts = await Promise.all([fetchBaskets('goods'), fetchBaskets('service')]);
  return drafts.flat().find((draft) => draft.orderHeaderId === orderHeaderId);
}

/** The new basket would be made any number of times: one whose answer was lost is looked for among the drafts. */
export function useAddBasket() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite<NewBasket, true, BasketRow[] | undefined>({
    write: async (basket) => {
      await addBasket(basket);
      return true;
    },
    before: ({ kind }) => client.getQueryData(basketKeys.list(shop, kind)),
    find: async (basket, known) =>
      known && newBasketIn(await fetchBaskets(basket.kind), idsOf(known), basket) ? true : undefined,
    outdates: () => refreshBaskets(client, shop),
  });
}

export function useUpdateBasketTitle() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite({
    write: ({ orderHeaderId, title }: { orderHeaderId: string; title: string }) =>
      writeOnce(updateBasketTitle(orderHeaderId, title), async () => {
        const draft = await findDraft(orderHeaderId);
        return !!draft && (draft.title ?? '').trim() === title.trim();
      }),
    outdates: () => refreshDrafts(client, shop, NO_LINE_CHANGED),
  });
}

export function useDeleteBasket() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite({
    write: (orderHeaderId: string) =>
      writeOnce(deleteBaskets([orderHeaderId]), async () => !(await findDraft(orderHeaderId))),
    outdates: () => refreshBaskets(client, shop),
  });
}

/** Sending goes on without waiting for the screens. */
export function useSetWarehouse() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite({
    write: ({ orderHeaderId, warehouseId }: { orderHeaderId: string; warehouseId: string }) =>
      writeOnce(
        setBasketWarehouse(orderHeaderId, warehouseId),
        async () => (await fetchBasketLines(orderHeaderId, 1, 1)).header.warehouseId === warehouseId,
      ),
    outdates: () => refreshDrafts(client, shop, NO_LINE_CHANGED),
    waitsForScreens: false,
  });
}

/** Await `lineWritesOf(orderHeaderId).flush()` first, or the basket goes out without its last changes. */
export function useSendBasket() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite({
    write: (orderHeaderId: string) =>
      writeOnce(sendBasket(orderHeaderId), async () => !(await findDraft(orderHeaderId))),
    outdates: () =>
      Promise.all([
        refreshDrafts(client, shop, NO_LINE_CHANGED),
        invalidate(client, [basketKeys.tracking(shop), ...ORDERS_ELSEWHERE]),
      ]),
    waitsForScreens: false,
  });
}
