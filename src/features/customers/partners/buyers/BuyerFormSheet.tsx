import { type ComponentProps, useState } from 'react';
import { useShopGrades } from '@/core/lookups/grades';
import { useCities, useProvinces } from '@/core/lookups/places';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { TextField } from '@/design/inputs/TextField';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import type { SelectOption } from '@/design/pickers/SelectField';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FormSection } from '@/design/sheets/FormSection';
import { FormSheet, useFormSave } from '@/design/sheets/FormSheet';
import { mobileInput } from '@/frame/signIn/rules';
import { useAddBuyer, useUpdateBuyer } from './queries';
import type { BuyerForm, BuyerKind, BuyerRow } from './records';
import { BUYER_TAB_TYPE, buyerFormOf, buyerFormProblem, buyerValuesOf, emptyBuyerForm } from './rules';

const TEXTS = {
  edit: 'ویرایش مشتری',
  add: { private: 'مشتری حقیقی تازه', legal: 'مشتری حقوقی تازه' },
  province: 'استان',
  city: 'شهر',
  provinceFirst: 'ابتدا استان را انتخاب کنید.',
  address: 'آدرس',
  grade: 'گروه مشتری',
  active: 'فعال',
  failed: 'ذخیرهٔ مشتری انجام نشد؛ دوباره تلاش کنید.',
} as const;

const PROVINCE = {
  testID: 'buyer-province',
  searchPlaceholder: 'جستجوی استان',
  listTitle: 'استان‌ها',
  emptyText: 'استانی پیدا نشد.',
} as const;
const CITY = {
  testID: 'buyer-city',
  searchPlaceholder: 'جستجوی شهر',
  listTitle: 'شهرها',
  emptyText: 'شهری پیدا نشد.',
} as const;

type FieldName = Exclude<keyof BuyerForm, 'isActive' | 'provinceId' | 'cityId' | 'shopGradeId' | 'address'>;
type Field = {
  name: FieldName;
  testID: string;
  label: string;
  keyboard?: 'number-pad' | 'phone-pad';
  /** The most characters that the field takes. */
  most?: number;
  /** Part of who the customer is: typed once, never changed. */
  isFixed?: true;
};

const codeField = (name: FieldName, testID: string, label: string, most?: number): Field => ({
  name,
  testID,
  label,
  most,
  keyboard: 'number-pad',
});

const FIELDS: Readonly<Record<BuyerKind | 'both', readonly Field[]>> = {
  private: [
    { name: 'firstName', testID: 'input-buyer-first', label: 'نام', isFixed: true },
    { name: 'lastName', testID: 'input-buyer-last', label: 'نام خانوادگی', isFixed: true },
    { ...codeField('nationalCode', 'input-buyer-national-code', 'کد ملی', 10), isFixed: true },
  ],
  legal: [
    { name: 'shopName', testID: 'input-buyer-shop', label: 'نام شرکت', isFixed: true },
    { ...codeField('nationalId', 'input-buyer-national-id', 'شناسه ملی', 11), isFixed: true },
    codeField('registeredNumber', 'input-buyer-registered', 'شماره ثبت', 10),
    codeField('economicCode', 'input-buyer-economic', 'کد اقتصادی', 15),
    { name: 'firstName', testID: 'input-buyer-first', label: 'نام مسئول', isFixed: true },
    { name: 'lastName', testID: 'input-buyer-last', label: 'نام خانوادگی مسئول', isFixed: true },
  ],
  both: [
    // Cut by `mobileInput`: a pasted number with its country code is longer.
    { name: 'mobileNumber', testID: 'input-buyer-mobile', label: 'شماره موبایل', keyboard: 'phone-pad' },
    { name: 'nickName', testID: 'input-buyer-nick', label: 'نام مستعار' },
    { name: 'tell', testID: 'input-buyer-tell', label: 'تلفن', keyboard: 'phone-pad' },
    codeField('postalCode', 'input-buyer-postal', 'کد پستی'),
  ],
};

type BuyerFormSheetProps = {
  kind: BuyerKind;
  /** Without a row the customer is a new one. */
  row?: BuyerRow;
  onClose: () => void;
};

