/*
 * Lets the user search the products of the current mode and hands back the chosen one. The bought
 * items come from the query, toProductOptions makes them the options of that mode, and
 * toPickerOption fits those to the picker. The option itself rides along, so a choice needs no
 * lookup by its value.
 */
import { useState } from 'react';
import { SearchPicker } from '@/design/pickers/SearchPicker';
import { useCardexProducts } from './queries';
import type { CardexMode, ProductOption } from './records';
import { toProductOptions } from './rules';

const TEXTS = {
  title: 'انتخاب کالا',
  search: 'کد، نام، برند یا تامین کننده',
  notFound: 'کالایی پیدا نشد',
} as const;

const toPickerOption = (option: ProductOption) => ({
  value: option.value,
  title: option.baseItemName || option.label,
  detail: [option.partNumber, option.sourceName, option.sellerName].filter(Boolean).join(' · '),
  searchText: [option.label, ...option.keywords].join(' '),
  option,
});

type ProductPickerSheetProps = {
  mode: CardexMode;
  initialSearch: string;
  selected: string | undefined;
  onSelect: (product: ProductOption) => void;
  onClose: () => void;
};

export function ProductPickerSheet({
  mode,
  initialSearch,
  selected,
  onSelect,
  onClose,
}: ProductPickerSheetProps) {
  // A starting text only, which the user may change; it is the part number when a product was not
  // found in the other mode.
  const [search, setSearch] = useState(initialSearch);
  const { data = [], isLoading, isError, refetch } = useCardexProducts();
  // A failed refetch is not shown as an error while earlier items can still be listed.
  return (
    <SearchPicker
      visible
      testID="cardex-product-sheet"
      title={TEXTS.title}
      placeholder={TEXTS.search}
      emptyTitle={TEXTS.notFound}
      options={toProductOptions(data, mode).map(toPickerOption)}
      query={search}
      onQueryChange={setSearch}
      selectedValue={selected}
      loading={isLoading}
      error={isError && !data.length}
      onRetry={() => void refetch()}
      onSelect={({ option }) => onSelect(option)}
      onClose={onClose}
    />
  );
}
