/*
 * Draws the narrowed rows of a stock report as a scrolling list of cards. The `report` query
 * supplies the loading, failure and retry states through `QueryView`, while `rows` arrives already
 * filtered, so nothing is narrowed here. Besides drawing, the component prepares the search texts
 * of the whole report shortly after its data arrives.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyState } from '@/design/feedback/EmptyState';
import { CardList } from '@/design/lists/CardList';
import { QueryView } from '@/design/lists/QueryView';
import { searchTextsOf } from '@/design/pickers/searchOptions';
import { InventoryRowCard } from './InventoryRowCard';
import type { useInventoryReport } from './queries';
import type { InventoryReportRow } from './records';
import { searchTextOf } from './rules';

const TEXTS = {
  failed: 'دریافت گزارش موجودی انبار با خطا مواجه شد.',
  none: 'در این انبار و سال مالی کالایی موجود نیست.',
  notFound: 'هیچ کالایی با این جست‌وجو و فیلترها یافت نشد.',
} as const;

const SKELETONS = [148, 148, 148, 148] as const;
/** By then the first cards are drawn. */
const DRAWN_MS = 300;

/**
 * Relies on the `rowKey` that `fetchInventoryReport` gives each row, since the server's own ids
 * may be missing.
 */
const keyOf = ({ rowKey }: InventoryReportRow) => rowKey;
const renderCard = (row: InventoryReportRow) => <InventoryRowCard row={row} />;

type StockListProps = {
  report: ReturnType<typeof useInventoryReport>;
  /** Those that the search and the filters have found. */
  rows: readonly InventoryReportRow[];
  question: string;
  /** There was nothing to narrow. */
  isEmptyWarehouse: boolean;
};

export function StockList({ report, rows, question, isEmptyWarehouse }: StockListProps) {
  const { data } = report;
  // Depends on the whole report and not on `rows`, so typing a search does not start the timer
  // again. Before the data is there, the timer fires without doing anything. `searchTextOf` is the
  // same function that `filterInventoryRows` searches with.
  useEffect(() => {
    // The first key of a search in a long list costs no more than the others then.
    const timer = setTimeout(() => data && searchTextsOf(data, searchTextOf), DRAWN_MS);
    // New data or an unmount within the 300 ms drops the pending work for the old report.
    return () => clearTimeout(timer);
  }, [data]);

  return (
    <QueryView testID="inventory-error" query={report} failed={TEXTS.failed} skeletons={SKELETONS}>
      {() => (
        <View style={styles.fill}>
          <CardList
            testID="inventory-list"
            topTestID="inventory-scroll-top"
            rows={rows}
            keyOf={keyOf}
            renderCard={renderCard}
            question={question}
            query={report}
            empty={
              <EmptyState testID="inventory-empty" title={isEmptyWarehouse ? TEXTS.none : TEXTS.notFound} />
            }
          />
        </View>
      )}
    </QueryView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
