/*
 * Shows the draft or the final transfers, with tabs, a text search, filters and a sheet of actions
 * for one card. The tab is read from the route parameters and passed down as the status, which
 * selects the query, the badge and the actions on offer. Filtering happens on the loaded rows, so
 * a search sends no request. The search state remembers which tab its filters belong to, and the
 * open sheet is a single state shared by the cards and the sheet itself.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { PillButton } from '@/design/feedback/PillButton';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { CardList } from '@/design/lists/CardList';
import { QueryView } from '@/design/lists/QueryView';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { ListSearch } from '../ListSearch';
import { NEW_TRANSFER_ROUTE, transferRoute } from './paths';
import { useTransferList } from './queries';
import type { Transfer, TransferStatus } from './records';
import {
  filterTransfers,
  isTransferStatus,
  NO_TRANSFER_FILTERS,
  TRANSFER_BADGES,
  type TransferFilters,
  transferFilterCount,
} from './rules';
import { TransferCard } from './TransferCard';
import { TransferFilterSheet } from './TransferFilterSheet';
import { type OpenTransferSheet, TransferListSheet } from './TransferListSheet';

const TEXTS = {
  title: 'انتقال بین انباری',
  create: 'ثبت درخواست حواله',
  tabs: 'وضعیت حواله',
  search: 'شماره، انبار، شماره حواله یا کاربر',
  searchLabel: 'جستجوی حواله',
  all: (count: number) => `${toPersianDigits(count)} حواله`,
  some: (shown: number, all: number) => `${toPersianDigits(shown)} از ${toPersianDigits(all)} حواله`,
  failed: 'دریافت فهرست انتقال‌های بین انباری انجام نشد.',
  none: { draft: 'حواله پیش نویسی ثبت نشده است.', final: 'حواله نهایی‌شده‌ای وجود ندارد.' },
  notFound: 'حواله‌ای با این جست‌وجو و فیلترها پیدا نشد.',
} as const;

const SCREEN = 'screen-transfer-list';
/**
 * The labels are those of the badges, so a tab and the cards beneath it read the same.
 */
const TABS = (['draft', 'final'] as const).map((value) => ({ value, label: TRANSFER_BADGES[value].label }));
const SKELETONS = [150, 150, 150] as const;
/**
 * One array for every render without data, so that `rows` doesn't become a new value each time.
 */
const NO_ROWS: Transfer[] = [];

/** The transfers between the warehouses. The open tab stands in the address, where whoever settles one sets it. */
export function TransferListScreen() {
  const params = useRouteParams<{ status: string }>();
  // A missing or unknown status in the address opens the drafts.
  const status = isTransferStatus(params.status) ? params.status : 'draft';
  // Asks with the same status as TransferList does. It counts the whole tab, whatever the search
  // leaves of it, and stays 0 without data, which keeps the subtitle away.
  const count = useTransferList(status).data?.length ?? 0;
  return (
    <MenuScreen
      title={TEXTS.title}
      subtitle={count > 0 ? `${TEXTS.all(count)} ${TRANSFER_BADGES[status].label}` : undefined}
      headerTestID="transfer-list-header"
      screenTestID={SCREEN}
      action={
        status === 'draft' && (
          <PillButton
            testID="btn-transfer-new"
            label={TEXTS.create}
            icon="plus"
            onPress={() => router.push(NEW_TRANSFER_ROUTE)}
          />
        )
      }
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <TransferList status={status} />
      </Screen>
    </MenuScreen>
  );
}

/**
 * Stays mounted when the tab changes, so the search text and the open sheet are kept; only the
 * QueryView, keyed by the status, is built anew.
 */
function TransferList({ status }: { status: TransferStatus }) {
  const query = useTransferList(status);
  const search = useTransferSearch(status);
  // Null means that no sheet is open. A card opens the actions, and the sheet uses the same setter
  // to go on to the deletion or to close.
  const [sheet, show] = useState<OpenTransferSheet | null>(null);
  const { text, filters } = search;
  const rows = query.data ?? NO_ROWS;
  const shown = filterTransfers(rows, text, filters);
  // With 3 of 12 rows shown it names both numbers; with all 12 shown only the total, even if a
  // filter is set that leaves nothing out.
  const counted =
    shown.length === rows.length ? TEXTS.all(rows.length) : TEXTS.some(shown.length, rows.length);

  return (
    <>
      <StepsAside>
        <SegmentedControl
          testID="transfer-tabs"
          accessibilityLabel={TEXTS.tabs}
          options={TABS}
          value={status}
          onChange={(tab) => {
            // The new tab is given explicitly, because `status` in this render is still the old
            // one. Clearing here also forgets the filters of the tab being left; otherwise they
            // would be back on returning to it.
            search.setFilters(NO_TRANSFER_FILTERS, tab);
            router.setParams({ status: tab });
          }}
        />
      </StepsAside>
      <ListSearch
        name="transfer"
        search={search}
        placeholder={TEXTS.search}
        label={TEXTS.searchLabel}
        busy={query.isLoading}
        caption={query.data ? counted : ''}
      >
        {(close) => (
          <TransferFilterSheet
            rows={rows}
            value={filters}
            onApply={(applied) => {
              // Stored under the open tab, as no other is named.
              search.setFilters(applied);
              close();
            }}
            onClose={close}
          />
        )}
      </ListSearch>
      <QueryView
        key={status}
        testID="transfer-list-error"
        query={query}
        failed={TEXTS.failed}
        skeletons={SKELETONS}
      >
        {() => (
          <View style={styles.fill}>
            <CardList
              testID="transfer-list"
              rows={shown}
              keyOf={(transfer) => transfer.transferBetweenWarehouseId}
              question={`${text}|${JSON.stringify(filters)}`}
              query={query}
              empty={
                <EmptyState
                  testID="transfer-list-empty"
                  title={rows.length ? TEXTS.notFound : TEXTS.none[status]}
                />
              }
              renderCard={(transfer) => (
                <TransferCard
                  testID={`transfer-${transfer.transferBetweenWarehouseId}`}
                  transfer={transfer}
                  status={status}
                  onPress={() => router.push(transferRoute(transfer.transferBetweenWarehouseId))}
                  onMore={() => show({ name: 'actions', transfer })}
                />
              )}
            />
          </View>
        )}
      </QueryView>

      <SheetHolder sheet={sheet}>
        {(open) => <TransferListSheet sheet={open} show={show} status={status} />}
      </SheetHolder>
    </>
  );
}

/** What is looked for in the open tab. Each has warehouses of its own. */
function useTransferSearch(status: TransferStatus) {
  // Belongs to no tab: what was typed goes on searching after a change of tab.
  const [text, type] = useState('');
  // The filters are stored with the tab they were chosen for, as a warehouse name found in one
  // list may be absent from the other.
  const [chosen, setChosen] = useState({ status, filters: NO_TRANSFER_FILTERS });
  // Filters of another tab count as none. If they were set for the drafts and the address turns to
  // "final" from elsewhere, the first render is already unfiltered, without an effect to reset
  // them.
  const filters = chosen.status === status ? chosen.filters : NO_TRANSFER_FILTERS;
  const setFilters = (applied: TransferFilters, tab = status) => setChosen({ status: tab, filters: applied });
  return {
    text,
    type,
    filters,
    setFilters,
    filterCount: transferFilterCount(filters),
    // Empties the text and the filters together, for the open tab.
    clear() {
      type('');
      setFilters(NO_TRANSFER_FILTERS);
    },
  };
}

const styles = StyleSheet.create({ fill: { flex: 1, minWidth: 0 } });
