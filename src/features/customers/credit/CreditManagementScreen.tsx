import { useDeferredValue, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type AccessState, useAccess } from '@/core/access';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SortDropdown } from '@/design/sheets/SortDropdown';
import { useTheme } from '@/design/theme';
import { backToMore } from '@/frame/navigation/menuRoutes';
import { NoAccess } from '@/frame/navigation/NoAccess';
import { useIsOpenTab } from '@/frame/navigation/openTab';
import type { CreditCustomerRow } from '../../sales/payment/records';
import { CreditSheet, type OpenCreditSheet } from './CreditSheet';
import { CustomerList } from './CustomerList';
import {
  type CustomerSort,
  findCustomers,
  SORT_OPTIONS,
  type StatusFilter,
  sortCustomers,
} from './customers';
import { useCreditCustomers } from './queries';
import { CREDIT_MENU_PATH } from './rules';

const TEXTS = {
  title: 'مدیریت اعتبارات',
  currency: 'قیمت‌ها به ریال هستند',
  search: 'جستجوی نام یا کد مشتری',
  searchLabel: 'جستجوی مشتری',
  failed: 'دریافت فهرست اعتبارات انجام نشد.',
  notFound: 'مشتری‌ای با این فیلتر پیدا نشد.',
  empty: 'هنوز اعتباری تعریف نشده است',
} as const;

const NO_CUSTOMERS: CreditCustomerRow[] = [];

/** What each customer may buy on credit. */
export function CreditManagementScreen() {
  const access = useAccess();
  // The tabs keep a screen that was left; each visit begins anew.
  const isOpen = useIsOpenTab();
  const isRefused = access.ready && !access.can({ anyMenuPath: [CREDIT_MENU_PATH] });
  return (
    <>
      <ScreenHeader
        testID="header-credits"
        title={TEXTS.title}
        subtitle={isRefused ? undefined : TEXTS.currency}
        belowAppHeader
        onBack={backToMore}
      />
      <Screen testID="screen-credits" scroll={false} insetTop={false}>
        {isRefused ? <NoAccess menu={TEXTS.title} /> : isOpen && <Customers access={access} />}
      </Screen>
    </>
  );
}

function Customers({ access }: { access: AccessState }) {
  const { space } = useTheme();
  const [search, setSearch] = useState('');
  const [status, setStatus] = useState<StatusFilter>('all');
  const [sort, setSort] = useState<CustomerSort>('balance');
  const [openId, setOpenId] = useState<string | null>(null);
  const [sheet, show] = useState<OpenCreditSheet | null>(null);
  const query = useCreditCustomers();
  const sorted = sortCustomers(query.data ?? NO_CUSTOMERS, sort);
  // The key shows at once, whatever the list still has to draw.
  const sought = useDeferredValue(search);
  const found = findCustomers(sorted, sought, status);
  const isNarrowed = search !== '' || status !== 'all';
  return (
    <>
      <SearchField
        testID="input-credits-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
      />
      <View style={[styles.controls, { gap: space[2] }]}>
        <FilterButton
          testID="btn-credits-filter"
          count={status === 'all' ? 0 : 1}
          onPress={() => show({ name: 'filter' })}
        />
        <SortDropdown testID="credits-sort" options={SORT_OPTIONS} value={sort} onChange={setSort} />
      </View>
      <QueryView query={query} failed={TEXTS.failed} skeletons={[90, 90]} hidesOldData>
        {() => (
          <CustomerList
            customers={found}
            question={`${sort} ${status} ${sought}`}
            openId={openId}
            onToggle={(id) => setOpenId(id === openId ? null : id)}
            access={access}
            query={query}
            show={show}
            empty={<EmptyState title={isNarrowed ? TEXTS.notFound : TEXTS.empty} />}
          />
        )}
      </QueryView>
      {sheet && <CreditSheet sheet={sheet} status={status} onStatus={setStatus} onClose={() => show(null)} />}
    </>
  );
}

const styles = StyleSheet.create({ controls: { flexDirection: 'row', alignItems: 'center' } });
