import { useQueryClient } from '@tanstack/react-query';
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { useShopId } from '@/core/queries';
import { skipToast } from '@/core/writes/failures';
import { showToast } from '@/design/feedback/toast';
import type { SalesCampaign } from '../../orders/campaigns/records';
import { useStores } from '../baskets/queries';
import type { BasketRow, SellerStore } from '../baskets/records';
import { basketKeys } from '../keys';
import type { CampaignBasketsRequest } from './api';
import { useBuyWithCampaign, useFindCampaignBaskets } from './queries';

const TEXTS = {
  created: 'سبد خرید با طرح فروش افزوده شد.',
  notFound: 'سبدهای این طرح خوانده نشد.',
  notCreated: 'سبد خرید با طرح ساخته نشد.',
} as const;

export type CampaignTarget = {
  sellerOwnerId: string;
  campaign: SalesCampaign;
  /** The store that the buyer is in; the seller's first one when there is none. */
  ownerNetworkId?: string | null;
};

type CampaignChoices = { target: CampaignTarget; rows: BasketRow[] };

const requestOf = ({ sellerOwnerId, campaign, ownerNetworkId }: CampaignTarget): CampaignBasketsRequest => ({
  sellerOwnerId,
  ownerNetworkId,
  salesCampaignId: campaign.salesCampaignId,
  campaignTitle: campaign.title,
});

/** What went wrong in its own words, whoever says it. */
export function messageOf(error: unknown, fallback: string): string {
  skipToast(error);
  return (error instanceof Error && error.message) || fallback;
}

/** Goes to the screen of a campaign's basket, unless the buyer has gone elsewhere by then. */
export function useShowCampaignBasket(enabled = true) {
  const client = useQueryClient();
  const shop = useShopId();
  useStores(enabled);
  const isHere = useRef(true);
  useFocusEffect(
    useCallback(() => {
      isHere.current = true;
      return () => {
        isHere.current = false;
      };
    }, []),
  );
  return ({ sellerOwnerId, campaign, ownerNetworkId }: CampaignTarget, orderHeaderId: string) => {
    if (!isHere.current) return;
    // Read when it is needed: the stores may have arrived while the basket was being made.
    const stores = client.getQueryData<SellerStore[]>(basketKeys.stores(shop)) ?? [];
    const store = stores.find(
      (candidate) =>
        candidate.masterOwnerId === sellerOwnerId &&
        (!ownerNetworkId || candidate.ownerNetworkId === ownerNetworkId),
    );
    router.push({
      pathname: '/basket/[id]',
      params: {
        id: orderHeaderId,
        storeId: store?.ownerNetworkId ?? '',
        storeName: store?.masterOwnerBusinessName ?? '',
        title: campaign.title,
        kind: 'goods',
      },
    });
  };
}

/**
 * Takes the buyer to the basket of a campaign: to the only open one, to a new one when there is none, and to the
 * one picked from `choices` when there are several.
 */
export function useOpenCampaignBasket(onOpened?: () => void) {
  const [choices, setChoices] = useState<CampaignChoices | null>(null);
  const search = useFindCampaignBaskets();
  const purchase = useBuyWithCampaign();
  const showBasket = useShowCampaignBasket();

  const show = (target: CampaignTarget, orderHeaderId: string) => {
    setChoices(null);
    onOpened?.();
    showBasket(target, orderHeaderId);
  };

  const create = (target: CampaignTarget) =>
    purchase.mutate(
      { ...requestOf(target), forceNew: true },
      {
        onSuccess: (orderHeaderId) => {
          showToast(TEXTS.created, 'success');
          show(target, orderHeaderId);
        },
        onError: (error) => showToast(messageOf(error, TEXTS.notCreated), 'danger'),
      },
    );

  const open = (target: CampaignTarget) =>
    search.mutate(requestOf(target), {
      onSuccess: (rows) => {
        const [only] = rows;
        if (!only) create(target);
        else if (rows.length === 1) show(target, only.orderHeaderId);
        else setChoices({ target, rows });
      },
      onError: (error) => showToast(messageOf(error, TEXTS.notFound), 'danger'),
    });

  const creating = purchase.isPending;
  const finding = search.isPending;
  const pending = creating ? purchase.variables : finding ? search.variables : null;
  return {
    open,
    choices,
    pick: (orderHeaderId: string) => {
      if (choices) show(choices.target, orderHeaderId);
    },
    createNew: () => {
      if (choices) create(choices.target);
    },
    dismissChoices: () => setChoices(null),
    creating,
    finding,
    working: creating || finding,
    pendingCampaignId: pending?.salesCampaignId ?? null,
  };
}
