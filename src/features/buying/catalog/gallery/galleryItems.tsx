import { useState } from 'react';
import { showToast } from '@/design/feedback/toast';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { type UsesIndex, usesOf } from '../../../orders/items/uses';
import type { BuyingKind } from '../../../orders/kinds';
import { useSellerBasketQtys } from '../../baskets/queries';
import { quotedBasket } from '../../baskets/rules';
import { useCampaignTitlesOfItem } from '../../campaigns/queries';
import { ProductInfoSheet } from '../../items/ProductInfoSheet';
import { AddToBasketSheet } from '../addToBasket/AddToBasketSheet';
import { useBasketGallery } from '../basketGallery';
import type { GalleryItem } from '../records';
import type { GalleryItemContext } from './GalleryList';

/** The basket that the gallery was opened for: items go straight into it. */
export type CatalogBasket = { orderHeaderId: string; title: string; kind: BuyingKind; storeName: string };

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
  const [adding, setAdding] = useState<{ item: GalleryItem; qty?: number } | null>(null);
  const isGoods = kind === 'goods';
  const ownerNetworkId = storeId ?? '';
  const campaignTitlesOf = useCampaignTitlesOfItem(isGoods ? storeId : null);
  const added = useSellerBasketQtys(kind, basket ? null : storeId);
  const basketGallery = useBasketGallery({
    orderHeaderId: basket?.orderHeaderId ?? '',
    ownerNetworkId,
    kind,
  });

  const usesOfItem = (item: GalleryItem) =>
    isGoods && uses.size > 0 ? usesOf(item.groupIds, uses) : undefined;

  const context: GalleryItemContext = {
    kind,
    ownerNetworkId,
    canOrder,
    usesOfItem,
    basket: basket ? basketGallery : null,
    added: basket ? null : added,
    campaignTitlesOf,
    onInfo: (item) => {
      if (basketGallery.wasJustAdded(item)) return;
      const vehicles = usesOfItem(item)?.vehicles ?? [];
      setShownInfo(vehicles.length ? { ...item, vehicles } : item);
    },
    onAdd: (item) => {
      if (basket) void basketGallery.add(item);
      else setAdding({ item });
    },
  };

  const addFromInfo = async (item: GalleryItem, qty: number) => {
    if (!basket) {
      setAdding({ item, qty });
      return;
    }
    setShownInfo(null);
    if ((await basketGallery.setQty(item, qty)) && qty > 0) {
      showToast(`به ${quotedBasket(basket.title)} اضافه شد.`);
    }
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

export function GalleryItemSheets({ items, storeName }: GalleryItemSheetsProps) {
  const { kind, ownerNetworkId, canOrder, usesOfItem, basket } = items.context;
  return (
    <>
      <SheetHolder sheet={items.shownInfo}>
        {(item) => (
          <ProductInfoSheet
            item={item}
            uses={usesOfItem(item)}
            kind={kind}
            ownerNetworkId={ownerNetworkId}
            onClose={items.closeInfo}
            // A store that takes no orders still lets the buyer change what the basket holds.
            onAdd={
              canOrder || (basket && basket.qtyOf(item) > 0)
                ? (qty) => items.addFromInfo(item, qty)
                : undefined
            }
          />
        )}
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
