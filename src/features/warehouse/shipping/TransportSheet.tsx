import { useState } from 'react';
import { View } from 'react-native';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { amountOfText, formatRial, wholeRialProblem } from '@/design/format/money';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { MdiIcon } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { DESCRIPTION_MAX, type TransportValues } from '../requisitions/documents';
import {
  type FreightErrors,
  freightErrorsOf,
  hasFreightErrors,
  NO_FREIGHT_VALUES,
} from '../requisitions/freight';
import { hasBillNumber } from '../requisitions/rules';
import { FreightFields } from './FreightFields';

const TEXTS = {
  carrier: 'نام باربری',
  bill: 'شماره بارنامه',
  billRequired: 'شماره بارنامه را وارد کنید',
  cost: 'مبلغ کرایه (ریال)',
  description: 'توضیحات',
  left: (count: number) => `${toPersianDigits(count)} نویسه مانده`,
  saveAndPrint: 'ثبت و چاپ بارنامه',
  cancel: 'انصراف',
} as const;

type TransportSheetProps = {
  title: string;
  subtitle?: string;
  warning?: string;
  message?: string;
  /** What the form begins with; later changes do not touch it. */
  initial: TransportValues;
  /** Asks for carrier, bill number and cost, and not for the description alone. */
  showShipping: boolean;
  /** Asks who pays the freight. */
  saleFreight?: boolean;
  billRequired: boolean;
  /** The bill number stands, and is only shown. */
  billLocked?: boolean;
  billRequiredMessage?: string;
  confirmLabel: string;
  busy?: boolean;
  /** The sheet stays open, with all that was typed, until the owner closes it. */
  onSubmit: (values: TransportValues) => void;
  onSubmitAndPrint?: (values: TransportValues) => void;
  onClose: () => void;
  testID: string;
};

type Errors = { bill?: string; cost?: string; freight: FreightErrors };
const NO_ERRORS: Errors = { freight: {} };

/** How a requisition travels. Mounted while it is open. */
export function TransportSheet({
  title,
  subtitle,
  warning,
  message,
  initial,
  showShipping,
  saleFreight = false,
  billRequired,
  billLocked = false,
  billRequiredMessage = TEXTS.billRequired,
  confirmLabel,
  busy = false,
  onSubmit,
  onSubmitAndPrint,
  onClose,
  testID,
}: TransportSheetProps) {
  const { color, space } = useTheme();
  const [form, setForm] = useState(initial);
  const [storedCost] = useState(() => (initial.transportationCost ? String(initial.transportationCost) : ''));
  const [costText, setCostText] = useState(storedCost);
  const [errors, setErrors] = useState(NO_ERRORS);

  const change = (changes: Partial<TransportValues>) => setForm({ ...form, ...changes });
  const typedCost = amountOfText(costText) ?? 0;
  const cost = typedCost > 0 ? typedCost : null;
  const freight = form.freight ?? NO_FREIGHT_VALUES;
  const hasFreight = showShipping && saleFreight;
  const mustHaveBill = billRequired && !billLocked;

  function submit(send: (values: TransportValues) => void) {
    const billOfLanding = form.billOfLanding.trim();
    const found: Errors = {
      bill: showShipping && mustHaveBill && !hasBillNumber(billOfLanding) ? billRequiredMessage : undefined,
      cost:
        showShipping && costText !== storedCost
          ? // A longer number would lose its last digits on the way.
            (wholeRialProblem(costText) ?? formatRial(typedCost).error)
          : undefined,
      freight: hasFreight ? freightErrorsOf(cost, freight) : {},
    };
    setErrors(found);
    if (found.bill || found.cost || hasFreightErrors(found.freight)) return;
    send({
      ...form,
      billOfLanding,
      transporterCompanyName: form.transporterCompanyName.trim(),
      transportationCost: cost,
    });
  }

  return (
    <BottomSheet
      visible
      testID={testID}
      title={title}
      busy={busy}
      onClose={onClose}
      footer={
        <>
          <AppButton
            testID={`${testID}-submit`}
            title={confirmLabel}
            loading={busy}
            onPress={() => submit(onSubmit)}
          />
          {onSubmitAndPrint && (
            <AppButton
              testID={`${testID}-submit-print`}
              variant="secondary"
              title={TEXTS.saveAndPrint}
              disabled={busy}
              onPress={() => submit(onSubmitAndPrint)}
            />
          )}
          <AppButton
            testID={`${testID}-cancel`}
            variant="secondary"
            title={TEXTS.cancel}
            disabled={busy}
            onPress={onClose}
          />
        </>
      }
    >
      {!!subtitle && (
        <AppText variant="label" tone="secondary">
          {subtitle}
        </AppText>
      )}
      {!!warning && <InlineMessage tone="danger" text={warning} />}
      {!!message && <AppText>{message}</AppText>}
      {showShipping && (
        <>
          <TextField
            testID={`${testID}-carrier`}
            label={TEXTS.carrier}
            editable={!busy}
            value={form.transporterCompanyName}
            onChangeText={(transporterCompanyName) => change({ transporterCompanyName })}
          />
          <TextField
            testID={`${testID}-bill`}
            label={mustHaveBill ? `${TEXTS.bill} *` : TEXTS.bill}
            ltr
            editable={!busy && !billLocked}
            trailing={billLocked && <MdiIcon name="lock-outline" size={18} color={color.textMuted} />}
            value={toPersianDigits(form.billOfLanding)}
            error={errors.bill}
            onChangeText={(text) => {
              change({ billOfLanding: toLatinDigits(text) });
              setErrors({ ...errors, bill: undefined });
            }}
          />
          <MoneyField
            testID={`${testID}-cost`}
            label={TEXTS.cost}
            editable={!busy}
            value={costText}
            error={errors.cost}
            onChange={(text) => {
              setCostText(text);
              setErrors({ ...errors, cost: undefined });
            }}
          />
          {hasFreight && (
            <FreightFields
              testID={`${testID}-freight`}
              values={freight}
              errors={errors.freight}
              required={cost !== null}
              disabled={busy}
              onChange={(chosen) => {
                change({ freight: chosen });
                setErrors({ ...errors, freight: {} });
              }}
            />
          )}
        </>
      )}
      <View style={{ gap: space[1] }}>
        <TextField
          testID={`${testID}-description`}
          label={TEXTS.description}
          multiline
          editable={!busy}
          value={form.description}
          onChangeText={(text) => change({ description: text.slice(0, DESCRIPTION_MAX) })}
        />
        <AppText variant="caption" tone="muted">
          {TEXTS.left(Math.max(0, DESCRIPTION_MAX - form.description.length))}
        </AppText>
      </View>
    </BottomSheet>
  );
}
