/*
 * Lets the seller look up a customer in a bottom sheet and pick one. The sheet keeps no state: the
 * typed text lives in `search`, which the caller owns, and the rows come from `useBuyerSearch`,
 * which gets the legal type and the search text. The pages loaded so far are joined into one list
 * without repeats and drawn as pressable options. A press hands the whole row to `onSelect`; it
 * does not close the sheet, so the caller has to do that.
 */
import { Pressable } from 'react-native';
import type { useSettledSearch } from '@/core/debounced';
import { uniqueRows } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { PagedResults } from '@/design/lists/PagedResults';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { useBuyerSearch } from './queries';
import type { BuyerLovRow, CustomerKind } from './records';
import { buyerBalance, buyerLocation, buyerTitle, legalTypeOf } from './rules';

const TEXTS = {
  private: 'جست‌وجوی مشتری حقیقی',
  juridical: 'جست‌وجوی شرکت',
  search: 'نام، کد تفصیلی یا موبایل',
  failed: 'دریافت فهرست مشتریان انجام نشد.',
  more: 'نمایش مشتریان بیشتر',
  notFound: 'مشتری‌ای پیدا نشد.',
  changeSearch: 'عبارت جستجو را تغییر دهید.',
  inactive: 'غیرفعال',
  selected: '، انتخاب شده',
} as const;

type BuyerSearchSheetProps = {
  kind: CustomerKind;
  /**
   * `input` is what the field shows while typing, and `text` is what the query gets.
   */
  search: ReturnType<typeof useSettledSearch>;
  selectedId?: string | null;
  onSelect: (buyer: BuyerLovRow) => void;
  onClose: () => void;
};

/** Finds a customer of the seller. */
export function BuyerSearchSheet({ kind, search, selectedId, onSelect, onClose }: BuyerSearchSheetProps) {
  // Trimmed, so that " sara " and "sara" ask for the same customers.
  const query = useBuyerSearch(legalTypeOf(kind), search.text.trim());
  // Stays an empty list until the first page has arrived.
  const found = query.data?.pages.flatMap(({ list }) => list) ?? [];
  // A customer who turns up on two pages is kept once, since `shopNetworkId` is also the React key
  // below and two children may not share one.
  const buyers = uniqueRows(found, ({ shopNetworkId }) => shopNetworkId);
  return (
    <BottomSheet visible testID="sheet-buyer-search" title={TEXTS[kind]} onClose={onClose}>
      <SearchField
        testID="input-buyer-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.search}
        value={search.input}
        onChangeText={search.type}
        busy={query.isFetching && !query.isFetchingNextPage}
      />
      <PagedResults
        query={query}
        failed={TEXTS.failed}
        empty={<EmptyState title={TEXTS.notFound} description={TEXTS.changeSearch} />}
        more={{ title: TEXTS.more, testID: 'btn-buyer-more' }}
      >
        {buyers.map((buyer) => (
          <BuyerOption
            key={buyer.shopNetworkId}
            kind={kind}
            buyer={buyer}
            selected={buyer.shopNetworkId === selectedId}
            onPress={() => onSelect(buyer)}
          />
        ))}
      </PagedResults>
    </BottomSheet>
  );
}

type BuyerOptionProps = { kind: CustomerKind; buyer: BuyerLovRow; selected: boolean; onPress: () => void };

/**
 * Only `isActive === false` marks a customer as inactive; a row without the field gets no mark. An
 * inactive customer can still be pressed.
 */
function BuyerOption({ kind, buyer, selected, onPress }: BuyerOptionProps) {
  const { color, radius, space } = useTheme();
  const title = buyerTitle(kind, buyer);
  // Empty parts are dropped before joining, so the bar stands only between two real values. A
  // customer with a number but no location shows just the number, and with neither the whole line
  // is left out.
  const place = [toPersianDigits(buyer.mobileNumber ?? ''), buyerLocation(buyer)].filter(Boolean).join(' | ');
  return (
    <Pressable
      testID={`buyer-option-${buyer.shopNetworkId}`}
      accessibilityRole="button"
      accessibilityLabel={selected ? title + TEXTS.selected : title}
      accessibilityState={{ selected }}
      onPress={onPress}
      style={({ pressed }) => ({
        gap: space[1],
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.md,
        borderColor: selected ? color.accentDefault : color.borderSubtle,
        backgroundColor: selected || pressed ? color.accentSubtle : color.bgSurface,
      })}
    >
      <AppText variant="label">{title}</AppText>
      {!!place && (
        <AppText variant="caption" tone="secondary">
          {place}
        </AppText>
      )}
      <AppText variant="caption" tone="muted">
        {buyerBalance(buyer)}
      </AppText>
      {buyer.isActive === false && (
        <AppText variant="caption" tone="danger">
          {TEXTS.inactive}
        </AppText>
      )}
    </Pressable>
  );
}
