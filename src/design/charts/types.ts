/*
 * The shared vocabulary of the charts: what data a chart gets, how it should be drawn, and what
 * comes out as engine options, table columns or reported issues. `ChartDataset` carries the data
 * and `ChartSpec` the presentation, so one dataset can be shown under several kinds. Position ties
 * the data together: the values of a series are matched to the categories by index.
 */
import type { Tone } from '../theme';

type BasicChartKind = 'area' | 'line' | 'column' | 'bar' | 'combo' | 'pie' | 'donut';

/**
 * `as const` keeps the literal strings, from which the union types below are derived. A kind added
 * here also enters `BI_CHART_KINDS`, `AdvancedChartKind` and `ChartKind`.
 */
export const ADVANCED_CHART_KINDS = [
  'bump',
  'dumbbell',
  'slope',
  'deviation',
  'control',
  'violin',
  'parallel',
  'range-bar',
  'geo-bubble',
  'geo-flow',
] as const;

/** The kinds that `buildBiChartOption` builds. */
export const BI_CHART_KINDS = [
  ...ADVANCED_CHART_KINDS,
  'step-line',
  'smooth-line',
  'sparkline',
  'range-area',
  'scatter',
  'bubble',
  'heatmap',
  'boxplot',
  'tree',
  'treemap',
  'sunburst',
  'sankey',
  'graph',
] as const;

export type AdvancedChartKind = (typeof ADVANCED_CHART_KINDS)[number];
type BiChartKind = (typeof BI_CHART_KINDS)[number];
export type ChartKind = BasicChartKind | BiChartKind;

/**
 * Null marks a gap and keeps the later values at their index. The axis scale counts it as 0, while
 * the text table leaves its cell empty.
 */
export type ChartValues = readonly (number | null)[];

/**
 * Further values of a series beside its main ones, in the same category order. `key` tells apart
 * dimensions that share a role.
 */
export type ChartDimension = { role: string; key?: string; label: string; values: ChartValues };

/**
 * The three forms have no common tag, so code tells them apart by which property is present.
 */
export type ChartColor = { tone: Tone } | { slot: number } | { value: string };

export type ChartColorRule = {
  label: string;
  when: { op: 'lt' | 'lte' | 'gt' | 'gte' | 'between'; value: number; to?: number };
};

export type ChartSeries = {
  id: string;
  label: string;
  values: ChartValues;
  /** Combo charts only; a column when absent. */
  kind?: 'column' | 'line' | 'area' | 'bar';
  axis?: 'secondary';
  appearance?: { color?: ChartColor };
  dimensions?: readonly ChartDimension[];
  /** The raw numbers behind each category. */
  samples?: readonly (readonly number[])[];
  /**
   * Heads the sample columns of a table, as in "label · 1"; the series label stands in when it is
   * absent.
   */
  sampleLabel?: string;
  rules?: readonly ChartColorRule[];
};

export type ChartTimestamp = number | string | Date;

export type ChartLink = { source: string; target: string };

/** Outlines for the geographic kinds; the name is how the engine knows the map. */
export type ChartGeoMap = {
  name: string;
  geoJson: {
    type: 'FeatureCollection';
    features: readonly {
      type: 'Feature';
      properties: { name?: string } | null;
      geometry: { type: 'Polygon' | 'MultiPolygon'; coordinates: readonly unknown[] };
    }[];
  };
};

/**
 * The categories set the number of rows in a text table; values past their end are not shown
 * there.
 */
export type ChartDataset = {
  categories: readonly string[];
  /** Stable keys of the categories: they keep a slice's colour, and name a point. */
  categoryIds?: readonly string[];
  timestamps?: readonly (ChartTimestamp | null)[];
  series: readonly ChartSeries[];
  /**
   * Runs parallel to the categories, like the values of a series; null is allowed for an entry
   * without a parent.
   */
  parentIds?: readonly (string | null)[];
  links?: readonly ChartLink[];
  geoMap?: ChartGeoMap;
};

export type ChartReference = {
  id: string;
  kind?: 'line' | 'band';
  value: number;
  to?: number;
  label: string;
};
export type ChartAnnotation = { id: string; categoryId: string; seriesId: string; label: string };

export type ChartAxisSettings = {
  min?: number;
  max?: number;
  tickCount?: number;
  scale?: 'log' | 'linear';
  format?: string;
  currency?: string;
};

export type ChartLegendPosition = 'top' | 'bottom' | 'left' | 'right';
type ChartSampling = 'auto' | 'none' | 'lttb' | 'average';

export type ChartSpec = {
  kind: ChartKind;
  title?: string;
  legend?: boolean | { position?: ChartLegendPosition };
  tooltip?: { shared?: boolean };
  stacked?: boolean;
  percentStacked?: boolean;
  axisType?: 'category' | 'time';
  valueAxisLabel?: string;
  secondaryAxisLabel?: string;
  zoom?: boolean | { slider?: boolean };
  /** Bounds of the value axis; the basic kinds ignore them. */
  min?: number;
  max?: number;
  performance?: { sampling?: ChartSampling };
  references?: readonly ChartReference[];
  annotations?: readonly ChartAnnotation[];
  valueAxis?: ChartAxisSettings;
  secondaryAxis?: ChartAxisSettings;
  categoryAxis?: { labelLimit?: number };
  drill?: { mode: 'hierarchy' };
};

/** A record in the vocabulary of the chart engine's options. */
export type OptionRecord = Record<string, unknown>;

/**
 * `series` is required and must be an array of records. Any other engine key is allowed but comes
 * back as `unknown`, so it has to be narrowed before use.
 */
export type ChartOption = OptionRecord & {
  series: OptionRecord[];
  xAxis?: OptionRecord | OptionRecord[];
  yAxis?: OptionRecord | OptionRecord[];
};

/**
 * A column without `seriesId` belongs to the whole dataset, as the parent and link columns do.
 * Strings are allowed in the values because those columns hold ids.
 */
export type ChartDataColumn = {
  id: string;
  seriesId?: string;
  label: string;
  values: readonly (number | string | null)[];
};

export type ChartIssue = {
  code: 'invalid-reference' | 'invalid-axis' | 'invalid-appearance' | 'invalid-hierarchy';
  /** For developers, in English. */
  message: string;
  seriesId?: string;
};

/**
 * Does not convert: the string "5" gives null, as do NaN and the infinities, while 0 stays 0.
 */
export const finiteOrNull = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) ? value : null;
