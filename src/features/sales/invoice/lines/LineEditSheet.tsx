/*
 * Edits the quantity, price and discount of one line in a sheet and writes them together.
 * `useLineForm` keeps just what was typed, turns it into a list of changes and works out the texts
 * and mistakes that `Fields` shows. Saving and allocating both go through `saveThen`, which
 * checks, writes and then moves on. Going back to the base price is apart from that: it writes at
 * once and leaves the other typing alone.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { WriteStopped } from '@/core/writes/write';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { amountOfText, formatMoney, fractionProblem } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { showMistake } from '@/design/inputs/FieldError';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { FieldArea } from '@/design/layout/typedField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { CAMPAIGN_PRICE_LOCKED } from '../../campaigns/texts';
import { useSaleKind } from '../../kinds';
import { useChangeLine } from '../queries';
import type { InvoiceLine, LineField, LineValues } from '../records';
import { canResetToBasePrice, discountCaption, numberTextOf, parseNumberText, typedDiscount } from '../rules';
import { LineSheetFooter } from './LineSheetFooter';
import { allocatedValueAt, priceProblem } from './useCells';
import { type LineChange, refusalText, valuesOf } from './writes';

const TEXTS = {
  title: 'ویرایش ردیف',
  qty: 'تعداد درخواست',
  price: 'قیمت (ریال)',
  discount: 'تخفیف',
  notAllocated: 'پیش از تخصیص، تخفیف قابل ثبت نیست.',
  backToBase: 'بازگشت به قیمت پایه',
  save: 'ثبت تغییرات',
  allocate: 'تخصیص از انبار',
  history: 'تاریخچه فروش',
} as const;

/** Fields that nobody has typed in are absent: they show what is stored. `seen` is the line before the typing. */
type Typed = Partial<Record<LineField, { text: string; seen: InvoiceLine }>>;
/**
 * Also the order in which the changes are listed for writing: the quantity, then the price, then
 * the discount.
 */
const FIELDS = ['qty', 'price', 'discount'] as const;

/** The fields of a line while they are typed in. They are written together, one call after another. */
function useLineForm(line: InvoiceLine, orderHeaderId: string, basePrice: number | undefined) {
  const { service } = useSaleKind();
  // `mutateAsync` is used because its promise rejects when the write fails. `saveThen` and
  // `resetPrice` both depend on that to keep the typed text and not to go on.
  const { mutateAsync: save, isPending: isBusy, error } = useChangeLine(orderHeaderId);
  const [typed, setTyped] = useState<Typed>({});
  // A campaign fixes the price and the discount, but not the quantity. A service line is never
  // bound this way, whatever its flag says.
  const hasFixedPrice = !service && !!line.inCampaign;
  const isAllocated = (line.assignmentAmt ?? 0) > 0;

  // An untouched field is read as empty text. A null value is what keeps a field out of `changes`.
  const numberIn = (field: LineField) => amountOfText(typed[field]?.text ?? '');
  // Held at null while the discount can't be set, even if something was typed before. A line that
  // loses its allocation while the sheet is open therefore sends no discount.
  const discount = hasFixedPrice || !isAllocated ? null : numberIn('discount');
  const values = {
    qty: parseNumberText(typed.qty?.text ?? ''),
    price: hasFixedPrice ? null : numberIn('price'),
    discount: discount === null ? null : typedDiscount(discount, typed.discount?.seen.discount ?? 0),
  };
  // Pairs the new value with the one that stood there when the typing began. If the quantity was
  // 5, 8 is typed, and the line meanwhile changes to 6, the change says seen 5 and typed 8, while
  // `line` carries the 6. That difference is what shows that somebody else changed it.
  const changeOf = (name: LineField, value: LineValues[LineField], seen: InvoiceLine): LineChange => ({
    orderHeaderId,
    line,
    seen: { [name]: valuesOf(seen)[name] },
    typed: { [name]: value },
  });

  return {
    changes: FIELDS.flatMap((name) => {
      // The comparison is with null and not with falsy, so a typed 0 still counts as a change.
      const value = values[name];
      return value === null ? [] : changeOf(name, value, typed[name]?.seen ?? line);
    }),
    hasFixedPrice,
    isAllocated,
    wrongPrice: typed.price && priceProblem(typed.price.text, [line.price, basePrice]),
    wrongDiscount: typed.discount && fractionProblem(typed.discount.text),
    typedDiscount: values.discount,
    // What is changed together belongs together.
    discountBase: allocatedValueAt(line, values, service),
    isBusy,
    error,
    save,
    // With `??` a field that was cleared stays empty; `||` would bring the stored number back
    // under the user's hands. A stored value that is missing reads as 0.
    textOf: (field: LineField) => typed[field]?.text ?? String(line[field] ?? 0),
    // `seen` is taken at the first keystroke and kept through the later ones: typing 7 and then 70
    // still refers to the line as it was before the 7. Taking it anew each time would hide a
    // change made by others in between.
    type: (field: LineField, text: string) =>
      setTyped({ ...typed, [field]: { text, seen: typed[field]?.seen ?? line } }),
    // Writes the price by itself, without waiting for the save button. The line as it stands now
    // is what was seen, since the button offers the base price against the stored price and not
    // against the typed one.
    async resetPrice(base: number) {
      try {
        await save([changeOf('price', base, line)]);
        // Reached only after the write succeeded. Dropping the typed price makes the field show
        // the stored one again. The updater form works on the latest state, so a quantity or
        // discount typed beforehand is kept.
        setTyped(({ price: _, ...others }) => others);
      } catch (error) {
        // One that was stopped has said more than that already.
        if (!(error instanceof WriteStopped)) showToast(refusalText('price', line, error), 'warning');
      }
    },
  };
}

