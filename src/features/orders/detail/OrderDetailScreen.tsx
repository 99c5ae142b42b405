/*
 * Shows one request. The route gives the id and kind, useOrderRow loads the row, and OrderParts
 * draws it as a single list whose header holds the card, the tab control and the head of the
 * chosen tab. Items and credits become blocks that are the rows of that list, while summary and
 * history live in the header and leave the list without rows. The chosen tab and the search share
 * one state, so a change of tab clears the search in the same update.
 */
import { useDeferredValue, useState } from 'react';
import { View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { QueryView } from '@/design/lists/QueryView';
import { useTheme } from '@/design/theme';
import { backOr } from '@/frame/navigation/menuRoutes';
import { useOrderItems, useOrderRow, useSalesAttribution } from '../queries';
import type { OrderKind, OrderStateRow } from '../records';
import { AttributionTab } from './AttributionTab';
import { hasAttribution } from './attribution';
import { attributionBlocksOf, itemBlocksOf, NO_BLOCKS } from './blocks';
import { HeaderCard } from './HeaderCard';
import { HistoryTab } from './HistoryTab';
import { ItemBlockCard } from './ItemBlockCard';
import { ItemsTab } from './ItemsTab';
import { SummaryTab } from './SummaryTab';

const TEXTS = {
  request: (number: string) => `درخواست ${number}`,
  details: 'جزئیات درخواست',
  failed: 'دریافت درخواست با خطا مواجه شد.',
  notFound: 'درخواست پیدا نشد',
  tabs: 'بخش‌های درخواست',
} as const;

const TABS = [
  { value: 'summary', label: 'خلاصه' },
  { value: 'items', label: 'اقلام' },
  { value: 'attribution', label: 'انتساب فروش' },
  { value: 'history', label: 'تاریخچه وضعیت' },
] as const;
type Tab = (typeof TABS)[number]['value'];

/**
 * A kind other than 'purchase' counts as a sale. The key changes with the id or kind, so React
 * mounts the screen anew and the tab and search of one request do not carry over to another.
 */
export function OrderDetailScreen() {
  const { id = '', kind } = useRouteParams<{ id: string; kind: string }>();
  return <OrderDetail key={`${kind} ${id}`} id={id} kind={kind === 'purchase' ? 'purchase' : 'sale'} />;
}

function OrderDetail({ id, kind }: { id: string; kind: OrderKind }) {
  // Without a row, QueryView takes over for loading and failure, and its child says that the
  // request was not found once the reply is in. With a row, the Screen stops scrolling, because
  // the list scrolls by itself and nesting it in a scroll view would defeat its virtualization.
  const query = useOrderRow(kind, id);
  const row = query.data;
  return (
    <>
      <ScreenHeader
        title={row?.poNoStr ? TEXTS.request(row.poNoStr) : TEXTS.details}
        subtitle={row?.sellerBusinessName ?? undefined}
        onBack={() => backOr('/orders')}
      />
      <Screen
        testID="screen-order-detail"
        insetTop={false}
        scroll={!row}
        onRefresh={() => void query.refetch()}
        refreshing={query.isRefetching}
      >
        {row ? (
          <OrderParts row={row} kind={kind} query={query} />
        ) : (
          <QueryView query={query} failed={TEXTS.failed} skeletons={[120, 220]}>
            {() => <EmptyState title={TEXTS.notFound} />}
          </QueryView>
        )}
      </Screen>
    </>
  );
}

type OrderPartsProps = { row: OrderStateRow; kind: OrderKind; query: ReturnType<typeof useOrderRow> };

/** One list for all tabs: a request can have thousands of items, and its head stays as it is above them. */
function OrderParts({ row, kind, query }: OrderPartsProps) {
  const { space } = useTheme();
  const { orderHeaderId: id } = row;
  // `chosen` is what the user picked, not necessarily what is shown; see `tab` below.
  const [{ chosen, search }, setView] = useState<{ chosen: Tab; search: string }>({
    chosen: 'summary',
    search: '',
  });
  // The attribution tab depends on the row, so a refresh can take it away while it is chosen. The
  // summary is then shown in its place, and the user's choice is kept in case the tab returns.
  const tabs = TABS.filter(({ value }) => value !== 'attribution' || hasAttribution(kind, row.invoiceNoStr));
  const tab = tabs.some(({ value }) => value === chosen) ? chosen : 'summary';

  // Both tabs need the items: the attribution starts from them and looks up the credits of each.
  // The credits are wanted by one tab alone.
  const items = useOrderItems(id, tab === 'items' || tab === 'attribution');
  const credits = useSalesAttribution(id, tab === 'attribution');
  // The field shows `search` at once, while the filter runs on this copy, which React may update
  // later. Typing thus stays responsive with thousands of items.
  const settledSearch = useDeferredValue(search);
  // NO_BLOCKS is one shared array, so a tab without rows hands the list the same data on each
  // render.
  const itemBlocks = items.data && tab === 'items' ? itemBlocksOf(items.data, settledSearch) : NO_BLOCKS;
  const creditBlocks =
    items.data && credits.data && tab === 'attribution'
      ? attributionBlocksOf(items.data, credits.data)
      : NO_BLOCKS;

  // The header is passed as an element and not as an inline component, which would be a new type
  // on each render and would remount the search field, losing its focus. Keeping the visible
  // position is disabled because a search or a change of tab swaps the rows, and the list would
  // otherwise adjust its scroll offset to follow one of them.
  return (
    <FlashList
      testID="order-parts"
      data={tab === 'items' ? itemBlocks : creditBlocks}
      keyExtractor={({ key }) => key}
      renderItem={({ item }) => (
        <View style={{ paddingBottom: space[3] }}>
          <ItemBlockCard block={item} />
        </View>
      )}
      maintainVisibleContentPosition={{ disabled: true }}
      showsVerticalScrollIndicator={false}
      refreshControl={<PullToRefresh query={query} />}
      ListHeaderComponent={
        <View style={{ gap: space[3], paddingBottom: space[3] }}>
          <HeaderCard row={row} kind={kind} />
          <SegmentedControl
            testID="order-tabs"
            accessibilityLabel={TEXTS.tabs}
            options={tabs}
            value={tab}
            onChange={(next) => setView({ chosen: next, search: '' })}
          />
          {tab === 'summary' && <SummaryTab row={row} />}
          {tab === 'items' && (
            <ItemsTab
              row={row}
              query={items}
              search={search}
              onSearch={(text) => setView({ chosen, search: text })}
              found={itemBlocks.length > 0}
            />
          )}
          {tab === 'attribution' && (
            <AttributionTab
              items={items}
              credits={credits}
              isEmpty={!!items.data && !!credits.data && !creditBlocks.length}
            />
          )}
          {tab === 'history' && <HistoryTab id={id} />}
        </View>
      }
    />
  );
}
