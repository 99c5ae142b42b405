/*
 * Offers one cart to the chat, whichever of two places holds it: the basket shared with a seller
 * or a list on the phone. Drawing goes by the seller known at render, while an update first waits
 * for the seller query and then picks the place to write to. Failures of either step end in a
 * toast and a result marked as unknown.
 */
import { useQueryClient } from '@tanstack/react-query';
import { createObservable, useObservable } from '@/core/observable';
import { useShopId } from '@/core/queries';
import { useSession } from '@/core/session/SessionProvider';
import { shownText } from '@/core/writes/failures';
import { showToast } from '@/design/feedback/toastStore';
import type { CartChange, CartUpdate } from './cartLines';
import { localCartOf } from './localCart';
import type { CartLine } from './records';
import { cartSellerQuery, NOT_UPDATED, useCartSellerOwnerId, useSharedCart } from './sharedCart';

const NO_LINES: readonly CartLine[] = [];
/**
 * One constant observable, so that renders without a list on the phone subscribe to the same
 * object.
 */
const NO_CART = createObservable(NO_LINES);

/** Never rejects. Until the seller is known, nobody can say which cart is meant: then nothing changes. */
async function writeKnownCart(
  seller: Promise<string | null>,
  write: (sellerOwnerId: string | null) => Promise<CartUpdate>,
): Promise<CartUpdate> {
  try {
    // The inner await matters: without it a rejected write would leave the function past the
    // catch.
    return await write(await seller);
  } catch (error) {
    showToast(shownText(error, NOT_UPDATED), 'danger');
    return { before: NO_LINES, after: NO_LINES, isUnknown: true };
  }
}

/** The draft basket at the account's cart seller; without one a list on the phone. */
export function useCart() {
  const client = useQueryClient();
  const shop = useShopId();
  const userId = useSession().user?.userId;
  const sellerOwnerId = useCartSellerOwnerId();
  const shared = useSharedCart(sellerOwnerId);
  // Null means that there is no seller; any other value gives the empty list, so the phone's lines
  // do not flash up while the seller is still being looked up.
  const localLines = useObservable(sellerOwnerId === null ? localCartOf(userId, shop).lines : NO_CART);

  return {
    lines: sellerOwnerId ? shared.lines : localLines,
    update: (change: CartChange) =>
      writeKnownCart(client.ensureQueryData(cartSellerQuery(shop)), (seller) =>
        seller ? shared.update(change, seller) : localCartOf(userId, shop).update(change),
      ),
  };
}
