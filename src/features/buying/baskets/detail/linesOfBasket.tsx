import type { ReactElement } from 'react';
import { uniqueRows } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { anyKindLabel, type BuyingKind } from '@/features/orders/kinds';
import { type LineQuery, lineQueryCount } from '../lineQuery';
import type { useBasketLines } from '../queries';
import type { BasketLine } from '../records';
import type { BasketItems } from './BasketItemList';

const TEXTS = {
  failed: 'دریافت اقلام این سبد با خطا مواجه شد.',
  noMatch: (item: string) => `هیچ ${item} با این فیلترها یافت نشد.`,
  empty: (item: string) => `این سبد ${item} ندارد.`,
  shown: (loaded: string, total: string) => `نمایش ${loaded} از ${total}`,
  loading: (loaded: string, total: string) => `در حال بارگذاری… (${loaded} از ${total})`,
} as const;

type LinesQuery = ReturnType<typeof useBasketLines>;

const idOf = ({ orderDetailId }: BasketLine) => orderDetailId;

/**
 * Before the first page has arrived this is an empty array.
 */
export const loadedLines = ({ data }: LinesQuery): BasketLine[] =>
  uniqueRows(data?.pages.flatMap(({ lines }) => lines) ?? [], idOf);

type Shown = {
  query: LineQuery;
  kind: BuyingKind;
  /** How lines get into an empty basket. */
  emptyHint: string | undefined;
  renderLine: (line: BasketLine) => ReactElement;
};

/** The lines of a basket as they come in, page by page. */
export function linesOfBasket(
  lines: LinesQuery,
  { query, kind, emptyHint, renderLine }: Shown,
): BasketItems<BasketLine> {
  // A failure takes the place of what was read before.
  const rows = lines.isError ? [] : loadedLines(lines);
  // Picks the function only; it is called below, and just when there are rows to count.
  const caption = lines.isFetchingNextPage ? TEXTS.loading : TEXTS.shown;
  // The first page tells the total, and the loaded count stands in when it does not. With 20 rows
  // of 57 the caption names both numbers in Persian digits.
  const total = lines.data?.pages[0]?.totalRecords ?? rows.length;
  // The order of the `empty` cases matters: pending comes first, or the basket would be called
  // empty before it was read. Active filters come next, as no match says nothing about the basket
  // itself, so the hint on filling it is kept for the last case.
  return {
    testID: 'basket-lines',
    query: lines,
    rows,
    keyOf: idOf,
    renderRow: renderLine,
    caption: rows.length ? caption(toPersianDigits(rows.length), toPersianDigits(total)) : undefined,
    captionTestID: 'basket-lines-status',
    failed: TEXTS.failed,
    skeletonHeight: 140,
    onEndReachedThreshold: 0.4,
    empty: lines.isPending ? (
      <Skeleton height={140} />
    ) : lineQueryCount(query) > 0 ? (
      <EmptyState title={TEXTS.noMatch(anyKindLabel(kind))} />
    ) : (
      <EmptyState title={TEXTS.empty(anyKindLabel(kind))} description={emptyHint} />
    ),
  };
}
