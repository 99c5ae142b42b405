/*
 * Shows one table of an answer with a heading, a switch between grid, cards and chart, and a
 * button that opens it in a full window. View, sort, highlight, chart kind and export progress
 * live in one observable, and each handler merges its change into it, which draws the table again.
 * Rows are sorted once here and handed to the grid and the cards, while the chart reads them in
 * the table's own order. The window holds this same component in its modal form, with an
 * observable of its own.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { createObservable, type Observable, useObservable } from '@/core/observable';
import { AppText } from '@/design/AppText';
import { IconButton } from '@/design/feedback/IconButton';
import { showToast } from '@/design/feedback/toast';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { FullScreenWindow } from '@/design/sheets/FullScreenWindow';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { createCardStates } from '../cards/cardState';
import type { RecordRoute } from '../cards/text/recordRoutes';
import { AssistantUnavailableError, TEXTS as FAILURES } from '../protocol/errors';
import type { StructuredTableData } from '../protocol/records';
import { downloadTableXlsx } from '../protocol/workbook';
import { AnswerChart } from './AnswerChart';
import { CHART_LABELS, type ChartKind, chartDataOf, chartModesOf } from './chartData';
import { nextSort, sortRows, type TableSort } from './sorting';
import { TableCards } from './TableCards';
import { TableGrid, type TableViewProps } from './TableGrid';

const TEXTS = {
  workbook: 'دانلود اکسل',
  expand: 'نمایش در پنجرهٔ بزرگ',
  close: 'بستن',
  view: 'نمایش جدول',
  kind: 'نوع نمودار',
  totalOfShown: 'جمع ردیف‌های نمایش‌داده',
  truncated: 'بخشی از نتایج نمایش داده شده است.',
} as const;
/**
 * The chart has to stay last: a table without one is offered just the first two of these.
 */
const VIEWS = [
  { value: 'table', label: 'جدول' },
  { value: 'cards', label: 'کارت' },
  { value: 'chart', label: 'نمودار' },
] as const;
/** Of the rows in a conversation, and in a window of their own as a part of its height. */
const TALLEST = 420;
const TALLEST_IN_WINDOW = 0.6;

type TableState = {
  view: (typeof VIEWS)[number]['value'];
  sort: TableSort;
  /**
   * A place in the rows as now sorted, not the identity of a row.
   */
  highlighted: number | null;
  /**
   * null until a kind is pressed; the chart then shows the first kind that fits.
   */
  chartKind: ChartKind | null;
  isExporting: boolean;
  /**
   * Starts true and turns false when the export reports that the assistant is unavailable, which
   * takes the button away.
   */
  canExport: boolean;
};

/**
 * A default view of chart counts only if the table brings a chart; any other value starts as the
 * grid.
 */
const initialState = ({ default_view: view, chart }: StructuredTableData): TableState => ({
  view: view === 'chart' && chart ? 'chart' : 'table',
  sort: null,
  highlighted: null,
  chartKind: null,
  isExporting: false,
  canExport: true,
});
const stateOf = createCardStates(initialState);

/** Outside of the component: React Compiler passes over one that holds a `finally`, and each press would sort again. */
async function exportWorkbook(table: StructuredTableData, state: Observable<TableState>) {
  // Merges into the state as it is at that moment. A view or sort changed while the download runs
  // is therefore kept when the export writes its own flags.
  const update = (change: Partial<TableState>) => state.set({ ...state.get(), ...change });
  // Read from the observable and not from a render, so a second press during a running export does
  // nothing.
  if (state.get().isExporting) return;
  update({ isExporting: true });
  try {
    await downloadTableXlsx(table);
  } catch (error) {
    // This failure hides the button and shows no toast. Other errors show their own message, or
    // the general workbook text if that message is empty.
    if (error instanceof AssistantUnavailableError) update({ canExport: false });
    else showToast((error instanceof Error && error.message) || FAILURES.workbook, 'danger');
  } finally {
    // Runs after success and failure alike; a flag left on would keep the spinner and make the
    // check above refuse every later export.
    update({ isExporting: false });
  }
}

type StructuredTableProps = {
  table: StructuredTableData;
  /** It fills a window of its own. */
  inModal?: boolean;
  /** Closes that window. */
  onLeave?: () => void;
  testID: string;
};

