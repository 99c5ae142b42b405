import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useObservable } from '@/core/observable';
import { useShopId } from '@/core/queries';
import { useSession } from '@/core/SessionProvider';
import type { CartChange } from './cartLines';
import { localCartOf } from './localCart';
import { cartSellerQuery, useCartSellerOwnerId, useSharedCart } from './sharedCart';

/** The draft basket at the account's cart seller; without one a list on the phone. */
export function useCart() {
  const client = useQueryClient();
  const shop = useShopId();
  const userId = useSession().user?.userId;
  const [local] = useState(() => localCartOf(userId));
  const localLines = useObservable(local.lines);
  const sellerOwnerId = useCartSellerOwnerId();
  const shared = useSharedCart(sellerOwnerId);

  return {
    lines: sellerOwnerId ? shared.lines : localLines,
    async update(change: CartChange) {
      // Until the seller is known, nobody can say which cart is meant.
      const seller = sellerOwnerId ?? (await client.ensureQueryData(cartSellerQuery(shop)).catch(() => null));
      return seller ? shared.update(change, seller) : local.update(change);
    },
  };
}
