/*
 * Edits a draft of the line query and hands it over only when the user applies it. Checks,
 * vehicles and texts are merged into the draft through `set`, while each range field replaces its
 * own entry under `ranges`. Applying first tests the ends of the money ranges: a problem holds the
 * draft back and makes the fields show their errors, otherwise `onApply` gets the whole query. The
 * order of the lines travels in the same query but is not edited here.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { wholeRialProblem } from '@/design/format/money';
import { showMistake } from '@/design/inputs/FieldError';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { useTheme } from '@/design/theme';
import { useVehicleOptions } from '../../items/queries';
import {
  EMPTY_LINE_QUERY,
  isMoneyRange,
  LINE_RANGE_FIELDS,
  type LineQuery,
  type LineRangeField,
} from '../lineQuery';

const TEXTS = {
  title: 'فیلتر اقلام',
  hasQty: 'فقط ردیف‌های دارای تعداد',
  vehicles: 'خودروهای سازگار',
  vehiclesLoading: 'در حال دریافت خودروها…',
  vehicleSearch: 'جستجوی خودرو',
  vehicleList: 'خودروها',
  vehiclesFailed: 'دریافت خودروها انجام نشد.',
  vehicleNotFound: 'خودرویی پیدا نشد.',
  code: 'کد فنی شامل',
  description: 'شرح شامل',
  brand: 'برند شامل',
  from: 'از',
  to: 'تا',
} as const;

/**
 * The Record type demands a label for every range field, so a field added to the query fails to
 * compile until it is named here.
 */
const RANGE_LABELS: Readonly<Record<LineRangeField, string>> = {
  price: 'قیمت',
  discount: 'درصد تخفیف',
  netAmount: 'ارزش خالص',
  qty: 'تعداد',
  rowNumber: 'ردیف',
};

type LineFilterSheetProps = {
  value: LineQuery;
  /** Offers the vehicles that the items fit. */
  vehicles?: boolean;
  onApply: (query: LineQuery) => void;
  onClose: () => void;
};

export function LineFilterSheet({ value, vehicles = false, onApply, onClose }: LineFilterSheetProps) {
  // `value` is only the starting point: a later change of the prop does not reach the draft while
  // the sheet stays mounted.
  const [query, setQuery] = useState(value);
  // Hooks must run on every render, so the flag is passed in rather than the call being skipped.
  const options = useVehicleOptions(vehicles);
  // Errors stay hidden until an apply is refused, so a half-typed amount is not marked at once.
  // From then on they follow the typing until an apply succeeds.
  const [isRefused, setIsRefused] = useState(false);
  const apply = () => {
    // A range or an end that was never filled arrives as undefined and is tested as empty text.
    // RANGE_ENDS and `rangeProblem` are declared further down, which works because this runs on a
    // press, long after the module has loaded.
    const hasProblem = LINE_RANGE_FIELDS.some((field) =>
      RANGE_ENDS.some((end) => rangeProblem(field, query.ranges[field]?.[end])),
    );
    // Set on success too, which clears the marks of an earlier refusal.
    setIsRefused(hasProblem);
    if (hasProblem) showMistake();
    else onApply(query);
  };
  // Builds on the current draft rather than the rendered one, so two changes before the next
  // render both survive. The merge is shallow: a `ranges` given here would replace all ranges,
  // which is why the range fields below merge one level deeper.
  const set = (change: Partial<LineQuery>) => setQuery((current) => ({ ...current, ...change }));

  return (
    <FilterSheet
      testID="sheet-basket-line-filter"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-line-filter-clear',
        // Empties the draft but puts the chosen order back, since EMPTY_LINE_QUERY is spread first
        // and would reset it. The list itself changes only on apply.
        onPress: () => set({ ...EMPTY_LINE_QUERY, sortField: query.sortField, sortDir: query.sortDir }),
      }}
      apply={{ testID: 'btn-line-filter-apply', onPress: apply }}
    >
      <CheckRow
        testID="check-line-filter-has-qty"
        label={TEXTS.hasQty}
        checked={query.hasQty}
        onChange={(hasQty) => set({ hasQty })}
      />
      {vehicles && (
        <FormSection title={TEXTS.vehicles}>
          <SearchableChoiceList
            mode="multi"
            testID="picker-line-filter-vehicles"
            options={options.data ?? []}
            selected={query.vehicleIds}
            onChange={(vehicleIds) => set({ vehicleIds })}
            searchPlaceholder={options.isLoading ? TEXTS.vehiclesLoading : TEXTS.vehicleSearch}
            listTitle={TEXTS.vehicleList}
            emptyText={
              options.isLoading
                ? TEXTS.vehiclesLoading
                : options.isError
                  ? TEXTS.vehiclesFailed
                  : TEXTS.vehicleNotFound
            }
          />
        </FormSection>
      )}
      <TextField
        testID="input-line-filter-code"
        label={TEXTS.code}
        ltr
        value={query.partNumber}
        onChangeText={(partNumber) => set({ partNumber })}
      />
      <TextField
        testID="input-line-filter-desc"
        label={TEXTS.description}
        value={query.itemDesc}
        onChangeText={(itemDesc) => set({ itemDesc })}
      />
      <TextField
        testID="input-line-filter-brand"
        label={TEXTS.brand}
        value={query.producer}
        onChangeText={(producer) => set({ producer })}
      />
      {LINE_RANGE_FIELDS.map((field) => (
        <RangeFields
          key={field}
          field={field}
          range={query.ranges[field]}
          showsProblems={isRefused}
          onChange={(range) =>
            setQuery((current) => ({ ...current, ranges: { ...current.ranges, [field]: range } }))
          }
        />
      ))}
    </FilterSheet>
  );
}

