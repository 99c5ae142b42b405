import { useRef, useState } from 'react';
import type { NativeScrollEvent } from 'react-native';
import type { ProductsResult } from '../protocol/records';

const FAILED = {
  page: 'بارگذاری این صفحه انجام نشد. دوباره تلاش کنید.',
  more: 'بارگذاری ادامهٔ فهرست انجام نشد. دوباره پایین بکشید.',
} as const;
/** So near to the end of the list the next page is asked for. */
const NEAR = 120;

type PageRequests = {
  onPage?: (page: number) => Promise<void>;
  onLoadMore?: () => Promise<void>;
  /** The list is never higher. */
  listHeight: number;
};

/** The further pages of a result: one request at a time, by a press or by scrolling. */
export function useProductPages(
  { query, page: shownPage, pages: count }: ProductsResult,
  { onPage, onLoadMore, listHeight }: PageRequests,
) {
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);
  /** Known at once, also between two events of the same moment. */
  const isRunning = useRef(false);
  const offset = useRef(0);

  const page = shownPage ?? 1;
  const pages = count ?? 1;
  const hasMore = !!onLoadMore && !!query && page < pages;

  const run = async (request: Promise<void>, failure: string) => {
    setIsBusy(true);
    setError(null);
    try {
      await request;
    } catch {
      setError(failure);
    } finally {
      isRunning.current = false;
      setIsBusy(false);
    }
  };
  const loadNear = (distance: number) => {
    if (distance >= NEAR || isRunning.current || !hasMore) return;
    isRunning.current = true;
    void run(onLoadMore(), FAILED.more);
  };

  return {
    page,
    pages,
    isBusy,
    error,
    hasMore,
    hasPager: !!onPage && !!query && pages > 1,
    goTo(wanted: number) {
      if (!onPage || isRunning.current || wanted === page || wanted < 1 || wanted > pages) return;
      isRunning.current = true;
      void run(onPage(wanted), FAILED.page);
    },
    onScroll({ contentOffset, layoutMeasurement, contentSize }: NativeScrollEvent) {
      const hasMoved = contentOffset.y !== offset.current;
      offset.current = contentOffset.y;
      if (hasMoved) loadNear(contentSize.height - layoutMeasurement.height - contentOffset.y);
    },
    /** A page that failed is asked for again only when somebody scrolls. */
    onContentHeight(height: number) {
      if (!error) loadNear(height - Math.min(height, listHeight) - offset.current);
    },
  };
}
