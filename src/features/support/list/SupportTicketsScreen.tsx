/*
 * Shows a customer's support tickets as a searchable, filtered and paged list, and tells anyone
 * else that access is denied or that the work is done on the web. SupportTickets owns the typed
 * search, the filters and both queries; CustomerTickets draws the list and owns the open sheet and
 * the notice. A new search or filter goes up through the callbacks, changes the ticket query and
 * comes back down as other pages. The scope decides which of the two views is drawn, so it has to
 * arrive before the list can appear.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useDebouncedValue } from '@/core/debounced';
import { ApiError } from '@/core/http/envelope';
import { uniqueRows } from '@/core/http/replies';
import { useShownFailure } from '@/core/lastingFailure';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { askAgainAtEnd } from '@/design/lists/askAgainAtEnd';
import { PagedList } from '@/design/lists/PagedList';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon } from '@/design/MdiIcon';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { useIsOpenTab } from '@/frame/navigation/openTab';
import { NewTicketSheet } from '../newTicket/NewTicketSheet';
import { useSupportConstants, useSupportScope, useSupportTickets } from '../queries';
import { isCustomerSide, ticketNoLabel } from '../rules';
import { titlesOf } from '../states';
import type { TicketCreation } from '../writes';
import { activeFilterCount, EMPTY_FILTERS, type TicketFilters } from './request';
import { TicketCard } from './TicketCard';
import { TicketFilterSheet } from './TicketFilterSheet';

/**
 * Typing has to rest this long before the text becomes the search that is asked for.
 */
const SEARCH_PAUSE_MS = 400;
const CARD_HEIGHTS = [110, 110, 110] as const;
/**
 * Shared by MenuScreen and by both Screen branches, so the test ID is the same whichever of them
 * is drawn.
 */
const SCREEN = 'screen-support-tickets';

const TEXTS = {
  title: 'درخواست پشتیبانی',
  total: (count: number) => `${toPersianDigits(count)} درخواست`,
  denied: 'دسترسی ندارید',
  deniedWhy: 'دسترسی مشاهدهٔ درخواست‌های پشتیبانی را ندارید.',
  scopeFailed: 'دریافت اطلاعات سامانهٔ پشتیبانی انجام نشد.',
  onWeb: 'در نسخهٔ وب',
  onWebWhy: 'صف کار پشتیبانی و تیم فنی فقط در نسخهٔ وب تجوریکس در دسترس است.',
  search: 'جستجوی شماره یا عنوان درخواست',
  searchLabel: 'جستجوی درخواست',
  create: 'ثبت درخواست جدید',
  createLabel: 'ثبت درخواست پشتیبانی جدید',
  created: (ticketNo: string) => `درخواست ${ticketNo} ثبت شد.`,
  createdWithoutPhotos: (ticketNo: string) =>
    `درخواست ${ticketNo} ثبت شد، ولی عکس‌ها فرستاده نشدند؛ آن‌ها را با یک پاسخ دوباره بفرستید.`,
  failed: 'دریافت فهرست درخواست‌ها انجام نشد.',
  notFound: 'درخواستی با این فیلتر پیدا نشد.',
  empty: 'هنوز درخواستی ثبت نکرده‌اید',
  emptyWhy: 'برای گزارش مشکل یا پرسش، «ثبت درخواست جدید» را بزنید.',
} as const;

/** The tickets of the business at the support desk. */
export function SupportTicketsScreen() {
  // The header tells the total of what is asked for, so the question stands above it and goes with the visit.
  return <SupportTickets key={String(useIsOpenTab())} />;
}

/**
 * When its key changes, React throws this state away: the typed text and the filters start empty
 * again, and so does the total in the header.
 */
function SupportTickets() {
  const scope = useSupportScope();
  // False while the scope is loading or has failed as well, so the ticket query is told of a
  // customer only once the kind is known.
  const isCustomer = !!scope.data && isCustomerSide(scope.data.kind);
  const [input, setInput] = useState('');
  const [filters, setFilters] = useState(EMPTY_FILTERS);
  // Trimmed before the pause: a space typed at the end leaves the value equal, and no new question
  // is asked. The field itself keeps the raw input.
  const search = useDebouncedValue(input.trim(), SEARCH_PAUSE_MS);
  const query = useSupportTickets(filters, search, isCustomer);
  // A 403 from either query is enough, since the scope may be readable where the list is not.
  // Other errors leave this false and are shown by the view of their own query.
  const isDenied = [scope.error, query.error].some(
    (error) => error instanceof ApiError && error.status === 403,
  );
  useShownFailure(scope.error, isDenied, false);
  useShownFailure(query.error, isDenied, false);
  // Left out on a denial, so that pages held from before do not leave a total in the header.
  const firstPage = isDenied ? undefined : query.data?.pages[0];
  // Asked for along with the scope: the cards and the filter need them at once.
  useSupportConstants('approvalState');
  useSupportConstants('status');
  useSupportConstants('priority');
  // The list needs a known customer and no denial. The other branch takes all the rest: a denial
  // comes first, then QueryView stands for the loading or failed scope, which leaves the note
  // about the web for a scope of another kind.
  return (
    <MenuScreen
      title={TEXTS.title}
      subtitle={firstPage && TEXTS.total(firstPage.totalCount)}
      headerTestID="header-support-tickets"
      screenTestID={SCREEN}
    >
      {isCustomer && !isDenied ? (
        <CustomerTickets
          query={query}
          question={{ input, search, filters }}
          onSearch={setInput}
          onFilter={setFilters}
        />
      ) : (
        <Screen testID={SCREEN} insetTop={false}>
          {isDenied ? (
            <EmptyState title={TEXTS.denied} description={TEXTS.deniedWhy} />
          ) : (
            <QueryView
              query={scope}
              failed={TEXTS.scopeFailed}
              tellsReason={false}
              skeletons={[48, 110, 110]}
            >
              {() => <EmptyState title={TEXTS.onWeb} description={TEXTS.onWebWhy} />}
            </QueryView>
          )}
        </Screen>
      )}
    </MenuScreen>
  );
}

