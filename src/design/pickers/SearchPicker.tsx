/*
 * Lets the user pick one option from a searchable list in a bottom sheet. The caller owns the
 * query text and the visibility: typing goes out through onQueryChange and comes back as a
 * property, and a press hands the whole option to onSelect without closing anything here. The body
 * defers the query on its way from the field to the results, which search the options and draw
 * either the matches or the state that explains their absence. Both the body and the results use
 * the same function to read an option's search text.
 */
import { memo, type ReactNode, useDeferredValue, useEffect } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '../AppText';
import { AppButton } from '../feedback/AppButton';
import { EmptyState } from '../feedback/EmptyState';
import { ErrorState } from '../feedback/ErrorState';
import { Skeleton } from '../feedback/Skeleton';
import { SearchField } from '../inputs/SearchField';
import { BottomSheet } from '../sheets/BottomSheet';
import { useTheme } from '../theme';
import { searchOptions, searchTextsOf } from './searchOptions';

/** How many matching options are drawn at once. */
export const PICKER_LIMIT = 60;

/** Enough to fill the sheet while it rises; the rest follow when there is time. */
const FIRST_ROWS = 10;
/**
 * How long the body waits before it calls searchTextsOf for its options.
 */
const RISEN_MS = 300;

const TEXTS = {
  placeholder: 'جستجوی کد یا نام',
  failed: 'فهرست دریافت نشد.',
  nothingDefined: 'موردی تعریف نشده است',
  nothingFound: 'موردی پیدا نشد',
  changeQuery: 'عبارت جستجو را تغییر دهید.',
  selected: '، انتخاب شده',
} as const;

export type PickerOption = {
  value: string;
  title: string;
  detail?: string;
  leading?: ReactNode;
  /** The only text that a query is matched against. */
  searchText: string;
};

export type EmptyAction = { label: string; onPress: () => void };

/**
 * The sheet's title also names the search field for screen readers, and testID is the stem of the
 * ids below it: "x" gives "x-search", "x-error" and "x-option-" with the value.
 */
type PickerBodyProps<T extends PickerOption> = {
  title: string;
  placeholder?: string;
  options: readonly T[];
  query: string;
  onQueryChange: (query: string) => void;
  onSelect: (option: T) => void;
  /**
   * Compared with each option's value; null or undefined marks no row.
   */
  selectedValue?: string | null;
  loading?: boolean;
  error?: boolean;
  onRetry?: () => void;
  /**
   * Shown when options exist but none match. A list without options has a fixed title instead.
   */
  emptyTitle?: string;
  /**
   * Offered only when there are no options at all, not when a search finds nothing.
   */
  emptyAction?: EmptyAction;
  limit?: number;
  testID?: string;
};

export type SearchPickerProps<T extends PickerOption = PickerOption> = PickerBodyProps<T> & {
  visible: boolean;
  onClose: () => void;
};

export function SearchPicker<T extends PickerOption>({ visible, onClose, ...body }: SearchPickerProps<T>) {
  return (
    <BottomSheet visible={visible} title={body.title} onClose={onClose} testID={body.testID}>
      <PickerBody {...body} />
    </BottomSheet>
  );
}

function PickerBody<T extends PickerOption>(props: PickerBodyProps<T>) {
  const { title, placeholder = TEXTS.placeholder, query, onQueryChange, testID } = props;
  // The field answers each key at once; the rows follow at a lower priority.
  const settledQuery = useDeferredValue(query);

  const { options } = props;
  // The result isn't used here; the call runs ahead of need, outside of rendering. The effect
  // depends on the identity of options: a caller that builds a new array at each render restarts
  // the wait every time, and the cleanup cancels a call that is still pending.
  useEffect(() => {
    const timer = setTimeout(() => searchTextsOf(options, searchTextOf), RISEN_MS);
    return () => clearTimeout(timer);
  }, [options]);

  // The deferred query stands after the spread, so it replaces the immediate one for the results.
  // For a moment they may still answer the previous text.
  return (
    <>
      <SearchField
        value={query}
        onChangeText={onQueryChange}
        placeholder={placeholder}
        accessibilityLabel={`${title}: جستجو`}
        testID={testID && `${testID}-search`}
      />
      <PickerResults {...props} query={settledQuery} />
    </>
  );
}

