/*
 * Adds a buyer or edits an existing one, depending on whether a row is given. The form state lives
 * here, PartnerFields draws it from the field table of the buyer's kind, and useFormSave gets the
 * form with its errors and runs the save. An edit sends the row with the changes since opening, an
 * addition the whole form. Provinces, cities and grades are looked up here, both to choose from
 * and to go along with the write.
 */
import { useState } from 'react';
import { useShopGrades } from '@/core/lookups/grades';
import { useCities, useProvinces } from '@/core/lookups/places';
import { useEdit } from '@/core/writes/useEdit';
import { AppText } from '@/design/AppText';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FormSheet, useFormSave } from '@/design/sheets/FormSheet';
import { ListChoice, PartnerFields } from '../PartnerFields';
import { buyerFieldsOf } from './fields';
import { useAddBuyer, useUpdateBuyer } from './queries';
import type { BuyerForm, BuyerKind, BuyerRow } from './records';
import { BUYER_TAB_TYPE, buyerFormErrors, buyerFormOf, buyerValuesOf, emptyBuyerForm } from './rules';

const TEXTS = {
  edit: 'ویرایش مشتری',
  add: { private: 'مشتری حقیقی تازه', legal: 'مشتری حقوقی تازه' },
  provinceFirst: 'ابتدا استان را انتخاب کنید.',
  grade: 'گروه مشتری',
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

type BuyerFormSheetProps = {
  kind: BuyerKind;
  /** Without a row the customer is a new one. */
  row?: BuyerRow;
  onClose: () => void;
};

export function BuyerFormSheet({ kind, row, onClose }: BuyerFormSheetProps) {
  // Fixed when the sheet opens. A row that is refreshed meanwhile does not move this starting
  // point, so the changes below are still measured against what the user first saw.
  const [seen] = useState(() => (row ? buyerFormOf(row) : emptyBuyerForm()));
  const [form, setForm] = useState(seen);
  const changes = useEdit(buyerValuesOf(seen), buyerValuesOf(form));
  const add = useAddBuyer();
  const update = useUpdateBuyer();
  const provinces = useProvinces();
  const cities = useCities(form.provinceId);
  const grades = useShopGrades();
  // Covers both mutations, though one sheet uses just one of them.
  const busy = add.isPending || update.isPending;
  // Ignores edits during a save, which also stops the choice lists and check rows that isLocked
  // doesn't reach. Merging into the last state lets several changes in a row add up.
  const change = (part: Partial<BuyerForm>) => !busy && setForm((last) => ({ ...last, ...part }));

  // The kind decides the rules of the check and is sent with a new buyer; an edit sends no
  // separate type.
  const legalType = BUYER_TAB_TYPE[kind];
  const saving = useFormSave(form, buyerFormErrors(form, legalType));

  const save = () => {
    // Lists that have not loaded are passed as empty ones.
    const choices = {
      provinces: provinces.data ?? [],
      cities: cities.data ?? [],
      grades: grades.data ?? [],
    };
    return saving.save({
      write: () =>
        row
          ? update.mutateAsync({ ...row, choices, ...changes })
          : add.mutateAsync({ form, legalType, choices }),
      failed: TEXTS.failed,
      onSaved: onClose,
    });
  };

  // Fixed fields are locked only while editing, so they can still be filled in for a new buyer. A
  // new province empties the city in the same change, so no city of the old province stays behind.
  // Without grades the choice is false, and PartnerFields leaves the section out.
  return (
    <FormSheet
      name="buyer"
      title={row ? TEXTS.edit : TEXTS.add[kind]}
      saving={saving}
      busy={busy}
      onSave={save}
      onClose={onClose}
    >
      <PartnerFields
        fields={buyerFieldsOf(kind)}
        form={form}
        change={change}
        errors={saving.errors}
        isLocked={({ isFixed }) => busy || (!!row && !!isFixed)}
        choices={{
          provinceId: (
            <ListChoice
              {...PROVINCE}
              query={provinces}
              value={form.provinceId}
              onChange={(provinceId) => change({ provinceId, cityId: '' })}
            />
          ),
          cityId: form.provinceId ? (
            <ListChoice
              // The search belongs to the province.
              key={form.provinceId}
              {...CITY}
              query={cities}
              value={form.cityId}
              onChange={(cityId) => change({ cityId })}
            />
          ) : (
            <AppText tone="muted">{TEXTS.provinceFirst}</AppText>
          ),
          shopGradeId: !!grades.data?.length && (
            <ChipGroup
              testID="buyer-grade"
              accessibilityLabel={TEXTS.grade}
              options={grades.data}
              value={form.shopGradeId}
              onChange={(shopGradeId) => change({ shopGradeId })}
            />
          ),
        }}
      />
    </FormSheet>
  );
}
