/*
 * Holds the choices for a new basket and derives from them what can still be chosen. The raw picks
 * are state; the options, the effective store and the seller are worked out on each render from
 * the picks and the query data. The two pick functions keep the choices consistent by clearing
 * what no longer belongs together.
 */
import { useState } from 'react';
import { MISSING } from '@/design/format/money';
import { onlyOr } from '@/design/pickers/SelectField';
import type { BuyingKind } from '../../../orders/kinds';
import { useMyCampaigns } from '../../campaigns/queries';
import { useDefaultLists, useOwnerSources, useStores } from '../queries';

const optionOf = (value: string, name: string | null | undefined) => ({
  value,
  label: name?.trim() || MISSING,
});

/**
 * What a new basket is to be. A store and a campaign narrow each other down: both belong to one seller. The lists and
 * the sources are those of the store.
 */
export function useBasketForm(kind: BuyingKind) {
  // The raw pick. What follows reads `store`, which is this pick checked against the options
  // currently offered.
  const [pickedStore, setPickedStore] = useState<string | null>(null);
  const [pickedCampaign, setPickedCampaign] = useState<string | null>(null);
  const [list, setList] = useState<string | null>(null);
  const [source, setSource] = useState<string | null>(null);
  const [title, setTitle] = useState('');

  const isGoods = kind === 'goods';
  const stores = useStores(true);
  const myCampaigns = useMyCampaigns(isGoods);

  // Flattened so that each campaign carries its seller, which the narrowing below compares. For a
  // service basket there are none.
  const offers = isGoods
    ? (myCampaigns.data ?? []).flatMap(({ sellerOwnerId, campaigns }) =>
        campaigns.map((campaign) => ({ sellerOwnerId, campaign })),
      )
    : [];
  const offerOf = (id: string | null) => offers.find(({ campaign }) => campaign.salesCampaignId === id);
  const offer = offerOf(pickedCampaign);

  const storeOptions = (stores.data ?? [])
    .filter(({ masterOwnerId }) => !offer || masterOwnerId === offer.sellerOwnerId)
    .map(({ ownerNetworkId, masterOwnerBusinessName }) => optionOf(ownerNetworkId, masterOwnerBusinessName));
  const store = onlyOr(pickedStore, storeOptions);
  const sellerOf = (id: string | null) =>
    stores.data?.find(({ ownerNetworkId }) => ownerNetworkId === id)?.masterOwnerId;
  const seller = sellerOf(store);

  const lists = useDefaultLists(store).data ?? [];
  const sources = useOwnerSources(store).data ?? [];

  return {
    store,
    storeOptions,
    areStoresLoading: stores.isLoading,
    // Null is ignored, so a store can be replaced but not cleared. List and source belong to the
    // old store and go; the campaign goes only if the new store has another seller. That seller is
    // looked up from `next`, as `seller` still describes the old store during this call.
    pickStore(next: string | null) {
      if (!next) return;
      setPickedStore(next);
      setList(null);
      setSource(null);
      if (offer && sellerOf(next) !== offer.sellerOwnerId) setPickedCampaign(null);
    },

    /** The chosen campaign, with its seller. */
    offer,
    campaigns: offers
      .filter(({ sellerOwnerId }) => !store || sellerOwnerId === seller)
      .map(({ campaign }) => campaign),
    // Null drops the campaign and leaves the store as it is. A campaign of the current seller
    // keeps store and source; one of another seller moves to the first store of that seller. With
    // s1 of seller x chosen, a campaign of y leads to s2.
    pickCampaign(id: string | null) {
      setPickedCampaign(id);
      const next = offerOf(id);
      if (!next) return;
      setList(null);
      if (seller === next.sellerOwnerId) return;
      const first = stores.data?.find(({ masterOwnerId }) => masterOwnerId === next.sellerOwnerId);
      setPickedStore(first?.ownerNetworkId ?? null);
      setSource(null);
    },

    list,
    listOptions: lists.map(({ id, listName }) => optionOf(id, listName)),
    setList,

    source,
    sourceOptions: sources.map(({ ownerSourceId, ownerSourceName }) =>
      optionOf(ownerSourceId, ownerSourceName),
    ),
    setSource,

    title,
    setTitle,
  };
}
