/*
 * Shows the reminders with a search, a filter sheet, a summary and a sheet that starts a run.
 * Filters go into the list query and so decide what the server is asked, while the search narrows
 * the rows already loaded. The outer component keeps just whether the run sheet is open; Reminders
 * keeps the filters, the search text and whether the filter sheet is open. The text message
 * setting is read once here and handed down to each card.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { PillButton } from '@/design/feedback/PillButton';
import { spokenLabel } from '@/design/figures/spoken';
import { formatMoney, MISSING } from '@/design/format/money';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { CardList } from '@/design/lists/CardList';
import { ListCaption } from '@/design/lists/ListCaption';
import { QueryView } from '@/design/lists/QueryView';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { useReceivableSmsSetting, useReminderList } from './queries';
import { ReminderCard } from './ReminderCard';
import { ReminderFilterSheet } from './ReminderFilterSheet';
import { RunReminderSheet } from './RunReminderSheet';
import type { DueReminder, ReminderListHeader } from './records';
import {
  EMPTY_REMINDER_FILTERS,
  filterReminders,
  reminderEmptyText,
  reminderFilterCount,
  SMS_DISABLED_TEXT,
} from './rules';

const TEXTS = {
  title: 'یادآورهای سررسید',
  run: 'اجرای یادآور',
  runLabel: 'اجرای یادآور سررسید',
  search: 'نوع، شدت، تاریخ یا مبلغ',
  searchLabel: 'جستجوی یادآور',
  // With 4 of 4 shown it reads '۴ یادآور'; with 1 of 4 it reads '۱ از ۴ یادآور'.
  count: (shown: number, loaded: number) =>
    toPersianDigits(shown === loaded ? `${loaded} یادآور` : `${shown} از ${loaded} یادآور`),
  failed: 'تاریخچه یادآورهای سررسید در دسترس نیست.',
  summary: 'خلاصه یادآورها',
  total: (count: number, fromDay: string) => toPersianDigits(`${count} یادآور از ${fromDay}`),
  severe: (count: number) => `${toPersianDigits(count)} معوق سنگین`,
  // Takes text that formatMoney has already made, so unlike its neighbours it does not convert
  // digits.
  amount: (amount: string) => `جمع بدهی یادآوری‌شده: ${amount} ریال`,
} as const;

const SCREEN = 'screen-due-reminders';
/**
 * One shared array, so the rows keep the same identity from render to render while there is no
 * data.
 */
const NO_REMINDERS: DueReminder[] = [];

/** The reminders that were sent for what falls due. */
export function DueRemindersScreen() {
  const [isRunning, setIsRunning] = useState(false);
  return (
    <MenuScreen
      title={TEXTS.title}
      headerTestID="header-due-reminders"
      screenTestID={SCREEN}
      action={
        <PillButton
          testID="btn-run-reminders"
          icon="play-outline"
          label={TEXTS.run}
          accessibilityLabel={TEXTS.runLabel}
          onPress={() => setIsRunning(true)}
        />
      }
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <Reminders />
      </Screen>
      <SheetHolder sheet={isRunning}>
        {() => <RunReminderSheet onClose={() => setIsRunning(false)} />}
      </SheetHolder>
    </MenuScreen>
  );
}

/**
 * Holds what the user has asked for and derives the rest on each render: the filters give
 * `loaded`, the search gives `shown`, and the caption, the clear button and the empty text follow
 * from those. None of the derived values is kept in state, so they cannot drift apart.
 */
