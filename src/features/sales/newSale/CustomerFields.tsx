/*
 * Draws the text fields of a customer that the caller names, in the order of `names`. Label,
 * length and direction come from one table, while values and errors come from the form. Each
 * keystroke is tidied before it goes back to the form, so the form holds the tidied text rather
 * than the raw one.
 */
import { digitsUpTo } from '@/design/format/money';
import { TextField } from '@/design/inputs/TextField';
import { mobileInput } from '@/frame/signIn/rules';
import type { NewCustomerValues } from './records';
import type { SaleFormProps } from './saleForm';

/**
 * The three left out are ids, which are picked from lists and not typed.
 */
type TextFieldName = Exclude<keyof NewCustomerValues, 'provinceId' | 'cityId' | 'shopGradeId'>;
type Field = { label: string; required?: true; digits?: number; ltr?: true };

const MOBILE: TextFieldName = 'mobileNumber';

/** `digits` is the longest number that a field takes. */
const FIELDS: Readonly<Record<TextFieldName, Field>> = {
  walkInName: { label: 'نام و نام خانوادگی', required: true },
  mobileNumber: { label: 'شماره موبایل', required: true, digits: 11 },
  address: { label: 'آدرس' },
  nationalCode: { label: 'کد ملی', required: true, digits: 10 },
  firstName: { label: 'نام', required: true },
  lastName: { label: 'نام خانوادگی' },
  nationalId: { label: 'شناسه ملی', required: true, digits: 11 },
  managerFirstName: { label: 'نام مدیرعامل' },
  managerLastName: { label: 'نام خانوادگی مدیرعامل' },
  tellNumber: { label: 'شماره تلفن ثابت', digits: 11 },
  registeredNumber: { label: 'شماره ثبت', ltr: true },
  economicCode: { label: 'کد اقتصادی', ltr: true },
  shopName: { label: 'نام شرکت', required: true },
  postalCode: { label: 'کد پستی', digits: 10 },
};

type CustomerFieldsProps = SaleFormProps & { names: readonly TextFieldName[] };

export function CustomerFields({ form, busy, names }: CustomerFieldsProps) {
  return names.map((name) => {
    const { label, digits, ltr } = FIELDS[name];
    // The address is marked as required only while a new customer is being entered; a walk-in sale
    // shows the same field without the mark.
    const required = FIELDS[name].required || (name === 'address' && form.buyerMode === 'new');
    // The mobile number is handled first, though it has `digits` too, because its rule does more
    // than cut: "+98 912 000 0001" becomes "09120000001". Other fields with `digits` go through
    // `digitsUpTo`, and the rest keep their text as typed.
    const kept = (text: string) => {
      if (name === MOBILE) return mobileInput(text);
      return digits ? digitsUpTo(digits, text) : text;
    };
    return (
      <TextField
        key={name}
        testID={`input-new-sale-${name}`}
        label={label}
        required={required}
        error={form.errors[name]}
        editable={!busy}
        ltr={ltr || !!digits}
        keyboardType={digits ? 'number-pad' : undefined}
        {...(name === 'address' && { multiline: true, numberOfLines: 3 })}
        value={form.values[name]}
        onChangeText={(text) => form.type({ [name]: kept(text) })}
      />
    );
  });
}
