/*
 * Draws the three levels of the catalog walk: brands, categories and items. The first two filter
 * cards already in memory and report the chosen one upwards, where the walk is changed. The items
 * come page by page from a gallery query that the caller owns, with basket quantities and campaign
 * titles looked up for each card. Items also holds the state of its two sheets, one for
 * information and one for adding to a basket.
 */
import { type ReactElement, useState } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { MISSING } from '@/design/format/money';
import { PagedList } from '@/design/lists/PagedList';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { useSellerBasketQtys } from '../baskets/queries';
import { useCampaignTitlesOfItem } from '../campaigns/queries';
import { AddToBasketSheet } from '../catalog/addToBasket/AddToBasketSheet';
import { CardRow, cardRowsOf, useCardImageSize } from '../catalog/CardRow';
import { CatalogCard } from '../catalog/CatalogCard';
import {
  type BrandScope,
  brandSubtitle,
  type CategoryNode,
  categorySubtitle,
  normalizeForMatch,
} from '../catalog/catalogTree';
import { galleryItemsOf, useCatalogTree, type useGallery } from '../catalog/queries';
import type { BrandCard, GalleryItem } from '../catalog/records';
import { ProductInfoSheet } from '../items/ProductInfoSheet';
import { CardGrid, LevelCard } from './CardGrid';

const TEXTS = {
  noBrand: 'برندی با این نام پیدا نشد',
  noCategory: 'دسته‌ای با این نام پیدا نشد',
  noCategories: 'برای این فروشگاه دسته‌بندی‌ای ثبت نشده است.',
  treeFailed: 'دریافت دسته‌بندی‌ها انجام نشد.',
  noItem: 'کالایی با این جستجو پیدا نشد.',
  noItems: 'این دسته کالایی ندارد.',
  itemsFailed: 'دریافت کالاها انجام نشد.',
} as const;

type LevelProps = {
  /** Scrolls away with the cards. */
  header: ReactElement;
};

type BrandsProps = LevelProps & {
  brands: BrandCard[];
  /**
   * Already normalized by the caller; the titles are normalized here so that both sides compare
   * alike.
   */
  matchText: string;
  onChoose: (brand: BrandCard) => void;
};

export function Brands({ header, brands, matchText, onChoose }: BrandsProps) {
  // An empty `matchText` is contained in each title, so all brands stay. A missing title is
  // matched as an empty string and shown as MISSING. The caller shows this level only if there are
  // brands, so an empty grid means that the search matched none.
  return (
    <CardGrid
      testID="ecatalog-brands"
      header={header}
      items={brands.filter(({ title }) => normalizeForMatch(title ?? '').includes(matchText))}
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
      empty={<EmptyState title={TEXTS.noBrand} />}
    />
  );
}

type CategoriesProps = LevelProps & {
  storeId: string;
  /**
   * Limits the tree to the chosen brand; null when no scope applies.
   */
  scope: BrandScope | null;
  /** Its sub-categories are listed; the top level without it. */
  parent: CategoryNode | undefined;
  matchText: string;
  onEnter: (category: CategoryNode) => void;
};

export function Categories({ header, storeId, scope, parent, matchText, onEnter }: CategoriesProps) {
  const { space } = useTheme();
  const tree = useCatalogTree(storeId, 'goods', scope);
  // Emptying the list while the tree loads or has failed makes the grid show its `empty` element,
  // which holds the skeletons and the retry. This applies below the top level too, although
  // `parent` carries its own children. A parent whose children are [] stays empty, because `??`
  // falls back to the top categories only when there is no parent.
  const categories = tree.isLoading || tree.isError ? [] : (parent?.children ?? tree.categories);
  return (
    <CardGrid
      testID="ecatalog-categories"
      header={header}
      items={categories.filter(({ title }) => normalizeForMatch(title).includes(matchText))}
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
      empty={
        tree.isLoading ? (
          <View style={{ gap: space[3] }}>
            <Skeleton height={180} />
            <Skeleton height={180} />
          </View>
        ) : tree.isError ? (
          <ErrorState message={TEXTS.treeFailed} onRetry={tree.refetch} />
        ) : (
          <EmptyState title={matchText ? TEXTS.noCategory : TEXTS.noCategories} />
        )
      }
    />
  );
}

type ItemsProps = LevelProps & {
  storeId: string;
  storeName: string;
  canOrder: boolean;
  gallery: ReturnType<typeof useGallery>;
  /** What the gallery was asked for. */
  question: string;
  /**
   * Picks the message for an empty list: nothing matched the search, or the category has no items.
   */
  isSearch: boolean;
};

export function Items({ header, storeId, storeName, canOrder, gallery, question, isSearch }: ItemsProps) {
  const imageSize = useCardImageSize();
  // Independent of `adding`: adding from the information sheet leaves this set, so closing the
  // basket sheet leaves the information open.
  const [shownInfo, setShownInfo] = useState<GalleryItem | null>(null);
  // `qty` is set only when the buyer comes from the information sheet, where a quantity was
  // chosen; from a card it stays undefined. A choice of 4 there becomes the `initialQty` of the
  // basket sheet.
  const [adding, setAdding] = useState<{ item: GalleryItem; qty?: number } | null>(null);
  // Holds two lookups by `marketSourceBaseItemId`: the quantity in all baskets, and the part of it
  // in campaigns.
  const inBaskets = useSellerBasketQtys('goods', storeId);
  const campaignTitlesOf = useCampaignTitlesOfItem(storeId);
  // The list scrolls rows of cards, not single items, so a row is keyed by the `itemId` of its
  // first item. The information sheet gets no `onAdd` where ordering isn't possible.
  return (
    <>
      <PagedList
        testID="ecatalog-items"
        query={gallery}
        question={question}
        // A failure takes the place of what was read before.
        rows={gallery.isError ? [] : cardRowsOf(galleryItemsOf(gallery.data))}
        keyOf={([first]) => first?.itemId ?? ''}
        renderRow={(row) => (
          <CardRow
            items={row}
            renderCard={(item) => {
              // An item can lack this id and is then looked up under the empty string. Campaign
              // titles are worked out only if the campaign quantity found is above zero, so other
              // cards get undefined.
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
          />
        )}
        ListHeaderComponent={header}
        failed={TEXTS.itemsFailed}
        empty={<EmptyState title={isSearch ? TEXTS.noItem : TEXTS.noItems} />}
        skeletonHeight={gallery.data ? 160 : 220}
      />
      <SheetHolder sheet={shownInfo}>
        {(item) => (
          <ProductInfoSheet
            item={item}
            kind="goods"
            ownerNetworkId={storeId}
            onClose={() => setShownInfo(null)}
            onAdd={canOrder ? (_, qty) => setAdding({ item, qty }) : undefined}
          />
        )}
      </SheetHolder>
      <SheetHolder sheet={adding}>
        {({ item, qty }) => (
          <AddToBasketSheet
            kind="goods"
            ownerNetworkId={storeId}
            storeName={storeName}
            item={item}
            initialQty={qty}
            onClose={() => setAdding(null)}
          />
        )}
      </SheetHolder>
    </>
  );
}
