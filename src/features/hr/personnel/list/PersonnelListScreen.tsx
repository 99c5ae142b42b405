/*
 * Shows the employees page by page and searches them by one chosen column. The typed text rests
 * and is trimmed before it reaches the query together with the column; the pages that come back
 * are flattened into rows for the list. When there are no rows, the list's empty slot takes over
 * and tells the loading, the failure, the refusal of access or the empty result. A failed further
 * page is asked for again by scrolling at the end of the list, and a press on a card or on the
 * header button opens the record route.
 */
import { router } from 'expo-router';
import { use, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { useRestingValue } from '@/core/debounced';
import { uniqueRows } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { askAgainAtEnd } from '@/design/lists/askAgainAtEnd';
import { PagedList } from '@/design/lists/PagedList';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { StackTabContext } from '@/frame/navigation/TabStack';
import { isDenied } from '../api';
import { employeeRoute, NEW_PERSONNEL_ID } from '../paths';
import { usePersonnelList } from '../queries';
import type { Employee } from '../records';
import { UnlessDenied } from '../UnlessDenied';
import { PersonnelCard } from './PersonnelCard';

const TEXTS = {
  title: 'پرسنل',
  // The count is the total that the service reports with the first page, not the number of cards
  // loaded: a page with one row and a totalCount of 25 gives «۲۵ نفر». It is left out while there
  // is an error, so that no old count stands over a failure.
  count: (count: number) => `${toPersianDigits(count)} نفر`,
  new: 'پرسنل جدید',
  search: (column: string) => `جستجو بر اساس ${column}`,
  searchLabel: 'جستجوی پرسنل',
  column: 'ستون جستجو',
  denied: 'دسترسی به فهرست پرسنل ندارید.',
  failed: 'دریافت فهرست پرسنل انجام نشد.',
  notFound: 'پرسنلی با این جستجو پیدا نشد',
  none: 'هنوز پرسنلی ثبت نشده است',
} as const;

/**
 * Each value is both the chip's value and the column that the query filters by, so it must be a
 * name that the service knows. A column added here becomes part of the Column type by itself.
 */
const SEARCH_COLUMNS = [
  { value: 'lastName', label: 'نام خانوادگی' },
  { value: 'firstName', label: 'نام' },
  { value: 'nationalCode', label: 'کدملی' },
  { value: 'personnelNumber', label: 'شماره پرسنلی' },
  { value: 'phoneNumber', label: 'موبایل' },
] as const;
type Column = (typeof SEARCH_COLUMNS)[number]['value'];

const SCREEN = 'screen-personnel';
/**
 * A text is searched once it has stood unchanged this long; the steps on the way to it cause no
 * requests.
 */
const SEARCH_PAUSE_MS = 400;
const CARD_HEIGHTS = [88, 88, 88] as const;
/**
 * Serves both to drop repeated rows and to identify them in the list, so the two cannot disagree
 * about what one employee is.
 */
const keyOf = ({ employeeId }: Employee) => employeeId;

/** The employees of the business. Its header counts what was found, so the whole screen begins anew at each visit. */
export const PersonnelListScreen = () => use(StackTabContext) !== false && <PersonnelList />;

/**
 * Kept apart from its wrapper so that the state lives no longer than a visit. When StackTabContext
 * turns false this component unmounts, and the next visit starts with 'lastName' and an empty
 * text. Any other context value, also a missing one, counts as shown.
 */
function PersonnelList() {
  const { color, space } = useTheme();
  const [column, setColumn] = useState<Column>('lastName');
  const [typed, setTyped] = useState('');
  // The field shows the text as typed, while the query gets it trimmed. A blank at either end
  // therefore makes no new search, and blanks alone count as no search.
  const search = useRestingValue(typed.trim(), SEARCH_PAUSE_MS);
  const query = usePersonnelList(column, search);
  // isLoading is the first load, which the skeletons already show. The search field looks busy
  // only for fetches beyond it.
  const { data, error, isLoading, isFetching, isFetchingNextPage } = query;
  // After a refusal the query may still hold pages read earlier, so the rows are emptied here and
  // not left to the data. Rows are also made unique by employeeId: if somebody is added between
  // two requests, the last row of one page can come again as the first of the next.
  const rows = isDenied(error) ? [] : uniqueRows(data?.pages.flatMap((page) => page.rows) ?? [], keyOf);
  // The column comes from SEARCH_COLUMNS, so a label is found; the empty text is there for the
  // type.
  const label = SEARCH_COLUMNS.find(({ value }) => value === column)?.label ?? '';
  return (
    <MenuScreen
      title={TEXTS.title}
      subtitle={data && !error ? TEXTS.count(data.pages[0]?.totalCount ?? 0) : undefined}
      keepsVisit
      headerTestID="header-personnel"
      screenTestID={SCREEN}
      action={<NewButton />}
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <PagedList
          testID="list-personnel"
          // Without rows, what stands in their place tells the loading and the failure.
          query={rows.length ? query : { ...query, error: null, isFetching: false, hasNextPage: false }}
          onScroll={askAgainAtEnd(query)}
          question={`${column} ${search}`}
          rows={rows}
          keyOf={keyOf}
          renderRow={(row) => (
            <View style={{ paddingBottom: space[2] }}>
              <PersonnelCard row={row} onPress={() => router.push(employeeRoute(row.employeeId))} />
            </View>
          )}
          onEndReachedThreshold={0.4}
          ListFooterComponent={
            isFetchingNextPage ? <ActivityIndicator color={color.accentDefault} /> : undefined
          }
          failed={TEXTS.failed}
          tellsReason={false}
          empty={
            <UnlessDenied query={query} denied={TEXTS.denied}>
              <View style={{ gap: space[3] }}>
                <QueryView
                  query={query}
                  failed={TEXTS.failed}
                  tellsReason={false}
                  hidesOldData
                  skeletons={CARD_HEIGHTS}
                >
                  {() => <EmptyState testID="empty-personnel" title={search ? TEXTS.notFound : TEXTS.none} />}
                </QueryView>
              </View>
            </UnlessDenied>
          }
          ListHeaderComponent={
            <View style={{ gap: space[3], paddingBottom: space[3] }}>
              <SearchField
                testID="input-personnel-search"
                accessibilityLabel={TEXTS.searchLabel}
                placeholder={TEXTS.search(label)}
                value={typed}
                onChangeText={setTyped}
                busy={isFetching && !isLoading}
              />
              <ChipGroup
                testID="chips-personnel-column"
                accessibilityLabel={TEXTS.column}
                options={SEARCH_COLUMNS}
                value={column}
                onChange={setColumn}
              />
            </View>
          }
        />
      </Screen>
    </MenuScreen>
  );
}

/**
 * A new employee uses the same route as an existing one, with NEW_PERSONNEL_ID in the place of the
 * id.
 */
function NewButton() {
  const { color, space } = useTheme();
  return (
    <Pressable
      testID="btn-personnel-new"
      accessibilityRole="button"
      accessibilityLabel={TEXTS.new}
      hitSlop={8}
      onPress={() => router.push(employeeRoute(NEW_PERSONNEL_ID))}
      style={[styles.new, { gap: space[1], paddingHorizontal: space[2] }]}
    >
      <MdiIcon name="account-plus-outline" size={20} color={color.accentDefault} />
      <AppText variant="label" tone="accent">
        {TEXTS.new}
      </AppText>
    </Pressable>
  );
}

/**
 * With the button's hitSlop of 8 above and below, the minimum height of 40 gives a touch area 56
 * high.
 */
const styles = StyleSheet.create({ new: { flexDirection: 'row', alignItems: 'center', minHeight: 40 } });