function Reminders() {
  const { space } = useTheme();
  const [filters, setFilters] = useState(EMPTY_REMINDER_FILTERS);
  const [search, setSearch] = useState('');
  const [isFiltering, setIsFiltering] = useState(false);

  // `isKnown` tells 'switched off' from 'not read yet'. The warning in the list header needs both
  // flags, or it would flash up while the setting loads; the cards take `isEnabled` alone.
  const sms = useReceivableSmsSetting();
  const query = useReminderList(filters);
  const loaded = query.data?.rows ?? NO_REMINDERS;
  // Works on loaded rows, so the summary, which comes from the server's header, does not change
  // with the search.
  const shown = filterReminders(loaded, search);
  const filterCount = reminderFilterCount(filters);

  // The search field looks busy and old data is hidden just while no rows are loaded, so a refresh
  // leaves a filled list in place. `question` joins filters and search into one string, which
  // changes when either of them does. The empty text gets the number of loaded rows, not of shown
  // ones, so it can tell a search without matches from a list without reminders.
  return (
    <>
      <SearchField
        testID="input-reminder-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
        busy={query.isFetching && !loaded.length}
      />
      <StepsAside style={[styles.bar, { gap: space[3] }]}>
        <ListCaption
          text={query.data ? TEXTS.count(shown.length, loaded.length) : ''}
          clearTestID="btn-reminder-clear-filters"
          onClear={
            filterCount || search.trim()
              ? () => {
                  // Clears both, since the button appears for either one. A search of nothing but
                  // spaces does not bring it up.
                  setSearch('');
                  setFilters(EMPTY_REMINDER_FILTERS);
                }
              : undefined
          }
        />
        <FilterButton testID="btn-reminder-filter" count={filterCount} onPress={() => setIsFiltering(true)} />
      </StepsAside>
      <QueryView
        testID="reminders-error"
        query={query}
        failed={TEXTS.failed}
        skeletons={[140, 140, 140]}
        hidesOldData={!loaded.length}
      >
        {({ header }) => (
          <CardList
            testID="reminders-list"
            rows={shown}
            keyOf={({ reminderId }) => reminderId}
            renderCard={(reminder) => <ReminderCard reminder={reminder} isSmsEnabled={sms.isEnabled} />}
            question={JSON.stringify([filters, search])}
            query={query}
            ListHeaderComponent={
              <View style={{ gap: space[3], paddingBottom: space[3] }}>
                <ReminderSummary header={header} />
                {sms.isKnown && !sms.isEnabled && (
                  <InlineMessage testID="reminders-sms-off" tone="warning" text={SMS_DISABLED_TEXT} />
                )}
              </View>
            }
            empty={<EmptyState testID="reminders-empty" title={reminderEmptyText(loaded.length, filters)} />}
          />
        )}
      </QueryView>
      <SheetHolder sheet={isFiltering}>
        {() => (
          <ReminderFilterSheet
            value={filters}
            onApply={(chosen) => {
              // The sheet hands over a whole new filter object; setting it asks for the list
              // again, and closing the sheet is up to this handler.
              setFilters(chosen);
              setIsFiltering(false);
            }}
            onClose={() => setIsFiltering(false)}
          />
        )}
      </SheetHolder>
    </>
  );
}

/**
 * The same lines are drawn and joined into one spoken label, so a screen reader reads the box in
 * one go and hears what is shown. Each line is also its own key, so the texts have to differ from
 * one another.
 */
function ReminderSummary({ header }: { header: ReminderListHeader | undefined }) {
  const { color, radius, space } = useTheme();
  // Without a header the counts and the sum fall back to 0. The date uses `||`, so an empty text
  // also becomes the MISSING sign.
  const { total, severeCount, totalAmount, fromDateStr } = header ?? {};
  const lines = [
    TEXTS.total(total ?? 0, fromDateStr || MISSING),
    TEXTS.severe(severeCount ?? 0),
    TEXTS.amount(formatMoney(totalAmount ?? 0)),
  ];
  return (
    <View
      testID="reminders-summary"
      accessible
      accessibilityLabel={spokenLabel(TEXTS.summary, ...lines)}
      style={{
        gap: space[1],
        padding: space[3],
        borderRadius: radius.md,
        backgroundColor: color.bgSurfaceSunken,
      }}
    >
      {lines.map((line) => (
        <AppText key={line} variant="caption" tone="secondary">
          {line}
        </AppText>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