type LineEditSheetProps = {
  line: InvoiceLine;
  orderHeaderId: string;
  basePrice?: number;
  /**
   * Without it the allocation button is left out altogether, as it is for a service line.
   */
  canAllocate: boolean;
  /**
   * Called on closing the sheet and also after a successful save.
   */
  onClose: () => void;
  /**
   * Called only once the typed changes are stored, or at once when there are none.
   */
  onAllocate: () => void;
  /**
   * Called straight away, without checking or saving what was typed.
   */
  onHistory: () => void;
};

/** Changes the quantity, price and discount of a line together. */
export function LineEditSheet({
  line,
  orderHeaderId,
  basePrice,
  canAllocate,
  onClose,
  onAllocate,
  onHistory,
}: LineEditSheetProps) {
  const { service } = useSaleKind();
  const form = useLineForm(line, orderHeaderId, basePrice);
  const { changes, wrongPrice, wrongDiscount, isBusy } = form;

  /** Whatever leads on from here finds what was typed stored. */
  const saveThen = async (goOn: () => void) => {
    // A mistake stops everything before the first write, so a wrong price doesn't let the quantity
    // through alone.
    if (wrongPrice || wrongDiscount) return showMistake();
    try {
      // With nothing typed there is nothing to write, yet `goOn` still runs: this is how one gets
      // to the allocation from an untouched sheet.
      if (changes.length) await form.save(changes);
      goOn();
    } catch {
      // It was told, and the sheet keeps what was typed.
    }
  };

  // While a write runs, the footer's buttons are disabled, so a second press can't send the same
  // changes again. Saving also needs at least one change; allocating doesn't.
  return (
    <BottomSheet
      visible
      testID="sheet-line-edit"
      title={TEXTS.title}
      busy={isBusy}
      onClose={onClose}
      footer={
        <LineSheetFooter testID="sheet-line-edit" error={form.error}>
          <AppButton
            fillsRow
            testID="btn-line-edit-save"
            title={TEXTS.save}
            loading={isBusy}
            disabled={isBusy || !changes.length}
            onPress={() => saveThen(onClose)}
          />
          {!service && canAllocate && (
            <AppButton
              fillsRow
              testID="btn-line-edit-allocate"
              variant="secondary"
              title={TEXTS.allocate}
              disabled={isBusy}
              onPress={() => saveThen(onAllocate)}
            />
          )}
          <AppButton
            fillsRow
            testID="btn-line-edit-history"
            variant="secondary"
            title={TEXTS.history}
            disabled={isBusy}
            onPress={onHistory}
          />
        </LineSheetFooter>
      }
    >
      <Fields line={line} basePrice={basePrice} form={form} />
    </BottomSheet>
  );
}

