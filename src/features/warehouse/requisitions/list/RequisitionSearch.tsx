import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { SearchField } from '@/design/inputs/SearchField';
import { ListCaption } from '@/design/lists/ListCaption';
import { FilterButton } from '@/design/sheets/FilterButton';
import { useTheme } from '@/design/theme';
import type { RequisitionHeader } from '../records';
import { activeFilterCount, filterRequisitions, NO_FILTERS } from '../search';

const TEXTS = {
  search: 'جستجوی درخواست',
  all: (count: number) => `${toPersianDigits(count)} درخواست`,
  some: (shown: number, all: number) => `${toPersianDigits(shown)} از ${toPersianDigits(all)} درخواست`,
  clear: 'پاک کردن فیلترها',
} as const;

const NO_ROWS: RequisitionHeader[] = [];

/** What the user looks for in a list of requisitions, once that is known. */
export function useRequisitionSearch(list: readonly RequisitionHeader[] | undefined) {
  const rows = list ?? NO_ROWS;
  const [text, type] = useState('');
  const [filters, setFilters] = useState(NO_FILTERS);
  const filterCount = activeFilterCount(filters);
  return {
    text,
    type,
    filters,
    setFilters,
    filterCount,
    isNarrowed: filterCount > 0 || !!text.trim(),
    clear() {
      type('');
      setFilters(NO_FILTERS);
    },
    /** Changes with the search: its answer is shown from the top. */
    question: `${text}|${JSON.stringify(filters)}`,
    isKnown: !!list,
    total: rows.length,
    found: filterRequisitions(rows, text, filters),
  };
}

type RequisitionSearchProps = {
  search: ReturnType<typeof useRequisitionSearch>;
  placeholder: string;
  /** The list is read for the first time. */
  busy: boolean;
  onFilter: () => void;
  /** Said in place of how many were found. */
  caption?: string;
  /** The identifiers are made of it. */
  name: string;
};

export function RequisitionSearch({
  search,
  placeholder,
  busy,
  onFilter,
  caption,
  name,
}: RequisitionSearchProps) {
  const { space } = useTheme();
  const { found, total } = search;
  const counted = found.length === total ? TEXTS.all(total) : TEXTS.some(found.length, total);
  return (
    <>
      <SearchField
        testID={`input-${name}-search`}
        placeholder={placeholder}
        accessibilityLabel={TEXTS.search}
        value={search.text}
        onChangeText={search.type}
        busy={busy}
      />
      <View style={[styles.row, { gap: space[2] }]}>
        <View style={styles.fill}>
          <ListCaption
            testID={`${name}-count`}
            text={search.isKnown ? (caption ?? counted) : ''}
            clearTestID={`btn-${name}-clear-filters`}
            clearLabel={TEXTS.clear}
            onClear={search.isNarrowed ? search.clear : undefined}
          />
        </View>
        <FilterButton testID={`btn-${name}-filter`} count={search.filterCount} onPress={onFilter} />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
});
