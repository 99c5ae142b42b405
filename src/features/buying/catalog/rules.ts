/*
 * Turns raw brand cards into the choices of the strip and reduces selected categories to the
 * topmost ones. Whether a card counts is decided in `marketSourceIdsOf`, which both brand
 * functions use, so they agree on it.
 */
import type { FacetCategory } from '../../orders/items/uses';
import type { BrandCard, GallerySort, StoreBrands } from './records';

export const GALLERY_SORTS = [
  { value: 'popular', label: 'محبوب‌ترین' },
  { value: 'price_asc', label: 'ارزان‌ترین' },
  { value: 'price_desc', label: 'گران‌ترین' },
] as const satisfies { value: GallerySort; label: string }[];

export type BrandChoice = {
  key: string;
  title: string;
  logoPath: string | null;
  sourceIds: string[];
  galleryOthersOnly: boolean;
  marketSourceIds: string[];
};

/**
 * `valid` is false for more than one market source, and for a 'source' card without a usable key.
 */
export function marketSourceIdsOf(card: BrandCard): { ids: string[]; valid: boolean } {
  const candidates = card.kind === 'source' ? [card.key] : (card.marketSourceIds ?? []);
  // Trimming comes before the set, so 'a' and ' a ' become one id; blank ids are dropped.
  const ids = [...new Set(candidates.map((id) => (id ?? '').trim()).filter(Boolean))];
  if (ids.length > 1) return { ids: [], valid: false };
  return { ids, valid: ids.length === 1 || card.kind !== 'source' };
}

export const validBrandCards = (cards: readonly BrandCard[]) =>
  cards.filter((card) => marketSourceIdsOf(card).valid);

export function brandChoicesOf(store: StoreBrands): BrandChoice[] {
  return store.cards.flatMap((card) => {
    const { ids, valid } = marketSourceIdsOf(card);
    if (!valid) return [];
    // A market source takes precedence: the choice then carries neither `sourceIds` nor the others
    // flag.
    const hasSource = ids.length === 1;
    return {
      key: card.key,
      title: card.title ?? '',
      logoPath: card.logoPath ?? null,
      sourceIds: hasSource ? [] : (card.sourceIds ?? []),
      galleryOthersOnly: !hasSource && card.kind === 'others',
      marketSourceIds: ids,
    };
  });
}

/** The selected categories without those that lie under another selected one. */
export function topMostCategories(
  categories: readonly FacetCategory[],
  selected: ReadonlySet<string>,
): string[] {
  // Does not look below a selected node, which is what hides its descendants. The result follows
  // the order of the tree, and selected ids that the tree lacks are left out.
  return categories.flatMap((node) =>
    selected.has(node.id) ? node.id : topMostCategories(node.children ?? [], selected),
  );
}
