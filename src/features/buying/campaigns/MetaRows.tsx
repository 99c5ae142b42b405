/*
 * Draws a table whose columns are known only at run time: the meta decides which fields of a row
 * appear, in what order and under which label, and metaValueText turns whatever value is there
 * into text.
 */
import type { FlashListProps } from '@shopify/flash-list';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { formatMoney, MISSING } from '@/design/format/money';
import { Card } from '@/design/layout/Card';
import { FlashList } from '@/design/lists/FlashList';
import { SheetList } from '@/design/lists/SheetList';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import type { TableRow } from '../tracking/records';
import type { CampaignTable } from './api';

/**
 * Tests for the missing cases by name, because 0 and false are real values here. A number is
 * formatted as money, whereas a numeric text such as '1200' just gets Persian digits.
 */
export function metaValueText(value: unknown): string {
  if (value === undefined || value === null || value === '') return MISSING;
  if (typeof value === 'boolean') return value ? 'بله' : 'خیر';
  return typeof value === 'number' ? formatMoney(value) : toPersianDigits(String(value));
}

type MetaRowsProps = {
  table: CampaignTable;
  /** Without it the rows fill the space that they are given. */
  maxHeight?: number;
  testID?: string;
};

/** A table of the server's own making, one card for each row. */
export function MetaRows({ table: { meta, rows }, maxHeight, testID }: MetaRowsProps) {
  const { space } = useTheme();
  // One set of props serves both lists below, so the filling and the height-bound form show the
  // same cards.
  const list: FlashListProps<TableRow> = {
    data: rows,
    // The rows carry no id known here, so the position is the key.
    keyExtractor: (_, index) => String(index),
    showsVerticalScrollIndicator: false,
    renderItem: ({ item: row }) => (
      <View style={{ paddingBottom: space[3] }}>
        <Card>
          {meta.map(({ field, headerName }) => (
            <FactRow key={field} label={headerName} value={metaValueText(row[field])} />
          ))}
        </Card>
      </View>
    ),
  };
  return (
    <View testID={testID} style={maxHeight === undefined && styles.fill}>
      {maxHeight === undefined ? <FlashList {...list} /> : <SheetList tallest={maxHeight} {...list} />}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
