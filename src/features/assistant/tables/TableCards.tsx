/*
 * Draws the same rows as the grid, but each as a card with its columns under one another, followed
 * by a card of totals. The row list is bounded, so a long table scrolls within the given height
 * while the totals stay outside of it. Cell texts and links come from the same helpers as in the
 * grid, which keeps both views in agreement.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import type { StructuredTableData, TableRow } from '../protocol/records';
import { BoundedRows } from './BoundedRows';
import { formatCell, totalCell } from './cells';
import { cellRouteOf, type TableViewProps } from './TableGrid';

const TOTAL = 'جمع';

/** Each row as a card, for tables that are wider than the phone. */
export function TableCards({ table, rows, onOpen, tallest, testID }: TableViewProps) {
  const { color, radius, space } = useTheme();
  // Shared by the row cards and the total card; the background is added separately because it
  // differs.
  const box = {
    gap: space[1],
    padding: space[3],
    marginBottom: space[2],
    borderColor: color.borderSubtle,
    borderRadius: radius.md,
  };
  return (
    <View testID={`${testID}-cards`}>
      <BoundedRows
        rows={rows}
        tallest={tallest}
        renderRow={(row, place) => (
          <View
            key={place}
            testID={`${testID}-card-${place}`}
            style={[styles.box, box, { backgroundColor: color.bgSurface }]}
          >
            <RowFacts table={table} row={row} onOpen={onOpen} />
          </View>
        )}
      />
      {table.total && (
        <View style={[styles.box, box, { backgroundColor: color.accentSubtle }]}>
          <TotalFacts table={table} />
        </View>
      )}
    </View>
  );
}

type RowFactsProps = Pick<TableViewProps, 'table' | 'onOpen'> & { row: TableRow };

/**
 * The link is tested before the position. A first column without a link becomes the card's heading
 * without its label, while one with a link appears as a labelled row.
 */
function RowFacts({ table: { columns }, row, onOpen }: RowFactsProps) {
  return columns.map((column, index) => {
    const { key, label } = column;
    const text = formatCell(column, row[key]);
    const route = cellRouteOf(row, column);
    if (route) return <LinkRow key={key} label={label} text={text} onPress={() => onOpen(route)} />;
    return index === 0 ? (
      <AppText key={key} variant="label">
        {text}
      </AppText>
    ) : (
      <FactRow key={key} label={label} value={text} />
    );
  });
}

function LinkRow({ label, text, onPress }: { label: string; text: string; onPress: () => void }) {
  const { color } = useTheme();
  return (
    <FactRow label={label}>
      <Pressable
        accessibilityRole="link"
        accessibilityLabel={`باز کردن ${text}`}
        hitSlop={8}
        onPress={onPress}
      >
        <AppText variant="label" style={[styles.link, { color: color.accentDefault }]}>
          {text}
        </AppText>
      </Pressable>
    </FactRow>
  );
}

/**
 * The label stands in for the first column, so the facts begin at the second.
 */
function TotalFacts({ table }: { table: StructuredTableData }) {
  const { columns, total, total_label: totalLabel } = table;
  return (
    <>
      <AppText variant="label">{totalLabel || TOTAL}</AppText>
      {columns.slice(1).map((column) => {
        // A column without a total is left out here, where the grid keeps an empty cell to hold
        // its alignment.
        if (!total || !(column.key in total)) return null;
        return <FactRow key={column.key} label={column.label} value={totalCell(table, column, false)} />;
      })}
    </>
  );
}

const styles = StyleSheet.create({
  box: { borderWidth: 1 },
  link: { textDecorationLine: 'underline' },
});
