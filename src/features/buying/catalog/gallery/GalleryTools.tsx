/*
 * Offers filter, sorting and layout in one row and connects the filter sheet to the search. Both
 * parts work on the same search object: the row reads the filter count and the sort order, the
 * sheet reads the chosen ids and writes a new choice back. Whether the sheet is open is kept by
 * the caller.
 */
import { StyleSheet, View } from 'react-native';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SortDropdown } from '@/design/sheets/SortDropdown';
import { useTheme } from '@/design/theme';
import { vehicleChoices } from '../../../orders/items/uses';
import { GALLERY_SORTS } from '../rules';
import { LayoutToggle } from './catalogLayout';
import { GalleryFilterSheet } from './GalleryFilterSheet';
import { filterCountOf } from './galleryFilter';
import type { GallerySearch } from './gallerySearch';

type GalleryToolsProps = { search: GallerySearch; onFilter: () => void };

export function GalleryTools({ search, onFilter }: GalleryToolsProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.tools, { gap: space[2] }]}>
      <FilterButton testID="btn-catalog-filter" count={filterCountOf(search.filter)} onPress={onFilter} />
      <SortDropdown
        testID="catalog-sort"
        options={GALLERY_SORTS}
        value={search.sort}
        onChange={search.setSort}
      />
      <View style={styles.fill} />
      <LayoutToggle />
    </View>
  );
}

type SearchFilterSheetProps = {
  /**
   * When false, the sheet gets no kind, so it shows no kind rows and its choice comes back without
   * one.
   */
  search: GallerySearch;
  /** Whether it leads from goods to services and back. */
  offersKinds: boolean;
  onClose: () => void;
};

/** The filter of a search, with the choices that its answers brought. */
export function SearchFilterSheet({ search, offersKinds, onClose }: SearchFilterSheetProps) {
  // Facets may be absent; the brands and attributes on offer are then empty, while the chosen ids
  // still go into the sheet and come back on apply.
  const { filter, facets } = search;
  // An empty list is passed on as undefined, which drops the vehicle section altogether.
  const vehicleOptions = vehicleChoices(search.uses);
  return (
    <GalleryFilterSheet
      testIDPrefix="catalog"
      categoryTree={search.categories}
      brands={facets?.brands ?? []}
      attributeGroups={facets?.attributes ?? []}
      groupIds={filter.groupIds}
      sourceIds={filter.sourceIds}
      attributes={filter.attributes}
      vehicleOptions={vehicleOptions.length ? vehicleOptions : undefined}
      vehicles={filter.vehicles}
      kind={offersKinds ? search.kind : undefined}
      onApply={(choice) => {
        // Runs for apply and clear alike, so either one closes the sheet.
        search.applyFilter(choice);
        onClose();
      }}
      onClose={onClose}
    />
  );
}

/**
 * The empty view takes the spare width and pushes the layout toggle to the end of the row.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  tools: { flexDirection: 'row', alignItems: 'center' },
});
