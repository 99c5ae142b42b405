/*
 * Shows and edits the sale price, the display price and, for goods, the order quantities of one
 * item. Typed text is kept apart from the item: each render lays typed over formOf(row), so the
 * two never need syncing. The first touch of a field also records in before the value it then had,
 * and save hands both on as seen and typed. The words, the loss warning and the impact box are
 * worked out from the parsed price on each render, whereas readPricing checks the fields only on
 * save.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { shownText } from '@/core/writes/failures';
import type { Edit } from '@/core/writes/kinds';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney } from '@/design/format/money';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { showMistake } from '@/design/inputs/FieldError';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { useAnswerTo } from '@/design/inputs/useAnswerTo';
import { Card } from '@/design/layout/Card';
import { FieldArea } from '@/design/layout/typedField';
import { MdiIcon } from '@/design/MdiIcon';
import { FormSection } from '@/design/sheets/FormSection';
import { toneColors, useTheme } from '@/design/theme';
import { useShowPriceOptions } from '../queries';
import type { PriceViewItem, ProductKind } from '../records';
import { costTextsOf, ORDER_QUANTITIES, parseNumberInput } from '../rules';
import { amountInWords } from './amountInWords';
import {
  displayPriceOptions,
  type FieldErrors,
  formOf,
  lossWarning,
  marginsView,
  type PricedField,
  type PricingForm,
  type PricingValues,
  priceChangeText,
  pricingOf,
  readPricing,
  timesThousand,
} from './rules';

const TEXTS = {
  current: 'قیمت فعلی',
  rial: 'ریال',
  newPrice: 'قیمت فروش جدید (ریال)',
  timesThousand: '×۱۰۰۰',
  timesThousandLabel: 'ضرب در هزار',
  displayPrice: 'نمایش قیمت',
  notSet: 'تعیین نشده',
  optionsFailed: 'گزینه‌های نمایش قیمت دریافت نشد.',
  unchanged: 'تغییری برای ثبت وجود ندارد.',
  failed: 'ثبت قیمت انجام نشد.',
  save: 'ثبت تغییرات',
} as const;

type PricingFormCardProps = {
  /**
   * May be replaced by fresher data while the form is open; the typed text outlives that.
   */
  row: PriceViewItem;
  kind: ProductKind;
  /**
   * Locks the fields and puts the save button into its loading state.
   */
  isSaving: boolean;
  /** Why the last write failed. */
  failure: unknown;
  /** Gives whether there was nothing to save. */
  onSave: (edit: Edit<PricingValues>) => Promise<boolean>;
};

/**
 * State starts empty and is not tied to the identity of the row, so the parent has to remount this
 * card when it turns to another item.
 */
