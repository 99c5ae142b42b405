import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRestingValue } from '@/core/debounced';
import { toPersianDigits } from '@/core/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { SearchField } from '@/design/inputs/SearchField';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { useKeyboardHeight } from '@/design/layout/useKeyboardHeight';
import { ListCaption } from '@/design/lists/ListCaption';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { useTheme } from '@/design/theme';
import { FROM_CALLER, menuBackOf } from '@/frame/navigation/menuRoutes';
import { useIsOpenTab } from '@/frame/navigation/openTab';
import { CardList } from '../CardList';
import { ChequeCard } from './ChequeCard';
import { ChequeFilterSheet } from './ChequeFilterSheet';
import { ChequeSheet, type OpenChequeSheet } from './ChequeSheet';
import { useChequeList, useChequeStates } from './queries';
import type { Cheque, ChequeDirection } from './records';
import { buildChequeListBody } from './rules';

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

const DIRECTIONS = [
  { value: 'incoming', label: 'چک‌های دریافتی' },
  { value: 'outgoing', label: 'چک‌های صادره' },
] as const;

const NO_CHEQUES: Cheque[] = [];
const NO_STATES: string[] = [];

/** The cheques that the business has received and issued, or those of one party. */
export function SearchChecksScreen() {
  const { detailId } = useLocalSearchParams<{ detailId?: string }>();
  // The tabs keep a screen that was left; each visit begins anew.
  const isOpen = useIsOpenTab();
  return (
    <>
      <ScreenHeader
        testID="header-search-checks"
        title={TEXTS.title}
        belowAppHeader
        onBack={menuBackOf(detailId ? FROM_CALLER : undefined)}
      />
      <Screen testID="screen-search-checks" scroll={false} insetTop={false}>
        {isOpen && <Cheques key={detailId} detailId={detailId || null} />}
      </Screen>
    </>
  );
}

function Cheques({ detailId }: { detailId: string | null }) {
  const { space } = useTheme();
  const [direction, setDirection] = useState<ChequeDirection>('incoming');
  const [stateIds, setStateIds] = useState(NO_STATES);
  const [search, setSearch] = useState('');
  const [isFiltering, setIsFiltering] = useState(false);
  const [sheet, show] = useState<OpenChequeSheet | null>(null);

  const states = useChequeStates();
  const settledSearch = useRestingValue(search, SEARCH_PAUSE_MS);
  const body = buildChequeListBody(direction, stateIds, states.data ?? [], detailId, settledSearch);
  const query = useChequeList(body);
  const cheques = query.data ?? NO_CHEQUES;
  // On a small phone the keyboard would leave no room for what the search finds.
  const isTyping = useKeyboardHeight() > 0 && !sheet;
  const isNarrowed = stateIds.length > 0 || search.trim() !== '';

  return (
    <>
      {!isTyping && (
        <>
          <SegmentedControl
            testID="cheque-tabs"
            accessibilityLabel={TEXTS.direction}
            options={DIRECTIONS}
            value={direction}
            onChange={(chosen) => {
              setDirection(chosen);
              setSearch('');
            }}
          />
          {detailId && <InlineMessage testID="cheques-party-note" text={TEXTS.ofParty} />}
        </>
      )}
      <SearchField
        testID="input-cheque-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
        busy={query.isFetching && !cheques.length}
      />
      <View style={[styles.bar, { gap: space[3] }]}>
        <ListCaption
          text={TEXTS.count(cheques.length)}
          clearTestID="btn-cheque-clear-filters"
          clearLabel={TEXTS.clear}
          onClear={
            isNarrowed
              ? () => {
                  setSearch('');
                  setStateIds(NO_STATES);
                }
              : undefined
          }
        />
        <FilterButton
          testID="btn-cheque-filter"
          count={stateIds.length}
          onPress={() => setIsFiltering(true)}
        />
      </View>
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
      {isFiltering && (
        <ChequeFilterSheet
          value={stateIds}
          onApply={(chosen) => {
            setStateIds(chosen);
            setIsFiltering(false);
          }}
          onClose={() => setIsFiltering(false)}
        />
      )}
      {sheet && <ChequeSheet sheet={sheet} direction={direction} show={show} />}
    </>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
