import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { failureText } from '@/core/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { CardList } from '@/design/lists/CardList';
import { ListCaption } from '@/design/lists/ListCaption';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { SelectionToggle } from '../HeaderButton';
import { NO_WAREHOUSE_ACCESS_MESSAGE, NoWarehouseAccessError } from '../requisitions/api';
import {
  batchableRows,
  collectionGroupKey,
  EMPTY_SELECTION,
  groupSizes,
  isOutsideGroup,
  keepExisting,
  toggleInGroup,
} from '../requisitions/groups';
import { CollectionLegend } from '../requisitions/lines/CollectionWarehouses';
import { RequisitionCard } from '../requisitions/RequisitionCard';
import type { RequisitionHeader } from '../requisitions/records';
import {
  activeFilterCount,
  filterRequisitions,
  NO_FILTERS,
  type RequisitionFilters,
} from '../requisitions/search';
import { SelectionBar } from '../SelectionBar';
import { CollectionListSheet, type OpenCollectionSheet } from './CollectionListSheet';
import { groupRoute, pickingRoute } from './paths';
import { useCollectionChange, useCollectionRows, usePrintCollection } from './queries';

const TEXTS = {
  title: 'کالاهای آماده جمع‌آوری',
  waiting: (count: number) => `${toPersianDigits(count)} درخواست در انتظار جمع‌آوری`,
  search: 'شماره درخواست، مشتری یا موبایل',
  searchLabel: 'جستجوی درخواست',
  ofGroup: (shown: number) => `${toPersianDigits(shown)} درخواست هم‌مبدا و هم‌مقصد`,
  all: (count: number) => `${toPersianDigits(count)} درخواست`,
  some: (shown: number, all: number) => `${toPersianDigits(shown)} از ${toPersianDigits(all)} درخواست`,
  otherGroup: 'فقط درخواست‌های هم‌مبدا و هم‌مقصد با هم انتخاب می‌شوند.',
  failed: 'دریافت فهرست کالاهای آماده جمع‌آوری با خطا مواجه شد.',
  none: 'درخواستی برای جمع‌آوری وجود ندارد.',
  notFound: 'درخواستی با این جست‌وجو و فیلترها پیدا نشد.',
} as const;

const SCREEN = 'screen-ready-for-collection';
const MIN_TO_PRINT = 2;

/** The requisitions that wait to be collected in the warehouses of the user. */
export function ReadyForCollectionScreen() {
  const { rows } = useCollectionRows();
  return (
    <MenuScreen
      title={TEXTS.title}
      subtitle={rows.length > 0 ? TEXTS.waiting(rows.length) : undefined}
      headerTestID="collection-header"
      screenTestID={SCREEN}
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <CollectionList />
      </Screen>
    </MenuScreen>
  );
}

