/*
 * Lists the items of a chosen warehouse with their locations, and leads to editing or deleting
 * them. The warehouse comes from the route, from a chip or from being the only one, and until it
 * is known no items are requested. Below that, the filters and the settled search text form a
 * question, which together with the warehouse determines the pages loaded. The sheets for actions
 * and deletion share one state and replace each other.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSettledSearch } from '@/core/debounced';
import { uniqueRows } from '@/core/http/replies';
import { useWarehouses } from '@/core/lookups/warehouses';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { formatCode } from '@/design/format/money';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { ListCaption } from '@/design/lists/ListCaption';
import { ListState } from '@/design/lists/ListState';
import { PagedList } from '@/design/lists/PagedList';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { ActionSheet } from '../sheets/ActionSheet';
import { WarehouseChips } from '../stock/WarehouseChips';
import { useAboveRows } from '../useAboveRows';
import { AllocateCard, locationActionOf } from './AllocateCard';
import { DeleteLocationSheet } from './DeleteLocationSheet';
import { NO_FILTERS, questionOf, SEARCH_COLUMNS, STATUSES } from './list';
import { hasLocation } from './location';
import { itemRoute } from './paths';
import { useAllocateList, useDeleteAllocate } from './queries';
import type { StoredItem } from './records';

const TEXTS = {
  title: 'آدرس‌دهی کالاها',
  subtitle: 'جایگاه کالاها در انبار',
  warehousesFailed: 'دریافت فهرست انبارها انجام نشد.',
  choose: 'برای دیدن کالاها ابتدا انبار را انتخاب کنید.',
  where: 'انبار را از ردیف بالای صفحه انتخاب کنید.',
  searchColumn: 'ستون جستجو',
  status: 'وضعیت آدرس‌دهی',
  count: (total: number) => `${toPersianDigits(total)} کالا`,
  failed: 'دریافت فهرست آدرس‌دهی کالاها انجام نشد.',
  notFound: 'کالایی با این فیلترها پیدا نشد.',
} as const;

const SCREEN = 'screen-warehouse-allocate';
const SEARCH_PAUSE_MS = 400;
const SKELETONS = [36] as const;

/** Where the items of a warehouse lie. */
export function AllocateListScreen() {
  // The parameter is also the key of `Allocation`: arriving with another warehouse in the route
  // starts afresh, while a choice made by chip stays in local state and leaves the route as it is.
  const { warehouseId = '' } = useRouteParams<{ warehouseId: string }>();
  return (
    <MenuScreen
      title={TEXTS.title}
      subtitle={TEXTS.subtitle}
      headerTestID="allocate-header"
      screenTestID={SCREEN}
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <Allocation key={warehouseId} initialWarehouseId={warehouseId} />
      </Screen>
    </MenuScreen>
  );
}

function Allocation({ initialWarehouseId }: { initialWarehouseId: string }) {
  const warehouses = useWarehouses({});
  // The route value is just the starting point; later choices replace it.
  const [chosen, setChosen] = useState(initialWarehouseId);
  // While the warehouses are loading this is an empty list, so `only` is undefined and `others` is
  // empty.
  const [only, ...others] = warehouses.data ?? [];
  // A choice wins, even before the warehouses have arrived. Without one, a single warehouse is
  // taken by itself: one in the list gives its id, two give null and the prompt to choose. While
  // loading the result is null as well.
  const warehouseId = chosen || (!others.length && only?.warehouseId) || null;
  return (
    <>
      {warehouses.data ? (
        <WarehouseChips
          testID="select-allocate-warehouse"
          warehouses={warehouses.data}
          value={warehouseId}
          onChange={setChosen}
        />
      ) : (
        <ListState
          testID="allocate-warehouses-error"
          query={warehouses}
          failed={TEXTS.warehousesFailed}
          skeletons={SKELETONS}
          empty={<View />}
        />
      )}
      {warehouseId ? (
        <StoredItems warehouseId={warehouseId} />
      ) : (
        <EmptyState
          testID="allocate-no-warehouse"
          icon="warehouse"
          title={TEXTS.choose}
          description={TEXTS.where}
        />
      )}
    </>
  );
}

/**
 * One value holds both the kind of sheet and its item, so two sheets cannot be open at once, and a
 * sheet cannot be open without an item.
 */
type OpenSheet = { name: 'actions' | 'delete'; item: StoredItem };
/**
 * Joins both ids, so the same item in two warehouses has two keys. It serves to drop repeated rows
 * as well as to identify them in the list.
 */
const keyOf = (item: StoredItem) => `${item.warehouseId} ${item.ownerMarketSourceBaseItemId}`;

/**
 * Rendered without a key, so the filters, the search text and an open sheet outlast a change of
 * warehouse by chip.
 */
