/*
 * Draws the table as a grid with a pressable header, rows that can be highlighted and an optional
 * total row. It keeps no state: presses on headers, rows and links go up through callbacks, and
 * the new sort and highlight come back as props. Header, rows and totals are separate flex rows,
 * aligned only because they share one list of widths. The props type and the link lookup are also
 * used by the cards.
 */
import { PixelRatio, Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';
import { type RecordRoute, recordRouteOf, rowLinksOf } from '../cards/text/recordRoutes';
import type { StructuredTableData, TableColumn, TableRow } from '../protocol/records';
import { BoundedRows } from './BoundedRows';
import { columnWidths, formatCell, isNumericColumn, totalCell } from './cells';
import type { TableSort } from './sorting';
import { rowStyles, TableFrame } from './TableFrame';

export type TableViewProps = {
  table: StructuredTableData;
  /** In the order shown. */
  rows: readonly TableRow[];
  /**
   * Called with a route that has already been resolved; cells without one are not pressable as
   * links.
   */
  onOpen: (route: RecordRoute) => void;
  /**
   * Limits the height of the row list only; header and total row come on top of it.
   */
  tallest?: number;
  testID: string;
};

type TableGridProps = TableViewProps & {
  sort: TableSort;
  onSort: (column: TableColumn) => void;
  /** The place of the highlighted row. */
  highlighted: number | null;
  onHighlight: (place: number) => void;
};

const ARROWS = { asc: ' ▲', desc: ' ▼' } as const;

/** The screen of the record that a cell names. */
export function cellRouteOf(row: TableRow, { key }: TableColumn): RecordRoute | null {
  // Links are looked up by the key of the column. Without a link the result is null, and the cell
  // is drawn as plain text.
  const link = rowLinksOf(row)[key];
  return link ? recordRouteOf(link) : null;
}

export function TableGrid({
  table,
  rows,
  sort,
  onSort,
  highlighted,
  onHighlight,
  onOpen,
  tallest,
  testID,
}: TableGridProps) {
  const { color, space } = useTheme();
  const { columns } = table;
  const fontScale = PixelRatio.getFontScale();
  // The widths are reckoned for text at its normal size, so they grow with the font size set on
  // the device. A text of 20 characters gives 20 * 9 + 24 = 204, and 306 at a scale of 1.5. The
  // cap of 260 applies before the scaling, so a column can become wider than that.
  const widths = columnWidths(table).map((width) => width * fontScale);
  const line = { borderColor: color.borderSubtle };
  // Header, rows and totals must all take their cells from here, or the columns would no longer
  // line up. The first cell has no line before it, as the frame already draws one there.
  const cellStyle = (index: number) => [
    rowStyles.cell,
    index > 0 && rowStyles.lineBefore,
    line,
    { width: widths[index], padding: space[2] },
  ];
  // Numbers stand at the end, so that their digits line up down the column.
  const sideOf = (column: TableColumn) => (isNumericColumn(column) ? 'end' : 'start');

  // The sum starts at 2 to make room for the frame's border of 1 on either side; without it the
  // cells would be squeezed.
  return (
    <TableFrame width={widths.reduce((sum, width) => sum + width, 2)}>
      <View testID={`${testID}-header`} style={[rowStyles.row, { backgroundColor: color.bgSurfaceSunken }]}>
        {columns.map((column, index) => (
          <Pressable
            key={column.key}
            accessibilityRole="button"
            accessibilityLabel={`مرتب‌سازی بر اساس ${column.label}`}
            onPress={() => onSort(column)}
            style={cellStyle(index)}
          >
            <AppText variant="label" numberOfLines={2} side={sideOf(column)}>
              {sort?.key === column.key ? column.label + ARROWS[sort.direction] : column.label}
            </AppText>
          </Pressable>
        ))}
      </View>
      <BoundedRows
        rows={rows}
        tallest={tallest}
        renderRow={(row, place) => (
          <Pressable
            key={place}
            accessible={false}
            onPress={() => onHighlight(place)}
            style={[
              rowStyles.row,
              rowStyles.lineAbove,
              line,
              { backgroundColor: place === highlighted ? color.accentSubtle : color.bgSurface },
            ]}
          >
            {columns.map((column, index) => {
              const text = formatCell(column, row[column.key]);
              const route = cellRouteOf(row, column);
              // The inner Pressable takes the press, so a link opens its record without
              // highlighting the row. Linked cells stand at the start even in a numeric column.
              return route ? (
                <Pressable
                  key={column.key}
                  accessibilityRole="link"
                  accessibilityLabel={`باز کردن ${text}`}
                  onPress={() => onOpen(route)}
                  style={cellStyle(index)}
                >
                  <AppText
                    variant="caption"
                    numberOfLines={2}
                    side="start"
                    style={[styles.link, { color: color.accentDefault }]}
                  >
                    {text}
                  </AppText>
                </Pressable>
              ) : (
                <View key={column.key} style={cellStyle(index)}>
                  <AppText variant="caption" numberOfLines={2} side={sideOf(column)}>
                    {text}
                  </AppText>
                </View>
              );
            })}
          </Pressable>
        )}
      />
      {table.total && (
        <View style={[rowStyles.row, rowStyles.lineAbove, line, { backgroundColor: color.accentSubtle }]}>
          {columns.map((column, index) => (
            <View key={column.key} style={cellStyle(index)}>
              <AppText variant="label" numberOfLines={2} side={sideOf(column)}>
                {totalCell(table, column, index === 0)}
              </AppText>
            </View>
          ))}
        </View>
      )}
    </TableFrame>
  );
}

const styles = StyleSheet.create({
  link: { textDecorationLine: 'underline' },
});
