/*
 * Draws a dataset as an SVG and surrounds it with native texts: a readout of the touched category,
 * or a legend. Layout gives the width, an effect then loads the engine and opens a drawing, and
 * the SVG it returns is kept in state for rendering. Touches go to the open drawing, which reports
 * the index of a point; that updates both the readout and the SVG. The texts come straight from
 * the dataset, so they appear before the engine has loaded and remain if it fails.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View, type ViewStyle } from 'react-native';
import { SvgXml } from 'react-native-svg';
import { isRightToLeft } from '@/platform/direction';
import { AppText } from '../AppText';
import { FigureText } from '../format/FigureText';
import { useTheme } from '../theme';
import { ChartDot } from './ChartDot';
import { chartPresentation, chartSeriesFill } from './colors';
import type { ChartDrawing } from './drawing';
import { loadDrawing } from './loadDrawing';
import { isRoundKind } from './options';
import { presentChart } from './presentChart';
import { axisScale } from './scale';
import { toTextTable } from './tables';
import type { ChartDataset, ChartOption, ChartSpec } from './types';

const TEXTS = { axisUnit: 'ارقامِ محور به ', noValue: '—' } as const;

export type SolvaneChartProps = {
  dataset: ChartDataset;
  spec: ChartSpec;
  /**
   * Part of the chart's option, so a function created anew on each render causes a full redraw
   * each time.
   */
  formatValue: (value: number) => string;
  height?: number;
  legend?: boolean;
  testID?: string;
};

/**
 * An axis entry may be a single object, an array or absent; `flat` and the optional access cover
 * all three. An axis counts as visible unless `show` is explicitly false.
 */
const hasValueAxis = ({ xAxis, yAxis }: ChartOption) =>
  [xAxis, yAxis].flat().some((axis) => axis?.type === 'value' && axis.show !== false);

/**
 * Gives the drawing a spoken form: the cells of a row are joined by spaces, with empty ones left
 * out, and the rows by a Persian semicolon.
 */
function spokenTable(dataset: ChartDataset, formatValue: (value: number) => string): string {
  return toTextTable(dataset, formatValue)
    .rows.map((row) => row.filter((cell) => cell !== '').join(' '))
    .join('؛ ');
}