const RANGE_ENDS = ['from', 'to'] as const;

/**
 * Only money ranges are tested; the other fields give undefined whatever their text.
 */
const rangeProblem = (field: LineRangeField, text = '') =>
  isMoneyRange(field) ? wholeRialProblem(text) : undefined;

/**
 * A field may have no entry in `ranges`, so the undefined is taken off here and added back where a
 * range can be absent.
 */
type Range = NonNullable<LineQuery['ranges'][LineRangeField]>;
type RangeFieldsProps = {
  field: LineRangeField;
  range: Range | undefined;
  showsProblems: boolean;
  onChange: (range: Range) => void;
};

/**
 * Keeps no state of its own: both texts come from `range`, and each keystroke goes up as a whole
 * new range.
 */
function RangeFields({ field, range, showsProblems, onChange }: RangeFieldsProps) {
  const { space } = useTheme();
  const label = RANGE_LABELS[field];
  return (
    <FormSection title={label}>
      <View style={[styles.row, { gap: space[2] }]}>
        {RANGE_ENDS.map((end) => {
          // Shared by both sorts of field. The placeholders repeat in every range, so the
          // accessibility label joins the name of the range with the end. The empty string keeps
          // the input controlled while nothing was typed.
          const input = {
            testID: `input-line-filter-${field}-${end}`,
            accessibilityLabel: `${label} ${TEXTS[end]}`,
            placeholder: TEXTS[end],
            value: range?.[end] ?? '',
          };
          // Keeps the other end: typing 5 into `to` of { from: '2' } reports { from: '2', to: '5'
          // }. Spreading an undefined range is harmless and leaves just the typed end.
          const change = (text: string) => onChange({ ...range, [end]: text });
          return (
            <View key={end} style={styles.fill}>
              {isMoneyRange(field) ? (
                <MoneyField
                  {...input}
                  error={showsProblems ? rangeProblem(field, input.value) : undefined}
                  onChange={change}
                />
              ) : (
                <TextField {...input} ltr keyboardType="number-pad" onChangeText={change} />
              )}
            </View>
          );
        })}
      </View>
    </FormSection>
  );
}

/**
 * Both ends share the row equally; `minWidth: 0` lets them shrink below the width of their content
 * instead of pushing the row wider.
 */
const styles = StyleSheet.create({ row: { flexDirection: 'row' }, fill: { flex: 1, minWidth: 0 } });
