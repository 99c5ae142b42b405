import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { PillButton } from '@/design/feedback/PillButton';
import { SearchField } from '@/design/inputs/SearchField';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { CardList } from '@/design/lists/CardList';
import { ListCaption } from '@/design/lists/ListCaption';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { NEW_TRANSFER_ROUTE, transferRoute } from './paths';
import { useTransferList } from './queries';
import type { Transfer, TransferStatus } from './records';
import {
  filterTransfers,
  isTransferStatus,
  NO_TRANSFER_FILTERS,
  TRANSFER_BADGES,
  transferFilterCount,
} from './rules';
import { TransferCard } from './TransferCard';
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
const TABS = (['draft', 'final'] as const).map((value) => ({ value, label: TRANSFER_BADGES[value].label }));
const SKELETONS = [150, 150, 150] as const;
const NO_ROWS: Transfer[] = [];

/** The transfers between the warehouses. The open tab stands in the address, where whoever settles one sets it. */
export function TransferListScreen() {
  const params = useRouteParams<{ status: string }>();
  const status = isTransferStatus(params.status) ? params.status : 'draft';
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

function TransferList({ status }: { status: TransferStatus }) {
  const { space } = useTheme();
  const query = useTransferList(status);
  const [search, setSearch] = useState('');
  const [chosen, setChosen] = useState({ status, filters: NO_TRANSFER_FILTERS });
  const [sheet, show] = useState<OpenTransferSheet | null>(null);

  const rows = query.data ?? NO_ROWS;
  // Each tab has warehouses of its own.
  const filters = chosen.status === status ? chosen.filters : NO_TRANSFER_FILTERS;
  const shown = filterTransfers(rows, search, filters);
  const filterCount = transferFilterCount(filters);

  return (
    <>
      <SegmentedControl
        testID="transfer-tabs"
        accessibilityLabel={TEXTS.tabs}
        options={TABS}
        value={status}
        onChange={(tab) => {
          setChosen({ status: tab, filters: NO_TRANSFER_FILTERS });
          router.setParams({ status: tab });
        }}
      />
      <SearchField
        testID="input-transfer-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
        busy={query.isLoading}
      />
      <View style={[styles.row, { gap: space[2] }]}>
        <View style={styles.fill}>
          <ListCaption
            testID="transfer-count"
            text={
              !query.data
                ? ''
                : shown.length === rows.length
                  ? TEXTS.all(rows.length)
                  : TEXTS.some(shown.length, rows.length)
            }
            clearTestID="btn-transfer-clear-filters"
            onClear={
              filterCount > 0 || search.trim()
                ? () => {
                    setSearch('');
                    setChosen({ status, filters: NO_TRANSFER_FILTERS });
                  }
                : undefined
            }
          />
        </View>
        <FilterButton
          testID="btn-transfer-filter"
          count={filterCount}
          onPress={() => show({ name: 'filter' })}
        />
      </View>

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
              question={`${search}|${JSON.stringify(filters)}`}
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
        {(open) => (
          <TransferListSheet
            sheet={open}
            show={show}
            status={status}
            rows={rows}
            filters={filters}
            onFilter={(applied) => setChosen({ status, filters: applied })}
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
