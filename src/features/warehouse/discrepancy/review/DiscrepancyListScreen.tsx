/*
 * Lists the pending discrepancies, narrowed by a search and by kind, and starts decisions about a
 * whole one. Filtering happens on the device over the one loaded list, so typing sends no request.
 * A card opens the detail screen or an action sheet, and from there a final decision goes to the
 * decision sheet. After it the list is read again, and the filters are checked against the new
 * rows.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { CardList } from '@/design/lists/CardList';
import { ListCaption } from '@/design/lists/ListCaption';
import { QueryView } from '@/design/lists/QueryView';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { matchesText } from '../../matchesText';
import { type ActionGroup, ActionSheet } from '../../sheets/ActionSheet';
import { reviewRoute } from '../paths';
import { usePendingDiscrepancies } from '../queries';
import type { Discrepancy, DiscrepancyDecision } from '../records';
import { canFinalize, discrepancyLabel, kindsOf } from '../rules';
import { DecisionSheet } from './DecisionSheet';
import { DiscrepancyCard } from './DiscrepancyCard';

const TEXTS = {
  title: 'اصلاح مغایرت‌ها',
  waiting: (count: number) => `${toPersianDigits(count)} مغایرت در انتظار بررسی`,
  search: 'نوع یا وضعیت مغایرت',
  searchLabel: 'جستجوی مغایرت',
  kind: 'نوع مغایرت',
  // With 3 of 12 rows left by the filters it tells both numbers; with all 12 shown the caption is
  // not drawn.
  some: (shown: number, all: number) => `${toPersianDigits(shown)} از ${toPersianDigits(all)} مغایرت`,
  failed: 'دریافت فهرست مغایرت‌ها با خطا مواجه شد.',
  notFound: 'هیچ مغایرتی با این فیلترها یافت نشد.',
  none: 'مغایرتی در انتظار بررسی نیست.',
} as const;

const SCREEN = 'screen-warehouse-discrepancy';
const SKELETONS = [112, 112, 112] as const;
/**
 * The value stands for no filter. It shares the chips with kind descriptions from the rows, so it
 * has to be a text that no description equals.
 */
const ALL_KINDS = { value: '__all__', label: 'همه' } as const;
/** How many are easily found without a search. */
const EASILY_SEEN = 5;
/**
 * Shared between renders, so that a missing reading does not make a new array each time.
 */
const NO_ROWS: Discrepancy[] = [];

/**
 * The action sheet and the decision sheet take turns in one state; choosing a decision replaces
 * the actions.
 */
type OpenSheet =
  { name: 'actions'; discrepancy: Discrepancy } | { name: 'decision'; decision: DiscrepancyDecision };

/** The discrepancies that wait for a decision. */
export function DiscrepancyListScreen() {
  // The same query as in the list below, so header and list read one cache entry. It counts the
  // rows before filtering, and 0 while they are loading hides the subtitle.
  const count = usePendingDiscrepancies().data?.length ?? 0;
  return (
    <MenuScreen
      title={TEXTS.title}
      subtitle={count > 0 ? TEXTS.waiting(count) : undefined}
      headerTestID="discrepancy-header"
      screenTestID={SCREEN}
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <Discrepancies />
      </Screen>
    </MenuScreen>
  );
}

/**
 * Search and chips stand outside the query view, so they keep their place and their state while
 * the list shows loading or an error.
 */
