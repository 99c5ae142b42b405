import { ApiError } from '@/core/http/envelope';
import { skipToast } from '@/core/writes/failures';
import { unlessRefused } from '@/core/writes/write';
import { fetchOrderState } from '../orders/api';
import { ORDER_STATE } from '../orders/orderState';
import { fetchBaskets } from './baskets/api';
import { fetchAllBuyerTracking } from './tracking/api';
import { orderStateOf } from './tracking/rows';

/** Gives nothing for what the service no longer knows. */
export async function orGone<Result>(reading: Promise<Result>): Promise<Result | null> {
  try {
    return await reading;
  } catch (error) {
    if (!(error instanceof ApiError) || error.kind !== 'notFound') throw error;
    skipToast(error);
    return null;
  }
}

/** Where the lists have an order of the buyer; null where none of them has it. */
export async function fetchListedState(orderHeaderId: string): Promise<string | null> {
  const isThis = (order: { orderHeaderId: string }) => order.orderHeaderId === orderHeaderId;
  const [goods, services, requests] = await Promise.all([
    fetchBaskets('goods'),
    fetchBaskets('service'),
    fetchAllBuyerTracking(),
  ]);
  if ([...goods, ...services].some(isThis)) return ORDER_STATE.draft;
  const request = requests.find(isThis);
  return (request && orderStateOf(request)) || null;
}

/**
 * Where an order of the buyer stands by now; null once it is gone. Its header says it at once, but not to every buyer:
 * then the lists do.
 */
export const fetchOwnState = async (orderHeaderId: string): Promise<string | null> =>
  (await unlessRefused(fetchOrderState(orderHeaderId))) || fetchListedState(orderHeaderId);