function CollectionList() {
  const { space } = useTheme();
  const { query, rows } = useCollectionRows();
  const change = useCollectionChange();
  const { isPrinting, print } = usePrintCollection();
  const { failure, retry } = useLastingFailure(query);
  const [search, setSearch] = useState('');
  const [filters, setFilters] = useState(NO_FILTERS);
  const [isSelecting, setSelecting] = useState(false);
  const [chosen, setChosen] = useState(EMPTY_SELECTION);
  const [sheet, show] = useState<OpenCollectionSheet | null>(null);

  const found = filterRequisitions(rows, search, filters);
  const groups = groupSizes(found, collectionGroupKey);
  const filtered = filters.batchableOnly ? batchableRows(found, collectionGroupKey) : found;
  const selection = keepExisting(
    chosen,
    rows.map((row) => row.requisitionHeaderId),
  );
  const isAnchored = isSelecting && selection.anchor !== null;
  const shown = isAnchored
    ? filtered.filter((row) => !isOutsideGroup(selection, collectionGroupKey(row)))
    : filtered;
  const filterCount = activeFilterCount(filters);

  function endSelection() {
    setSelecting(false);
    setChosen(EMPTY_SELECTION);
  }

  function toggle(row: RequisitionHeader) {
    const next = toggleInGroup(selection, row.requisitionHeaderId, collectionGroupKey(row));
    if (next.rejected) showToast(TEXTS.otherGroup, 'warning');
    setChosen(next.selection);
  }

  function applyFilters(applied: RequisitionFilters) {
    // Whoever looks for what goes together wants to choose it.
    if (applied.batchableOnly && !filters.batchableOnly) setSelecting(true);
    setFilters(applied);
  }

  const hasNoAccess = query.error instanceof NoWarehouseAccessError;
  return (
    <>
      <SearchField
        testID="input-collection-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
        busy={query.isLoading}
      />
      <View style={[styles.row, { gap: space[2] }]}>
        <View style={styles.fill}>
          <ListCaption
            testID="collection-count"
            text={
              isAnchored
                ? TEXTS.ofGroup(shown.length)
                : filtered.length === rows.length
                  ? TEXTS.all(rows.length)
                  : TEXTS.some(filtered.length, rows.length)
            }
            onClear={
              filterCount > 0 || search.trim()
                ? () => {
                    setSearch('');
                    setFilters(NO_FILTERS);
                  }
                : undefined
            }
          />
        </View>
        <FilterButton
          testID="btn-collection-filter"
          count={filterCount}
          onPress={() => show({ name: 'filter' })}
        />
      </View>
      <View style={[styles.row, { gap: space[2] }]}>
        {rows.length > 0 ? (
          <SelectionToggle
            testID="btn-collection-select"
            isSelecting={isSelecting}
            onToggle={() => (isSelecting ? endSelection() : setSelecting(true))}
          />
        ) : (
          <View />
        )}
        <CollectionLegend />
      </View>

      {hasNoAccess ? (
        <EmptyState
          testID="collection-no-warehouse"
          icon="lock-outline"
          title={NO_WAREHOUSE_ACCESS_MESSAGE}
        />
      ) : failure && !rows.length ? (
        <ErrorState
          testID="collection-error"
          message={failureText(failure, TEXTS.failed)}
          retrying={query.isFetching}
          onRetry={retry}
        />
      ) : query.isPending ? (
        [0, 1, 2].map((key) => <Skeleton key={key} height={176} />)
      ) : (
        <View style={styles.fill}>
          <CardList
            testID="collection-list"
            rows={shown}
            keyOf={(row) => row.requisitionHeaderId}
            question={`${search}|${JSON.stringify(filters)}|${isAnchored}`}
            query={query}
            empty={<EmptyState testID="collection-empty" title={rows.length ? TEXTS.notFound : TEXTS.none} />}
            renderCard={(row) => (
              <RequisitionCard
                testID={`collection-${row.requisitionHeaderId}`}
                variant="collection"
                row={row}
                batchPeers={(groups.get(collectionGroupKey(row)) ?? 1) - 1}
                batchCount={row.collectionBatchId ? (row.collectionBatchRequisitionCount ?? 0) : 0}
                selection={
                  isSelecting ? { selected: selection.ids.includes(row.requisitionHeaderId) } : undefined
                }
                onPress={() => (isSelecting ? toggle(row) : router.push(pickingRoute(row)))}
                onMore={() => show({ name: 'actions', row })}
              />
            )}
          />
        </View>
      )}

      {isSelecting && (
        <SelectionBar
          count={selection.ids.length}
          minToPrint={MIN_TO_PRINT}
          printing={isPrinting}
          onPrint={() => print(selection.ids)}
          onCancel={endSelection}
          onGroupForm={() => {
            router.push(groupRoute(selection.ids));
            endSelection();
          }}
        />
      )}
      <SheetHolder sheet={sheet}>
        {(open) => (
          <CollectionListSheet
            sheet={open}
            show={show}
            rows={rows}
            filters={filters}
            onFilter={applyFilters}
            change={change}
            onPrint={print}
          />
        )}
      </SheetHolder>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  fill: { flex: 1, minWidth: 0 },
});
