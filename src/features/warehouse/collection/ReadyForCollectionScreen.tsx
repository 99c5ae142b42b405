import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { batchableRows, collectionGroupKey, groupSizes } from '../requisitions/groups';
import { CollectionLegend } from '../requisitions/lines/CollectionWarehouses';
import { RequisitionRows } from '../requisitions/list/RequisitionRows';
import { RequisitionSearch, useRequisitionSearch } from '../requisitions/list/RequisitionSearch';
import { useCollectionList } from '../requisitions/queries';
import { RequisitionCard } from '../requisitions/RequisitionCard';
import type { RequisitionFilters } from '../requisitions/search';
import { useGroupSelection } from '../requisitions/useGroupSelection';
import { SelectionBar } from '../SelectionBar';
import { SelectionToggle } from '../SelectionToggle';
import { CollectionListSheet, type OpenCollectionSheet } from './CollectionListSheet';
import { groupRoute, pickingRoute } from './paths';
import { useCollectionRows, usePrintCollection } from './queries';

const TEXTS = {
  title: 'کالاهای آماده جمع‌آوری',
  waiting: (count: number) => `${toPersianDigits(count)} درخواست در انتظار جمع‌آوری`,
  search: 'شماره درخواست، مشتری یا موبایل',
  ofGroup: (shown: number) => `${toPersianDigits(shown)} درخواست هم‌مبدا و هم‌مقصد`,
  otherGroup: 'فقط درخواست‌های هم‌مبدا و هم‌مقصد با هم انتخاب می‌شوند.',
  failed: 'دریافت فهرست کالاهای آماده جمع‌آوری با خطا مواجه شد.',
  none: 'درخواستی برای جمع‌آوری وجود ندارد.',
} as const;

const SCREEN = 'screen-ready-for-collection';
const CARD_HEIGHT = 176;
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
  const query = useCollectionList();
  const search = useRequisitionSearch(query.data);
  const { rows, filters } = search;
  const { isPrinting, print } = usePrintCollection();
  const [isSelecting, setSelecting] = useState(false);
  const selection = useGroupSelection({
    rows,
    keyOf: collectionGroupKey,
    isSelecting,
    otherGroup: TEXTS.otherGroup,
  });
  const [sheet, show] = useState<OpenCollectionSheet | null>(null);

  const groups = groupSizes(search.found, collectionGroupKey);
  const filtered = filters.batchableOnly ? batchableRows(search.found, collectionGroupKey) : search.found;
  // Once one is chosen, only those are shown that go with it.
  const isAnchored = isSelecting && selection.ids.length > 0;
  const shown = isAnchored ? filtered.filter((row) => !selection.isOutside(row)) : filtered;

  function applyFilters(applied: RequisitionFilters) {
    // Whoever looks for what goes together wants to choose it.
    if (applied.batchableOnly && !filters.batchableOnly) setSelecting(true);
    search.setFilters(applied);
  }

  const head = (
    <>
      <RequisitionSearch
        name="collection"
        search={{ ...search, found: filtered, setFilters: applyFilters }}
        placeholder={TEXTS.search}
        busy={query.isLoading}
        caption={isAnchored ? TEXTS.ofGroup(shown.length) : undefined}
        batchableOption
      />
      <StepsAside style={[styles.row, { gap: space[2] }]}>
        {rows.length > 0 ? (
          <SelectionToggle
            testID="btn-collection-select"
            isSelecting={isSelecting}
            onToggle={() => setSelecting(!isSelecting)}
          />
        ) : (
          <View />
        )}
        <CollectionLegend />
      </StepsAside>
    </>
  );

  return (
    <>
      <RequisitionRows
        name="collection"
        testID="collection-list"
        query={query}
        search={{ ...search, found: shown, question: `${search.question}|${isAnchored}` }}
        failed={TEXTS.failed}
        none={TEXTS.none}
        head={head}
        foot={
          isSelecting ? (
            <SelectionBar
              count={selection.ids.length}
              minToPrint={MIN_TO_PRINT}
              printing={isPrinting}
              onPrint={() => print(selection.ids)}
              onCancel={() => setSelecting(false)}
              onGroupForm={() => {
                router.push(groupRoute(selection.ids));
                setSelecting(false);
              }}
            />
          ) : undefined
        }
        height={CARD_HEIGHT}
        renderCard={(row) => (
          <RequisitionCard
            testID={`collection-${row.requisitionHeaderId}`}
            variant="collection"
            row={row}
            batchPeers={(groups.get(collectionGroupKey(row)) ?? 1) - 1}
            batchCount={row.collectionBatchId ? (row.collectionBatchRequisitionCount ?? 0) : 0}
            selection={isSelecting ? { selected: selection.isChosen(row) } : undefined}
            onPress={() => (isSelecting ? selection.toggle(row) : router.push(pickingRoute(row)))}
            onMore={() => show({ name: 'actions', row })}
          />
        )}
      />
      <SheetHolder sheet={sheet}>
        {(open) => <CollectionListSheet sheet={open} show={show} rows={rows} onPrint={print} />}
      </SheetHolder>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
