import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { useDebouncedQty } from '@/core/writes/debouncedQty';
import { nextTask } from '@/core/writes/writeQueue';
import { showToast } from '@/design/feedback/toast';
import { MANDATORY_ZERO } from '../../orders/campaigns/rules';
import type { BuyingKind } from '../../orders/kinds';
import { useAllBasketLines } from '../baskets/queries';
import { linesByItem } from '../baskets/rules';
import { useOutcomeTeller, useSetItemQty } from '../baskets/useItemWrites';
import { useCampaignItemIds, useMandatoryItemIds, useSellerOfNetwork } from '../campaigns/queries';
import { type ItemPack, minOrderQtyOf, snapOrderQty } from '../quantity/orderUnits';
import { QtyStepper } from '../quantity/QtyStepper';

type BasketItem = ItemPack & { marketSourceBaseItemId?: string | null; title?: string | null };

const OUTCOMES = { add: 'added', update: 'updated', remove: 'removed' } as const;
type ItemQtyOutcome = (typeof OUTCOMES)[keyof typeof OUTCOMES] | 'unchanged';

/** The quantities of one basket, while items are chosen for it. */
export type BasketGallery = {
  orderHeaderId: string;
  qtyOf: (item: BasketItem) => number;
  /**
   * Makes the basket hold that many of the item, raised to whole order units, and gives what that came to. `seen` is
   * how many the user saw before.
   */
  setQty: (item: BasketItem, qty: number, seen?: number) => Promise<ItemQtyOutcome>;
  /** Puts the smallest quantity that can be ordered into the basket. */
  add: (item: BasketItem) => Promise<ItemQtyOutcome>;
  /** Whether a press on the item may still be the second of a double tap on its add button. */
  wasJustAdded: (item: BasketItem) => boolean;
};

const DOUBLE_TAP_MS = 400;
const NO_QTYS: ReadonlyMap<string, number> = new Map();

export function useBasketGallery(basket: {
  /** Empty when there is no basket. */
  orderHeaderId: string;
  ownerNetworkId: string;
  kind: BuyingKind;
}): BasketGallery {
  const { orderHeaderId, ownerNetworkId, kind } = basket;
  const lineOfItem = linesByItem(useAllBasketLines(orderHeaderId).data?.lines);
  const isGoods = kind === 'goods';
  const seller = useSellerOfNetwork(isGoods ? ownerNetworkId : null);
  const campaignItems = useCampaignItemIds(isGoods ? orderHeaderId : '', seller);
  const mandatoryItems = useMandatoryItemIds(isGoods ? orderHeaderId : '', seller);
  const { mutateAsync, isError } = useSetItemQty();
  // Shown from the tap on, until the basket's lines hold the item.
  const [adding, setAdding] = useState(NO_QTYS);
  const [justAdded, setJustAdded] = useState<BasketItem | null>(null);

  const qtyOf = ({ marketSourceBaseItemId: itemId }: BasketItem) =>
    itemId ? (lineOfItem.get(itemId)?.qty ?? adding.get(itemId) ?? 0) : 0;

  const setQty = async (item: BasketItem, wanted: number, seenQty?: number): Promise<ItemQtyOutcome> => {
    const itemId = item.marketSourceBaseItemId;
    if (!itemId) return 'unchanged';
    const qty = snapOrderQty(wanted, item);
    const line = lineOfItem.get(itemId);
    const seen = seenQty ?? line?.qty ?? 0;
    if (qty <= 0 && line?.qty && mandatoryItems.has(itemId)) {
      showToast(MANDATORY_ZERO, 'warning');
      return 'unchanged';
    }
    const write = async () => {
      const commit = await mutateAsync({
        kind,
        ownerNetworkId,
        orderHeaderId,
        itemId,
        partNumber: line?.partNumber,
        itemName: item.title,
        keepZero: campaignItems.has(itemId),
        seen: { qty: seen },
        typed: { qty },
      });
      return commit ? OUTCOMES[commit.kind] : 'unchanged';
    };
    // After a failure the basket may hold what was sent, whatever it shows.
    if (qty === seen && !isError) return 'unchanged';
    if (line || qty <= 0) return write();

    setAdding((before) => new Map(before).set(itemId, qty));
    return write().finally(async () => {
      await nextTask();
      setAdding((before) => new Map([...before].filter(([id]) => id !== itemId)));
    });
  };

  return {
    orderHeaderId,
    qtyOf,
    setQty,
    add: (item) => {
      setJustAdded(item);
      setTimeout(() => setJustAdded((latest) => (latest === item ? null : latest)), DOUBLE_TAP_MS);
      return setQty(item, minOrderQtyOf(item));
    },
    wasJustAdded: ({ marketSourceBaseItemId }) =>
      !!marketSourceBaseItemId && marketSourceBaseItemId === justAdded?.marketSourceBaseItemId,
  };
}

type BasketItemStepperProps = { item: BasketItem; basket: BasketGallery; testID: string };

/** Edits the quantity of one item in the basket. Give it the item as its key: lists reuse their rows. */
export function BasketItemStepper({ item, basket, testID }: BasketItemStepperProps) {
  const itemId = item.marketSourceBaseItemId;
  const tellOutcome = useOutcomeTeller();
  const [qty, setQty, dropQty, isUnsaved] = useDebouncedQty(
    basket.qtyOf(item),
    (value, seen) =>
      basket.setQty(item, value, seen).catch((failure) => {
        tellOutcome(failure);
        throw failure;
      }),
    {
      line: itemId ? { recordId: basket.orderHeaderId, lineId: itemId } : undefined,
    },
  );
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
          value={qty}
          onChange={setQty}
          onClear={dropQty}
          pack={item}
          isUnsaved={isUnsaved}
        />
      </View>
    </Pressable>
  );
}
