/*
 * Gathers a fiscal year, a warehouse and a product, and shows the movements once all three are
 * known. Cardex holds the warehouse and the filters, takes mode and product from useCardexProduct,
 * and builds from them the single request that MovementList reads. Until then ListState fills the
 * place with what is still to be chosen, or with the failure to load the choices. The two sheets
 * keep no result of their own; they report back into this state.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyState } from '@/design/feedback/EmptyState';
import { toServerDate } from '@/design/format/dates';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { Screen } from '@/design/layout/Screen';
import { ListState } from '@/design/lists/ListState';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { useStockChoices } from '../stock/useStockChoices';
import { WarehouseChips } from '../stock/WarehouseChips';
import { CardexFilterSheet } from './CardexFilterSheet';
import { MovementList } from './MovementList';
import { ProductButton } from './ProductButton';
import { ProductPickerSheet } from './ProductPickerSheet';
import { NO_FILTERS, WHOLE_YEAR } from './rules';
import { useCardexProduct } from './useCardexProduct';

const TEXTS = {
  title: 'کاردکس انبار',
  subtitle: 'گردش کالا در انبار',
  mode: 'نوع کاردکس',
  choicesFailed: 'فهرست سال مالی یا انبار دریافت نشد.',
  // With 'انبار' and 'کالا' still open this reads 'برای دیدن کاردکس انبار، کالا را انتخاب کنید.'
  choose: (names: readonly string[]) => `برای دیدن کاردکس ${names.join('، ')} را انتخاب کنید.`,
  where: 'انبار و کالا را از بالای صفحه انتخاب کنید.',
} as const;

const SCREEN = 'screen-warehouse-cardex';
const MODES = [
  { value: 'aggregate', label: 'تجمیعی' },
  { value: 'supplier', label: 'به تفکیک تامین کننده' },
] as const;
const SKELETONS = [104, 104] as const;

/** What came and went of a product in a warehouse. */
export const CardexScreen = () => (
  <MenuScreen
    title={TEXTS.title}
    subtitle={TEXTS.subtitle}
    headerTestID="cardex-header"
    screenTestID={SCREEN}
  >
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <Cardex />
    </Screen>
  </MenuScreen>
);

function Cardex() {
  const { space } = useTheme();
  const choices = useStockChoices();
  const [warehouseId, setWarehouse] = useState<string | null>(null);
  const { mode, product, search, changeMode, openPicker, closePicker, pick } = useCardexProduct();
  const [filters, setFilters] = useState(NO_FILTERS);
  const [isFiltering, setFiltering] = useState(false);

  // The default year is used here and not copied into the filters. So it counts as soon as the
  // choices bring it, and a null in the filters keeps meaning that nobody picked a year.
  const fiscalYearId = filters.fiscalYearId ?? choices.defaultYearId;
  const { from, to } = filters.dates;
  // One end is enough: a start without an end narrows too. The year is left out, because clearing
  // the dates would not take it back.
  const isNarrowed = from !== null || to !== null;
  // Takes back the dates and keeps the chosen year. The filter sheet and the caption of the list
  // both use it.
  const clearDates = () => setFilters({ ...filters, dates: WHOLE_YEAR });
  // An entry is a name while its choice is open and false once it is made. With a default year and
  // nothing else chosen, the names of warehouse and product remain.
  const missing = [fiscalYearId === null && 'سال مالی', !warehouseId && 'انبار', !product && 'کالا'].filter(
    (name) => name !== false,
  );

  // The condition for the list is the exact opposite of what fills the missing names, so the idle
  // text has at least one name to show; keep the two in step. It also narrows the types, so the
  // request gets no null. An open end of the range is passed as undefined, which the optional
  // dates of the request stand for.
  return (
    <>
      <WarehouseChips
        testID="cardex-warehouse"
        warehouses={choices.warehouses}
        value={warehouseId}
        onChange={setWarehouse}
      />
      <ProductButton product={product} onPress={openPicker} />
      <View style={[styles.row, { gap: space[2] }]}>
        <FilterButton
          testID="btn-cardex-filter"
          count={isNarrowed ? 1 : 0}
          onPress={() => setFiltering(true)}
        />
        <View style={styles.fill}>
          <ChipGroup
            testID="cardex-mode"
            accessibilityLabel={TEXTS.mode}
            options={MODES}
            value={mode}
            onChange={(chosen) => void changeMode(chosen)}
          />
        </View>
      </View>

      {fiscalYearId !== null && warehouseId && product ? (
        <MovementList
          request={{
            mode,
            fiscalYearId,
            warehouseId,
            productId: product.value,
            fromDate: from ? toServerDate(from) : undefined,
            toDate: to ? toServerDate(to) : undefined,
          }}
          title={[
            product.label,
            choices.warehouses?.find((warehouse) => warehouse.warehouseId === warehouseId)?.warehouseName,
          ]
            .filter(Boolean)
            .join(' · ')}
          onClearDates={isNarrowed ? clearDates : undefined}
        />
      ) : (
        <ListState
          testID="cardex-choices-error"
          query={choices.query}
          failed={TEXTS.choicesFailed}
          skeletons={SKELETONS}
          empty={<EmptyState testID="cardex-idle" title={TEXTS.choose(missing)} description={TEXTS.where} />}
        />
      )}

      <SheetHolder sheet={isFiltering}>
        {() => (
          <CardexFilterSheet
            value={filters}
            onApply={(applied) => {
              // The draft replaces year and dates together.
              setFilters(applied);
              setFiltering(false);
            }}
            onClear={() => {
              // Starts from the applied filters, not from the draft: a year picked in the sheet
              // but not applied is dropped, and the year applied before stays.
              clearDates();
              setFiltering(false);
            }}
            onClose={() => setFiltering(false)}
          />
        )}
      </SheetHolder>
      <SheetHolder sheet={search}>
        {(initialSearch) => (
          <ProductPickerSheet
            mode={mode}
            initialSearch={initialSearch}
            selected={product?.value}
            onSelect={pick}
            onClose={closePicker}
          />
        )}
      </SheetHolder>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
});
