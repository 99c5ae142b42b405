import { useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { failureText } from '@/core/envelope';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { MISSING } from '@/design/format/money';
import { useTheme } from '@/design/theme';
import { useCampaignTitlesOfItem } from '../campaigns/queries';
import {
  type BrandScope,
  brandSubtitle,
  type CategoryNode,
  categorySubtitle,
  normalizeForMatch,
} from '../catalogTree';
import { ProductInfoSheet } from '../items/ProductInfoSheet';
import { useCatalogTree, type useGallery, useSellerBasketQtys } from '../queries';
import type { BrandCard, GalleryItem } from '../records';
import { AddToBasketSheet } from './AddToBasketSheet';
import { CardGrid, LevelCard } from './CardGrid';
import { CatalogCard } from './CatalogCard';

const TEXTS = {
  noBrand: 'برندی با این نام پیدا نشد',
  noCategory: 'دسته‌ای با این نام پیدا نشد',
  noCategories: 'برای این فروشگاه دسته‌بندی‌ای ثبت نشده است.',
  treeFailed: 'دریافت دسته‌بندی‌ها انجام نشد.',
  noItem: 'کالایی با این جستجو پیدا نشد.',
  noItems: 'این دسته کالایی ندارد.',
  itemsFailed: 'دریافت کالاها انجام نشد.',
} as const;

const SMALLEST_IMAGE = 96;

type BrandsProps = { brands: BrandCard[]; matchText: string; onChoose: (brand: BrandCard) => void };

export function Brands({ brands, matchText, onChoose }: BrandsProps) {
  const shown = brands.filter(({ title }) => normalizeForMatch(title ?? '').includes(matchText));
  if (!shown.length) return <EmptyState title={TEXTS.noBrand} />;
  return (
    <CardGrid
      testID="ecatalog-brands"
      items={shown}
      keyOf={({ key }) => key}
      renderCard={(card) => (
        <LevelCard
          testID={`ecatalog-brand-${card.key}`}
          title={card.title || MISSING}
          subtitle={brandSubtitle(card, toPersianDigits)}
          imagePath={card.logoPath}
          onPress={() => onChoose(card)}
        />
      )}
    />
  );
}

type CategoriesProps = {
  storeId: string;
  scope: BrandScope | null;
  /** Its sub-categories are listed; the top level without it. */
  parent: CategoryNode | undefined;
  matchText: string;
  onEnter: (category: CategoryNode) => void;
};

export function Categories({ storeId, scope, parent, matchText, onEnter }: CategoriesProps) {
  const tree = useCatalogTree(storeId, 'goods', scope);
  if (tree.isLoading) {
    return (
      <>
        <Skeleton height={180} />
        <Skeleton height={180} />
      </>
    );
  }
  if (tree.isError) return <ErrorState message={TEXTS.treeFailed} onRetry={tree.refetch} />;
  const shown = (parent?.children ?? tree.categories).filter(({ title }) =>
    normalizeForMatch(title).includes(matchText),
  );
  if (!shown.length) return <EmptyState title={matchText ? TEXTS.noCategory : TEXTS.noCategories} />;
  return (
    <CardGrid
      testID="ecatalog-categories"
      items={shown}
      keyOf={({ id }) => id}
      renderCard={(node) => (
        <LevelCard
          testID={`ecatalog-category-${node.id}`}
          title={node.title}
          subtitle={categorySubtitle(node, toPersianDigits)}
          imagePath={node.imagePath}
          disabled={node.disabled}
          onPress={() => onEnter(node)}
        />
      )}
    />
  );
}

type ItemsProps = {
  storeId: string;
  storeName: string;
  canOrder: boolean;
  gallery: ReturnType<typeof useGallery>;
  isSearch: boolean;
};

export function Items({ storeId, storeName, canOrder, gallery, isSearch }: ItemsProps) {
  const { space } = useTheme();
  const { width } = useWindowDimensions();
  const [shownInfo, setShownInfo] = useState<GalleryItem | null>(null);
  const [adding, setAdding] = useState<{ item: GalleryItem; qty?: number } | null>(null);
  const inBaskets = useSellerBasketQtys('goods', storeId);
  const campaignTitlesOf = useCampaignTitlesOfItem(storeId);

  if (gallery.isError) {
    return (
      <ErrorState
        message={failureText(gallery.error, TEXTS.itemsFailed)}
        retrying={gallery.isFetching}
        onRetry={() => gallery.refetch()}
      />
    );
  }
  if (!gallery.data) {
    return (
      <>
        <Skeleton height={220} />
        <Skeleton height={220} />
      </>
    );
  }
  const items = gallery.data.pages.flatMap(({ list }) => list);
  if (!items.length) return <EmptyState title={isSearch ? TEXTS.noItem : TEXTS.noItems} />;

  const columnWidth = (width - 2 * space[4] - space[3]) / 2;
  const imageSize = Math.max(SMALLEST_IMAGE, columnWidth - 2 * space[3]);
  return (
    <>
      <CardGrid
        testID="ecatalog-items"
        items={items}
        keyOf={({ itemId }) => itemId}
        renderCard={(item) => {
          const id = item.marketSourceBaseItemId ?? '';
          return (
            <CatalogCard
              item={item}
              ownerNetworkId={storeId}
              imageSize={imageSize}
              canOrder={canOrder}
              addedQty={inBaskets?.all.get(id)}
              campaignTitles={inBaskets?.inCampaign.get(id) ? campaignTitlesOf(item) : undefined}
              onInfo={() => setShownInfo(item)}
              onAdd={() => setAdding({ item })}
            />
          );
        }}
        onEndReached={() => {
          if (gallery.hasNextPage && !gallery.isFetching) gallery.fetchNextPage();
        }}
        footer={gallery.isFetchingNextPage ? <Skeleton height={160} /> : null}
      />
      {shownInfo && (
        <ProductInfoSheet
          item={shownInfo}
          kind="goods"
          ownerNetworkId={storeId}
          onClose={() => setShownInfo(null)}
          onAdd={canOrder ? (qty) => setAdding({ item: shownInfo, qty }) : undefined}
        />
      )}
      {adding && (
        <AddToBasketSheet
          kind="goods"
          ownerNetworkId={storeId}
          storeName={storeName}
          item={adding.item}
          initialQty={adding.qty}
          onClose={() => setAdding(null)}
        />
      )}
    </>
  );
}
