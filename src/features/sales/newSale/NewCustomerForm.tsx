/*
 * Collects the details of a customer who is not in the list yet, as a private person or as a
 * company. The customer kind picks which text fields appear, and the grade, province and city are
 * chosen from looked-up lists. Every change goes to the shared form through `form.type`, so
 * nothing is stored here.
 */
import { useShopGrades } from '@/core/lookups/grades';
import { useCities, useProvinces } from '@/core/lookups/places';
import { AppText } from '@/design/AppText';
import { SelectField } from '@/design/pickers/SelectField';
import { CustomerFields } from './CustomerFields';
import type { CustomerKind } from './records';
import type { SaleFormProps } from './saleForm';

const TEXTS = {
  title: 'مشتری جدید',
  grade: 'گروه مشتری',
  address: 'اطلاعات آدرس',
  province: 'استان',
  city: 'شهر',
  chooseCity: 'انتخاب شهر',
  provinceFirst: 'ابتدا استان را انتخاب کنید',
} as const;

/**
 * `person` stands above the grade and `contact` below it. Postal code and address are not listed,
 * as both kinds get them at the end.
 */
const FIELDS = {
  private: { person: ['nationalCode', 'firstName', 'lastName'], contact: ['tellNumber', 'mobileNumber'] },
  juridical: {
    person: ['nationalId', 'managerFirstName', 'managerLastName'],
    contact: ['tellNumber', 'mobileNumber', 'registeredNumber', 'economicCode', 'shopName'],
  },
} as const satisfies Record<CustomerKind, object>;

export function NewCustomerForm({ form, busy }: SaleFormProps) {
  const { customerKind, values, errors } = form;
  const { person, contact } = FIELDS[customerKind];
  // Province and city are marked as required for a private person, but not for a company.
  const isPrivate = customerKind === 'private';
  const grades = useShopGrades();
  const provinces = useProvinces();
  // The cities follow the province. Choosing a province therefore sets `cityId` to null in the
  // same call, or a city of the former province would stay in the form. Until there is a province,
  // the city field is disabled and its placeholder asks for one.
  const cities = useCities(values.provinceId);
  return (
    <>
      <AppText variant="heading5" accessibilityRole="header">
        {TEXTS.title}
      </AppText>
      <CustomerFields form={form} busy={busy} names={person} />
      <SelectField
        testID="select-new-sale-grade"
        label={TEXTS.grade}
        query={grades}
        value={values.shopGradeId}
        onChange={(shopGradeId) => form.type({ shopGradeId })}
        clearable
        disabled={busy}
      />
      <CustomerFields form={form} busy={busy} names={contact} />
      <AppText variant="heading5" accessibilityRole="header">
        {TEXTS.address}
      </AppText>
      <SelectField
        testID="select-new-sale-province"
        label={TEXTS.province}
        required={isPrivate}
        query={provinces}
        value={values.provinceId}
        onChange={(provinceId) => form.type({ provinceId, cityId: null })}
        error={errors.provinceId}
        disabled={busy}
      />
      <SelectField
        testID="select-new-sale-city"
        label={TEXTS.city}
        required={isPrivate}
        placeholder={values.provinceId ? TEXTS.chooseCity : TEXTS.provinceFirst}
        query={cities}
        value={values.cityId}
        onChange={(cityId) => form.type({ cityId })}
        error={errors.cityId}
        disabled={busy || !values.provinceId}
      />
      <CustomerFields form={form} busy={busy} names={['postalCode', 'address']} />
    </>
  );
}
