/*
 * Draws the form for how a requisition travels, while `useTransportForm` holds its values, errors
 * and rules. Each field reports its change to that form and shows what comes back. The buttons
 * hand their callback to the form's `submit` instead of calling it themselves. `busy` comes from
 * the owner, who does the saving, and locks fields and buttons together.
 */
import { View } from 'react-native';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { MdiIcon } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import { DESCRIPTION_MAX, type TransportValues } from '../requisitions/documents';
import { FreightFields } from './FreightFields';
import {
  type SendTransport,
  type TransportForm,
  type TransportRules,
  useTransportForm,
} from './useTransportForm';

const TEXTS = {
  carrier: 'نام باربری',
  bill: 'شماره بارنامه',
  cost: 'مبلغ کرایه (ریال)',
  description: 'توضیحات',
  // A count of 12 gives '۱۲ نویسه مانده'.
  left: (count: number) => `${toPersianDigits(count)} نویسه مانده`,
  saveAndPrint: 'ثبت و چاپ بارنامه',
  cancel: 'انصراف',
} as const;

/**
 * Takes the form's rules as props of its own. The component names the props it uses and passes on
 * the rest as `rules`, so a prop added here but not named there ends up in the form.
 */
type TransportSheetProps = TransportRules & {
  title: string;
  subtitle?: string;
  warning?: string;
  message?: string;
  initial: TransportValues;
  confirmLabel: string;
  busy?: boolean;
  /** The sheet stays open, with all that was typed, until the owner closes it. */
  onSubmit: SendTransport;
  /**
   * Its presence alone changes the footer: saving gets a line of its own, with saving and printing
   * beside cancel below it.
   */
  onSubmitAndPrint?: SendTransport;
  onClose: () => void;
  testID: string;
};

/** How a requisition travels. Mounted while it is open. */
export function TransportSheet({
  title,
  subtitle,
  warning,
  message,
  initial,
  confirmLabel,
  busy = false,
  onSubmit,
  onSubmitAndPrint,
  onClose,
  testID,
  ...rules
}: TransportSheetProps) {
  const { space } = useTheme();
  // Takes `initial` from the owner, who should mount the sheet only once those values are known.
  const form = useTransportForm(initial, rules);
  // Counted below for the characters left. A stored text may be longer than the field allows, so
  // the count stops at 0: five too many would otherwise show as -5.
  const { description } = form.values;
  // The same button for both footers, so its test id and its busy state don't depend on which one
  // is shown.
  const submit = {
    testID: `${testID}-submit`,
    title: confirmLabel,
    loading: busy,
    onPress: () => form.submit(onSubmit),
  };
  // Disabled while busy, so the sheet isn't cancelled in the middle of a save.
  const cancel = { testID: `${testID}-cancel`, title: TEXTS.cancel, disabled: busy, onPress: onClose };

  return (
    <BottomSheet
      visible
      testID={testID}
      title={title}
      busy={busy}
      onClose={onClose}
      footer={
        onSubmitAndPrint ? (
          <View style={{ gap: space[2] }}>
            <AppButton {...submit} />
            <SheetActions
              primary={{
                testID: `${testID}-submit-print`,
                variant: 'secondary',
                title: TEXTS.saveAndPrint,
                disabled: busy,
                // Takes the same way through the form as the plain save, and differs only in the
                // callback.
                onPress: () => form.submit(onSubmitAndPrint),
              }}
              secondary={cancel}
            />
          </View>
        ) : (
          <SheetActions primary={submit} secondary={cancel} />
        )
      }
    >
      {!!subtitle && (
        <AppText variant="label" tone="secondary">
          {subtitle}
        </AppText>
      )}
      {!!warning && <InlineMessage tone="danger" text={warning} />}
      {!!message && <AppText>{message}</AppText>}
      {rules.showShipping && <ShippingFields form={form} busy={busy} testID={testID} />}
      <View style={{ gap: space[1] }}>
        <TextField
          testID={`${testID}-description`}
          label={TEXTS.description}
          multiline
          editable={!busy}
          value={description}
          maxLength={DESCRIPTION_MAX}
          onChangeText={(text) => form.change({ description: text })}
        />
        <AppText variant="caption" tone="muted">
          {TEXTS.left(Math.max(0, DESCRIPTION_MAX - description.length))}
        </AppText>
      </View>
    </BottomSheet>
  );
}

type ShippingFieldsProps = { form: TransportForm; busy: boolean; testID: string };

/** Who carries the goods, with which bill and at what cost. */
function ShippingFields({ form, busy, testID }: ShippingFieldsProps) {
  const { color } = useTheme();
  // The bill number is shown in Persian digits but kept in Latin ones: typing ۱۲۳ stores '123',
  // which is shown as ۱۲۳ again. Anything that reads the values can count on Latin digits from
  // this field. When `billLocked` is set, the field can't be edited and shows a lock. Changes to
  // bill and freight also pass a second argument that empties their own errors, so a message
  // doesn't outlast the answer it was about. The cost goes through `costText` and `typeCost`, not
  // through `change`.
  const { values, errors, billLocked } = form;
  return (
    <>
      <TextField
        testID={`${testID}-carrier`}
        label={TEXTS.carrier}
        editable={!busy}
        value={values.transporterCompanyName}
        onChangeText={(transporterCompanyName) => form.change({ transporterCompanyName })}
      />
      <TextField
        testID={`${testID}-bill`}
        label={TEXTS.bill}
        required={form.mustHaveBill}
        ltr
        editable={!busy && !billLocked}
        trailing={billLocked && <MdiIcon name="lock-outline" size={18} color={color.textMuted} />}
        value={toPersianDigits(values.billOfLanding)}
        error={errors.bill}
        onChangeText={(text) => form.change({ billOfLanding: toLatinDigits(text) }, { bill: undefined })}
      />
      <MoneyField
        testID={`${testID}-cost`}
        label={TEXTS.cost}
        editable={!busy}
        value={form.costText}
        error={errors.cost}
        onChange={form.typeCost}
      />
      {form.hasFreight && (
        <FreightFields
          testID={`${testID}-freight`}
          values={form.freight}
          errors={errors.freight}
          required={form.hasCost}
          disabled={busy}
          onChange={(freight) => form.change({ freight }, { freight: {} })}
        />
      )}
    </>
  );
}
