import { useEffect, useState } from 'react';
import { useObservable } from '@/core/observable';
import { useHasLeft } from '@/core/useHasLeft';
import { useTrueFor } from '@/core/useTrueFor';
import { shownText } from '@/core/writes/failures';
import { fieldOf } from '@/core/writes/fields';
import { isCanceled, stopped } from '@/core/writes/write';
import { showMistake } from '@/design/inputs/FieldError';
import { MANDATORY_ZERO } from '../../../orders/campaigns/rules';
import type { BuyingKind } from '../../../orders/kinds';
import { basketQty, itemOfLine, shownInLine } from '../../baskets/itemWrites';
import { sellerOpenBaskets, useAllBasketLines, useBaskets } from '../../baskets/queries';
import type { BasketLine } from '../../baskets/records';
import { linesByItem } from '../../baskets/rules';
import { useAddCatalogItem, useDeleteLine, useWriteBasketQty } from '../../baskets/useItemWrites';
import {
  useAvailableCampaigns,
  useCampaignItemIds,
  useMandatoryItemIds,
  useSellerOfNetwork,
} from '../../campaigns/queries';
import { minOrderQtyOf } from '../../quantity/orderUnits';
import { useIsSlow } from '../../useIsSlow';
import type { GalleryItem } from '../records';
import { useAddToCampaignBasket } from './campaignAddition';

const TEXTS = {
  chooseTarget: 'سبد مقصد را انتخاب کنید، یا «ایجاد سبد جدید» را بزنید.',
  enterQty: 'تعداد را وارد کنید.',
  failed: 'ذخیره در سبد انجام نشد؛ دوباره تلاش کنید.',
} as const;

/** A save is up to four requests in a row, each of which may well take a second or two. */
const OVERDUE_MS = 8_000;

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
  /** `isOpen`: it is about a quantity that is still to be stored, and ends with that. */
  const [message, setMessage] = useState<{ text: string; isOpen?: boolean } | null>(null);
  /** What is being saved: the baskets and their lines change before the sheet is closed. */
  const [saving, setSaving] = useState<{ target: Target | null; held: BasketLine | undefined } | null>(null);
  const isSaving = !!saving;
  const isSlow = useIsSlow(isSaving);
  const hasLeft = useHasLeft();

  const drafts = useBaskets(kind);
  const baskets = sellerOpenBaskets(drafts.data, ownerNetworkId);
  const seller = useSellerOfNetwork(kind === 'goods' ? ownerNetworkId : null);
  const campaigns = useAvailableCampaigns(seller).data ?? [];

  const target = saving?.target ?? chosen ?? (baskets.length ? null : { kind: 'new' });
  const basketId = target?.kind === 'draft' ? target.id : null;
  const campaign =
    target?.kind === 'campaign'
      ? campaigns.find(({ salesCampaignId }) => salesCampaignId === target.id)
      : undefined;
  const isCreating = target?.kind === 'new' || !!campaign;

  const line = useLineOfItem(added, basketId, seller);
  const { held } = saving ?? line;
  if (line.isKnown && qtyBasket !== basketId) {
    setQtyBasket(basketId);
    setQty(initialQty ?? line.held?.qty ?? minOrderQtyOf(item));
  }

  const { field, isWriting } = line;
  const isOverdue = useTrueFor(isSaving && isWriting, OVERDUE_MS);
  useEffect(() => {
    if (!message?.isOpen || isWriting) return;
    const refusal = field.takeProblem();
    setMessage(refusal ? { text: refusal } : null);
  }, [message, isWriting, field]);

  const missing = {
    target: isCreating || basketId ? null : TEXTS.chooseTarget,
    qty: line.isKnown && !held && qty <= 0 ? TEXTS.enterQty : null,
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
    setMessage(null);
    if (missing.target || missing.qty) return showMistake();
    if (!line.isKnown) return;
    if (held && qty <= 0 && line.isMandatory) {
      setMessage({ text: MANDATORY_ZERO });
      return;
    }
    setSaving({ target, held });
    try {
      await write();
      if (!hasLeft.current) onSaved();
    } catch (error) {
      const text = shownText(error, TEXTS.failed);
      if (!hasLeft.current) setMessage({ text, isOpen: !!field.get().wanted });
      // Whoever has gone on is told what it is about.
      else if (!isCanceled(error)) stopped(item.title ? `${item.title}: ${text}` : text);
      setSaving(null);
    }
  };

  return {
    drafts,
    baskets,
    campaigns,
    target,
    choose: (next: Target) => {
      if (isSaving) return;
      setChosen(next);
      if (next.kind !== 'campaign') setMessage(null);
    },
    isCreating,
    lines: line.lines,
    /** The line of the item in the chosen basket. */
    held,
    qty,
    setQty: (next: number) => !isSaving && setQty(next),
    save,
    isSaving,
    /** It waits for the service. What goes into a basket that is there gets there without the sheet too. */
    goesOnAlone: isSlow && !!basketId,
    /** The service takes unusually long over it. */
    isOverdue,
    missing: attempted ? missing : NOTHING_MISSING,
    message: message?.text ?? '',
  };
}

/** The line in which the chosen basket holds the item, or would hold it. */
function useLineOfItem(added: AddedItem, basketId: string | null, seller: string | undefined) {
  const { kind, ownerNetworkId, item } = added;
  const itemId = item.marketSourceBaseItemId ?? '';
  const lines = useAllBasketLines(basketId);
  const held = linesByItem(lines.data?.lines).get(itemId);
  const campaignBasketId = kind === 'goods' ? basketId : null;
  const isCampaignItem = useCampaignItemIds(campaignBasketId, seller).has(itemId);
  const isMandatory = useMandatoryItemIds(campaignBasketId, seller).has(itemId);
  const writeQty = useWriteBasketQty();
  const deleteLine = useDeleteLine();
  const orderHeaderId = basketId ?? '';
  const place = { orderHeaderId, itemId, itemName: item.title, ...shownInLine(held) };
  const field = fieldOf(basketQty, place);
  const { wanted } = useObservable(field);

  return {
    lines,
    held,
    isKnown: !basketId || !!lines.data,
    isMandatory,
    field,
    isWriting: !!wanted || deleteLine.isPending,
    write(qty: number): Promise<unknown> {
      const seenQty = held?.qty ?? 0;
      if (held && qty <= 0 && !isCampaignItem) {
        return deleteLine.mutateAsync({ ...itemOfLine(orderHeaderId, held), seenQty });
      }
      return writeQty({ ...place, kind, ownerNetworkId, keepZero: isCampaignItem }, seenQty, qty);
    },
  };
}