function StoredItems({ warehouseId }: { warehouseId: string }) {
  const { space } = useTheme();
  // Keeps two values: `input` is what the field shows, and `text` is what the question uses.
  // Typing therefore shows at once without each letter having to become a request.
  const search = useSettledSearch(SEARCH_PAUSE_MS);
  const [filters, setFilters] = useState(NO_FILTERS);
  const [sheet, show] = useState<OpenSheet | null>(null);
  // Held here and not in the sheet, so its state does not vanish when the sheet closes.
  const deletion = useDeleteAllocate();
  // Built from the chosen filters and `search.text`. Using `search.input` instead would bypass the
  // pause.
  const question = questionOf({ ...filters, search: search.text });
  const query = useAllocateList(warehouseId, question);
  const pages = query.data?.pages ?? [];
  // Taken from the first page, so the caption does not depend on how many pages are loaded. It is
  // null before the first answer, which hides the caption; a total of 0 is still shown.
  const total = pages[0]?.total ?? null;
  // The hint follows the chosen column and also serves as the spoken label of the field.
  const placeholder = SEARCH_COLUMNS.find(({ value }) => value === filters.searchColumn)?.placeholder;
  // Used by a press on the card and by the action sheet, so both lead to the same route.
  const open = (item: StoredItem) => router.push(itemRoute(item));
  // The filters come back in two parts: `above` is drawn over the list and `inList` is spread onto
  // it. Both have to be used. The handlers copy the present filters and replace one field, so
  // choosing a status keeps the search column.
  const { above, inList } = useAboveRows(
    <>
      <ChipGroup
        testID="chips-allocate-search-column"
        accessibilityLabel={TEXTS.searchColumn}
        options={SEARCH_COLUMNS}
        value={filters.searchColumn}
        onChange={(searchColumn) => setFilters({ ...filters, searchColumn })}
      />
      <SearchField
        testID="input-allocate-search"
        placeholder={placeholder}
        accessibilityLabel={placeholder}
        value={search.input}
        onChangeText={search.type}
        busy={query.isLoading}
      />
      <StepsAside>
        <ChipGroup
          testID="chips-allocate-status"
          accessibilityLabel={TEXTS.status}
          options={STATUSES}
          value={filters.status}
          onChange={(status) => setFilters({ ...filters, status })}
        />
      </StepsAside>
      {total !== null && <ListCaption text={TEXTS.count(total)} />}
    </>,
  );

  // Rows from the loaded pages are joined and then made unique by `keyOf`, since paging can return
  // a row twice when the data shifts between requests. The list also gets the warehouse and the
  // question as one string, which changes whenever either does. An array passed directly would be
  // a new value on each render.
  return (
    <>
      {above}
      <View style={styles.fill}>
        <PagedList
          testID="allocate-list"
          query={query}
          question={JSON.stringify([warehouseId, question])}
          rows={uniqueRows(
            pages.flatMap(({ rows }) => rows),
            keyOf,
          )}
          keyOf={keyOf}
          renderRow={(item) => (
            <View style={{ paddingBottom: space[3] }}>
              <AllocateCard
                testID={`allocate-${item.ownerMarketSourceBaseItemId}`}
                item={item}
                onPress={() => open(item)}
                onMore={() => show({ name: 'actions', item })}
              />
            </View>
          )}
          failed={TEXTS.failed}
          failedTestID="allocate-error"
          empty={<EmptyState testID="allocate-empty" title={TEXTS.notFound} />}
          {...inList}
        />
      </View>
      <SheetHolder sheet={sheet}>
        {({ name, item }) =>
          name === 'actions' ? (
            <ItemActionSheet
              item={item}
              onOpen={() => open(item)}
              onDelete={() => show({ name: 'delete', item })}
              onClose={() => show(null)}
            />
          ) : (
            <DeleteLocationSheet
              testID="sheet-allocate-delete"
              item={item}
              deletion={deletion}
              onClose={() => show(null)}
            />
          )
        }
      </SheetHolder>
    </>
  );
}

type ItemActionSheetProps = {
  item: StoredItem;
  onOpen: () => void;
  /**
   * Replaces this sheet by the delete sheet for the same item; nothing is deleted yet.
   */
  onDelete: () => void;
  onClose: () => void;
};

/**
 * The group for deletion has no actions when the item has no location, so there is nothing to
 * press for it. The label of the first action comes from `locationActionOf`, the same source as
 * the label of the card.
 */
const ItemActionSheet = ({ item, onOpen, onDelete, onClose }: ItemActionSheetProps) => (
  <ActionSheet
    testID="sheet-allocate-actions"
    title={`کالای ${formatCode(item.partNumber)}`}
    onClose={onClose}
    groups={[
      {
        title: 'عملیات',
        actions: [
          {
            key: 'location',
            label: locationActionOf(item),
            icon: 'map-marker-outline',
            onPress: onOpen,
          },
        ],
      },
      {
        title: 'حذف',
        actions: hasLocation(item)
          ? [
              {
                key: 'delete',
                label: 'حذف آدرس',
                icon: 'trash-can-outline',
                danger: true,
                onPress: onDelete,
              },
            ]
          : [],
      },
    ]}
  />
);

/**
 * Gives the list the height left under the filters; without a bounded height it could not scroll
 * by itself.
 */
const styles = StyleSheet.create({ fill: { flex: 1 } });
