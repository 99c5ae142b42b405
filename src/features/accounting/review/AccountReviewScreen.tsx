/*
 * Shows the account review behind its menu check, with one tab for each level from account groups
 * to document lines. `Review` owns the filters, the selections, the open level and the summary or
 * full view, and hands them down to whichever tab is open. Tabs, chips and the filter sheet change
 * nothing themselves; they call back, and the new state flows down again. Selections are kept by
 * level, so they outlast a change of tab.
 */
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { defaultFiscalYearOf, useFiscalYears } from '@/core/lookups/fiscalYears';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { Badge } from '@/design/layout/Badge';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { AccountLevelTab } from './AccountLevelTab';
import { DetailLevelTab } from './DetailLevelTab';
import { DocumentTurnoverTab } from './DocumentTurnoverTab';
import { activeFilterCount, EMPTY_FILTERS, filtersSummary } from './filters';
import {
  ACCOUNT_REVIEW_MENU_PATH,
  EMPTY_SELECTION,
  LEVEL_TABS,
  type Level,
  levelLabel,
  PAGE_TITLE,
  type ReviewSelection,
  type SelectableLevel,
} from './levels';
import { ReviewFilterSheet } from './ReviewFilterSheet';
import { TextButton } from './TextButton';

const TEXTS = {
  subtitle: 'گروه، کل، معین، تفصیلی و گردش اسناد',
  full: 'کامل',
  showFull: 'نمایش کامل',
  summary: 'خلاصه',
  showSummary: 'نمایش خلاصه',
  level: 'سطح حساب',
  clearAll: 'پاک کردن همه',
  clearAllLabel: 'برداشتن همهٔ انتخاب‌ها',
  clear: (label: string, title: string) => `برداشتن انتخاب ${label} ${title}`,
} as const;

const SCREEN = 'screen-account-review';
/**
 * Level 5 is missing because document lines can't be selected. The order here is also the order of
 * the chips.
 */
const SELECTABLE: readonly SelectableLevel[] = [1, 2, 3, 4];

/** The chart of accounts, from its groups down to the lines of documents. */
export const AccountReviewScreen = () => (
  <MenuScreen
    title={PAGE_TITLE}
    subtitle={TEXTS.subtitle}
    menuPaths={[ACCOUNT_REVIEW_MENU_PATH]}
    headerTestID="account-review-header"
    screenTestID={SCREEN}
    skeletons={[140]}
  >
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <Review />
    </Screen>
  </MenuScreen>
);

/**
 * A component of its own inside `MenuScreen`, so its state and its fiscal year request begin only
 * once the menu check lets it mount. Were the hooks in `AccountReviewScreen`, they would run for
 * users without the menu too.
 */
