/*
 * Turns the paged reply for a basket's lines into the rows, caption and empty state of the shared
 * list. A restricted basket gets that list as it is. For others the same settings go to the search
 * component, which shows them until the buyer searches and then puts the results in their place.
 */
import type { ReactNode } from 'react';
import { uniqueRows } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { anyKindLabel } from '../../../orders/kinds';
import { type LineQuery, lineQueryCount } from '../lineQuery';
import type { useBasketLines } from '../queries';
import type { BasketLine } from '../records';
import type { ShownBasket } from '../shownBasket';
import { BasketItemList, type BasketItems } from './BasketItemList';
import { BasketSearchAdd } from './BasketSearchAdd';
import type { BasketTerms } from './basketTerms';
import { LineCard } from './LineCard';

const TEXTS = {
  failed: 'دریافت اقلام این سبد با خطا مواجه شد.',
  noMatch: (item: string) => `هیچ ${item} با این فیلترها یافت نشد.`,
  empty: (item: string) => `این سبد ${item} ندارد.`,
  emptyHint: 'با جستجوی بالا، «از لیست» یا «از گالری» اضافه کنید.',
  shown: (loaded: string, total: string) => `نمایش ${loaded} از ${total}`,
  loading: (loaded: string, total: string) => `در حال بارگذاری… (${loaded} از ${total})`,
} as const;

type LinesQuery = ReturnType<typeof useBasketLines>;

const idOf = ({ orderDetailId }: BasketLine) => orderDetailId;

/**
 * Joins the pages into one list and keeps a line once by its id, since rows can shift between the
 * reads of two pages and arrive twice. Gives an empty list before the first reply.
 */
export const loadedLines = ({ data }: LinesQuery): BasketLine[] =>
  uniqueRows(data?.pages.flatMap(({ lines }) => lines) ?? [], idOf);

type BasketLinesProps = {
  basket: ShownBasket;
  terms: BasketTerms;
  lines: LinesQuery;
  /** What `lines` answers. */
  query: LineQuery;
  /** Scrolls away with the lines. */
  tools: ReactNode;
  /** Free space under the last line. */
  spaceBelow: number;
  onScroll: () => void;
  onInfo: (line: BasketLine) => void;
};

/** The lines of a basket as they come in, page by page, and the search by which others are added. */
export function BasketLines({
  basket: { id, storeId, kind },
  terms: { isRestricted, termsOf },
  lines,
  query,
  tools,
  spaceBelow,
  onScroll,
  onInfo,
}: BasketLinesProps) {
  // A failure takes the place of what was read before.
  const rows = lines.isError ? [] : loadedLines(lines);
  // Picks the function that words the caption: with 20 of 45 lines read it says 20 of 45 either
  // way, with a loading note while the next page is fetched.
  const caption = lines.isFetchingNextPage ? TEXTS.loading : TEXTS.shown;
  // The total comes from the first page; without it the rows at hand are taken as the whole.
  const total = lines.data?.pages[0]?.totalRecords ?? rows.length;
  // The order of the empty states matters. A pending read comes first, so nobody is told that the
  // basket is empty before the answer; then an active filter is named as the cause. The hint on
  // adding items is left out for a restricted basket, which has no search field.
  const items: BasketItems<BasketLine> = {
    testID: 'basket-lines',
    query: lines,
    rows,
    keyOf: idOf,
    renderRow: (line) => (
      <LineCard
        line={line}
        orderHeaderId={id}
        ownerNetworkId={storeId}
        {...termsOf(line)}
        onInfo={() => onInfo(line)}
      />
    ),
    caption: rows.length ? caption(toPersianDigits(rows.length), toPersianDigits(total)) : undefined,
    captionTestID: 'basket-lines-status',
    failed: TEXTS.failed,
    skeletonHeight: 140,
    onEndReachedThreshold: 0.4,
    onScroll,
    scrollEventThrottle: 100,
    empty: lines.isPending ? (
      <Skeleton height={140} />
    ) : lineQueryCount(query) > 0 ? (
      <EmptyState title={TEXTS.noMatch(anyKindLabel(kind))} />
    ) : (
      <EmptyState
        title={TEXTS.empty(anyKindLabel(kind))}
        description={isRestricted ? undefined : TEXTS.emptyHint}
      />
    ),
  };
  // The search is mounted only for a basket that takes items, so a restricted one runs none of its
  // queries.
  return isRestricted ? (
    <BasketItemList {...items} header={tools} spaceBelow={spaceBelow} />
  ) : (
    <BasketSearchAdd
      orderHeaderId={id}
      ownerNetworkId={storeId}
      kind={kind}
      query={query}
      tools={tools}
      lines={items}
      spaceBelow={spaceBelow}
    />
  );
}