type FieldsProps = {
  line: InvoiceLine;
  basePrice: number | undefined;
  /**
   * Handed down rather than called again in `Fields`, as a second call of the hook would have
   * typing of its own that the footer never sees.
   */
  form: ReturnType<typeof useLineForm>;
};

function Fields({ line, basePrice, form }: FieldsProps) {
  const { service } = useSaleKind();
  const { space } = useTheme();
  const { partNumber, itemDesc, qty, price, assignmentQty } = line;
  const allocatedValue = line.assignmentAmt ?? 0;
  const { hasFixedPrice, isAllocated, wrongPrice, discountBase, isBusy, textOf, type } = form;
  // The discount's message goes by what blocks it first: the campaign, then the missing
  // allocation, and only then a mistake in the text. Its caption is worked out from
  // `discountBase`, which follows the typed quantity and price, so it moves before anything is
  // saved. The quantity is shown in Persian digits but kept as `numberTextOf` returns it.
  return (
    <>
      <View style={{ gap: space[1] }}>
        <AppText variant="label">{toPersianDigits(partNumber ?? '')}</AppText>
        <AppText>{itemDesc}</AppText>
        {!service && (
          <AppText variant="caption" tone="muted">
            {`تخصیص: ${toPersianDigits(assignmentQty ?? 0)} از ${toPersianDigits(qty ?? 0)} · ارزش تخصیص: ${withRial(formatMoney(allocatedValue))}`}
          </AppText>
        )}
      </View>
      <TextField
        testID="input-line-edit-qty"
        label={TEXTS.qty}
        keyboardType="number-pad"
        ltr
        editable={!isBusy}
        value={toPersianDigits(textOf('qty'))}
        onChangeText={(text) => type('qty', numberTextOf(text))}
      />
      <FieldArea style={{ gap: space[2] }}>
        <MoneyField
          testID="input-line-edit-price"
          label={TEXTS.price}
          editable={!hasFixedPrice && !isBusy}
          error={hasFixedPrice ? CAMPAIGN_PRICE_LOCKED : wrongPrice}
          value={textOf('price')}
          onChange={(amount) => type('price', amount)}
        />
        {!hasFixedPrice && !!basePrice && canResetToBasePrice(basePrice, price ?? 0) && (
          <BasePriceButton
            basePrice={basePrice}
            disabled={isBusy}
            onPress={() => form.resetPrice(basePrice)}
          />
        )}
      </FieldArea>
      <FieldArea style={{ gap: space[1] }}>
        <MoneyField
          testID="input-line-edit-discount"
          label={TEXTS.discount}
          decimals
          captionOf={null}
          editable={isAllocated && !hasFixedPrice && !isBusy}
          error={
            hasFixedPrice ? CAMPAIGN_PRICE_LOCKED : isAllocated ? form.wrongDiscount : TEXTS.notAllocated
          }
          value={textOf('discount')}
          onChange={(amount) => type('discount', amount)}
        />
        <AppText variant="caption" tone="muted">
          {discountCaption(form.typedDiscount, discountBase)}
        </AppText>
      </FieldArea>
    </>
  );
}

type BasePriceButtonProps = { basePrice: number; disabled: boolean; onPress: () => void };

function BasePriceButton({ basePrice, disabled, onPress }: BasePriceButtonProps) {
  const { color, radius, space } = useTheme();
  // Built once, so the visible and the spoken text name the same amount.
  const price = withRial(formatMoney(basePrice));
  return (
    <Pressable
      testID="btn-line-edit-base-price"
      accessibilityRole="button"
      accessibilityLabel={`${TEXTS.backToBase} ${price}`}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.md,
        borderColor: color.statusDangerBorder,
        backgroundColor: color.statusDangerBg,
        opacity: disabled ? 0.6 : pressed ? 0.7 : 1,
      })}
    >
      <AppText variant="label" tone="danger">
        {`قیمت پایه: ${price} · ${TEXTS.backToBase}`}
      </AppText>
    </Pressable>
  );
}
