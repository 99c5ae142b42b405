/*
 * Wraps the campaign requests in React Query hooks whose cache keys carry the shop's id, so one
 * shop does not see another's data. Small hooks feed larger ones: a basket leads to its campaign
 * id, that to the seller's available campaigns, and those to sets of item ids. Missing ids are
 * accepted throughout the reads and switch the query off. The writes name the cached entries that
 * they make outdated.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { keepRowsOf, MINUTE_MS, refreshPages, useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import { fetchAvailableCampaigns, fetchBasketCampaign, fetchMyCampaigns } from '../../orders/campaigns/api';
import type { SalesCampaign } from '../../orders/campaigns/records';
import {
  type CampaignItem,
  campaignItemIdsOf,
  isItemInCampaign,
  mandatoryItemIdsOf,
} from '../../orders/campaigns/rules';
import { useStores } from '../baskets/queries';
import { basketKeys, campaignKeys } from '../keys';
import {
  fetchBuyerPreview,
  fetchBuyerVouchers,
  fetchCampaignBaskets,
  fetchCampaignItems,
  fetchMyCampaignReport,
  type PreviewRequest,
  voucherCodeOf,
} from './api';
import { buyWithCampaign, campaignWrites } from './writes';

/**
 * One shared set, so that renders without a campaign get the same reference and memoised consumers
 * do not run again.
 */
const NO_ITEMS: ReadonlySet<string> = new Set();

/**
 * Ids often come from data that is still loading. Hooks must be called on every render, so the
 * reads below take a missing id as an empty key and disable themselves.
 */
type Id = string | null | undefined;

export function useMyCampaigns(enabled = true) {
  return useQuery({
    queryKey: campaignKeys.mine(useShopId()),
    queryFn: ({ signal }) => fetchMyCampaigns(signal),
    enabled,
    staleTime: 5 * MINUTE_MS,
  });
}

export function useAvailableCampaigns(sellerOwnerId: Id) {
  const seller = sellerOwnerId ?? '';
  return useQuery({
    queryKey: campaignKeys.available(useShopId(), seller),
    queryFn: ({ signal }) => fetchAvailableCampaigns(seller, signal),
    enabled: !!seller,
    staleTime: 5 * MINUTE_MS,
  });
}

export function useBasketCampaign(orderHeaderId: Id, enabled = true) {
  const order = orderHeaderId ?? '';
  return useQuery({
    queryKey: campaignKeys.order(useShopId(), order),
    queryFn: ({ signal }) => fetchBasketCampaign(order, signal),
    enabled: enabled && !!order,
  });
}

export function useBuyerVouchers(sellerOwnerId: Id) {
  const seller = sellerOwnerId ?? '';
  return useQuery({
    queryKey: campaignKeys.vouchers(useShopId(), seller),
    queryFn: ({ signal }) => fetchBuyerVouchers(seller, signal),
    enabled: !!seller,
  });
}

/** `linesVersion` is any value that changes when the basket's lines were read again. */
export function useBasketCampaignEstimate(
  sellerOwnerId: Id,
  orderHeaderId: Id,
  salesCampaignId: Id,
  linesVersion: string | number,
) {
  // An empty campaign id becomes null as well, and null disables the query: fetchBuyerPreview
  // could preview without a campaign, but this estimate is made for a chosen one.
  const [seller, order, campaign] = [sellerOwnerId ?? '', orderHeaderId ?? '', salesCampaignId || null];
  const shop = useShopId();
  // linesVersion stands in the key alone and is not sent. A new value makes a new entry, which is
  // how a change of lines leads to a new estimate although the ids are the same.
  return useQuery({
    queryKey: campaignKeys.estimate(shop, order, campaign, linesVersion),
    queryFn: ({ signal }) =>
      fetchBuyerPreview({ sellerOwnerId: seller, orderHeaderId: order, salesCampaignId: campaign }, signal),
    enabled: !!seller && !!order && !!campaign,
    staleTime: MINUTE_MS,
    // The figures must not blink at every change of a line, nor show those of another basket.
    placeholderData: keepRowsOf([...campaignKeys.all(shop), 'estimate', order]),
  });
}

export function useCampaignItemsTable(sellerOwnerId: Id, salesCampaignId: Id) {
  const [seller, campaign] = [sellerOwnerId ?? '', salesCampaignId ?? ''];
  return useQuery({
    queryKey: campaignKeys.items(useShopId(), seller, campaign),
    queryFn: ({ signal }) => fetchCampaignItems(seller, campaign, signal),
    enabled: !!seller && !!campaign,
  });
}

export function useMyCampaignReport() {
  return useQuery({
    queryKey: campaignKeys.report(useShopId()),
    queryFn: ({ signal }) => fetchMyCampaignReport(signal),
  });
}