export function SolvaneChart({
  dataset,
  spec,
  formatValue,
  height = 200,
  legend = true,
  testID,
}: SolvaneChartProps) {
  const theme = useTheme();
  // Stays 0 until the first layout, and nothing is drawn before then.
  const [width, setWidth] = useState(0);
  // Null until a point is touched; the readout then shows the last category.
  const [highlighted, setHighlighted] = useState<number | null>(null);
  const [svg, setSvg] = useState<string | null>(null);
  // A ref, because the touch handler and the cleanup need the current drawing, but replacing it
  // must not cause a render.
  const drawing = useRef<ChartDrawing | null>(null);
  const presentation = useMemo(() => chartPresentation(theme), [theme]);
  // A new `option` object redraws the whole chart, so it is memoised.
  const option = useMemo(
    () =>
      presentChart({
        dataset,
        spec,
        presentation,
        rtl: isRightToLeft,
        formatValue,
        wordsInChart: false,
      }),
    [dataset, spec, presentation, formatValue],
  );

  // Opens a new drawing whenever the option, the size or the data changes. The old SVG stays on
  // screen until the new one is ready, so the chart doesn't blink.
  useEffect(() => {
    if (width === 0) return;
    let isWanted = true;
    const draw = async () => {
      const openDrawing = await loadDrawing(dataset, spec);
      // Loading is asynchronous: if the inputs changed or the chart was unmounted meanwhile,
      // opening a drawing now would leave one that no cleanup disposes.
      if (!isWanted) return;
      const opened = openDrawing({
        option,
        width,
        height,
        // This must not run before `openDrawing` has returned, since `opened` has no value until
        // then. The SVG is read again because it is a snapshot and doesn't follow the highlight by
        // itself.
        onPoint: (index) => {
          setHighlighted(index);
          setSvg(opened.svg());
        },
      });
      drawing.current = opened;
      setSvg(opened.svg());
    };
    // A browser that lost the network cannot fetch the engine; the texts around the drawing still stand.
    draw().catch((error) => console.warn('The chart could not be drawn.', error));
    // Clears the flag for a load still under way and disposes the drawing that is already open;
    // either may be the case when this runs.
    return () => {
      isWanted = false;
      drawing.current?.dispose();
      drawing.current = null;
    };
  }, [option, width, height, dataset, spec]);

  const { categories, series } = dataset;
  const seriesIds = series.map(({ id }) => id);
  const hasReadout = !isRoundKind(spec.kind) && categories.length > 0;
  // The readout already names each series beside its dot, so a legend is left for charts without
  // one, and only when there are at least two series to tell apart.
  const hasLegend = !hasReadout && legend && series.length > 1;
  const last = categories.length - 1;
  // A highlight outlives a change of data, so it is checked against the new length: index 11 in a
  // dataset of 6 categories falls back to 5, the last one.
  const index = highlighted !== null && highlighted >= 0 && highlighted <= last ? highlighted : last;
  // The unit explains the shortened numbers on a value axis, so it is left out when no such axis
  // is visible or the chart is stacked to percentages.
  const unit =
    hasReadout && !spec.percentStacked && hasValueAxis(option) ? axisScale(dataset).label : undefined;

  // Coordinates are relative to the drawing area. A touch that comes before the engine is ready is
  // ignored.
  const follow = ({ nativeEvent: { locationX, locationY } }: GestureResponderEvent) =>
    drawing.current?.pointAt(locationX, locationY);

  return (
    <View testID={testID} style={{ gap: theme.space[2] }}>
      {hasLegend && (
        <View style={[styles.wrap, { gap: theme.space[3] }]}>
          {series.map((one) => (
            <View key={one.id} style={[styles.entry, { gap: theme.space[1] }]}>
              <ChartDot color={chartSeriesFill(one, seriesIds, presentation)} />
              <AppText variant="caption" tone="secondary">
                {one.label}
              </AppText>
            </View>
          ))}
        </View>
      )}
      {hasReadout && (
        <View aria-live="polite" style={{ gap: theme.space[1] }}>
          <View style={[styles.entry, { gap: theme.space[2] }]}>
            <AppText variant="caption" tone="muted" style={styles.fill}>
              {categories[index] ?? ''}
            </AppText>
            {unit && (
              <AppText variant="caption" tone="muted">
                {TEXTS.axisUnit + unit}
              </AppText>
            )}
          </View>
          <View style={[styles.wrap, { columnGap: theme.space[3], rowGap: theme.space[1] }]}>
            {series.map((one) => {
              // Undefined when the series has fewer values than there are categories; it is shown
              // as a dash, just like null.
              const value = one.values[index];
              return (
                <View key={one.id} style={[styles.entry, styles.reading, { gap: theme.space[1] }]}>
                  <ChartDot color={chartSeriesFill(one, seriesIds, presentation)} />
                  <AppText variant="caption" tone="secondary">
                    {one.label}
                  </AppText>
                  <FigureText>
                    {value === null || value === undefined ? TEXTS.noValue : formatValue(value)}
                  </FigureText>
                </View>
              );
            })}
          </View>
        </View>
      )}
      <View
        accessible
        role="img"
        aria-label={spokenTable(dataset, formatValue)}
        testID={testID && `${testID}-drawing`}
        onLayout={({ nativeEvent }) => setWidth(Math.round(nativeEvent.layout.width))}
        onStartShouldSetResponder={() => hasReadout}
        onMoveShouldSetResponder={() => hasReadout}
        onResponderGrant={follow}
        onResponderMove={follow}
        style={[styles.drawing, { height }]}
      >
        {width > 0 && svg !== null && (
          // A touch is measured from the view that it hits: it must hit the whole drawing area, not this view.
          <View style={styles.untouched}>
            <SvgXml xml={svg} width="100%" height={height} />
          </View>
        )}
      </View>
    </View>
  );
}

/**
 * `drawing` is fixed to left-to-right even in a right-to-left app; the chart learns the reading
 * direction through its option instead. `reading` caps an entry at the row's width, so a long one
 * can't run past the edge.
 */
const styles = StyleSheet.create({
  wrap: { flexDirection: 'row', flexWrap: 'wrap' },
  entry: { flexDirection: 'row', alignItems: 'center' },
  reading: { maxWidth: '100%' },
  fill: { flex: 1 },
  // In the browser a finger that moves sideways is the chart's, one that moves up or down scrolls the page.
  // Selecting text with the mouse would end the touch.
  drawing: { width: '100%', direction: 'ltr', touchAction: 'pan-y', userSelect: 'none' } as ViewStyle,
  untouched: { pointerEvents: 'none' },
});
