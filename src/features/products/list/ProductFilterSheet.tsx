/*
 * Lets the user edit the product filters in a sheet and hands them over as a whole. Edits go into
 * a local draft, so the list behind keeps its filters until apply or clear is pressed; closing
 * drops the draft. A mistake in the price range holds apply back, and which fields appear depends
 * on the kind.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { showMistake } from '@/design/inputs/FieldError';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { useTheme } from '@/design/theme';
import { kindLabel } from '../../orders/kinds';
import { useShowPriceOptions } from '../queries';
import type { ProductKind } from '../records';
import { EMPTY_FILTERS, type ProductFilters, priceRangeErrors, STOCK_OPTIONS } from './request';

const TEXTS = {
  title: (noun: string) => `فیلتر ${noun}`,
  stock: 'وضعیت موجودی',
  showPrice: 'نمایش قیمت',
  all: 'همه',
  minPrice: 'حداقل قیمت (ریال)',
  maxPrice: 'حداکثر قیمت (ریال)',
  brand: 'برند',
  brandExample: 'مثلاً بوش',
  group: 'گروه',
  groupExample: 'بخشی از نام گروه',
  belowCost: 'فقط کالاهایی که قیمت فروششان کمتر از میانگین قیمت خرید است',
  clear: 'پاک کردن',
  apply: 'اعمال فیلترها',
} as const;

/**
 * Stands for "no choice" among the chips, where the filters hold null. It is swapped in on the way
 * to the chips and back to null when chosen, so it does not reach the draft.
 */
const ALL = '__all';

/**
 * The value seeds the draft, and onApply gets a complete set of filters, never a partial change.
 * The sheet does not close itself after applying; that is up to the caller.
 */
type ProductFilterSheetProps = {
  kind: ProductKind;
  value: ProductFilters;
  onApply: (filters: ProductFilters) => void;
  onClose: () => void;
};

export function ProductFilterSheet({ kind, value, onApply, onClose }: ProductFilterSheetProps) {
  const { space } = useTheme();
  // The value is read on mount only; a later change of the prop does not reach a sheet that is
  // already open.
  const [draft, setDraft] = useState(value);
  // Keeps range mistakes hidden until the first attempt to apply, so that a half typed amount is
  // not marked as wrong.
  const [isSubmitted, setIsSubmitted] = useState(false);
  // Builds on the draft of the current render, so fields that change in one event belong in a
  // single call; of two calls the second would undo the first.
  const change = (part: Partial<ProductFilters>) => setDraft({ ...draft, ...part });
  // Derived from the draft on each render instead of being stored, so once shown, a message goes
  // away as soon as the amounts are corrected.
  const errors = priceRangeErrors(draft);
  const shownErrors = isSubmitted ? errors : {};
  // Hides the stock, brand and below cost fields for services. Only the fields are hidden: values
  // already in the draft stay there and are passed on with the rest.
  const isGoods = kind === 'goods';

  // Marks the form as submitted first, so the messages show even though nothing is applied. A
  // mistake at either bound stops the hand-over, and the sheet stays open with the draft intact.
  const apply = () => {
    setIsSubmitted(true);
    if (errors.minPrice || errors.maxPrice) showMistake();
    else onApply(draft);
  };

  return (
    <FilterSheet
      testID="products-filter-sheet"
      title={TEXTS.title(kindLabel(kind))}
      onClose={onClose}
      reset={{
        testID: 'btn-filter-clear',
        title: TEXTS.clear,
        // Clearing applies at once and skips the range check, as the draft plays no part in it.
        onPress: () => onApply(EMPTY_FILTERS),
      }}
      apply={{
        testID: 'btn-filter-apply',
        title: TEXTS.apply,
        onPress: apply,
      }}
    >
      {isGoods && (
        <FormSection title={TEXTS.stock}>
          <ChipGroup
            testID="filter-stock"
            accessibilityLabel={TEXTS.stock}
            options={STOCK_OPTIONS}
            value={draft.stock}
            onChange={(stock) => change({ stock })}
          />
        </FormSection>
      )}
      <FormSection title={TEXTS.showPrice}>
        <ShowPriceChips value={draft.showPrice} onChange={(showPrice) => change({ showPrice })} />
      </FormSection>
      <View style={[styles.range, { gap: space[3] }]}>
        {(['minPrice', 'maxPrice'] as const).map((bound) => (
          <View key={bound} style={styles.bound}>
            <MoneyField
              decimals
              testID={bound === 'minPrice' ? 'filter-min-price' : 'filter-max-price'}
              label={TEXTS[bound]}
              value={draft[bound]}
              error={shownErrors[bound]}
              onChange={(amount) => change({ [bound]: amount })}
            />
          </View>
        ))}
      </View>
      {isGoods && (
        <TextField
          testID="filter-brand"
          label={TEXTS.brand}
          placeholder={TEXTS.brandExample}
          value={draft.brand}
          onChangeText={(brand) => change({ brand })}
        />
      )}
      <TextField
        testID="filter-group"
        label={TEXTS.group}
        placeholder={TEXTS.groupExample}
        value={draft.group}
        onChangeText={(group) => change({ group })}
      />
      {isGoods && (
        <CheckRow
          testID="filter-below-cost"
          label={TEXTS.belowCost}
          checked={draft.belowCost}
          onChange={(belowCost) => change({ belowCost })}
        />
      )}
    </FilterSheet>
  );
}

type ShowPriceChipsProps = { value: string | null; onChange: (value: string | null) => void };

/** Stands inside the sheet, so that the options are asked for only once it opens. */
function ShowPriceChips({ value, onChange }: ShowPriceChipsProps) {
  // Until the options arrive the list is empty, and "all" is the only chip. The chips use the
  // meaning as their value, so the filter holds the option's text and not its id.
  const { data: options = [] } = useShowPriceOptions();
  return (
    <ChipGroup
      testID="filter-show-price"
      accessibilityLabel={TEXTS.showPrice}
      options={[
        { value: ALL, label: TEXTS.all },
        ...options.map(({ meaning }) => ({ value: meaning, label: meaning })),
      ]}
      value={value ?? ALL}
      onChange={(chosen) => onChange(chosen === ALL ? null : chosen)}
    />
  );
}

/**
 * Both bounds have equal flex and no minimum width, so the two amount fields stay equally wide
 * side by side.
 */
const styles = StyleSheet.create({
  range: { flexDirection: 'row', alignItems: 'flex-start' },
  bound: { flex: 1, minWidth: 0 },
});
