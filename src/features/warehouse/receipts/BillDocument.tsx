/*
 * Shows the first document found for a bill, with a summary, a button to receive it and its item
 * lines. `BillDocument` waits for the bill query and shows its loading, failure or empty state
 * until there is a row. Only then is `BillLines` mounted, which asks for the lines with the id of
 * that row. The summary and button travel as `head` into the header of the list, so they scroll
 * with the lines.
 */
import { type ReactElement, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { formatCode } from '@/design/format/money';
import { isolated } from '@/design/format/texts';
import { CardList } from '@/design/lists/CardList';
import { ListState } from '@/design/lists/ListState';
import { useTheme } from '@/design/theme';
import { ItemCard } from '../requisitions/lines/ItemCard';
import { type useBill, useReceiptItems } from '../requisitions/queries';
import type { RequisitionHeader } from '../requisitions/records';
import { SummaryCard } from '../SummaryCard';
import { billTextOf, originOf } from './rules';

const TEXTS = {
  title: (bill: string) => `بارنامه ${isolated(bill)}`,
  warehouse: 'نام انبار',
  reference: 'شماره مرجع',
  origin: 'مبدا',
  carrier: 'باربری',
  receive: 'رسید موقت',
  // The count is that of all loaded lines, not of those shown so far.
  items: (count: number) => `کالاهای بارنامه (${toPersianDigits(count)})`,
  qty: 'تعداد',
  more: 'نمایش بیشتر',
  failed: 'جستجوی بارنامه با خطا مواجه شد.',
  itemsFailed: 'دریافت کالاهای بارنامه با خطا مواجه شد.',
  none: 'داده‌ای پیدا نشد.',
  notFound: 'حواله‌ای با این کالا یافت نشد.',
} as const;

const SKELETONS = [140] as const;
/**
 * Drawing starts with this many lines, and each press on the button below the list adds as many
 * again.
 */
const SHOWN_ITEMS_STEP = 30;

/**
 * The bill query is run by the parent and handed in, while the query for the lines belongs to
 * `BillLines`.
 */
type BillDocumentProps = {
  query: ReturnType<typeof useBill>;
  /** Only documents that hold such an item were asked for. */
  itemSearch: string;
  onReceive: (row: RequisitionHeader) => void;
};

/** The document of a bill, with all its lines. Of several the first counts; a search for an item leads to another. */
export function BillDocument({ query, itemSearch, onReceive }: BillDocumentProps) {
  // Kept here and handed down together with `onMore`, so `BillLines` holds no state of its own
  // about how much is shown.
  const [shownCount, setShownCount] = useState(SHOWN_ITEMS_STEP);
  // TanStack Query can keep earlier data after a failed refetch. Passing over it on an error makes
  // the failure show instead of an old document.
  const row = query.isError ? undefined : query.data?.[0];
  // Covers loading, failure and an empty answer alike; `ListState` tells them apart from the
  // query. The empty text depends on whether an item was searched for, and a search of spaces
  // counts as none.
  if (!row) {
    return (
      <ListState
        query={query}
        failed={TEXTS.failed}
        skeletons={SKELETONS}
        empty={
          <EmptyState testID="receipt-bill-empty" title={itemSearch.trim() ? TEXTS.notFound : TEXTS.none} />
        }
      />
    );
  }
  return (
    <BillLines
      row={row}
      shownCount={shownCount}
      onMore={() => setShownCount(shownCount + SHOWN_ITEMS_STEP)}
      head={<BillHead row={row} onReceive={() => onReceive(row)} />}
    />
  );
}

/**
 * Leaves out the decision of what receiving means: the press goes up to `onReceive` of the parent,
 * which gets the whole row.
 */
function BillHead({ row, onReceive }: { row: RequisitionHeader; onReceive: () => void }) {
  return (
    <>
      <SummaryCard
        testID="receipt-bill-summary"
        title={TEXTS.title(formatCode(billTextOf(row)))}
        rows={[
          { label: TEXTS.warehouse, value: row.warehouseName },
          { label: TEXTS.reference, value: row.referenceId ? toPersianDigits(row.referenceId) : null },
          { label: TEXTS.origin, value: originOf(row) },
          { label: TEXTS.carrier, value: row.transporterCompanyName },
        ]}
      />
      <AppButton testID="btn-receipt-temporary" title={TEXTS.receive} onPress={onReceive} />
    </>
  );
}

type BillLinesProps = { row: RequisitionHeader; shownCount: number; onMore: () => void; head: ReactElement };

/**
 * The head stays visible whatever becomes of the lines, because loading and failure are shown
 * through `listState` inside the list. The heading with the count waits for data, so it does not
 * claim zero items while loading. A bill without lines shows the heading with a count of zero and
 * an empty view.
 */
function BillLines({ row, shownCount, onMore, head }: BillLinesProps) {
  const { space } = useTheme();
  // Asked for unpaged, which is why reading the first page below is enough and `lines.length`
  // serves as the total.
  const query = useReceiptItems(row.requisitionHeaderId, { paged: false });
  const lines = query.data?.pages[0]?.items ?? [];
  // With 70 lines, 30 are drawn at first, then 60, then all 70. At that point `lines.length >
  // shownCount` is false (70 against 90) and the button goes. After an error both the rows and the
  // button are withheld.
  return (
    <View style={styles.list}>
      <CardList
        testID="receipt-lines"
        rows={query.isError ? [] : lines.slice(0, shownCount)}
        keyOf={(line) => line.requisitionDetailId}
        question={row.requisitionHeaderId}
        query={query}
        ListHeaderComponent={
          <View style={{ gap: space[3], paddingBottom: space[3] }}>
            {head}
            {query.data && <AppText variant="heading5">{TEXTS.items(lines.length)}</AppText>}
          </View>
        }
        listState={{ failed: TEXTS.itemsFailed, skeletons: SKELETONS }}
        empty={<View />}
        renderCard={(line, index) => (
          <ItemCard
            testID={`receipt-item-${line.requisitionDetailId}`}
            index={index}
            partNumber={line.partNumber}
            itemName={line.itemName}
            qty={line.qty ?? 0}
            qtyLabel={TEXTS.qty}
            location={line.omsbiLocation}
          />
        )}
        ListFooterComponent={
          !query.isError && lines.length > shownCount ? (
            <View style={{ paddingBottom: space[4] }}>
              <AppButton
                testID="btn-receipt-items-more"
                variant="secondary"
                title={TEXTS.more}
                onPress={onMore}
              />
            </View>
          ) : undefined
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({ list: { flex: 1, minHeight: 0 } });