/** The campaign that a basket was opened for, with its conditions. */
export function useBasketCampaignDetail(orderHeaderId: Id, sellerOwnerId: Id): SalesCampaign | undefined {
  // Two reads in a row. Until the first gives a campaign id, the second gets null as its seller
  // and stays off, so a basket without a campaign costs no request for the available ones.
  const campaignId = useBasketCampaign(orderHeaderId).data?.salesCampaignId;
  const available = useAvailableCampaigns(campaignId ? sellerOwnerId : null).data;
  // Undefined covers several cases: still loading, no campaign on the basket, or a campaign that
  // is not among those available now.
  return campaignId ? available?.find(({ salesCampaignId }) => salesCampaignId === campaignId) : undefined;
}

export function useCampaignItemIds(orderHeaderId: Id, sellerOwnerId: Id): ReadonlySet<string> {
  const campaign = useBasketCampaignDetail(orderHeaderId, sellerOwnerId);
  // An empty set may also mean that the campaign has not loaded, so it does not prove that the
  // basket has none.
  return campaign ? campaignItemIdsOf(campaign) : NO_ITEMS;
}

export function useMandatoryItemIds(orderHeaderId: Id, sellerOwnerId: Id): ReadonlySet<string> {
  const campaign = useBasketCampaignDetail(orderHeaderId, sellerOwnerId);
  return campaign ? mandatoryItemIdsOf(campaign) : NO_ITEMS;
}

/** The seller business behind a store. */
export function useSellerOfNetwork(storeId: Id): string | undefined {
  const stores = useStores(!!storeId).data;
  // A null owner becomes undefined, so callers have one form of "not known", be it an unknown
  // store or a list not yet loaded.
  return stores?.find(({ ownerNetworkId }) => ownerNetworkId === storeId)?.masterOwnerId ?? undefined;
}

export function useCampaignTitlesOfItem(storeId: Id): (item: CampaignItem) => string[] {
  const campaigns = useAvailableCampaigns(useSellerOfNetwork(storeId)).data;
  // A plain function and not a hook, so a list may call it for its rows. If the first and third of
  // three campaigns hold the item, it gives those two titles; an item without an id, or campaigns
  // not yet loaded, give an empty list.
  return (item) =>
    item.marketSourceBaseItemId
      ? (campaigns ?? []).flatMap((campaign) => (isItemInCampaign(campaign, item) ? campaign.title : []))
      : [];
}

/** No code takes off the voucher that the user sees on the order. */
export function useRedeemVoucher(orderHeaderId: string) {
  const shop = useShopId();
  const all = basketKeys.all(shop);
  // Null both when the order has no voucher and when its campaign has not been read yet.
  const shown = useBasketCampaign(orderHeaderId).data?.voucherCode ?? null;
  // Hands over the code on the screen together with the typed one, which lets the write compare
  // the two. Null passes through unchanged and remains the sign for removal. Lists and lines of
  // baskets are named as outdated along with the order's campaign and the vouchers.
  return useWrite(
    (code: string | null, form) =>
      campaignWrites.redeem(
        {
          orderHeaderId,
          seen: { voucherCode: shown },
          typed: { voucherCode: code && voucherCodeOf(code) },
        },
        form,
      ),
    {
      outdates: [
        campaignKeys.order(shop, orderHeaderId),
        [...campaignKeys.all(shop), 'vouchers'],
        [...all, 'list'],
        [...all, 'lines'],
      ],
    },
  );
}

export function useBuyWithCampaign() {
  const client = useQueryClient();
  const shop = useShopId();
  const gallery = [...basketKeys.all(shop), 'gallery'];
  return useWrite(buyWithCampaign, {
    outdates: () =>
      Promise.all([
        client.invalidateQueries({
          queryKey: basketKeys.all(shop),
          // Index 2 is the place of 'gallery' only while basketKeys.all has two parts; a longer
          // prefix would move it, and the gallery would be invalidated with the rest.
          predicate: ({ queryKey }) => queryKey[2] !== 'gallery',
        }),
        // A purchase changes no item: a gallery of many pages stays as it is.
        refreshPages(client, gallery, () => false),
      ]),
    // The way to the new basket must not wait for all that the screens behind it show.
    waitsForScreens: false,
    shownIn: basketKeys.list(shop, 'goods'),
  });
}

/**
 * A mutation and not a query, so it runs when the buyer asks and reads the baskets anew, without
 * an answer from the cache.
 */
export const useFindCampaignBaskets = () => useMutation({ mutationFn: fetchCampaignBaskets });

export const useBuyerPreview = () =>
  useMutation({ mutationFn: (request: PreviewRequest) => fetchBuyerPreview(request) });
