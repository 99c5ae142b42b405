import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { useFinishedTyping } from '@/core/writes/useField';
import { showToast } from '@/design/feedback/toast';
import { MANDATORY_ZERO } from '../../orders/campaigns/rules';
import type { BuyingKind } from '../../orders/kinds';
import { type ItemInBasket, shownInLine } from '../baskets/itemWrites';
import { useAllBasketLines } from '../baskets/queries';
import { linesByItem } from '../baskets/rules';
import { useBasketQty, useWriteBasketQty } from '../baskets/useItemWrites';
import { useCampaignItemIds, useMandatoryItemIds, useSellerOfNetwork } from '../campaigns/queries';
import { type ItemPack, minOrderQtyOf, snapOrderQty } from '../quantity/orderUnits';
import { QtyStepper } from '../quantity/QtyStepper';
import type { QtyInput } from '../quantity/qtyInput';

type GalleryItem = ItemPack & { marketSourceBaseItemId?: string | null; title?: string | null };

/** One basket, while items are chosen for it. */
export type BasketGallery = {
  /** Nobody knows yet what it holds. */
  isLoading: boolean;
  /** As the basket was read. */
  qtyOf: (item: GalleryItem) => number;
  inBasket: (item: GalleryItem) => ItemInBasket;
  /** Whether its campaign doesn't let the item go, which is said then. */
  staysMandatory: (item: GalleryItem, qty: number | null) => boolean;
  /** Makes the basket hold that many, raised to whole order units; tells whether it does. */
  setQty: (item: GalleryItem, qty: number) => Promise<boolean>;
  /** Puts the smallest quantity that can be ordered into the basket. */
  add: (item: GalleryItem) => Promise<boolean>;
  /** Whether a press on the item may still be the second of a double tap on its add button. */
  wasJustAdded: (item: GalleryItem) => boolean;
};

const DOUBLE_TAP_MS = 400;
const itemIdOf = ({ marketSourceBaseItemId }: GalleryItem) => marketSourceBaseItemId ?? '';

export function useBasketGallery(basket: {
  /** Empty when there is no basket. */
  orderHeaderId: string;
  ownerNetworkId: string;
  kind: BuyingKind;
}): BasketGallery {
  const { orderHeaderId, ownerNetworkId, kind } = basket;
  const lines = useAllBasketLines(orderHeaderId);
  const lineOfItem = linesByItem(lines.data?.lines);
  const isGoods = kind === 'goods';
  const seller = useSellerOfNetwork(isGoods ? ownerNetworkId : null);
  const campaignItems = useCampaignItemIds(isGoods ? orderHeaderId : '', seller);
  const mandatoryItems = useMandatoryItemIds(isGoods ? orderHeaderId : '', seller);
  const write = useWriteBasketQty();
  const [justAdded, setJustAdded] = useState<GalleryItem | null>(null);
  useFinishedTyping(['basket', orderHeaderId]);

  const qtyOf = (item: GalleryItem) => lineOfItem.get(itemIdOf(item))?.qty ?? 0;
  const staysMandatory = (item: GalleryItem, qty: number | null) => {
    if (qty === null || qty > 0 || !mandatoryItems.has(itemIdOf(item))) return false;
    showToast(MANDATORY_ZERO, 'warning');
    return true;
  };
  const inBasket = (item: GalleryItem) => ({
    kind,
    ownerNetworkId,
    orderHeaderId,
    itemId: itemIdOf(item),
    ...shownInLine(lineOfItem.get(itemIdOf(item))),
    itemName: item.title,
    keepZero: campaignItems.has(itemIdOf(item)),
  });

  async function setQty(item: GalleryItem, qty: number) {
    if (!itemIdOf(item) || staysMandatory(item, qty)) return false;
    return write(inBasket(item), qtyOf(item), snapOrderQty(qty, item)).then(
      () => true,
      () => false,
    );
  }

  return {
    isLoading: lines.isLoading,
    qtyOf,
    inBasket,
    staysMandatory,
    setQty,
    add: (item) => {
      setJustAdded(item);
      setTimeout(() => setJustAdded((latest) => (latest === item ? null : latest)), DOUBLE_TAP_MS);
      return setQty(item, minOrderQtyOf(item));
    },
    wasJustAdded: (item) => !!justAdded && !!itemIdOf(item) && itemIdOf(item) === itemIdOf(justAdded),
  };
}

/** The quantity of an item of the gallery; absent where the basket neither holds nor gets it. */
export function useQtyInGallery(item: GalleryItem, basket: BasketGallery): QtyInput | undefined {
  const stored = basket.qtyOf(item);
  const input = useBasketQty(basket.inBasket(item), stored, item);
  // It stays under the finger that types or taps it down to nothing.
  if (!stored && !input.qty && input.text === undefined) return undefined;
  return {
    ...input,
    type: (text, qty) => input.type(text, basket.staysMandatory(item, qty) ? null : qty),
    step: (qty) => basket.staysMandatory(item, qty) || input.step(qty),
  };
}

type BasketItemStepperProps = { item: GalleryItem; input: QtyInput; basket: BasketGallery; testID: string };

/** Edits the quantity of one item in the basket. */
export function BasketItemStepper({ item, input, basket, testID }: BasketItemStepperProps) {
  return (
    // Keeps presses between the buttons from the card around it.
    <Pressable accessible={false} focusable={false} onPress={() => {}}>
      {/* It comes up under the finger that has just tapped the add button. */}
      <View style={{ pointerEvents: basket.wasJustAdded(item) ? 'none' : 'auto' }}>
        <QtyStepper
          testID={testID}
          accessibilityLabel={`تعداد ${item.title ?? ''} در سبد`}
          size="sm"
          trashAtMin
          input={input}
          pack={item}
        />
      </View>
    </Pressable>
  );
}