/** A table of the business: as a grid, as cards or as a chart. */
export function StructuredTable({ table, inModal = false, onLeave, testID }: StructuredTableProps) {
  const { space } = useTheme();
  const { height } = useWindowDimensions();
  // The initialiser runs once per mount, so the observable stays the same between renders. The
  // copy in the window starts from the table's defaults and does not take over the sort or view
  // chosen in the conversation.
  const [state] = useState(() => (inModal ? createObservable(initialState(table)) : stateOf(table)));
  const { view, sort, highlighted, chartKind, isExporting, canExport } = useObservable(state);
  const update = (change: Partial<TableState>) => state.set({ ...state.get(), ...change });
  const [isExpanded, setIsExpanded] = useState(false);
  const { rows, chart, total, truncated, note } = table;

  // Shared by all three views. The height limit is a fixed 420 in the conversation and 0.6 of the
  // screen in the window, so 480 on a screen 800 high.
  const viewProps: TableViewProps = {
    testID,
    table,
    rows: sortRows(rows, sort),
    tallest: inModal ? height * TALLEST_IN_WINDOW : TALLEST,
    // Closes before it navigates. In the window, `onLeave` closes the holder that belongs to the
    // outer copy; in the conversation it is absent and the local flag does the work.
    onOpen(route: RecordRoute) {
      onLeave?.();
      setIsExpanded(false);
      router.push(route);
    },
  };
  // Kept as an element because it serves twice: as the table view and as the chart's fallback.
  // Pressing the highlighted row again clears the highlight.
  const grid = (
    <TableGrid
      {...viewProps}
      sort={sort}
      onSort={(column) => update({ sort: nextSort(sort, column) })}
      highlighted={highlighted}
      onHighlight={(place) => update({ highlighted: place === highlighted ? null : place })}
    />
  );

  // The export button needs at least one row. The expand button and the sheet are left out in the
  // window, which also ends the recursion of this component into itself.
  return (
    <View testID={testID} style={{ gap: space[2] }}>
      <View style={[styles.heading, { gap: space[2] }]}>
        <AppText variant="label" style={styles.fill}>
          {table.title}
        </AppText>
        {rows.length > 0 &&
          canExport &&
          (isExporting ? (
            <ActivityIndicator accessibilityLabel={TEXTS.workbook} style={styles.spinner} />
          ) : (
            <IconButton
              testID={`${testID}-xlsx`}
              icon="microsoft-excel"
              label={TEXTS.workbook}
              onPress={() => void exportWorkbook(table, state)}
            />
          ))}
        {!inModal && (
          <IconButton
            testID={`${testID}-expand`}
            icon="arrow-expand"
            label={TEXTS.expand}
            onPress={() => setIsExpanded(true)}
          />
        )}
      </View>
      {(rows.length > 0 || chart) && (
        <SegmentedControl
          testID={`${testID}-view`}
          accessibilityLabel={TEXTS.view}
          options={chart ? VIEWS : VIEWS.slice(0, 2)}
          value={view}
          onChange={(value) => update({ view: value })}
        />
      )}
      {view === 'table' && grid}
      {view === 'cards' && <TableCards {...viewProps} />}
      {view === 'chart' && (
        <ChartView
          {...viewProps}
          kind={chartKind}
          onKind={(kind) => update({ chartKind: kind })}
          fallback={grid}
        />
      )}
      {[truncated && (total ? TEXTS.totalOfShown : TEXTS.truncated), note].map(
        (text) =>
          !!text && (
            <AppText key={text} variant="caption" tone="muted">
              {text}
            </AppText>
          ),
      )}
      {!inModal && (
        <SheetHolder sheet={isExpanded}>
          {() => <TableWindow table={table} testID={testID} onClose={() => setIsExpanded(false)} />}
        </SheetHolder>
      )}
    </View>
  );
}

type ChartViewProps = TableViewProps & {
  kind: ChartKind | null;
  onKind: (kind: ChartKind) => void;
  /** Stands in where no chart can be drawn. */
  fallback: React.ReactNode;
};

/**
 * Falls back to the grid in two cases: the table has no chart, or none of the kinds it names can
 * draw its data.
 */
function ChartView({ table, kind, onKind, fallback, tallest, testID }: ChartViewProps) {
  const { chart } = table;
  if (!chart) return fallback;
  // Takes `table.rows` and not the sorted `rows`, so sorting the grid does not reorder the
  // categories.
  const data = chartDataOf(table, table.rows, chart);
  const kinds = chartModesOf(chart, data);
  // A chosen kind holds only while it is among those that fit. With an empty list this is
  // undefined, which the next check catches.
  const shown = kind && kinds.includes(kind) ? kind : kinds[0];
  if (!shown) return fallback;
  return (
    <>
      {kinds.length > 1 && (
        <ChipGroup
          testID={`${testID}-chart-type`}
          accessibilityLabel={TEXTS.kind}
          options={kinds.map((value) => ({ value, label: CHART_LABELS[value] }))}
          value={shown}
          onChange={onKind}
        />
      )}
      <AnswerChart testID={`${testID}-chart`} type={shown} data={data} tallest={tallest} />
    </>
  );
}

type TableWindowProps = { table: StructuredTableData; onClose: () => void; testID: string };

/**
 * The insets are added to the padding at the top of the close button and at the end of the
 * scrolled content, to keep both clear of the system bars.
 */
function TableWindow({ table, onClose, testID }: TableWindowProps) {
  const { space } = useTheme();
  const insets = useSafeAreaInsets();
  return (
    <FullScreenWindow onClose={onClose}>
      <View style={[styles.close, { padding: space[3], paddingTop: insets.top + space[3] }]}>
        <IconButton testID={`${testID}-close`} icon="close" label={TEXTS.close} onPress={onClose} />
      </View>
      <ScrollView
        contentContainerStyle={{ paddingHorizontal: space[4], paddingBottom: insets.bottom + space[4] }}
      >
        <StructuredTable inModal onLeave={onClose} table={table} testID={`${testID}-modal`} />
      </ScrollView>
    </FullScreenWindow>
  );
}

const styles = StyleSheet.create({
  heading: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  spinner: { width: 40, height: 40 },
  close: { alignItems: 'flex-end' },
});
