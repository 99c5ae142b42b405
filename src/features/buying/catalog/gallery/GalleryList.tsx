import { memo, type ReactElement } from 'react';
import { EmptyState } from '@/design/feedback/EmptyState';
import { PagedList } from '@/design/lists/PagedList';
import { useTheme } from '@/design/theme';
import type { ItemUses } from '../../../orders/items/uses';
import { anyKindLabel, type BuyingKind, kindLabel } from '../../../orders/kinds';
import type { SellerBasketQtys } from '../../baskets/queries';
import { type BasketGallery, BasketItemStepper, useQtyInGallery } from '../basketGallery';
import { CardRow, cardRowsOf, useCardImageSize } from '../CardRow';
import { CatalogCard, type CatalogCardProps } from '../CatalogCard';
import { galleryItemsOf, type useGallery } from '../queries';
import type { GalleryItem } from '../records';
import { CatalogRow } from './CatalogRow';
import { type CatalogLayout, useCatalogLayout } from './catalogLayout';

/** What all items of the gallery share. */
export type GalleryItemContext = {
  kind: BuyingKind;
  ownerNetworkId: string;
  canOrder: boolean;
  /** What an item fits; undefined where that is not known. */
  usesOfItem: (item: GalleryItem) => ItemUses | undefined;
  /** The basket that the items go straight into. */
  basket: BasketGallery | null;
  /** What lies in the open baskets of the store; null while it is not known. */
  added: SellerBasketQtys | null;
  campaignTitlesOf: (item: GalleryItem) => string[];
  onInfo: (item: GalleryItem) => void;
  onAdd: (item: GalleryItem) => void;
};

type GalleryListProps = {
  gallery: ReturnType<typeof useGallery>;
  /** What the gallery was asked for; the answer to another question is shown from its top. */
  question: string;
  context: GalleryItemContext;
  /** Scrolls away with the items. */
  header: ReactElement;
};

export function GalleryList({ gallery, question, context, header }: GalleryListProps) {
  const { space } = useTheme();
  const imageSize = useCardImageSize();
  const { layout } = useCatalogLayout();
  const { kind } = context;
  const columns = layout === 'grid' ? 2 : 1;
  return (
    <PagedList
      // The other layout has other columns and cells.
      key={layout}
      testID="catalog-list"
      query={gallery}
      question={question}
      rows={cardRowsOf(galleryItemsOf(gallery.data), columns)}
      keyOf={([first]) => first?.itemId ?? ''}
      renderRow={(row) => (
        <CardRow
          items={row}
          columns={columns}
          renderCard={(item) => (
            <GalleryCell item={item} context={context} layout={layout} imageSize={imageSize} />
          )}
        />
      )}
      ListHeaderComponent={header}
      contentContainerStyle={{ paddingHorizontal: space[4] }}
      failed={`دریافت ${kindLabel(kind)}ها انجام نشد.`}
      empty={<EmptyState title={`${anyKindLabel(kind)} با این جستجو یا فیلتر پیدا نشد.`} />}
      skeletonHeight={gallery.data ? 160 : 220}
    />
  );
}

type GalleryCellProps = {
  item: GalleryItem;
  context: GalleryItemContext;
  layout: CatalogLayout;
  imageSize: number;
};

// Remembered, as a new page or a key press in the search must not draw the visible items again.
const GalleryCell = memo(function GalleryCell(props: GalleryCellProps) {
  const { basket } = props.context;
  return basket ? <BasketCell {...props} basket={basket} /> : <ItemCell {...props} />;
});

function BasketCell({ basket, ...cell }: GalleryCellProps & { basket: BasketGallery }) {
  const { item } = cell;
  const input = useQtyInGallery(item, basket);
  return (
    <ItemCell
      {...cell}
      basketQty={basket.qtyOf(item)}
      basketControl={
        input && (
          <BasketItemStepper
            key={item.itemId}
            item={item}
            input={input}
            basket={basket}
            testID={`catalog-basket-qty-${item.itemId}`}
          />
        )
      }
    />
  );
}

type ItemCellProps = GalleryCellProps & Pick<CatalogCardProps, 'basketQty' | 'basketControl'>;

function ItemCell({ item, context, layout, imageSize, ...inBasket }: ItemCellProps) {
  const { ownerNetworkId, canOrder, added, onInfo, onAdd } = context;
  const msbiId = item.marketSourceBaseItemId ?? '';
  const shared = {
    item,
    ownerNetworkId,
    canOrder,
    onInfo: () => onInfo(item),
    onAdd: () => onAdd(item),
    uses: context.usesOfItem(item),
    addedQty: added?.all.get(msbiId) || undefined,
    campaignTitles: added?.inCampaign.get(msbiId) ? context.campaignTitlesOf(item) : undefined,
    ...inBasket,
  };
  return layout === 'grid' ? <CatalogCard {...shared} imageSize={imageSize} /> : <CatalogRow {...shared} />;
}