export function PricingFormCard({ row, kind, isSaving, failure, onSave }: PricingFormCardProps) {
  const { space } = useTheme();
  // What nobody touched follows the item, which others may change meanwhile.
  const [typed, setTyped] = useState<Partial<PricingForm>>({});
  // The order of the spreads matters: typed text has to win over the item. A field that was
  // emptied holds an empty string, not undefined, and so stays empty instead of falling back to
  // the stored number.
  const form = { ...formOf(row), ...typed };
  /** What stood in each field before it was touched. */
  const [before, setBefore] = useState<Partial<PricingValues>>({});
  // Filled as a whole by save; typing removes only the mistake of the field being typed in.
  const [errors, setErrors] = useState<FieldErrors>({});
  const [isUnchanged, setIsUnchanged] = useState(false);
  const told = useAnswerTo(typed, failure);
  // Null when the text gives no number, which hides the words and the impact box and turns the
  // thousandfold button into a no-op.
  const price = parseNumberInput(form.salePrice).value;
  const words = amountInWords(price);
  // Only warns. Nothing in save looks at it, so a price below cost can still be stored.
  const warning = lossWarning(price, row.averagePrice?.prc);

  // Every edit goes through here, the chips directly and the text fields by way of type. It also
  // takes back the message that nothing had changed, as that spoke of the earlier input.
  const change = <Name extends keyof PricingForm>(name: Name, value: PricingForm[Name]) => {
    setTyped({ ...typed, [name]: value });
    // The earlier record is spread last so that the first one stays. If the price was 100 at the
    // first keystroke and a refresh then brings 120, further typing still leaves 100 here. With
    // the spreads swapped, each keystroke would overwrite it with the latest value.
    setBefore({ [name]: pricingOf(row)[name], ...before });
    setIsUnchanged(false);
  };
  // Clears the mistake at once but does not check the new text; that waits for the next save.
  const type = (field: PricedField, text: string) => {
    change(field, text);
    setErrors({ ...errors, [field]: undefined });
  };
  // Runs from the button and from the keyboard's submit key alike. Mistakes stop it before onSave
  // is reached.
  const save = async () => {
    const read = readPricing(row, typed, kind);
    // Set even when empty, so that mistakes of an earlier attempt disappear.
    setErrors(read.errors);
    if (Object.keys(read.errors).length) return showMistake();
    // The seen part covers all fields: the recorded value for touched ones, the current item for
    // the rest. The typed part holds only fields somebody touched, so the two can differ in their
    // keys.
    const edit = { seen: { ...pricingOf(row), ...before }, typed: read.values };
    // With nothing typed the left side is already true and onSave is not called. Text typed back
    // to its stored value still counts as typed, and then the answer of onSave decides.
    setIsUnchanged(!Object.keys(edit.typed).length || (await onSave(edit)));
  };

  // During a save the text fields are locked through their props. The chips get no such prop, so
  // the check in their onChange drops the choice instead.
  return (
    <Card testID="card-pricing-form">
      <CurrentPrice row={row} />
      <FieldArea style={{ gap: space[3] }}>
        <SalePriceField
          value={form.salePrice}
          error={errors.salePrice}
          disabled={isSaving}
          onChange={(text) => type('salePrice', text)}
          onTimesThousand={() => {
            // The result goes through type like any typed text, so it is recorded as an edit and
            // clears the mistake: 250 becomes 250000. A second press multiplies again.
            if (price !== null) type('salePrice', timesThousand(price));
          }}
          onSubmit={save}
        />
        {price !== null && (
          <>
            {!!words && (
              <AppText variant="caption" tone="secondary">
                {words}
              </AppText>
            )}
            <PriceImpact price={price} row={row} />
          </>
        )}
        {!!warning && <InlineMessage testID="pricing-loss-warning" tone="warning" text={warning} />}
      </FieldArea>
      <FormSection title={TEXTS.displayPrice}>
        <DisplayPriceChips
          value={form.displayPrice}
          mayBeNone={!row.showPrice}
          onChange={(displayPrice) => !isSaving && change('displayPrice', displayPrice)}
        />
      </FormSection>
      {kind === 'goods' && (
        <View style={[styles.quantities, { gap: space[2] }]}>
          {ORDER_QUANTITIES.map(([field, label]) => (
            <View key={field} style={styles.quantity}>
              <TextField
                testID={`input-${field}`}
                label={label}
                ltr
                keyboardType="decimal-pad"
                editable={!isSaving}
                value={form[field]}
                error={errors[field]}
                onChangeText={(text) => type(field, text)}
              />
            </View>
          ))}
        </View>
      )}
      {isUnchanged && <InlineMessage text={TEXTS.unchanged} />}
      {!!told && <InlineMessage testID="pricing-error" tone="danger" text={shownText(told, TEXTS.failed)} />}
      <AppButton testID="btn-save-pricing" title={TEXTS.save} loading={isSaving} onPress={save} />
    </Card>
  );
}

/**
 * Reads the item alone and not the form, so the stored price stays in view while a new one is
 * typed.
 */
function CurrentPrice({ row: { salePrice, averagePrice, lastPrice } }: { row: PriceViewItem }) {
  const { space } = useTheme();
  // May be empty when there are no costs to tell, and then the line below the price is left out.
  const costs = costTextsOf(averagePrice?.prc, lastPrice?.prc);
  return (
    <View>
      <AppText variant="caption" tone="secondary">
        {TEXTS.current}
      </AppText>
      <View style={[styles.amount, { gap: space[1] }]}>
        <FigureText variant="heading1">{formatMoney(salePrice)}</FigureText>
        <AppText variant="caption" tone="secondary">
          {TEXTS.rial}
        </AppText>
      </View>
      {costs.length > 0 && (
        <AppText variant="caption" tone="muted">
          {costs.join(' | ')}
        </AppText>
      )}
    </View>
  );
}

/**
 * The field holds no state of its own; the form owns the text and receives each change.
 */
type SalePriceFieldProps = {
  /** Latin digits and a point. */
  value: string;
  error?: string;
  disabled: boolean;
  onChange: (text: string) => void;
  onTimesThousand: () => void;
  onSubmit: () => void;
};

