/*
 * Shows the customers with their credit, lets the user search, filter and sort them, and opens the
 * sheets above the list. The outer component settles the menu path and the header, and the inner
 * one holds all the state. Data runs one way: the query result is sorted, then narrowed by search
 * and status, then handed to the list. Sheets are opened by setting one state value and closed by
 * setting it to null.
 */
import { useDeferredValue, useState } from 'react';
import { StyleSheet } from 'react-native';
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import { type AccessState, useAccess } from '@/core/session/access';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { SortDropdown } from '@/design/sheets/SortDropdown';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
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

const SCREEN = 'screen-credits';
/**
 * One shared array, so that a render without data does not hand on a new empty list each time.
 */
const NO_CUSTOMERS: CreditCustomerRow[] = [];

/** What each customer may buy on credit. */
export function CreditManagementScreen() {
  const access = useAccess();
  // Refusal counts only once access is known. While it loads this is false, and the subtitle about
  // the currency stays.
  const isRefused = access.ready && !access.can({ anyMenuPath: [CREDIT_MENU_PATH] });
  return (
    <MenuScreen
      title={TEXTS.title}
      subtitle={isRefused ? undefined : TEXTS.currency}
      menuPaths={[CREDIT_MENU_PATH]}
      headerTestID="header-credits"
      screenTestID={SCREEN}
    >
      <Customers access={access} />
    </MenuScreen>
  );
}

/**
 * Owns search, status, sort, the open customer and the open sheet; the components below get values
 * and callbacks.
 */
function Customers({ access }: { access: AccessState }) {
  const { space } = useTheme();
  const [search, setSearch] = useState('');
  // The only filter behind the filter button, so its count is 0 for 'all' and otherwise 1.
  const [status, setStatus] = useState<StatusFilter>('all');
  const [sort, setSort] = useState<CustomerSort>('balance');
  // A single id, so one customer at most is open. Pressing the open one gives null, and pressing
  // another moves the id there.
  const [openId, setOpenId] = useState<string | null>(null);
  // Null means that no sheet is open. The value carries the customer or line its sheet works on.
  const [sheet, show] = useState<OpenCreditSheet | null>(null);
  const query = useCreditCustomers();
  // `data` is undefined until the first load succeeds.
  const sorted = sortCustomers(query.data ?? NO_CUSTOMERS, sort);
  // The key shows at once, whatever the list still has to draw.
  const sought = useDeferredValue(search);
  // Uses the deferred text, while the search field shows `search` itself. `question` is built from
  // the same deferred text, so it changes together with the list it belongs to.
  const found = findCustomers(sorted, sought, status);
  // Chooses the text for an empty list: nothing matches, or no credit exists yet. With search 'x'
  // and status 'all' it is true.
  const isNarrowed = search !== '' || status !== 'all';
  return (
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <SearchField
        testID="input-credits-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
      />
      <StepsAside style={[styles.controls, { gap: space[2] }]}>
        <FilterButton
          testID="btn-credits-filter"
          count={status === 'all' ? 0 : 1}
          onPress={() => show({ name: 'filter' })}
        />
        <SortDropdown testID="credits-sort" options={SORT_OPTIONS} value={sort} onChange={setSort} />
      </StepsAside>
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
      <SheetHolder sheet={sheet}>
        {(open) => (
          <CreditSheet sheet={open} status={status} onStatus={setStatus} onClose={() => show(null)} />
        )}
      </SheetHolder>
    </Screen>
  );
}

const styles = StyleSheet.create({ controls: { flexDirection: 'row', alignItems: 'center' } });
