/*
 * Shows a search field with the chosen options as removable chips above it and the matching rows
 * below. The caller owns the selection, while the query and whether the rows are open are state of
 * the main component. Chips and rows both change the selection through setChosen, which builds the
 * complete new array for onChange. Focusing the field or typing opens the rows, and only their
 * close button hides them again. The rows search with a deferred query, so they may follow the
 * field with a short delay.
 */
import { useDeferredValue, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { SearchField } from '../inputs/SearchField';
import { MdiIcon } from '../MdiIcon';
import { CheckRow } from '../sheets/CheckRow';
import { RadioRow } from '../sheets/RadioRow';
import { useTheme } from '../theme';
import { PICKER_LIMIT } from './SearchPicker';
import { searchOptions } from './searchOptions';

const NOTHING_FOUND = 'موردی با این جستجو پیدا نشد.';
/**
 * Start padding for one level: an option of depth 2 is moved in by 2 * 18 = 36, and one without a
 * depth by 0.
 */
const INDENT = 18;

export type ChoiceOption = {
  value: string;
  label: string;
  /** The level of the option in a hierarchy; each level is indented further. */
  depth?: number;
};

type SearchableChoiceListProps = {
  mode: 'single' | 'multi';
  options: readonly ChoiceOption[];
  /**
   * Values, not options. They are drawn as chips in this order, and a single choice is also held
   * in an array, of one value or none.
   */
  selected: readonly string[];
  onChange: (selected: string[]) => void;
  searchPlaceholder: string;
  listTitle: string;
  emptyText: string;
  limit?: number;
  testID?: string;
};

export function SearchableChoiceList(props: SearchableChoiceListProps) {
  const { mode, options, selected, onChange, searchPlaceholder, emptyText, testID } = props;
  const { space } = useTheme();
  const [query, setQuery] = useState('');
  const [open, setOpen] = useState(false);
  const settledQuery = useDeferredValue(query);

  // Stands after the hooks, which must run at each render. Without options neither the field nor
  // the chips are drawn, even if selected holds values.
  if (options.length === 0) {
    return (
      <AppText tone="muted" testID={testID}>
        {emptyText}
      </AppText>
    );
  }

  // In multi mode the value is taken out before it is added, so it can't occur twice, but choosing
  // it again moves it to the end: ["a", "b"] with "a" chosen becomes ["b", "a"]. In single mode
  // the others are dropped: ["a"] with "b" chosen becomes ["b"], and removing a value leaves [].
  // The given array isn't changed.
  const setChosen = (value: string, chosen: boolean) => {
    const others = mode === 'single' ? [] : selected.filter((item) => item !== value);
    onChange(chosen ? [...others, value] : others);
  };

  return (
    <View testID={testID} style={{ gap: space[2] }}>
      {selected.length > 0 && (
        <ChosenChips
          options={options}
          selected={selected}
          onRemove={(value) => setChosen(value, false)}
          testID={testID}
        />
      )}
      <SearchField
        value={query}
        onChangeText={(text) => {
          // Typing must open the rows too: after they are closed the field may still have the
          // focus, and then onFocus wouldn't come again.
          setQuery(text);
          setOpen(true);
        }}
        placeholder={searchPlaceholder}
        accessibilityLabel={searchPlaceholder}
        onFocus={() => setOpen(true)}
        testID={testID && `${testID}-search`}
      />
      {open && (
        <ChoiceRows {...props} query={settledQuery} setChosen={setChosen} onClose={() => setOpen(false)} />
      )}
    </View>
  );
}

type ChosenChipsProps = Pick<SearchableChoiceListProps, 'options' | 'selected' | 'testID'> & {
  onRemove: (value: string) => void;
};

function ChosenChips({ options, selected, onRemove, testID }: ChosenChipsProps) {
  const { color, radius, space } = useTheme();
  // Built from all options, not from the matches, so a chip keeps its label whatever is being
  // searched.
  const labels = new Map(options.map((option) => [option.value, option.label]));
  return (
    <View testID={testID && `${testID}-chosen`} style={[styles.chips, { gap: space[2] }]}>
      {selected.map((value) => {
        // A selected value that no option has is shown as it is, and so can still be removed.
        const label = labels.get(value) ?? value;
        return (
          <Pressable
            key={value}
            accessibilityRole="button"
            accessibilityLabel={`حذف ${label}`}
            testID={testID && `${testID}-remove-${value}`}
            hitSlop={4}
            onPress={() => onRemove(value)}
            style={[
              styles.chip,
              {
                gap: space[1],
                paddingHorizontal: space[3],
                paddingVertical: space[1],
                borderRadius: radius.full,
                backgroundColor: color.accentSubtle,
              },
            ]}
          >
            <AppText variant="caption" tone="accent" style={styles.chipLabel}>
              {label}
            </AppText>
            <MdiIcon name="close" size={14} color={color.textLink} />
          </Pressable>
        );
      })}
    </View>
  );
}

type ChoiceRowsProps = SearchableChoiceListProps & {
  query: string;
  setChosen: (value: string, chosen: boolean) => void;
  /**
   * Hides the rows without clearing the query, which lives in the parent: when they open again
   * they answer the same text.
   */
  onClose: () => void;
};

function ChoiceRows({
  mode,
  options,
  selected,
  listTitle,
  limit = PICKER_LIMIT,
  testID,
  query,
  setChosen,
  onClose,
}: ChoiceRowsProps) {
  const { color, radius, space } = useTheme();
  // Only the label is searched. When total exceeds the number of items, the line under the rows
  // gives the difference: 75 matches with 60 items leave 15.
  const { items, total } = searchOptions(options, query, labelOf, limit);
  // A set, so that each row's check doesn't walk through the whole selection.
  const chosen = new Set(selected);
  return (
    <View style={{ gap: space[1] }}>
      <View style={styles.header}>
        <AppText variant="label" style={styles.title}>
          {listTitle}
        </AppText>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`بستن فهرست ${listTitle}`}
          testID={testID && `${testID}-close`}
          hitSlop={8}
          onPress={onClose}
          style={[styles.close, { borderRadius: radius.full, backgroundColor: color.bgSurfaceSunken }]}
        >
          <MdiIcon name="close" size={18} color={color.textSecondary} />
        </Pressable>
      </View>
      {total === 0 && <AppText tone="muted">{NOTHING_FOUND}</AppText>}
      {items.map(({ value, label, depth = 0 }) => {
        // Chosen options stay among the rows and are marked there. A radio row passes the opposite
        // of this flag, so pressing the chosen one clears the single choice; a check row passes on
        // the state it reports.
        const isChosen = chosen.has(value);
        const rowTestID = testID && `${testID}-option-${value}`;
        return (
          <View key={value} style={{ paddingStart: depth * INDENT }}>
            {mode === 'multi' ? (
              <CheckRow
                label={label}
                checked={isChosen}
                onChange={(checked) => setChosen(value, checked)}
                testID={rowTestID}
              />
            ) : (
              <RadioRow
                label={label}
                selected={isChosen}
                onPress={() => setChosen(value, !isChosen)}
                testID={rowTestID}
              />
            )}
          </View>
        );
      })}
      {total > items.length && (
        <AppText variant="caption" tone="muted">
          {`و ${total - items.length} مورد دیگر؛ جستجو را محدودتر کنید.`}
        </AppText>
      )}
    </View>
  );
}

/**
 * The text that searchOptions reads from each option; the same function at each render.
 */
const labelOf = (option: ChoiceOption) => option.label;

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap' },
  chip: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%' },
  chipLabel: { flexShrink: 1 },
  header: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
  close: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
});