function Review() {
  const { space } = useTheme();
  // Holds applied filters only; what is being edited in the sheet arrives here through `onApply`.
  const [filters, setFilters] = useState(EMPTY_FILTERS);
  const [selection, setSelection] = useState(EMPTY_SELECTION);
  // Also the `key` of the account tab: levels 1 to 3 share one component, and without the key a
  // search typed in one would carry over to the next.
  const [level, setLevel] = useState<Level>(1);
  const [isFull, setIsFull] = useState(false);
  const [isFiltering, setIsFiltering] = useState(false);
  // Only level 5 needs the year, but it is asked for as soon as the screen opens. `isFetched`
  // turns true after a failure as well, so the lines tab then mounts without a year instead of
  // leaving the skeleton up forever.
  const fiscalYears = useFiscalYears();

  const shown = { filters, selection, isFull };
  // Replaces the selection of one level and keeps the others: choosing a ledger at level 2 leaves
  // the group of level 1 in place. Null takes back the selection of that level.
  const select = (part: Partial<ReviewSelection>) => setSelection({ ...selection, ...part });

  return (
    <>
      <StepsAside style={{ gap: space[3] }}>
        <View style={[styles.filters, { gap: space[3] }]}>
          <FilterButton
            testID="btn-account-review-filters"
            count={activeFilterCount(filters)}
            onPress={() => setIsFiltering(true)}
          />
          <AppText
            testID="account-review-summary"
            variant="caption"
            tone="muted"
            numberOfLines={2}
            style={styles.summary}
          >
            {filtersSummary(filters)}
          </AppText>
          <TextButton
            testID="btn-account-review-full"
            title={isFull ? TEXTS.summary : TEXTS.full}
            accessibilityLabel={isFull ? TEXTS.showSummary : TEXTS.showFull}
            onPress={() => setIsFull(!isFull)}
          />
        </View>
        <ChipGroup
          testID="account-review-level"
          accessibilityLabel={TEXTS.level}
          options={LEVEL_TABS.map((tab) => ({
            value: tab.level,
            label: tab.level !== 5 && selection[tab.level] ? `${tab.label} ✓` : tab.label,
          }))}
          value={level}
          onChange={setLevel}
        />
        <SelectionChips selection={selection} onChange={setSelection} />
      </StepsAside>
      {level === 4 ? (
        <DetailLevelTab {...shown} onSelect={(party) => select({ 4: party })} />
      ) : level !== 5 ? (
        <AccountLevelTab
          key={level}
          level={level}
          {...shown}
          onSelect={(account) => select({ [level]: account })}
        />
      ) : fiscalYears.isFetched ? (
        <DocumentTurnoverTab {...shown} fiscalYearId={defaultFiscalYearOf(fiscalYears.data)?.fiscalYearId} />
      ) : (
        <Skeleton height={160} />
      )}
      <SheetHolder sheet={isFiltering}>
        {() => (
          <ReviewFilterSheet
            value={filters}
            onApply={(next) => {
              // Replaces the filters as a whole, so `next` has to be complete. Closing with
              // `onClose` leaves them untouched.
              setFilters(next);
              setIsFiltering(false);
            }}
            onClose={() => setIsFiltering(false)}
          />
        )}
      </SheetHolder>
    </>
  );
}

type SelectionChipsProps = { selection: ReviewSelection; onChange: (selection: ReviewSelection) => void };

/**
 * Each chip removes the selection of its own level. With two or more, a last chip resets to
 * `EMPTY_SELECTION`; with one it would only repeat that chip's work.
 */
function SelectionChips({ selection, onChange }: SelectionChipsProps) {
  const { controlHeight, space } = useTheme();
  // Filtering the fixed list keeps the chips in level order, whatever order the accounts were
  // chosen in.
  const selected = SELECTABLE.filter((level) => selection[level]);
  // Without a selection no empty strip is left between the tabs and the list.
  if (!selected.length) return null;
  // What scrolls cuts a `hitSlop` off, so the chips themselves are high enough for a thumb.
  const chip = [styles.chip, { minHeight: controlHeight.md }];
  return (
    <ScrollView
      horizontal
      testID="account-review-selection"
      showsHorizontalScrollIndicator={false}
      style={[styles.chips, { marginVertical: -space[1] }]}
      contentContainerStyle={{ gap: space[2] }}
    >
      {selected.map((level) => {
        // The filter above does not narrow the type for the compiler, hence the fallback to an
        // empty title.
        const title = selection[level]?.title ?? '';
        return (
          <Pressable
            key={level}
            testID={`account-review-selected-${level}`}
            accessibilityRole="button"
            accessibilityLabel={TEXTS.clear(levelLabel(level), title)}
            onPress={() => onChange({ ...selection, [level]: null })}
            style={chip}
          >
            <Badge tone="info" label={`${levelLabel(level)}: ${title} ×`} />
          </Pressable>
        );
      })}
      {selected.length > 1 && (
        <Pressable
          testID="account-review-selected-clear"
          accessibilityRole="button"
          accessibilityLabel={TEXTS.clearAllLabel}
          onPress={() => onChange(EMPTY_SELECTION)}
          style={chip}
        >
          <Badge label={TEXTS.clearAll} />
        </Pressable>
      )}
    </ScrollView>
  );
}

/**
 * A `ScrollView` grows and shrinks by default; `chips` turns both off, so the strip keeps the
 * height of its content and neither takes space from the list nor is squeezed by it.
 */
const styles = StyleSheet.create({
  filters: { flexDirection: 'row', alignItems: 'center' },
  summary: { flex: 1 },
  chips: { flexGrow: 0, flexShrink: 0 },
  chip: { justifyContent: 'center' },
});
