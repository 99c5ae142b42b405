import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { memo, type ReactElement, useEffect, useRef } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { failureText } from '@/core/envelope';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { useTheme } from '@/design/theme';
import { CatalogCard } from '../electronicCatalog/CatalogCard';
import type { SellerBasketQtys, useGallery } from '../queries';
import type { BuyingKind, GalleryItem } from '../records';
import { kindLabel, type UsesIndex, usesOf } from '../rules';
import { type BasketGallery, BasketItemStepper } from './basketGallery';
import { CatalogRow } from './CatalogRow';
import type { CatalogLayout } from './catalogLayout';

const SMALLEST_IMAGE = 96;

/** What all items of the gallery share. */
export type GalleryItemContext = {
  layout: CatalogLayout;
  kind: BuyingKind;
  ownerNetworkId: string;
  canOrder: boolean;
  uses: UsesIndex;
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
  const { width } = useWindowDimensions();
  const { layout, kind } = context;
  const items = gallery.data?.pages.flatMap(({ list }) => list) ?? [];
  const isGrid = layout === 'grid';
  const rows = rowsOf(items, isGrid ? 2 : 1);
  const imageSize = Math.max(SMALLEST_IMAGE, (width - 2 * space[4] - space[3]) / 2 - 2 * space[3]);
  const loadMore = () => {
    if (gallery.hasNextPage && !gallery.isFetching) gallery.fetchNextPage();
  };

  const list = useRef<FlashListRef<GalleryItem[]>>(null);
  const lastQuestion = useRef(question);
  useEffect(() => {
    if (lastQuestion.current === question) return;
    lastQuestion.current = question;
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [question]);

  return (
    <FlashList
      // The other layout has other columns and cells.
      key={layout}
      ref={list}
      testID="catalog-list"
      data={rows}
      keyExtractor={([first]) => first?.itemId ?? ''}
      renderItem={({ item: row }) => (
        <View style={[styles.row, { gap: space[3], paddingBottom: space[3], paddingHorizontal: space[4] }]}>
          {row.map((item, column) => (
            // Keyed by the place, so that a row that is used again keeps its views.
            <View key={column} style={styles.cell}>
              <GalleryCell item={item} context={context} imageSize={imageSize} />
            </View>
          ))}
          {isGrid && row.length === 1 && <View style={styles.cell} />}
        </View>
      )}
      // Holding on to an item of the last answer would open the next one in its middle.
      maintainVisibleContentPosition={{ disabled: true }}
      onEndReached={loadMore}
      onEndReachedThreshold={0.5}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={header}
      ListEmptyComponent={
        <View style={{ gap: space[3], paddingHorizontal: space[4] }}>
          {gallery.isPending ? (
            <>
              <Skeleton height={220} />
              <Skeleton height={220} />
            </>
          ) : gallery.isError ? (
            <ErrorState
              message={messageOf(gallery.error, kind)}
              retrying={gallery.isFetching}
              onRetry={() => gallery.refetch()}
            />
          ) : (
            <EmptyState title={`${kindLabel(kind)}ی با این جستجو یا فیلتر پیدا نشد.`} />
          )}
        </View>
      }
      ListFooterComponent={
        items.length === 0 ? null : (
          <View style={{ paddingHorizontal: space[4], paddingBottom: space[4] }}>
            {gallery.isFetchingNextPage ? (
              <Skeleton height={160} />
            ) : gallery.isFetchNextPageError ? (
              <ErrorState message={messageOf(gallery.error, kind)} onRetry={() => gallery.fetchNextPage()} />
            ) : null}
          </View>
        )
      }
    />
  );
}

/**
 * The list's own columns start on the left in the browser, whatever the direction, so a row of cards is one entry.
 */
function rowsOf(items: readonly GalleryItem[], columns: number): GalleryItem[][] {
  return Array.from({ length: Math.ceil(items.length / columns) }, (_, row) =>
    items.slice(row * columns, (row + 1) * columns),
  );
}

const messageOf = (error: unknown, kind: BuyingKind) =>
  failureText(error, `دریافت ${kindLabel(kind)}ها انجام نشد.`);

type GalleryCellProps = { item: GalleryItem; context: GalleryItemContext; imageSize: number };

// Remembered, as a new page or a key press in the search must not draw the visible items again.
const GalleryCell = memo(function GalleryCell({ item, context, imageSize }: GalleryCellProps) {
  const { layout, kind, ownerNetworkId, canOrder, uses, basket, added, onInfo, onAdd } = context;
  const msbiId = item.marketSourceBaseItemId ?? '';
  const basketQty = basket?.qtyOf(item);
  const shared = {
    item,
    ownerNetworkId,
    canOrder,
    onInfo: () => onInfo(item),
    onAdd: () => onAdd(item),
    uses: kind === 'goods' && uses.size > 0 ? usesOf(item.groupIds, uses) : undefined,
    addedQty: added?.all.get(msbiId) || undefined,
    campaignTitles: added?.inCampaign.get(msbiId) ? context.campaignTitlesOf(item) : undefined,
    basketQty,
    basketControl:
      basket && basketQty ? (
        <BasketItemStepper
          key={item.itemId}
          item={item}
          basket={basket}
          testID={`catalog-basket-qty-${item.itemId}`}
        />
      ) : undefined,
  };
  return layout === 'grid' ? <CatalogCard {...shared} imageSize={imageSize} /> : <CatalogRow {...shared} />;
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  cell: { flex: 1, minWidth: 0 },
});
