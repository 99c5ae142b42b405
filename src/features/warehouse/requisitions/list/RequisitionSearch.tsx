import { useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { ListSearch } from '../../ListSearch';
import type { RequisitionHeader } from '../records';
import { activeFilterCount, filterRequisitions, NO_FILTERS, type RequisitionFilters } from '../search';
import { RequisitionFilterSheet } from './RequisitionFilterSheet';

const TEXTS = {
  search: 'جستجوی درخواست',
  all: (count: number) => `${toPersianDigits(count)} درخواست`,
  some: (shown: number, all: number) => `${toPersianDigits(shown)} از ${toPersianDigits(all)} درخواست`,
} as const;

const NO_ROWS: RequisitionHeader[] = [];

/** What the user looks for in a list of requisitions, once that is known. */
export function useRequisitionSearch(list: readonly RequisitionHeader[] | undefined) {
  const rows = list ?? NO_ROWS;
  const [text, type] = useState('');
  const [filters, setFilters] = useState(NO_FILTERS);
  return {
    text,
    type,
    filters,
    setFilters: (applied: RequisitionFilters) => setFilters(applied),
    filterCount: activeFilterCount(filters),
    clear() {
      type('');
      setFilters(NO_FILTERS);
    },
    /** Changes with the search: its answer is shown from the top. */
    question: `${text}|${JSON.stringify(filters)}`,
    isKnown: !!list,
    rows,
    found: filterRequisitions(rows, text, filters),
  };
}

export type RequisitionSearchState = ReturnType<typeof useRequisitionSearch>;

type RequisitionSearchProps = {
  search: RequisitionSearchState;
  placeholder: string;
  /** The list is read for the first time. */
  busy: boolean;
  /** Said in place of how many were found. */
  caption?: string;
  /** Offers to show only what can be collected together. */
  batchableOption?: boolean;
  /** The test ids of the parts contain this name. */
  name: string;
};

export function RequisitionSearch({ search, caption, batchableOption, ...field }: RequisitionSearchProps) {
  const { found, rows, filters, setFilters } = search;
  const counted =
    found.length === rows.length ? TEXTS.all(rows.length) : TEXTS.some(found.length, rows.length);
  return (
    <ListSearch
      {...field}
      search={search}
      label={TEXTS.search}
      caption={search.isKnown ? (caption ?? counted) : ''}
    >
      {(close) => (
        <RequisitionFilterSheet
          rows={rows}
          value={filters}
          batchableOption={batchableOption}
          onApply={(applied) => {
            setFilters(applied);
            close();
          }}
          onClose={close}
        />
      )}
    </ListSearch>
  );
}
