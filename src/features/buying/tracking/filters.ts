import type { DateRange } from '@/design/calendar/range';
import type { TrackingSource } from './records';
import type { TrackingPeriod } from './rows';

/** The choice that holds nothing back. */
export const ALL_FILTER = '__all__';

/** What the filter sheet sets. */
export type TrackingFilters = {
  period: TrackingPeriod;
  /** Counts only in the custom period. */
  custom: DateRange;
  states: string[];
  sellers: string[];
  origins: string[];
  source: TrackingSource | typeof ALL_FILTER;
  campaign: string;
  /** The labels of the chosen items by their ids, in the order in which they were chosen. */
  items: ReadonlyMap<string, string>;
  rejectedOnly: boolean;
};

export const emptyTrackingFilters = (period: TrackingPeriod): TrackingFilters => ({
  period,
  custom: { from: null, to: null },
  states: [],
  sellers: [],
  origins: [],
  source: ALL_FILTER,
  campaign: ALL_FILTER,
  items: new Map(),
  rejectedOnly: false,
});

export function trackingFilterCount(filters: TrackingFilters, empty: TrackingFilters): number {
  const active = [
    filters.period !== empty.period,
    filters.states.length > 0,
    filters.sellers.length > 0,
    filters.origins.length > 0,
    filters.source !== ALL_FILTER,
    filters.campaign !== ALL_FILTER,
    filters.rejectedOnly,
  ];
  return active.filter(Boolean).length + filters.items.size;
}
