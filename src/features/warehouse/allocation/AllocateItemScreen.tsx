/*
 * Opens one item of one warehouse for editing its location. The route gives the two ids, the query
 * loads the item, and the form appears once there is one. Until then the screen shows loading,
 * failure or a notice that the item was not found.
 */
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { EmptyState } from '@/design/feedback/EmptyState';
import { formatCode } from '@/design/format/money';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { ListState } from '@/design/lists/ListState';
import { backOr } from '@/frame/navigation/menuRoutes';
import { AllocateForm } from './AllocateForm';
import { ALLOCATION_ROUTE } from './paths';
import { useAllocateRow } from './queries';
import type { StoredItem, StoredItemKey } from './records';

const TEXTS = {
  title: 'آدرس کالا',
  edit: 'ویرایش آدرس کالا',
  create: 'ثبت آدرس کالا',
  failed: 'دریافت اطلاعات کالا انجام نشد.',
  missing: 'این کالا در انبار انتخاب‌شده پیدا نشد.',
} as const;

const SKELETONS = [220] as const;
/**
 * Shared by the header and the form, with the allocation list as the place to go when there is
 * nothing to go back to.
 */
const goBack = () => backOr(ALLOCATION_ROUTE);

/**
 * Three cases: no item yet gives the neutral title, an item with a `warehouseOmsbiId` is edited,
 * and one without it gets its first location.
 */
const titleOf = (item: StoredItem | null | undefined) =>
  item ? (item.warehouseOmsbiId ? TEXTS.edit : TEXTS.create) : TEXTS.title;

/** Gives one item its place in a warehouse. */
export function AllocateItemScreen() {
  // Missing parameters become empty strings, which the view below treats as an item that cannot be
  // found. The key made of shop, warehouse and item mounts the view anew when one of them changes,
  // so slots typed for one item are not carried over to another.
  const { id = '', warehouseId = '' } = useRouteParams<{ id: string; warehouseId: string }>();
  const shop = useShopId();
  return (
    <StoredItemView
      key={`${shop} ${warehouseId} ${id}`}
      itemKey={{ warehouseId, ownerMarketSourceBaseItemId: id }}
    />
  );
}

function StoredItemView({ itemKey }: { itemKey: StoredItemKey }) {
  // Runs even with empty ids, as hooks must not be skipped; the ids are examined when the content
  // is chosen.
  const query = useAllocateRow(itemKey);
  const { data: item } = query;
  // Used in two cases: when an id is missing, and when the query has answered without an item. The
  // item is tested first in the content below, so a loaded form stays in place if a later refetch
  // fails.
  const missing = <EmptyState testID="allocate-item-missing" title={TEXTS.missing} />;
  return (
    <>
      <ScreenHeader
        testID="allocate-item-header"
        title={titleOf(item)}
        subtitle={item ? formatCode(item.partNumber) : undefined}
        belowAppHeader
        onBack={goBack}
      />
      <Screen testID="screen-allocate-item" insetTop={false}>
        {item ? (
          <AllocateForm item={item} onBack={goBack} />
        ) : itemKey.warehouseId && itemKey.ownerMarketSourceBaseItemId ? (
          <ListState
            testID="allocate-item-error"
            query={query}
            failed={TEXTS.failed}
            skeletons={SKELETONS}
            empty={missing}
          />
        ) : (
          missing
        )}
      </Screen>
    </>
  );
}
