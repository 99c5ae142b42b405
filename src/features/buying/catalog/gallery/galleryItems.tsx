/*
 * Decides what a press on a gallery item does and shows the sheets that follow from it. The hook
 * holds which item lies open and which is being added, and hands the list a context of callbacks;
 * the sheets component reads the same result, so both must come from one call of the hook. With a
 * basket given, items go straight into it and a toast tells the outcome. Without one, adding opens
 * a sheet that is given the item and, if one was picked, the quantity.
 */
import { useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { showToast } from '@/design/feedback/toast';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { type UsesIndex, usesOf } from '../../../orders/items/uses';
import type { BuyingKind } from '../../../orders/kinds';
import { useSellerBasketQtys } from '../../baskets/queries';
import { quotedBasket } from '../../baskets/rules';
import type { ShownBasket } from '../../baskets/shownBasket';
import { useCampaignTitlesOfItem } from '../../campaigns/queries';
import { ProductInfoSheet, type ProductInfoSheetProps } from '../../items/ProductInfoSheet';
import { snapOrderQty } from '../../quantity/orderUnits';
import { AddToBasketSheet } from '../addToBasket/AddToBasketSheet';
import { type BasketGallery, useBasketGallery, useQtyInGallery } from '../basketGallery';
import type { GalleryItem } from '../records';
import type { GalleryItemContext } from './GalleryList';

/**
 * The basket name comes in already quoted, and the quantity already in Persian digits.
 */
const TEXTS = {
  added: (basket: string) => `به ${basket} اضافه شد.`,
  changed: (basket: string, qty: string) => `تعداد در ${basket} ${qty} شد.`,
  removed: (basket: string) => `از ${basket} حذف شد.`,
} as const;

/** The basket that the gallery was opened for: items go straight into it. */
export type CatalogBasket = ShownBasket;

/**
 * `basket` switches the whole mode: it decides between adding directly and adding through a sheet.
 */
type Gallery = {
  storeId: string | null;
  canOrder: boolean;
  kind: BuyingKind;
  uses: UsesIndex;
  basket: CatalogBasket | undefined;
};

/** What the items of the gallery show and do, and which of them lies open. */
export function useGalleryItems({ storeId, canOrder, kind, uses, basket }: Gallery) {
  const [shownInfo, setShownInfo] = useState<GalleryItem | null>(null);
  // `qty` is set when the details sheet passed on a chosen quantity, and absent when the add came
  // from the list.
  const [adding, setAdding] = useState<{ item: GalleryItem; qty?: number } | null>(null);
  const isGoods = kind === 'goods';
  const ownerNetworkId = storeId ?? '';
  // Hooks must run on every render, so kind and basket are told apart in the arguments here and
  // below, not by a condition around the calls.
  const campaignTitlesOf = useCampaignTitlesOfItem(isGoods ? storeId : null);
  const added = useSellerBasketQtys(kind, basket ? null : storeId);
  // Called without a basket too, with an empty id; the context then carries null in its place.
  const basketGallery = useBasketGallery({
    orderHeaderId: basket?.id ?? '',
    ownerNetworkId,
    kind,
  });

  // Undefined for kinds other than goods, and while the index has no entries.
  const usesOfItem = (item: GalleryItem) =>
    isGoods && uses.size > 0 ? usesOf(item.groupIds, uses) : undefined;

  // Exactly one of `basket` and `added` is filled, so the list can tell the two modes apart.
  const context: GalleryItemContext = {
    kind,
    ownerNetworkId,
    canOrder,
    usesOfItem,
    basket: basket ? basketGallery : null,
    added: basket ? null : added,
    campaignTitlesOf,
    onInfo: (item) => {
      // A press on an item that was added a moment ago does not open its details.
      if (basketGallery.wasJustAdded(item)) return;
      // Vehicles found through the categories replace the item's own. With none found, the item
      // goes on unchanged and keeps what it came with.
      const vehicles = usesOfItem(item)?.vehicles ?? [];
      setShownInfo(vehicles.length ? { ...item, vehicles } : item);
    },
    onAdd: (item) => {
      if (basket) void basketGallery.add(item);
      else setAdding({ item });
    },
  };

  // `qty` is used when a basket is at hand, `chosen` when the add sheet opens. `chosen` may be
  // undefined, which leaves that sheet without an initial quantity.
  const addFromInfo = async (item: GalleryItem, qty: number, chosen: number | undefined) => {
    if (!basket) {
      setAdding({ item, qty: chosen });
      return;
    }
    setShownInfo(null);
    // Read before the change, because the choice of toast needs what the basket held until now.
    const held = basketGallery.qtyOf(item);
    // The toast must name the quantity after snapping to the item's order units, which can differ
    // from what was typed.
    const wanted = snapOrderQty(qty, item);
    // A failed change and an unchanged quantity both end without a toast. If 2 were held and 2 is
    // wanted, nothing is announced.
    if (!(await basketGallery.setQty(item, qty)) || wanted === held) return;
    const name = quotedBasket(basket.row?.title ?? '');
    // From 0 to 3 reads as added, from 3 to 5 as changed, and from 3 to 0 as removed. With
    // `keepZero` the line stays at zero, so that last case reads as changed.
    if (!held) showToast(TEXTS.added(name));
    else if (wanted || basketGallery.inBasket(item).keepZero) {
      showToast(TEXTS.changed(name, toPersianDigits(wanted)));
    } else showToast(TEXTS.removed(name));
  };

  return {
    context,
    shownInfo,
    closeInfo: () => setShownInfo(null),
    addFromInfo,
    adding,
    closeAdding: () => setAdding(null),
  };
}

type GalleryItemSheetsProps = { items: ReturnType<typeof useGalleryItems>; storeName: string };

/**
 * The two sheets are held apart: without a basket, adding from the details leaves those details
 * open, since `shownInfo` is not cleared on that path.
 */
export function GalleryItemSheets({ items, storeName }: GalleryItemSheetsProps) {
  const { kind, ownerNetworkId, canOrder, usesOfItem, basket } = items.context;
  return (
    <>
      <SheetHolder sheet={items.shownInfo}>
        {(item) => {
          const info = {
            item,
            uses: usesOfItem(item),
            kind,
            ownerNetworkId,
            onClose: items.closeInfo,
            // Binds the item of this sheet, so the sheet itself passes on just the quantities.
            onAdd: (qty: number, chosen: number | undefined) => items.addFromInfo(item, qty, chosen),
          };
          // A component of its own, because it calls a hook that needs a basket and this render
          // function cannot call hooks conditionally.
          if (basket) return <BasketItemInfo {...info} basket={basket} canOrder={canOrder} />;
          return <ProductInfoSheet {...info} onAdd={canOrder ? info.onAdd : undefined} />;
        }}
      </SheetHolder>
      <SheetHolder sheet={items.adding}>
        {({ item, qty }) => (
          <AddToBasketSheet
            kind={kind}
            ownerNetworkId={ownerNetworkId}
            storeName={storeName}
            item={item}
            initialQty={qty}
            onClose={items.closeAdding}
          />
        )}
      </SheetHolder>
    </>
  );
}

type BasketItemInfoProps = ProductInfoSheetProps & { basket: BasketGallery; canOrder: boolean };

/** The details of an item that goes straight into a basket. They begin with what was last typed for it there. */
function BasketItemInfo({ basket, canOrder, onAdd, ...info }: BasketItemInfoProps) {
  // An item without a quantity counts as 0. While the basket loads, the sheet gets null instead,
  // so that "not known yet" differs from "none".
  const held = useQtyInGallery(info.item, basket)?.qty ?? 0;
  return (
    <ProductInfoSheet
      {...info}
      held={basket.isLoading ? null : held}
      // A store that takes no orders still lets the buyer change what the basket holds.
      onAdd={canOrder || held > 0 ? onAdd : undefined}
    />
  );
}
