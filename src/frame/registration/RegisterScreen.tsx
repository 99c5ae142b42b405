/*
 * Takes a registration request from a visitor in three steps: the choice of a role, a form, and a
 * confirmation. The role comes from the route, while the sent state is held in RegisterScreen, and
 * the two decide which step is drawn. The form's text lives in a kept value outside the component.
 * It survives a step back and is emptied after a successful send or a cancel. The fields, their
 * order and their checks come from the rules module by kind of person, so the form is drawn from a
 * list, and three of its fields are selects filled by the server.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useKeptValue } from '@/core/keptValue';
import { useObservable } from '@/core/observable';
import { useRouteParams } from '@/core/routeParams';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showMistake } from '@/design/inputs/FieldError';
import { firstMistake } from '@/design/inputs/mistakes';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { TextField, type TextFieldProps } from '@/design/inputs/TextField';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { TypingScroll } from '@/design/layout/TypingScroll';
import { MdiIcon } from '@/design/MdiIcon';
import { SelectField } from '@/design/pickers/SelectField';
import { useTheme } from '@/design/theme';
import { backOr } from '../navigation/menuRoutes';
import { AuthLayout } from '../signIn/AuthLayout';
import { BrandLogo } from '../signIn/BrandLogo';
import {
  registrationKeys,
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

/**
 * The satisfies clause checks the values against PersonKind while keeping their literal types.
 */
const KINDS = [
  { value: 'individual', label: 'حقیقی' },
  { value: 'legal', label: 'حقوقی' },
] as const satisfies readonly { value: PersonKind; label: string }[];

const NUMBER_PAD = { keyboardType: 'number-pad' } as const;

/**
 * FormInput spreads these last onto the text field, so a property given here overrides the one set
 * there. A field without an entry uses the defaults.
 */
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

/**
 * The role is free text from the address. Object.hasOwn accepts only the listed roles; an
 * inherited name such as 'toString' would pass a test with the in operator.
 */
const isRole = (text: string | undefined): text is RegistrationRole =>
  text !== undefined && Object.hasOwn(ROLE_LABELS, text);

/** The choice of a role opens the same address with it: so the way back from the form leads to the choice. */
export function RegisterScreen() {
  const router = useRouter();
  const { role } = useRouteParams<{ role: string }>();
  // Kept here and not in the form, because the form is unmounted once the request is sent.
  const [isSent, setIsSent] = useState(false);

  // This comes before the test of the role: the role is still in the address after sending, so the
  // other order would show the form again.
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
  // A missing or unknown role leads to the choice instead of an error.
  if (!isRole(role)) return <RoleStep />;
  return <RequestForm role={role} onSent={() => setIsSent(true)} />;
}