function SalePriceField({
  value,
  error,
  disabled,
  onChange,
  onTimesThousand,
  onSubmit,
}: SalePriceFieldProps) {
  // The thousandfold button sits inside the field as its trailing part and is disabled together
  // with it, so the price cannot change during a save.
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <MoneyField
      decimals
      // The card says it in words.
      captionOf={null}
      testID="input-sale-price"
      label={TEXTS.newPrice}
      editable={!disabled}
      value={value}
      error={error}
      onChange={onChange}
      onSubmitEditing={onSubmit}
      trailing={
        <Pressable
          testID="btn-times-thousand"
          accessibilityRole="button"
          accessibilityLabel={TEXTS.timesThousandLabel}
          accessibilityState={{ disabled }}
          disabled={disabled}
          // Not towards the number: a tap there places the caret.
          hitSlop={{ top: 8, bottom: 8 }}
          onPress={onTimesThousand}
          style={({ pressed }) => [
            styles.timesThousand,
            {
              minHeight: controlHeight.sm,
              marginStart: space[3],
              paddingHorizontal: space[3],
              borderRadius: radius.full,
              borderColor: color.accentDefault,
              backgroundColor: pressed ? color.accentSubtle : color.bgSurface,
            },
          ]}
        >
          <AppText variant="label" tone="accent">
            {TEXTS.timesThousand}
          </AppText>
        </Pressable>
      }
    />
  );
}

/** What the new price means against the current one and against what the item cost. */
function PriceImpact({ price, row }: { price: number; row: PriceViewItem }) {
  const theme = useTheme();
  const { color, radius, space } = theme;
  // The whole box keeps the info colours even for a loss; only the margin line turns to the danger
  // colour.
  const { fg, bg, border } = toneColors(theme, 'info');
  const change = priceChangeText(price, row.salePrice);
  const margins = marginsView(price, row);
  // Without a current price there is no change to tell, and without any cost there is no margin.
  // When both are missing, an empty coloured box would remain.
  if (!change && !margins) return null;
  return (
    <View
      testID="pricing-impact"
      accessibilityLiveRegion="polite"
      style={[
        styles.impact,
        {
          gap: space[2],
          padding: space[3],
          borderColor: border,
          borderRadius: radius.md,
          backgroundColor: bg,
        },
      ]}
    >
      <MdiIcon name="information-outline" size={20} color={fg} />
      <View style={[styles.impactTexts, { gap: space[1] }]}>
        {!!change && (
          <AppText variant="label" style={{ color: fg }}>
            {change}
          </AppText>
        )}
        {margins && (
          <AppText variant="label" style={{ color: margins.isLoss ? color.statusDangerText : fg }}>
            {margins.text}
          </AppText>
        )}
      </View>
    </View>
  );
}

/**
 * The chips work with string values, so a display price of null passes through them as this one.
 * It is turned back into null in onChange and must not equal the id of a real option.
 */
const NOT_SET = '__none';

type DisplayPriceChipsProps = {
  value: string | null;
  /**
   * True only while the stored item has no display price. Once one is stored, the form offers no
   * way back to none.
   */
  mayBeNone: boolean;
  onChange: (value: string | null) => void;
};

/**
 * Shows one of three things: a failure text, a placeholder or the chips.
 */
function DisplayPriceChips({ value, mayBeNone, onChange }: DisplayPriceChipsProps) {
  const { controlHeight } = useTheme();
  const { data: options = [], isError, isLoading } = useShowPriceOptions();
  // A failed refresh is no reason to hide options that are already there, so the failure text
  // needs both an error and an empty list.
  if (isError && !options.length) {
    return (
      <AppText variant="caption" tone="danger">
        {TEXTS.optionsFailed}
      </AppText>
    );
  }
  // Without a chip the group has no height, and what lies below would move when the options arrive.
  if (isLoading && !mayBeNone) return <Skeleton height={controlHeight.md} />;
  // The chip for none comes last. While the options load it may be the only one, which is enough
  // to give the group its height.
  return (
    <ChipGroup
      testID="pricing-display-price"
      accessibilityLabel={TEXTS.displayPrice}
      options={[
        ...displayPriceOptions(options).map(({ id, meaning }) => ({ value: id, label: meaning })),
        ...(mayBeNone ? [{ value: NOT_SET, label: TEXTS.notSet }] : []),
      ]}
      value={value ?? NOT_SET}
      onChange={(chosen) => onChange(chosen === NOT_SET ? null : chosen)}
    />
  );
}

const styles = StyleSheet.create({
  amount: { flexDirection: 'row', alignItems: 'baseline' },
  timesThousand: { justifyContent: 'center', borderWidth: 1 },
  impact: { flexDirection: 'row', alignItems: 'flex-start', borderWidth: 1 },
  impactTexts: { flex: 1 },
  quantities: { flexDirection: 'row', alignItems: 'flex-start' },
  quantity: { flex: 1, minWidth: 0 },
});
