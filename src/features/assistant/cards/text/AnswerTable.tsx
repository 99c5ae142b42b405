/*
 * Shows a table from an answer as a grid or as one card for each row, starting with the grid. Both
 * views read the same block, whose rows may have fewer or more cells than the header. The header
 * decides on the columns: gaps are filled, and surplus cells are not drawn. The title and the
 * notes stay in place whichever view is chosen.
 */
import { useState } from 'react';
import { PixelRatio, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { columnWidth } from '../../tables/cells';
import { rowStyles, TableFrame } from '../../tables/TableFrame';
import type { TableBlock } from './answerBlocks';

const MODES = [
  { value: 'grid', label: 'جدول' },
  { value: 'cards', label: 'کارت' },
] as const;

type TableProps = { block: TableBlock };
type RowKind = 'header' | 'body' | 'total';

/** A table that was written into the text of an answer. */
export function AnswerTable({ block, testID }: TableProps & { testID: string }) {
  const { space } = useTheme();
  const [mode, setMode] = useState<(typeof MODES)[number]['value']>('grid');
  return (
    <View testID={testID} style={{ gap: space[2] }}>
      <AppText variant="label">{block.title}</AppText>
      <SegmentedControl
        testID={`${testID}-mode`}
        accessibilityLabel="نمایش جدول"
        options={MODES}
        value={mode}
        onChange={setMode}
      />
      {mode === 'grid' ? <GridView block={block} /> : <CardView block={block} />}
      {block.notes.map((note, index) => (
        <AppText key={index} variant="caption" tone="secondary">
          {note}
        </AppText>
      ))}
    </View>
  );
}

/**
 * Each row is laid out by itself, so the columns only line up because all rows share these widths.
 * The longest cell decides, totals and header included: with cells of 4, 9 and 6 characters the
 * column gets the width for 9. A cell that a short row lacks counts as 0.
 */
function columnWidths({ header, rows, totals }: TableBlock): number[] {
  const all = [header, ...rows, ...totals];
  return header.map((_, column) => {
    const longest = all.reduce((most, row) => Math.max(most, row[column]?.length ?? 0), 0);
    // The text grows with the font size set in the system, and the column has to grow with it: at
    // a scale of 1.5 a width of 100 becomes 150.
    return columnWidth(longest) * PixelRatio.getFontScale();
  });
}

function GridView({ block }: TableProps) {
  const widths = columnWidths(block);
  // Takes the kind first and gives back a function of cells and index, which map can call directly
  // for rows and totals; the single header passes its index by hand.
  const row = (kind: RowKind) => (cells: readonly string[], index: number) => (
    <GridRow key={`${kind}${index}`} kind={kind} cells={cells} widths={widths} />
  );
  return (
    <TableFrame>
      {row('header')(block.header, 0)}
      {block.rows.map(row('body'))}
      {block.totals.map(row('total'))}
    </TableFrame>
  );
}

type GridRowProps = { kind: RowKind; cells: readonly string[]; widths: readonly number[] };

/**
 * Goes through the widths and not through the cells, so a short row still gets its empty boxes and
 * stays in line with the header.
 */
function GridRow({ kind, cells, widths }: GridRowProps) {
  const { color, space } = useTheme();
  const background = { header: color.bgSurfaceSunken, body: color.bgSurface, total: color.accentSubtle }[
    kind
  ];
  const line = { borderColor: color.borderSubtle };
  return (
    <View
      style={[rowStyles.row, kind !== 'header' && rowStyles.lineAbove, line, { backgroundColor: background }]}
    >
      {widths.map((width, column) => (
        <View
          key={column}
          style={[rowStyles.cell, column > 0 && rowStyles.lineBefore, line, { width, padding: space[2] }]}
        >
          <AppText variant={kind === 'body' ? 'caption' : 'label'} numberOfLines={2} style={styles.centred}>
            {cells[column] ?? ''}
          </AppText>
        </View>
      ))}
    </View>
  );
}

/**
 * The first cell of a row is the title of its card, and the name of the first column is not shown.
 * The other names become the labels of the facts.
 */
function CardView({ block: { header, rows, totals } }: TableProps) {
  const { color, radius, space } = useTheme();
  // The names are counted from the second column on, so the index is one behind: the name at
  // column 0 belongs to row[1]. An empty cell shows MISSING here just like an absent one, while
  // the grid leaves both blank.
  const cardOf = (background: string) => (row: readonly string[], index: number) => (
    <View
      key={`${background}${index}`}
      style={[
        styles.frame,
        {
          gap: space[1],
          padding: space[3],
          borderColor: color.borderSubtle,
          borderRadius: radius.md,
          backgroundColor: background,
        },
      ]}
    >
      <AppText variant="label">{row[0] || MISSING}</AppText>
      {header.slice(1).map((name, column) => (
        <FactRow key={column} label={name} value={row[column + 1] || MISSING} />
      ))}
    </View>
  );
  return (
    <View style={{ gap: space[2] }}>
      {rows.map(cardOf(color.bgSurface))}
      {totals.map(cardOf(color.accentSubtle))}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { borderWidth: 1, overflow: 'hidden' },
  centred: { textAlign: 'center' },
});
