/*
 * Holds a chart's selection, hidden items, zoom window and drill path as one immutable state.
 * `chartViewReducer` answers an action with a new state, or with the same object where a drill
 * changes nothing. `chartViewIndices` turns the hidden categories and the window into dataset
 * positions, and bounds the window again, so a state built elsewhere may hold a reversed or
 * oversized one.
 */
import { chartPointIds } from '../datasets';
import type { ChartDataset } from '../types';

/** A zoom window in percent of the category span. */
type ChartRange = { start: number; end: number };

export type ChartViewState = {
  selectedIds: readonly string[];
  hiddenSeriesIds: readonly string[];
  hiddenCategoryIds: readonly string[];
  range: ChartRange;
  drillPath: readonly string[];
};

export type ChartViewAction =
  | { type: 'select'; id: string; known?: readonly string[] }
  | { type: 'toggleSeries' | 'toggleCategory' | 'drillDown'; id: string }
  | { type: 'zoom'; range: ChartRange }
  | { type: 'drillUp'; depth: number };

const FULL_RANGE: ChartRange = { start: 0, end: 100 };

export const CHART_VIEW_INITIAL: ChartViewState = {
  selectedIds: [],
  hiddenSeriesIds: [],
  hiddenCategoryIds: [],
  range: FULL_RANGE,
  drillPath: [],
};

/**
 * Puts both ends within the span and in order. A start or end that is NaN becomes that of the span; a window without
 * width becomes the whole span.
 */
export function normalizeChartRange({ start, end }: ChartRange): ChartRange {
  const bound = (value: number, otherwise: number) =>
    Number.isNaN(value) ? otherwise : Math.min(100, Math.max(0, value));
  const [a, b] = [bound(start, 0), bound(end, 100)];
  // Start 80 with end 20 gives 20 to 80; 120 and 150 both clamp to 100, so the window has no width
  // and opens fully.
  return a === b ? FULL_RANGE : { start: Math.min(a, b), end: Math.max(a, b) };
}

const toggled = (ids: readonly string[], id: string): string[] =>
  ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id];

const unzoomed = (range: ChartRange): ChartRange =>
  range.start === 0 && range.end === 100 ? range : FULL_RANGE;

export function chartViewReducer(state: ChartViewState, action: ChartViewAction): ChartViewState {
  switch (action.type) {
    case 'select': {
      const { known, id } = action;
      // With `known` given, selected ids outside it are dropped before the toggle, so stale ones
      // don't linger.
      const current = known ? state.selectedIds.filter((one) => known.includes(one)) : state.selectedIds;
      return { ...state, selectedIds: toggled(current, id) };
    }
    case 'toggleSeries':
      return { ...state, hiddenSeriesIds: toggled(state.hiddenSeriesIds, action.id) };
    case 'toggleCategory':
      return { ...state, hiddenCategoryIds: toggled(state.hiddenCategoryIds, action.id) };
    case 'zoom':
      return { ...state, range: normalizeChartRange(action.range) };
    case 'drillDown':
      if (state.drillPath.at(-1) === action.id) return state;
      return { ...state, drillPath: [...state.drillPath, action.id], range: unzoomed(state.range) };
    case 'drillUp': {
      const { drillPath, range } = state;
      // NaN counts as 0 and the depth stays within the path: for three levels, 1.8 gives 1, -2
      // gives 0 and 9 gives 3, which changes nothing.
      const depth = Math.min(drillPath.length, Math.max(0, Math.trunc(action.depth) || 0));
      if (depth === drillPath.length) return state;
      return { ...state, drillPath: drillPath.slice(0, depth), range: unzoomed(range) };
    }
    default:
      return state;
  }
}

/** The categories that the state leaves in view: not hidden, and within the zoom window. */
export function chartViewIndices(dataset: ChartDataset, state: ChartViewState): number[] {
  const hidden = new Set(state.hiddenCategoryIds);
  const shown = chartPointIds(dataset).flatMap((id, index) => (hidden.has(id) ? [] : [index]));
  const { start, end } = normalizeChartRange(state.range);
  // The percentages apply to the categories left after hiding. With 8 shown, 30 to 60 gives
  // floor(2.4) = 2 and ceil(4.8) = 5, so positions 2, 3 and 4 stay; rounding outwards keeps partly
  // covered categories.
  return shown.slice(Math.floor((shown.length * start) / 100), Math.ceil((shown.length * end) / 100));
}
