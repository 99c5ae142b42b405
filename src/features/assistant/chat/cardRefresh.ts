/*
 * Builds the requests that give a card new content: a chosen page of products, the next page added
 * to those shown, or a dashboard for another period. A card of another kind, or one without a
 * query, gives null at once instead of a promise.
 */
import { fetchProductsPage, fetchWelcome } from '../protocol/api';
import { endSlowSections } from './dashboards';
import type { AssistantCard, CardContent } from './records';

/** What takes the place of a card's content; nothing where there is nothing to ask for. */
export type CardRefresh = (card: AssistantCard) => Promise<CardContent> | null;

export const productsPage =
  (page: number): CardRefresh =>
  (card) => {
    const query = card.kind === 'products' && card.products.query;
    if (!query) return null;
    // The query is put back after the reply, or the card could not be paged again.
    return fetchProductsPage(query, page).then((reply) => ({
      kind: 'products',
      products: { ...reply, query },
    }));
  };

export const moreProducts: CardRefresh = (card) => {
  if (card.kind !== 'products') return null;
  const { products } = card;
  const { query, page, pages } = products;
  // A card without page numbers counts as page 1 of 1, so next is 2 and nothing is asked for.
  const next = (page ?? 1) + 1;
  if (!query || next > (pages ?? 1)) return null;
  return fetchProductsPage(query, next).then((reply) => {
    // Pages may overlap: a, b followed by b, c gives a, b, c.
    const known = new Set(products.items.map((item) => item.product_id));
    const items = [...products.items, ...reply.items.filter((item) => !known.has(item.product_id))];
    return { kind: 'products', products: { ...products, ...reply, items, query } };
  });
};

/** A card about one section stays one. */
export const dashboardOf =
  (period: string): CardRefresh =>
  (card) => {
    if (card.kind !== 'dashboard') return null;
    // Null stands for a dashboard with all its sections; a key keeps only that section of the
    // reply.
    const only = card.dashboard.section_key ?? null;
    return fetchWelcome(period).then((reply) => ({
      kind: 'dashboard',
      dashboard: endSlowSections({
        ...reply,
        sections: reply.sections?.filter(({ key }) => !only || key === only),
        section_key: only,
      }),
    }));
  };