function PickerResults<T extends PickerOption>({
  options,
  query,
  onSelect,
  selectedValue,
  loading = false,
  error = false,
  onRetry,
  emptyTitle = TEXTS.nothingFound,
  emptyAction,
  limit = PICKER_LIMIT,
  testID,
}: PickerBodyProps<T>) {
  const { space } = useTheme();
  // Here total counts the matches, while items holds those to draw. Both this and the hook below
  // run before the early returns, because hooks must be called in the same order at each render.
  const { items, total } = searchOptions(options, query, searchTextOf, limit);
  // The first render gets 10, and React then renders again with the limit. With 45 items, 10 rows
  // appear first and all 45 afterwards; a later change of the query doesn't go back to 10.
  const drawnRows = useDeferredValue(limit, FIRST_ROWS);

  // The order of the checks matters: options are often still empty while they load or after a
  // failure, and would otherwise be reported as not defined. Loading and failure also hide options
  // that are already there.
  if (loading) {
    return (
      <View style={{ gap: space[2] }}>
        <Skeleton height={56} />
        <Skeleton height={56} />
        <Skeleton height={56} />
      </View>
    );
  }
  if (error) {
    return <ErrorState message={TEXTS.failed} onRetry={onRetry} testID={testID && `${testID}-error`} />;
  }
  if (options.length === 0) {
    return (
      <>
        <EmptyState title={TEXTS.nothingDefined} testID={testID && `${testID}-empty`} />
        {emptyAction && (
          <AppButton
            title={emptyAction.label}
            onPress={emptyAction.onPress}
            testID={testID && `${testID}-empty-action`}
          />
        )}
      </>
    );
  }
  if (total === 0) {
    return (
      <EmptyState title={emptyTitle} description={TEXTS.changeQuery} testID={testID && `${testID}-empty`} />
    );
  }
  // The closing line counts matches beyond items, not rows still to be drawn. With 75 matches and
  // 60 items it says 15, even while just the first 10 rows are on screen.
  return (
    <View style={{ gap: space[2] }}>
      {items.slice(0, drawnRows).map((option) => (
        <PickerRow
          key={option.value}
          option={option}
          selected={option.value === selectedValue}
          onSelect={onSelect}
          testID={testID && `${testID}-option-${option.value}`}
        />
      ))}
      {total > items.length && (
        <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite">
          {`${toPersianDigits(total - items.length)} مورد دیگر هم هست؛ عبارت جستجو را دقیق‌تر کنید.`}
        </AppText>
      )}
    </View>
  );
}

/**
 * Kept outside the components so that it stays the same function between renders and for both
 * calls.
 */
const searchTextOf = (option: PickerOption) => option.searchText;

/**
 * For memo to skip a row, the option object and onSelect must keep their identity between renders;
 * a caller that passes a new onSelect each time has every row drawn again. The type of memo drops
 * the type parameter, so the cast after the component restores it.
 */
type PickerRowProps<T extends PickerOption> = {
  option: T;
  selected: boolean;
  onSelect: (option: T) => void;
  testID?: string;
};

// Memoised: rows that still match after another typed letter aren't drawn again.
const PickerRow = memo(function PickerRow<T extends PickerOption>({
  option,
  selected,
  onSelect,
  testID,
}: PickerRowProps<T>) {
  const { color, radius, space } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={selected ? option.title + TEXTS.selected : option.title}
      accessibilityState={{ selected }}
      accessibilityValue={{ text: option.detail }}
      testID={testID}
      onPress={() => onSelect(option)}
      style={({ pressed }) => [
        styles.row,
        {
          gap: space[3],
          padding: space[3],
          borderRadius: radius.md,
          borderColor: selected ? color.accentDefault : color.borderSubtle,
          backgroundColor: selected || pressed ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      {option.leading}
      <View style={styles.texts}>
        <AppText variant="label">{option.title}</AppText>
        {option.detail ? (
          <AppText variant="caption" tone="secondary" numberOfLines={2}>
            {option.detail}
          </AppText>
        ) : null}
      </View>
    </Pressable>
  );
}) as <T extends PickerOption>(props: PickerRowProps<T>) => ReactNode;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 48, borderWidth: 1 },
  texts: { flex: 1, minWidth: 0 },
});
