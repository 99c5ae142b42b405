/**
 * The chart library as a whole. The engine behind the widgets loads when the first chart is drawn. No screen uses the
 * modules of this folder: only the tests and the widget gallery do.
 */

export { DonutChart, type DonutChartProps } from '../DonutChart';
export {
  CHART_LARGE_THRESHOLD,
  CHART_SAMPLING_FLOOR,
  chartDatasetRows,
  chartDimensionValue,
  chartDrawingKey,
  chartGeoMapName,
  chartPointId,
  chartSeriesDrawing,
  chartSeriesPlot,
  createBoxplotDataset,
  createCohortDataset,
  createCorrelationDataset,
  createHistogramDataset,
  createParetoDataset,
  createViolinDataset,
  estimateChartDensity,
  isChartCoordinate,
  isChartTimestamp,
  normalizeStackDataset,
} from '../datasets';
export { LineChart, type LineChartProps, type LineChartSeries } from '../LineChart';
export {
  buildChartOption,
  chartLegendPosition,
  chartTooltipShared,
  chartZoomEnabled,
  chartZoomSlider,
  isBiChartKind,
} from '../options';
export { SolvaneChart, type SolvaneChartProps } from '../SolvaneChart';
export { type DonutSlice, prepareSlices } from '../slices';
export { chartDataColumns, chartToCsv, csvCell, toTextTable } from '../tables';
export {
  ADVANCED_CHART_KINDS,
  BI_CHART_KINDS,
  type ChartDataset,
  type ChartKind,
  type ChartSeries,
  type ChartSpec,
} from '../types';
export {
  chartAnnotationColumn,
  chartAxisConfig,
  chartReferences,
  chartReferencesCsv,
  chartRuleColumns,
  chartRuleMatch,
  truncateChartLabel,
  validateChart,
  validateChartAppearance,
  validateChartReferences,
  validateChartRules,
} from './checks';
export {
  type ChartCrossFilter,
  chartCrossFilterRows,
  chartDrillLabels,
  chartDrillLevel,
  chartDrillPath,
  isChartDrilled,
  validateChartDrill,
} from './drill';
export {
  CHART_VIEW_INITIAL,
  type ChartViewAction,
  type ChartViewState,
  chartViewIndices,
  chartViewReducer,
  normalizeChartRange,
} from './viewState';
