import { useState } from 'react';
import { shownText } from '@/core/writes/failures';
import { MANDATORY_ZERO } from '../../../orders/campaigns/rules';
import type { BuyingKind } from '../../../orders/kinds';
import { sellerOpenBaskets, useAllBasketLines, useBaskets } from '../../baskets/queries';
import { galleryCommit, linesByItem } from '../../baskets/rules';
import { useAddCatalogItem, useDeleteLine, useSetItemQty } from '../../baskets/useItemWrites';
import {
  useAvailableCampaigns,
  useCampaignItemIds,
  useMandatoryItemIds,
  useSellerOfNetwork,
} from '../../campaigns/queries';
import { minOrderQtyOf } from '../../quantity/orderUnits';
import type { GalleryItem } from '../records';
import { useAddToCampaignBasket } from './campaignAddition';

const TEXTS = {
  chooseTarget: 'سبد مقصد را انتخاب کنید، یا «ایجاد سبد جدید» را بزنید.',
  enterQty: 'تعداد را وارد کنید.',
  failed: 'ذخیره در سبد انجام نشد؛ دوباره تلاش کنید.',
} as const;

const NOTHING_MISSING = { target: null, qty: null };

export type Target = { kind: 'draft' | 'campaign'; id: string } | { kind: 'new' };

/** An item of a store, which is to go into one of the buyer's baskets there. */
export type AddedItem = {
  kind: BuyingKind;
  ownerNetworkId: string;
  item: GalleryItem;
  /** A quantity that was chosen before. */
  initialQty?: number;
};

/** How many of an item go into which basket. */
export function useBasketAddition(added: AddedItem, onSaved: () => void) {
  const { kind, ownerNetworkId, item, initialQty } = added;
  const marketSourceBaseItemId = item.marketSourceBaseItemId ?? '';
  const [chosen, setChosen] = useState<Target | null>(null);
  const [qty, setQty] = useState(initialQty ?? minOrderQtyOf(item));
  /** The basket that `qty` was last set for. */
  const [qtyBasket, setQtyBasket] = useState<string | null>(null);
  const [attempted, setAttempted] = useState(false);
  const [message, setMessage] = useState('');
  const [isSaving, setIsSaving] = useState(false);

  const drafts = useBaskets(kind);
  const baskets = sellerOpenBaskets(drafts.data, ownerNetworkId);
  const seller = useSellerOfNetwork(kind === 'goods' ? ownerNetworkId : null);
  const campaigns = useAvailableCampaigns(seller).data ?? [];

  const target: Target | null = chosen ?? (baskets.length ? null : { kind: 'new' });
  const basketId = target?.kind === 'draft' ? target.id : null;
  const campaign =
    target?.kind === 'campaign'
      ? campaigns.find(({ salesCampaignId }) => salesCampaignId === target.id)
      : undefined;
  const isCreating = target?.kind === 'new' || !!campaign;

  const line = useLineOfItem(added, basketId, seller);
  if (line.isKnown && qtyBasket !== basketId) {
    setQtyBasket(basketId);
    setQty(initialQty ?? line.held?.qty ?? minOrderQtyOf(item));
  }

  const missing = {
    target: isCreating || basketId ? null : TEXTS.chooseTarget,
    qty: line.isKnown && !line.held && qty <= 0 ? TEXTS.enterQty : null,
  };

  const addToCampaignBasket = useAddToCampaignBasket();
  const addToNewBasket = useAddCatalogItem();

  const write = () => {
    if (basketId) return line.write(qty);
    const addition = { kind, ownerNetworkId, marketSourceBaseItemId, qty };
    if (!campaign || !seller) return addToNewBasket.mutateAsync(addition);
    const { salesCampaignId, title: campaignTitle } = campaign;
    return addToCampaignBasket.mutateAsync({
      ...addition,
      sellerOwnerId: seller,
      salesCampaignId,
      campaignTitle,
    });
  };

  const save = async () => {
    setAttempted(true);
    setMessage('');
    if (missing.target || missing.qty || !line.isKnown) return;
    if (line.held && !line.commitOf(qty)) {
      onSaved();
      return;
    }
    if (line.held && qty <= 0 && line.isMandatory) {
      setMessage(MANDATORY_ZERO);
      return;
    }
    setIsSaving(true);
    try {
      await write();
      onSaved();
    } catch (error) {
      setMessage(shownText(error, TEXTS.failed));
    }
    setIsSaving(false);
  };

  return {
    drafts,
    baskets,
    campaigns,
    target,
    choose: (next: Target) => {
      if (isSaving) return;
      setChosen(next);
      if (next.kind !== 'campaign') setMessage('');
    },
    isCreating,
    line,
    qty,
    setQty,
    save,
    isSaving,
    missing: attempted ? missing : NOTHING_MISSING,
    message,
  };
}

/** The line in which the chosen basket holds the item, or would hold it. */
function useLineOfItem(added: AddedItem, basketId: string | null, seller: string | undefined) {
  const { kind, ownerNetworkId, item } = added;
  const itemId = item.marketSourceBaseItemId ?? '';
  const lines = useAllBasketLines(basketId);
  const lineOfItem = linesByItem(lines.data?.lines);
  const held = lineOfItem.get(itemId);
  const campaignBasketId = kind === 'goods' ? basketId : null;
  const isCampaignItem = useCampaignItemIds(campaignBasketId, seller).has(itemId);
  const isMandatory = useMandatoryItemIds(campaignBasketId, seller).has(itemId);
  const setItemQty = useSetItemQty();
  const deleteLine = useDeleteLine();

  /** What a quantity asks of the line that the user saw in the basket. */
  const commitOf = (qty: number) => held && galleryCommit(itemId, qty, lineOfItem, isCampaignItem);

  return {
    lines,
    held,
    isKnown: !basketId || !!lines.data,
    isMandatory,
    commitOf,
    write: (qty: number): Promise<unknown> => {
      const seenQty = held?.qty ?? 0;
      const place = {
        orderHeaderId: basketId ?? '',
        itemId,
        partNumber: held?.partNumber,
        itemName: item.title,
      };
      const commit = commitOf(qty);
      if (commit?.kind === 'remove') {
        const { orderDetailId } = commit;
        return deleteLine.mutateAsync({ ...place, orderDetailId, knownQtys: [seenQty] });
      }
      return setItemQty.mutateAsync({
        ...place,
        kind,
        ownerNetworkId,
        keepZero: isCampaignItem,
        seen: { qty: seenQty },
        typed: { qty },
      });
    },
  };
}
