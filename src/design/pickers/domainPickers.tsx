/*
 * Wraps one searchable choice list into ready pickers, each with its own texts and default test
 * id. The multiple pickers pass arrays of values through as they are, while the single ones
 * translate between one nullable value and the array that the list works with. None of them holds
 * state: the selection comes from the owner and goes back through `onChange`.
 */
import { type ChoiceOption, SearchableChoiceList } from './SearchableChoiceList';

/**
 * Spread into the list as props, so the keys must match its prop names; `testID` is only the
 * default.
 */
const BRAND = {
  testID: 'picker-brand',
  searchPlaceholder: 'جستجوی برند',
  listTitle: 'برندها',
  emptyText: 'برندی در این گزارش نیست.',
} as const;
const SUPPLIER = {
  testID: 'picker-supplier',
  searchPlaceholder: 'جستجوی تامین‌کننده',
  listTitle: 'تامین‌کنندگان',
  emptyText: 'تامین‌کننده‌ای در این گزارش نیست.',
} as const;
const SALES_GROUP = {
  testID: 'picker-sales-group',
  searchPlaceholder: 'جستجوی گروه فروش',
  listTitle: 'گروه‌های فروش',
  emptyText: 'گروه فروشی تعریف نشده است.',
} as const;
const PROVINCE = {
  testID: 'picker-province',
  searchPlaceholder: 'جستجوی استان',
  listTitle: 'استان‌ها',
  emptyText: 'استانی برای انتخاب نیست.',
} as const;
const CITY = {
  testID: 'picker-city',
  searchPlaceholder: 'جستجوی شهر',
  listTitle: 'شهرها',
  emptyText: 'شهری برای انتخاب نیست.',
} as const;

type PickerTexts = { testID: string; searchPlaceholder: string; listTitle: string; emptyText: string };

/**
 * `Option` is a plain name for some pickers and an id with a title for others; `selected` is
 * strings in both cases.
 */
type MultiPickerProps<Option> = {
  options: readonly Option[];
  selected: readonly string[];
  onChange: (selected: string[]) => void;
  testID?: string;
};

type SinglePickerProps = {
  options: readonly ChoiceOption[];
  value: string | null | undefined;
  onChange: (value: string | null) => void;
  testID?: string;
};

/**
 * The name serves as both value and label, so `onChange` reports names.
 */
export function BrandPicker(props: MultiPickerProps<string>) {
  return <NamesPicker {...props} texts={BRAND} />;
}

export function SupplierPicker(props: MultiPickerProps<string>) {
  return <NamesPicker {...props} texts={SUPPLIER} />;
}

/**
 * Unlike the pickers of plain names, it reports ids: the title is only shown, and two groups may
 * share one.
 */
export function SalesGroupPicker({
  options,
  selected,
  onChange,
  testID = SALES_GROUP.testID,
}: MultiPickerProps<{ id: string; title: string }>) {
  return (
    <SearchableChoiceList
      {...SALES_GROUP}
      mode="multi"
      options={options.map(({ id, title }) => ({ value: id, label: title }))}
      selected={selected}
      onChange={onChange}
      testID={testID}
    />
  );
}

export function ProvincePicker(props: SinglePickerProps) {
  return <SinglePicker {...props} texts={PROVINCE} />;
}

export function CityPicker(props: SinglePickerProps) {
  return <SinglePicker {...props} texts={CITY} />;
}

/**
 * `testID` is passed after the spread of `texts`; placed before it, the default would overwrite
 * the caller's id.
 */
function NamesPicker({
  texts,
  options,
  selected,
  onChange,
  testID = texts.testID,
}: MultiPickerProps<string> & { texts: PickerTexts }) {
  return (
    <SearchableChoiceList
      {...texts}
      mode="multi"
      options={options.map((name) => ({ value: name, label: name }))}
      selected={selected}
      onChange={onChange}
      testID={testID}
    />
  );
}

/**
 * Null, undefined and an empty string become an empty selection. On the way back the first item
 * counts: ['پ'] gives 'پ', and [] gives null rather than undefined.
 */
function SinglePicker({
  texts,
  options,
  value,
  onChange,
  testID = texts.testID,
}: SinglePickerProps & { texts: PickerTexts }) {
  return (
    <SearchableChoiceList
      {...texts}
      mode="single"
      options={options}
      selected={value ? [value] : []}
      onChange={(selected) => onChange(selected[0] ?? null)}
      testID={testID}
    />
  );
}