type CustomerTicketsProps = {
  query: ReturnType<typeof useSupportTickets>;
  /** The search as it is typed, and what is asked for. */
  question: { input: string; search: string; filters: TicketFilters };
  onSearch: (text: string) => void;
  onFilter: (filters: TicketFilters) => void;
};

function CustomerTickets({ query, question, onSearch, onFilter }: CustomerTicketsProps) {
  const { color, space } = useTheme();
  const router = useRouter();
  // A check to call later, not a value: creating a ticket takes time, and the user may have moved
  // elsewhere before announce runs.
  const isInFront = useIsStillInFront();
  const { input, search, filters } = question;
  // One value for both sheets, so they cannot be open together; null means none.
  const [sheet, show] = useState<'filter' | 'new' | null>(null);
  const [notice, setNotice] = useState<{ text: string; tone: 'success' | 'warning' } | null>(null);
  const approvalLabels = titlesOf(useSupportConstants('approvalState').data);
  // Counts kinds of filter, not chosen values. It also decides whether an empty list says that
  // nothing was found or that there are no tickets yet.
  const filterCount = activeFilterCount(filters);
  const open = (id: string) => router.push({ pathname: '/support-tickets/[id]', params: { id } });
  const close = () => show(null);

  // Runs once the ticket exists. Failed photos only turn the notice into a warning, because the
  // ticket itself stands. The notice is set even when the ticket is opened next, so it is there on
  // the way back to the list.
  function announce({ ticket, photosFailed }: TicketCreation) {
    const ticketNo = ticketNoLabel(ticket.ticketNo);
    close();
    setNotice(
      photosFailed
        ? { tone: 'warning', text: TEXTS.createdWithoutPhotos(ticketNo) }
        : { tone: 'success', text: TEXTS.created(ticketNo) },
    );
    // Without this check the ticket would open on top of whatever the user has gone to in the
    // meantime.
    if (isInFront()) open(ticket.ticketId);
  }

  // The field looks busy only while a search is being fetched, not for a further page. The list's
  // question joins search and filters in one string, so it changes exactly when what is asked for
  // does. Rows are made unique by ticketId because a ticket added between two fetches can push the
  // last row of one page onto the next, and a repeated key would confuse the list.
  return (
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <SearchField
        testID="input-support-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={input}
        onChangeText={onSearch}
        busy={query.isFetching && !query.isFetchingNextPage && search !== ''}
      />
      <StepsAside style={[styles.bar, { gap: space[3] }]}>
        <FilterButton testID="btn-support-filter" count={filterCount} onPress={() => show('filter')} />
        <AppButton
          testID="btn-support-new"
          title={TEXTS.create}
          accessibilityLabel={TEXTS.createLabel}
          icon={(color) => <MdiIcon name="plus" size={18} color={color} />}
          onPress={() => show('new')}
        />
      </StepsAside>
      {notice && (
        <StepsAside>
          <InlineMessage testID="support-notice" {...notice} />
        </StepsAside>
      )}
      <QueryView query={query} failed={TEXTS.failed} skeletons={CARD_HEIGHTS}>
        {({ pages }) => (
          <PagedList
            testID="support-tickets-list"
            query={query}
            onScroll={askAgainAtEnd(query)}
            onEndReachedThreshold={0.4}
            question={JSON.stringify([search, filters])}
            rows={uniqueRows(
              pages.flatMap(({ rows }) => rows),
              ({ ticketId }) => ticketId,
            )}
            keyOf={({ ticketId }) => ticketId}
            renderRow={(row) => (
              <View style={{ paddingBottom: space[3] }}>
                <TicketCard row={row} approvalLabels={approvalLabels} onPress={() => open(row.ticketId)} />
              </View>
            )}
            failed={TEXTS.failed}
            ListFooterComponent={
              query.isFetchingNextPage ? <ActivityIndicator color={color.accentDefault} /> : undefined
            }
            empty={
              search || filterCount ? (
                <EmptyState title={TEXTS.notFound} />
              ) : (
                <EmptyState title={TEXTS.empty} description={TEXTS.emptyWhy} />
              )
            }
          />
        )}
      </QueryView>
      <SheetHolder sheet={sheet}>
        {(name) =>
          name === 'new' ? (
            <NewTicketSheet onClose={close} onCreated={announce} />
          ) : (
            <TicketFilterSheet
              value={filters}
              onApply={(chosen) => {
                // The sheet edits a draft of its own, so this is the one place where its choices
                // reach the query; closing it by onClose leaves the filters alone.
                onFilter(chosen);
                close();
              }}
              onClose={close}
            />
          )
        }
      </SheetHolder>
    </Screen>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
