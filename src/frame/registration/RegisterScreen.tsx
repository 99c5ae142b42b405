import { useRouter } from 'expo-router';
import { useState } from 'react';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { TextField, type TextFieldProps } from '@/design/inputs/TextField';
import { MdiIcon } from '@/design/MdiIcon';
import { SelectField } from '@/design/pickers/SelectField';
import { AuthLayout } from '../signIn/AuthLayout';
import {
  useRegistrationCities,
  useRegistrationMarkets,
  useRegistrationProvinces,
  useSendRegistration,
} from './api';
import {
  cleanInput,
  EMPTY_REGISTRATION,
  type PersonKind,
  REGISTRATION_FIELDS,
  type RegistrationField,
  type RegistrationForm,
  type RegistrationRole,
  ROLE_LABELS,
  registrationBody,
  registrationRule,
  validateRegistration,
} from './rules';

const TEXTS = {
  title: 'درخواست ثبت‌نام',
  chooseRole: 'تجوریکس منتظر شماست! نقش خود را انتخاب کنید.',
  seller: 'فروشنده هستم',
  buyer: 'خریدار هستم',
  toLogin: 'بازگشت به صفحه ورود',
  kind: 'نوع شخص',
  provinceFirst: 'ابتدا استان را انتخاب کنید',
  submit: 'ارسال درخواست',
  cancel: 'انصراف',
  failed: 'مشکلی پیش آمد ! لطفا مجددا تلاش کنید',
  sent: 'درخواست ثبت‌نام شما با موفقیت ارسال شد.',
  next: 'کارشناسان تجوریکس درخواست را بررسی می‌کنند و برای ادامهٔ کار با شما تماس می‌گیرند.',
} as const;

const KINDS = [
  { value: 'individual', label: 'حقیقی' },
  { value: 'legal', label: 'حقوقی' },
] as const satisfies readonly { value: PersonKind; label: string }[];

const NUMBER_PAD = { keyboardType: 'number-pad' } as const;

const INPUTS: Partial<Record<RegistrationField, TextFieldProps>> = {
  nationalCode: NUMBER_PAD,
  nationalId: NUMBER_PAD,
  economicCode: NUMBER_PAD,
  registeredNumber: NUMBER_PAD,
  mobileNumber: { keyboardType: 'phone-pad', autoComplete: 'tel' },
  tel: { keyboardType: 'phone-pad' },
  postalCode: { ...NUMBER_PAD, autoComplete: 'postal-code' },
  address: { multiline: true, numberOfLines: 3 },
};

export function RegisterScreen() {
  const router = useRouter();
  const [role, setRole] = useState<RegistrationRole | null>(null);
  const [isSent, setIsSent] = useState(false);

  if (isSent) {
    return (
      <AuthLayout testID="screen-register-sent" title={TEXTS.title}>
        <InlineMessage testID="register-success" tone="success" text={TEXTS.sent} />
        <AppText variant="label" tone="secondary">
          {TEXTS.next}
        </AppText>
        <AppButton
          testID="btn-register-done"
          title={TEXTS.toLogin}
          onPress={() => router.dismissTo('/login')}
        />
      </AuthLayout>
    );
  }
  if (!role) return <RoleStep onChoose={setRole} />;
  return <RequestForm role={role} onCancel={() => setRole(null)} onSent={() => setIsSent(true)} />;
}

function RoleStep({ onChoose }: { onChoose: (role: RegistrationRole) => void }) {
  const router = useRouter();
  return (
    <AuthLayout testID="screen-register" title={TEXTS.title} subtitle={TEXTS.chooseRole}>
      <AppButton
        testID="btn-register-seller"
        title={TEXTS.seller}
        variant="secondary"
        icon={(color) => <MdiIcon name="storefront-outline" size={20} color={color} />}
        onPress={() => onChoose('seller')}
      />
      <AppButton
        testID="btn-register-buyer"
        title={TEXTS.buyer}
        variant="secondary"
        icon={(color) => <MdiIcon name="cart-outline" size={20} color={color} />}
        onPress={() => onChoose('buyer')}
      />
      <AppButton
        testID="btn-register-back"
        title={TEXTS.toLogin}
        variant="secondary"
        onPress={() => (router.canGoBack() ? router.back() : router.dismissTo('/login'))}
      />
    </AuthLayout>
  );
}