function RoleStep() {
  const router = useRouter();
  // For 'seller' this opens /register with role=seller, which RegisterScreen then reads and
  // answers with the form.
  const choose = (role: RegistrationRole) => router.push({ pathname: '/register', params: { role } });
  return (
    <AuthLayout testID="screen-register" title={TEXTS.title} subtitle={TEXTS.chooseRole}>
      <AppButton
        testID="btn-register-seller"
        title={TEXTS.seller}
        variant="secondary"
        icon={(color) => <MdiIcon name="storefront-outline" size={20} color={color} />}
        onPress={() => choose('seller')}
      />
      <AppButton
        testID="btn-register-buyer"
        title={TEXTS.buyer}
        variant="secondary"
        icon={(color) => <MdiIcon name="cart-outline" size={20} color={color} />}
        onPress={() => choose('buyer')}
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

type RequestFormProps = { role: RegistrationRole; onSent: () => void };

/**
 * Serves both as the starting value and as the value that clears the form, so changes must build
 * new objects and never write into this one.
 */
const EMPTY = { kind: 'individual' as PersonKind, form: EMPTY_REGISTRATION };

function RequestForm({ role, onSent }: RequestFormProps) {
  const send = useSendRegistration();
  const { space } = useTheme();
  // It stays for whoever goes back to the choice of a role.
  const typed = useKeptValue(registrationKeys.typed, EMPTY);
  const { kind, form } = useObservable(typed);
  // Mistakes are worked out on every render but shown only after the first attempt to send, so
  // nobody sees errors in a form not yet filled in.
  const [submitted, setSubmitted] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const problems = validateRegistration(kind, form);

  // The typed values are carried over, so the fields that both kinds share keep their text. The
  // error display starts afresh, because the new kind has its own list of fields and rules.
  const changeKind = (next: PersonKind) => {
    typed.set({ kind: next, form });
    setSubmitted(false);
    setError(null);
  };

  function change(field: RegistrationField, value: string) {
    // Read from the store and not from the last render, so two changes in quick succession do not
    // undo each other.
    const previous = typed.get().form;
    // The cities are those of the province.
    const cities = field === 'provinceId' && value !== previous.provinceId && { cityId: '' };
    // The changed field is spread last. Going from province '1' to '2' also empties cityId, while
    // choosing '1' again leaves the city alone: cities is then false, and spreading false adds
    // nothing.
    typed.set({ kind, form: { ...previous, ...cities, [field]: value } });
  }

  const submit = async () => {
    // Set before the check, so that the mistakes appear beside their fields even when nothing is
    // sent.
    setSubmitted(true);
    setError(null);
    // With a mistake present the request is not made, and what was typed stays as it is.
    if (firstMistake(problems)) return showMistake();
    try {
      await send.mutateAsync(registrationBody(role, kind, form));
      // Reached only when the server accepted the request. After a failure the text stays, so the
      // user can send it again without retyping.
      typed.set(EMPTY);
      onSent();
    } catch (failure) {
      setError(shownText(failure, TEXTS.failed));
    }
  };

  function cancel() {
    // The kept value outlives this component, so leaving without clearing it would bring the
    // cancelled text back on the next visit.
    typed.set(EMPTY);
    backOr('/register');
  }

  // The screen's own scrolling is turned off because TypingScroll does the scrolling inside it.
  return (
    <Screen testID="screen-register-form" scroll={false}>
      <TypingScroll showsVerticalScrollIndicator={false}>
        <View style={{ gap: space[3], paddingBottom: space[4] }}>
          <View style={[styles.logo, { paddingVertical: space[4] }]}>
            <BrandLogo height={56} />
          </View>
          <Card>
            <AppText variant="heading3" accessibilityRole="header">
              {`${TEXTS.title} ${ROLE_LABELS[role]}`}
            </AppText>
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
            <AppButton testID="btn-register-role" title={TEXTS.cancel} variant="secondary" onPress={cancel} />
          </Card>
        </View>
      </TypingScroll>
    </Screen>
  );
}

type FormInputProps = {
  kind: PersonKind;
  field: RegistrationField;
  form: RegistrationForm;
  /**
   * Stays undefined until the first attempt to send, even for a field that is already wrong.
   */
  error?: string;
  onChange: (value: string) => void;
};

/**
 * The form is a flat record of strings, so each input needs just its own field and reports a plain
 * string back. The whole form is passed along because the city depends on the province.
 */
function FormInput(props: FormInputProps) {
  const { kind, field, form, error, onChange } = props;
  // The list fields branch off to components of their own; every other field falls through to a
  // text field.
  switch (field) {
    case 'marketId':
      return <MarketSelect {...props} />;
    case 'provinceId':
      return <ProvinceSelect {...props} />;
    case 'cityId':
      return <CitySelect {...props} />;
  }
  // The rule depends on the kind as well as the field, so the same field may carry another label
  // or limit for a legal person.
  const { label, required, numeric, maxLength } = registrationRule(kind, field);
  return (
    <TextField
      testID={`input-register-${field}`}
      label={label}
      required={Boolean(required)}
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

/**
 * Each select is a separate component so that its hook runs only where that list is needed.
 * Calling the hooks inside the switch would break React's rule that hooks run in the same order on
 * each render.
 */
const MarketSelect = (props: FormInputProps) => <ListSelect {...props} list={useRegistrationMarkets()} />;

const ProvinceSelect = (props: FormInputProps) => <ListSelect {...props} list={useRegistrationProvinces()} />;

function CitySelect(props: FormInputProps) {
  // An empty string means that no province is chosen. The city select is then disabled and its
  // placeholder asks for the province first.
  const { provinceId } = props.form;
  return <ListSelect {...props} list={useRegistrationCities(provinceId)} isWaiting={provinceId === ''} />;
}

type ListSelectProps = FormInputProps & {
  /**
   * Typed by the markets hook, so the provinces and cities hooks have to return a compatible
   * result.
   */
  list: ReturnType<typeof useRegistrationMarkets>;
  /** Another choice comes first. */
  isWaiting?: boolean;
};

/**
 * Turns a server list into a select. While it waits for another choice, a pending list is not
 * shown as loading, and until data arrives the options are an empty array. A cleared selection is
 * stored as an empty string, since the form holds strings only. A failed list offers a retry
 * through its own refetch.
 */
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

const styles = StyleSheet.create({ logo: { alignItems: 'center' } });
