/*
 * Lists cheques by direction, narrowed by state and search text, and opens the sheets that work on
 * them. Direction, states and the rested search text are combined into one request body, and the
 * list query runs on that body. All sheets hang on a single state value: a card or the filter
 * button sets it, and ChequeSheet replaces or clears it. With a detailId in the route, the same
 * screen is limited to one party.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useRestingValue } from '@/core/debounced';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { SearchField } from '@/design/inputs/SearchField';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { CardList } from '@/design/lists/CardList';
import { ListCaption } from '@/design/lists/ListCaption';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { FROM_CALLER, menuBackOf } from '@/frame/navigation/menuRoutes';
import { ChequeCard } from './ChequeCard';
import { ChequeSheet, type OpenChequeSheet } from './ChequeSheet';
import { useChequeList, useChequeStates } from './queries';
import type { Cheque, ChequeDirection } from './records';
import { buildChequeListBody } from './rules';

/**
 * Time in milliseconds that typing has to rest before the text reaches the request, so a quickly
 * typed word does not ask once per letter.
 */
const SEARCH_PAUSE_MS = 400;

const TEXTS = {
  title: 'چک',
  direction: 'نوع چک',
  ofParty: 'فقط چک‌های این طرف حساب نمایش داده می‌شود.',
  search: 'شماره، صیادی، طرف حساب یا بانک',
  searchLabel: 'جستجوی چک',
  count: (count: number) => `${toPersianDigits(count)} چک`,
  clear: 'پاک کردن فیلترها',
  failed: 'دریافت فهرست چک‌ها انجام نشد.',
  notFound: 'چکی با این فیلترها پیدا نشد.',
  empty: 'چکی برای نمایش وجود ندارد.',
} as const;

/**
 * The values are those of ChequeDirection, and the chosen one goes unchanged into the request
 * builder and the sheets.
 */
const DIRECTIONS = [
  { value: 'incoming', label: 'چک‌های دریافتی' },
  { value: 'outgoing', label: 'چک‌های صادره' },
] as const;

const SCREEN = 'screen-search-checks';
/**
 * Shared empty arrays keep the same identity from one render to the next, which a fresh [] would
 * not.
 */
const NO_CHEQUES: Cheque[] = [];
const NO_STATES: string[] = [];

/** The cheques that the business has received and issued, or those of one party. */
export function SearchChecksScreen() {
  // Absent when the screen is opened from the menu. When it is there, going back returns to the
  // caller. It is also the key of Cheques, so another party starts with fresh tabs, filters and
  // search instead of inheriting them.
  const { detailId } = useRouteParams<{ detailId?: string }>();
  return (
    <MenuScreen
      title={TEXTS.title}
      headerTestID="header-search-checks"
      screenTestID={SCREEN}
      onBack={menuBackOf(detailId ? FROM_CALLER : undefined)}
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <Cheques key={detailId} detailId={detailId || null} />
      </Screen>
    </MenuScreen>
  );
}

/**
 * Holds all the state of the screen. An empty detailId has been turned into null by the caller, so
 * null is the one value for no party.
 */
function Cheques({ detailId }: { detailId: string | null }) {
  const { space } = useTheme();
  const [direction, setDirection] = useState<ChequeDirection>('incoming');
  const [stateIds, setStateIds] = useState(NO_STATES);
  const [search, setSearch] = useState('');
  // An open cheque is kept as the object that was pressed. A reread of the list does not swap it
  // for the newer record.
  const [sheet, show] = useState<OpenChequeSheet | null>(null);

  const states = useChequeStates();
  // The field shows search at once, while the request uses this delayed copy.
  const settledSearch = useRestingValue(search, SEARCH_PAUSE_MS);
  // The states may still be loading, in which case an empty list is passed. For received cheques
  // with one state chosen and ' ۱۱ ' typed, the body carries isReceipt true, that state and '۱۱'.
  const body = buildChequeListBody(direction, stateIds, states.data ?? [], detailId, settledSearch);
  const query = useChequeList(body);
  // Stands in while there is no data, so the length can be read below. The caption looks at
  // query.data itself, so it stays blank until an answer is there instead of counting 0.
  const cheques = query.data ?? NO_CHEQUES;
  // Looks at the typed text and not the rested one, so the clear button comes and goes without the
  // pause. Spaces alone do not count as a search.
  const isNarrowed = stateIds.length > 0 || search.trim() !== '';

  return (
    <>
      <StepsAside style={{ gap: space[3] }}>
        <SegmentedControl
          testID="cheque-tabs"
          accessibilityLabel={TEXTS.direction}
          options={DIRECTIONS}
          value={direction}
          onChange={(chosen) => {
            // Changing the direction drops the search text but keeps the chosen states, which then
            // apply to the other direction too.
            setDirection(chosen);
            setSearch('');
          }}
        />
        {detailId && <InlineMessage testID="cheques-party-note" text={TEXTS.ofParty} />}
      </StepsAside>
      <SearchField
        testID="input-cheque-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
        busy={query.isFetching && !cheques.length}
      />
      <StepsAside style={[styles.bar, { gap: space[3] }]}>
        <ListCaption
          text={query.data ? TEXTS.count(cheques.length) : ''}
          clearTestID="btn-cheque-clear-filters"
          clearLabel={TEXTS.clear}
          onClear={
            isNarrowed
              ? () => {
                  // Both are reset in one handler, so React renders them together and the clear
                  // button disappears in the same step. The direction and the party stay as they
                  // are.
                  setSearch('');
                  setStateIds(NO_STATES);
                }
              : undefined
          }
        />
        <FilterButton
          testID="btn-cheque-filter"
          count={stateIds.length}
          onPress={() => show({ name: 'filter' })}
        />
      </StepsAside>
      <QueryView
        testID="cheques-error"
        query={query}
        failed={TEXTS.failed}
        skeletons={[150, 150, 150]}
        hidesOldData={!cheques.length}
      >
        {(rows) => (
          <CardList
            testID={`cheques-list-${direction}`}
            rows={rows}
            keyOf={({ chequeId }) => chequeId}
            renderCard={(cheque) => (
              <ChequeCard cheque={cheque} onPress={() => show({ name: 'detail', cheque })} />
            )}
            question={JSON.stringify(body)}
            query={query}
            empty={
              <EmptyState testID="cheques-empty" title={stateIds.length ? TEXTS.notFound : TEXTS.empty} />
            }
          />
        )}
      </QueryView>
      <SheetHolder sheet={sheet}>
        {(open) => (
          <ChequeSheet
            sheet={open}
            direction={direction}
            show={show}
            stateIds={stateIds}
            onFilter={setStateIds}
          />
        )}
      </SheetHolder>
    </>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
