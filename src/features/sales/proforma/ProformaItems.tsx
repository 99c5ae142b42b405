/*
 * Lists the items of one proforma with a search and a tally of how far the requested quantities
 * were confirmed. ProformaItems loads them and chooses between the list and the empty state;
 * ItemList turns the server's column metadata into the lines of each card, and ItemFact draws one
 * of those. The columns shown come from that metadata, so a new one from the server appears
 * without a change here unless the rules hide it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { SheetList } from '@/design/lists/SheetList';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { columnText, type FlatColumn, filterRowsBySearch, flattenMeta } from '@/frame/tables/columns';
import { useProformaItems } from './queries';
import type { ProformaItem, ProformaItemList } from './records';
import { CONFIRMED_TITLE, CONFIRMED_TONE, confirmedCounts, confirmedOf, PROFORMA_ITEM_HIDDEN } from './rules';

const TEXTS = {
  failed: 'دریافت اقلام پیش فاکتور انجام نشد.',
  empty: 'قلمی ثبت نشده است.',
  search: 'جستجو در اقلام (کد، نام یا برند)',
  searchLabel: 'جستجو در اقلام پیش فاکتور',
  notFound: 'قلمی با این جستجو پیدا نشد.',
} as const;

/**
 * Sets the order of the badges, from fully confirmed to not confirmed.
 */
const COUNTED_STATES = ['full', 'partial', 'none'] as const;

export function ProformaItems({ orderHeaderId }: { orderHeaderId: string }) {
  return (
    <QueryView
      query={useProformaItems(orderHeaderId)}
      failed={TEXTS.failed}
      hidesOldData
      skeletons={[160]}
      testID="proforma-items-error"
    >
      {(items) =>
        items.rows.length ? (
          <ItemList {...items} />
        ) : (
          <EmptyState testID="proforma-items-empty" title={TEXTS.empty} />
        )
      }
    </QueryView>
  );
}

function ItemList({ meta, rows }: ProformaItemList) {
  const { space } = useTheme();
  const [search, setSearch] = useState('');
  // Nested headers become a flat list and the hidden fields are taken out. The search below gets
  // the same columns, so a hidden field is not among those it is given.
  const columns = flattenMeta(meta).filter(({ field }) => !PROFORMA_ITEM_HIDDEN.has(field));
  // Counted over all rows, so the tally does not move while the buyer searches. Items of 12 out of
  // 12 and 2 out of 5 give full 1 and partial 1; none is zero and gets no badge.
  const counts = confirmedCounts(rows);
  const states = COUNTED_STATES.filter((state) => counts[state]);
  return (
    <View testID="proforma-items" style={{ gap: space[3] }}>
      <AppText variant="caption" tone="muted">
        {`${toPersianDigits(rows.length)} قلم`}
      </AppText>
      {states.length > 0 && (
        <View style={[styles.states, { gap: space[2] }]}>
          {states.map((state) => (
            <Badge
              key={state}
              tone={CONFIRMED_TONE[state]}
              label={`${CONFIRMED_TITLE[state]}: ${toPersianDigits(counts[state])}`}
            />
          ))}
        </View>
      )}
      <SearchField
        testID="proforma-items-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
      />
      <SheetList
        data={filterRowsBySearch(rows, columns, search)}
        keyExtractor={(item, place) => String(item.orderDetailId ?? place)}
        ListEmptyComponent={<EmptyState testID="proforma-items-no-match" title={TEXTS.notFound} />}
        renderItem={({ item, index }) => (
          <View style={{ paddingBottom: space[3] }}>
            <Card testID={`proforma-item-${index}`}>
              <View style={{ gap: space[1] }}>
                {columns.map((column) => (
                  <ItemFact key={column.field} item={item} column={column} />
                ))}
              </View>
            </Card>
          </View>
        )}
      />
    </View>
  );
}

function ItemFact({ item, column }: { item: ProformaItem; column: FlatColumn }) {
  // The confirmed quantity can come under either field name, and both get the badge.
  const isConfirmed = column.field === 'sumAssignment' || column.field === 'sumAssignmentStr';
  const confirmed = isConfirmed && confirmedOf(item);
  // If the rules find no confirmed state for the item, the column is drawn as plain text like the
  // others.
  if (!confirmed) return <FactRow label={column.header} value={toPersianDigits(columnText(item, column))} />;
  const text = toPersianDigits(confirmed.text);
  return (
    <FactRow label={column.header}>
      <View accessible accessibilityLabel={`${text} — ${CONFIRMED_TITLE[confirmed.state]}`}>
        <Badge tone={CONFIRMED_TONE[confirmed.state]} label={text} />
      </View>
    </FactRow>
  );
}

const styles = StyleSheet.create({ states: { flexDirection: 'row', flexWrap: 'wrap' } });
