/*
 * Draws the head of the items tab, with the counts, the search field and a line for a search
 * without results. The caller owns the search text: it comes in as a value, goes back through
 * onSearch, and the caller filters the items and answers with `found`. The counts come from the
 * order row, so they do not wait for the items query.
 */
import { AppText } from '@/design/AppText';
import { formatMoney } from '@/design/format/money';
import { SearchField } from '@/design/inputs/SearchField';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import type { useOrderItems } from '../queries';
import type { OrderStateRow } from '../records';

const TEXTS = {
  title: 'اقلام',
  counts: (items: string, qty: string) => `تعداد اقلام: ${items} · تعداد تخصیص: ${qty}`,
  empty: 'قلمی برای این درخواست ثبت نشده است.',
  failed: 'دریافت اقلام انجام نشد.',
  search: 'جستجو در اقلام (کد، نام یا برند)',
  searchLabel: 'جستجو در اقلام درخواست',
  notFound: 'قلمی با این جستجو پیدا نشد.',
} as const;

type ItemsTabProps = {
  row: OrderStateRow;
  /**
   * The whole, unfiltered reply. The card's empty message depends on this list, so a search that
   * matches nothing does not make the order look empty.
   */
  query: ReturnType<typeof useOrderItems>;
  search: string;
  onSearch: (search: string) => void;
  /**
   * Whether the filtered list has a block. The caller filters by a deferred copy of the search, so
   * this can trail the typed text for a moment.
   */
  found: boolean;
};

/** The head of the items; the items themselves are rows of the screen's list. */
export function ItemsTab({ row, query, search, onSearch, found }: ItemsTabProps) {
  return (
    <Card
      testID="card-order-items"
      title={TEXTS.title}
      subtitle={TEXTS.counts(formatMoney(row.totalItems), formatMoney(row.totalAssignmentQty))}
      isEmpty={query.data?.list.length === 0}
      emptyMessage={TEXTS.empty}
    >
      <QueryView query={query} failed={TEXTS.failed} skeletons={[120]}>
        {() => (
          <>
            <SearchField
              testID="order-items-search"
              placeholder={TEXTS.search}
              accessibilityLabel={TEXTS.searchLabel}
              value={search}
              onChangeText={onSearch}
            />
            {!found && <AppText tone="muted">{TEXTS.notFound}</AppText>}
          </>
        )}
      </QueryView>
    </Card>
  );
}