type RequestFormProps = { role: RegistrationRole; onCancel: () => void; onSent: () => void };

function RequestForm({ role, onCancel, onSent }: RequestFormProps) {
  const send = useSendRegistration();
  const [kind, setKind] = useState<PersonKind>('individual');
  const [form, setForm] = useState(EMPTY_REGISTRATION);
  const [submitted, setSubmitted] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const problems = validateRegistration(kind, form);

  const changeKind = (next: PersonKind) => {
    setKind(next);
    setSubmitted(false);
    setError(null);
  };

  const change = (field: RegistrationField, value: string) =>
    setForm((previous) => ({
      ...previous,
      // The cities are those of the province.
      ...(field === 'provinceId' && value !== previous.provinceId && { cityId: '' }),
      [field]: value,
    }));

  const submit = async () => {
    setSubmitted(true);
    setError(null);
    if (Object.keys(problems).length) return;
    try {
      await send.mutateAsync(registrationBody(role, kind, form));
      onSent();
    } catch (failure) {
      setError(shownText(failure, TEXTS.failed));
    }
  };

  return (
    <AuthLayout testID="screen-register-form" title={`${TEXTS.title} ${ROLE_LABELS[role]}`}>
      <SegmentedControl
        testID="register-kind"
        accessibilityLabel={TEXTS.kind}
        options={KINDS}
        value={kind}
        onChange={changeKind}
      />
      {REGISTRATION_FIELDS[kind].map((field) => (
        <FormInput
          key={field}
          kind={kind}
          field={field}
          form={form}
          error={submitted ? problems[field] : undefined}
          onChange={(value) => change(field, value)}
        />
      ))}
      {error && <InlineMessage testID="register-error" tone="danger" text={error} />}
      <AppButton
        testID="btn-register-submit"
        title={TEXTS.submit}
        loading={send.isPending}
        onPress={submit}
      />
      <AppButton testID="btn-register-role" title={TEXTS.cancel} variant="secondary" onPress={onCancel} />
    </AuthLayout>
  );
}

type FormInputProps = {
  kind: PersonKind;
  field: RegistrationField;
  form: RegistrationForm;
  error?: string;
  onChange: (value: string) => void;
};

function FormInput(props: FormInputProps) {
  const { kind, field, form, error, onChange } = props;
  switch (field) {
    case 'marketId':
      return <MarketSelect {...props} />;
    case 'provinceId':
      return <ProvinceSelect {...props} />;
    case 'cityId':
      return <CitySelect {...props} />;
  }
  const { label, required, numeric, maxLength } = registrationRule(kind, field);
  return (
    <TextField
      testID={`input-register-${field}`}
      label={required ? `${label} *` : label}
      accessibilityLabel={label}
      placeholder={`${label} را وارد کنید`}
      value={form[field]}
      onChangeText={(text) => onChange(cleanInput(kind, field, text))}
      // A number is cut once it is cleaned: pasted ones come with blanks, hyphens or a country code.
      maxLength={numeric ? undefined : maxLength}
      ltr={numeric}
      error={error}
      {...INPUTS[field]}
    />
  );
}

const MarketSelect = (props: FormInputProps) => <ListSelect {...props} list={useRegistrationMarkets()} />;

const ProvinceSelect = (props: FormInputProps) => <ListSelect {...props} list={useRegistrationProvinces()} />;

function CitySelect(props: FormInputProps) {
  const { provinceId } = props.form;
  return <ListSelect {...props} list={useRegistrationCities(provinceId)} isWaiting={provinceId === ''} />;
}

type ListSelectProps = FormInputProps & {
  list: ReturnType<typeof useRegistrationMarkets>;
  /** Another choice comes first. */
  isWaiting?: boolean;
};

function ListSelect({ kind, field, form, error, onChange, list, isWaiting = false }: ListSelectProps) {
  const { label, required } = registrationRule(kind, field);
  return (
    <SelectField
      testID={`select-register-${field}`}
      label={label}
      required={Boolean(required)}
      placeholder={isWaiting ? TEXTS.provinceFirst : `${label} را انتخاب کنید`}
      value={form[field]}
      options={list.data ?? []}
      onChange={(value) => onChange(value ?? '')}
      loading={!isWaiting && list.isPending}
      failed={list.isError}
      onRetry={list.refetch}
      disabled={isWaiting}
      error={error}
    />
  );
}