function Discrepancies() {
  const query = usePendingDiscrepancies();
  const [search, setSearch] = useState('');
  // Holds the description of a kind and not its code, as the chips and the filter both work with
  // the description.
  const [chosenKind, setKind] = useState<string>(ALL_KINDS.value);
  const [sheet, show] = useState<OpenSheet | null>(null);

  const rows = query.data ?? NO_ROWS;
  const kinds = kindsOf(rows);
  // When the last discrepancy of the chosen kind has been decided, its chip is gone; falling back
  // to all avoids an empty list that no chip explains. The choice itself is kept, so it applies
  // again if that kind returns.
  const kind = kinds.includes(chosenKind) ? chosenKind : ALL_KINDS.value;
  // Both conditions must hold: the kind has to be equal, while the search looks at the kind and
  // the status together.
  const shown = rows.filter(
    ({ discrepancyKindDesc, discrepancyStatusDesc }) =>
      (kind === ALL_KINDS.value || discrepancyKindDesc === kind) &&
      matchesText([discrepancyKindDesc, discrepancyStatusDesc], search),
  );
  // Only the id travels to the detail screen, which reads the rest itself.
  const open = ({ discrepancyId }: Discrepancy) => router.push(reviewRoute(discrepancyId));

  // The search field appears from the 6th row on. It also stays while something is typed, or a
  // list that shrank to 5 would be filtered by a text that nobody can see or clear.
  return (
    <>
      {(rows.length > EASILY_SEEN || !!search) && (
        <SearchField
          testID="input-discrepancy-search"
          placeholder={TEXTS.search}
          accessibilityLabel={TEXTS.searchLabel}
          value={search}
          onChangeText={setSearch}
        />
      )}
      {kinds.length > 1 && (
        <StepsAside>
          <ChipGroup
            testID="chips-discrepancy-kind"
            accessibilityLabel={TEXTS.kind}
            options={[ALL_KINDS, ...kinds.map((desc) => ({ value: desc, label: desc }))]}
            value={kind}
            onChange={setKind}
          />
        </StepsAside>
      )}
      {shown.length < rows.length && <ListCaption text={TEXTS.some(shown.length, rows.length)} />}
      <QueryView testID="discrepancy-error" query={query} failed={TEXTS.failed} skeletons={SKELETONS}>
        {() => (
          <View style={styles.list}>
            <CardList
              testID="discrepancy-list"
              rows={shown}
              keyOf={({ discrepancyId }) => discrepancyId}
              question={`${kind}|${search}`}
              query={query}
              empty={
                <EmptyState testID="discrepancy-empty" title={rows.length ? TEXTS.notFound : TEXTS.none} />
              }
              renderCard={(discrepancy) => (
                <DiscrepancyCard
                  testID={`discrepancy-${discrepancy.discrepancyId}`}
                  discrepancy={discrepancy}
                  onPress={() => open(discrepancy)}
                  onMore={() => show({ name: 'actions', discrepancy })}
                />
              )}
            />
          </View>
        )}
      </QueryView>
      <SheetHolder sheet={sheet}>
        {(opened) =>
          opened.name === 'decision' ? (
            <DecisionSheet decision={opened.decision} onClose={() => show(null)} />
          ) : (
            <ActionSheet
              testID="sheet-discrepancy-actions"
              title={discrepancyLabel(opened.discrepancy)}
              groups={actionsOf(
                opened.discrepancy,
                () => open(opened.discrepancy),
                (decision) => show({ name: 'decision', decision }),
              )}
              onClose={() => show(null)}
            />
          )
        }
      </SheetHolder>
    </>
  );
}

/**
 * Builds the groups of the action sheet anew for the opened discrepancy. The details are offered
 * in any case, as that is where single lines are decided.
 */
function actionsOf(
  discrepancy: Discrepancy,
  onOpen: () => void,
  onDecide: (decision: DiscrepancyDecision) => void,
): ActionGroup[] {
  // Takes the kind first and returns the press handler. The decision has no `detailId`, which
  // makes it one about the whole discrepancy, and so the write waits for the list to be read
  // again.
  const deciding = (kind: DiscrepancyDecision['kind']) => () =>
    onDecide({
      kind,
      masterId: discrepancy.discrepancyId,
      label: discrepancyLabel(discrepancy),
      discrepancyKind: discrepancy.discrepancyKind,
      insertDate: discrepancy.insertDate,
    });
  // Where the discrepancy cannot be finalized yet, the second group has no actions.
  return [
    {
      title: 'مشاهده',
      actions: [{ key: 'details', label: 'جزئیات', icon: 'eye-outline', onPress: onOpen }],
    },
    {
      title: 'عملیات',
      actions: canFinalize(discrepancy)
        ? [
            {
              key: 'approve',
              label: 'تایید نهایی',
              icon: 'check-decagram-outline',
              onPress: deciding('approveMaster'),
            },
            {
              key: 'reject',
              label: 'رد نهایی',
              icon: 'cancel',
              danger: true,
              onPress: deciding('rejectMaster'),
            },
          ]
        : [],
    },
  ];
}

/**
 * The list takes the height left by the search, chips and caption, and scrolls within it.
 */
const styles = StyleSheet.create({ list: { flex: 1, minHeight: 0 } });