export function BuyerFormSheet({ kind, row, onClose }: BuyerFormSheetProps) {
  const [seen] = useState(() => (row ? buyerFormOf(row) : emptyBuyerForm()));
  const [form, setForm] = useState(seen);
  const saving = useFormSave();
  const add = useAddBuyer();
  const update = useUpdateBuyer();
  const provinces = useProvinces();
  const cities = useCities(form.provinceId);
  const grades = useShopGrades();
  const busy = add.isPending || update.isPending;
  const change = (part: Partial<BuyerForm>) => setForm((last) => ({ ...last, ...part }));

  const save = () => {
    const legalType = BUYER_TAB_TYPE[kind];
    const choices = {
      provinces: provinces.data ?? [],
      cities: cities.data ?? [],
      grades: grades.data ?? [],
    };
    return saving.save({
      problem: buyerFormProblem(form, legalType),
      write: () =>
        row
          ? update.mutateAsync({ ...row, choices, seen: buyerValuesOf(seen), typed: buyerValuesOf(form) })
          : add.mutateAsync({ form, legalType, choices }),
      failed: TEXTS.failed,
      onSaved: onClose,
    });
  };

  return (
    <FormSheet
      name="buyer"
      title={row ? TEXTS.edit : TEXTS.add[kind]}
      saving={saving}
      busy={busy}
      onSave={save}
      onClose={onClose}
    >
      {[...FIELDS[kind], ...FIELDS.both].map(({ name, testID, label, keyboard, most, isFixed }) => (
        <TextField
          key={name}
          testID={testID}
          label={label}
          ltr={!!keyboard}
          keyboardType={keyboard}
          maxLength={most}
          editable={!busy && !(row && isFixed)}
          value={form[name]}
          onChangeText={(text) => change({ [name]: name === 'mobileNumber' ? mobileInput(text) : text })}
        />
      ))}
      <FormSection title={TEXTS.province}>
        <PlaceChoice
          {...PROVINCE}
          query={provinces}
          value={form.provinceId}
          onChange={(provinceId) => change({ provinceId, cityId: '' })}
        />
      </FormSection>
      <FormSection title={TEXTS.city}>
        {form.provinceId ? (
          <PlaceChoice
            // The search belongs to the province.
            key={form.provinceId}
            {...CITY}
            query={cities}
            value={form.cityId}
            onChange={(cityId) => change({ cityId })}
          />
        ) : (
          <AppText tone="muted">{TEXTS.provinceFirst}</AppText>
        )}
      </FormSection>
      <TextField
        testID="input-buyer-address"
        label={TEXTS.address}
        multiline
        numberOfLines={3}
        editable={!busy}
        value={form.address}
        onChangeText={(address) => change({ address })}
      />
      {!!grades.data?.length && (
        <FormSection title={TEXTS.grade}>
          <ChipGroup
            testID="buyer-grade"
            accessibilityLabel={TEXTS.grade}
            options={grades.data}
            value={form.shopGradeId}
            onChange={(shopGradeId) => change({ shopGradeId })}
          />
        </FormSection>
      )}
      <CheckRow
        testID="check-buyer-active"
        label={TEXTS.active}
        checked={form.isActive}
        onChange={(isActive) => change({ isActive })}
      />
    </FormSheet>
  );
}

type PlaceChoiceProps = Pick<
  ComponentProps<typeof SearchableChoiceList>,
  'testID' | 'searchPlaceholder' | 'listTitle' | 'emptyText'
> & {
  query: { data: SelectOption[] | undefined; isLoading: boolean };
  value: string;
  onChange: (value: string) => void;
};

function PlaceChoice({ query: { data, isLoading }, value, onChange, ...list }: PlaceChoiceProps) {
  if (isLoading) return <Skeleton height={44} />;
  return (
    <SearchableChoiceList
      {...list}
      mode="single"
      options={data ?? []}
      selected={value ? [value] : []}
      onChange={([chosen = '']) => onChange(chosen)}
    />
  );
}
