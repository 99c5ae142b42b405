/*
 * Shows the sums of an invoice in a card that starts folded to the payable amount and opens to all
 * figures, with a field for the discount on the whole order. `InvoiceTotals` joins the totals read
 * from the server with the summary and gives the stored discount to `useHeaderDiscount`, whose
 * result feeds both `HeaderDiscount` and the remove button. Typed text stays a draft in a field
 * that belongs to the order, and saving it is a separate step. The hook runs whether the card is
 * folded or open, so folding does not drop a draft.
 */
import { type PropsWithChildren, useEffect, useEffectEvent, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useObservable } from '@/core/observable';
import { toPersianDigits } from '@/core/text/digits';
import { valueSeen } from '@/core/writes/field';
import { fieldOf } from '@/core/writes/fields';
import { useField } from '@/core/writes/useField';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { UnsavedHint } from '@/design/feedback/UnsavedHint';
import { FigureText } from '@/design/format/FigureText';
import { amountOfText, formatMoney, fractionProblem, readTypedAmount } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { FieldError } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { Card } from '@/design/layout/Card';
import { FieldArea } from '@/design/layout/typedField';
import { MdiIcon } from '@/design/MdiIcon';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { HEADER_DISCOUNT_LOCKED } from '../campaigns/texts';
import { useSaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import { useSellerTotals, useShownInTotals } from './queries';
import type { Discount, SellerTotals } from './records';
import { discountCaption, isPercent, percentText, typedDiscount } from './rules';
import { discountOnWhole } from './writes';

const TEXTS = {
  title: 'جمع فاکتور',
  close: 'بستن جمع فاکتور',
  payable: 'خالص پرداختی',
  headerDiscount: 'تخفیف کلی',
  headerPercent: 'تخفیف کلی (٪)',
  save: 'ثبت',
  remove: 'حذف تخفیف کلی',
  vat: 'مالیات بر ارزش افزوده',
  discounts: 'مجموع تخفیف',
  currency: 'همه قیمت‌ها بر اساس ریال است.',
} as const;

/**
 * Null and undefined are treated alike: each figure then comes from the totals or falls to 0.
 */
type Summary = ConfirmedOrderRow | null | undefined;

/** The server's latest totals; until they are read, what the invoice's summary tells. */
const figuresOf = (totals: SellerTotals | undefined, summary: Summary) => ({
  discountBase: totals?.headerDiscountBase ?? summary?.assignmentAmount ?? 0,
  lineDiscounts: totals?.totalDiscount ?? summary?.totalDiscount ?? 0,
  headerDiscount: totals?.headerDiscountAmt ?? summary?.leakage ?? 0,
  vat: toPersianDigits(totals?.vatStr ?? summary?.vatStr ?? 0),
  payable: toPersianDigits(totals?.totalStr ?? summary?.totalNetAssignmentPayableAmtStr ?? 0),
});

type InvoiceTotalsProps = PropsWithChildren<{
  orderHeaderId: string;
  summary: Summary;
  /** The invoice takes no changes. */
  disabled: boolean;
  /** The order runs under a sales campaign. */
  headerDiscountLocked?: boolean;
}>;

/** The totals of an invoice with its overall discount; the children stand at the foot of the opened card. */
export function InvoiceTotals({
  orderHeaderId,
  summary,
  disabled,
  headerDiscountLocked = false,
  children,
}: InvoiceTotalsProps) {
  const { noun, plural } = useSaleKind();
  const { color, space } = useTheme();
  const [expanded, setExpanded] = useState(false);
  // `isFetched` also turns true after a failed reading, so a failure does not keep the discount
  // field closed for good.
  const { data: totals, dataUpdatedAt: readAt, isFetched } = useSellerTotals(orderHeaderId);
  // Either reason closes the field and hides both buttons; only the campaign also replaces the
  // caption.
  const isFixed = disabled || headerDiscountLocked;
  // Each figure falls back by itself, and only when it is missing: a `headerDiscountAmt` of 0 wins
  // over a `leakage` of 500 in the summary.
  const { discountBase, lineDiscounts, headerDiscount, vat, payable } = figuresOf(totals, summary);
  const stored = { percent: totals?.discountPercent ?? 0, amount: headerDiscount };
  // Has to stand above the early return below, as hooks must be called in the same order on every
  // render.
  const discount = useHeaderDiscount(orderHeaderId, { stored, readAt, base: discountBase, isFixed });

  // The folded and the opened card carry the same `testID`, but only the folded one can be pressed
  // as a whole.
  if (!expanded) return <FoldedTotals payable={payable} onOpen={() => setExpanded(true)} />;
  return (
    <View testID="sale-invoice-totals" role="group" aria-label={TEXTS.title}>
      <Card>
        <Pressable
          testID="btn-totals-close"
          role="button"
          aria-label={TEXTS.close}
          aria-expanded
          onPress={() => setExpanded(false)}
          style={styles.row}
        >
          <AppText variant="heading5">{TEXTS.title}</AppText>
          <MdiIcon name="chevron-up" size={22} color={color.textSecondary} />
        </Pressable>
        <FactRow label={`تعداد ${noun}`} value={toPersianDigits(summary?.itemCount ?? 0)} />
        <FactRow label={`مجموع ${plural}`} value={toPersianDigits(summary?.assignmentQty ?? 0)} />
        <FactRow label={`مجموع قیمت ${plural}`} value={formatMoney(summary?.totalNetAssignmentAmt ?? 0)} />
        <HeaderDiscount
          discount={discount}
          isFixed={isFixed}
          // What is typed replaces what is seen.
          isKnown={isFetched}
          isCampaignOrder={headerDiscountLocked}
        />
        <FactRow label={TEXTS.vat} value={vat} />
        <FactRow label={TEXTS.discounts} value={formatMoney(lineDiscounts + headerDiscount)}>
          {discount.saved > 0 && !isFixed && (
            <Pressable
              testID="btn-header-discount-remove"
              accessibilityRole="button"
              accessibilityLabel={TEXTS.remove}
              accessibilityState={{ disabled: discount.isSaving }}
              disabled={discount.isSaving}
              hitSlop={8}
              onPress={discount.remove}
              style={{ opacity: discount.isSaving ? 0.4 : 1 }}
            >
              <MdiIcon name="trash-can-outline" size={20} color={color.statusDangerText} />
            </Pressable>
          )}
        </FactRow>
        <View style={[styles.row, styles.payable, { columnGap: space[3] }]}>
          <AppText variant="heading5">{TEXTS.payable}</AppText>
          <View testID="sale-invoice-payable" style={styles.value}>
            <FigureText variant="heading2" style={{ color: color.accentDefault }}>
              {payable}
            </FigureText>
          </View>
        </View>
        <AppText variant="caption" tone="muted">
          {TEXTS.currency}
        </AppText>
        {children}
      </Card>
    </View>
  );
}

/**
 * The label joins title, amount and currency, so a screen reader tells the payable without opening
 * the card. `payable` comes as text, already in Persian digits.
 */
function FoldedTotals({ payable, onOpen }: { payable: string; onOpen: () => void }) {
  const { color, space } = useTheme();
  return (
    <Pressable
      testID="sale-invoice-totals"
      role="button"
      aria-label={`باز کردن ${TEXTS.title}، ${TEXTS.payable} ${withRial(payable)}`}
      aria-expanded={false}
      onPress={onOpen}
    >
      <Card>
        <View style={[styles.row, { gap: space[2] }]}>
          <AppText variant="label" style={styles.fill}>
            {`${TEXTS.title} · ${TEXTS.payable}: `}
            <AppText variant="heading5" style={{ color: color.accentDefault }}>
              {payable}
            </AppText>
            {'\u00a0ریال'}
          </AppText>
          <MdiIcon name="chevron-down" size={22} color={color.textSecondary} />
        </View>
      </Card>
    </Pressable>
  );
}

/**
 * `base` is the sum a percentage is taken of, and `readAt` is the time at which `stored` was read,
 * in milliseconds; it is 0 before the first answer.
 */
type Totals = { stored: Discount; readAt: number; base: number; isFixed: boolean };

/**
 * The overall discount is written by its button, or with the next step; otherwise nothing comes of what was typed. The
 * server keeps it as a percentage, which the field shows rounded.
 */
function useHeaderDiscount(orderHeaderId: string, { stored, readAt, base, isFixed }: Totals) {
  const shown = useShownInTotals(orderHeaderId);
  // `StateButtons` asks `fieldOf` for the discount of the same order, and so learns what was typed
  // here. Changing the input in one place only would break that link.
  const discount = fieldOf(discountOnWhole, { orderHeaderId });
  // `shown` is spread first, so `field` and `stored` given here win over entries of the same name.
  const field = useField({ ...shown, field: discount, stored });
  const held = valueSeen(useObservable(discount), stored, readAt);
  // The percentage goes first, even when it is 0, since `??` passes over only null and undefined.
  // With a percentage of 33.33 and an amount of 1001 the field works with 33.33; the amount counts
  // when no percentage is held.
  const saved = held.percent ?? held.amount ?? 0;
  /** Stands as it was typed, so that the caret stays where it is. */
  const typed = isFixed ? undefined : field.text;
  // Null when the typed text holds no number, which is different from a typed 0.
  const value = typed === undefined ? saved : numberIn(typed);
  // Compares the full numbers and not the shown text: with 33.333… saved, typing 33.33 is a
  // change, while typing 10 over a saved 10 leaves the button disabled.
  const isSaved = value === saved;
  const unreadable = fractionProblem(typed ?? '');

  // An effect event sees the text of the latest render, so the effect below need not depend on
  // `field` and does not run its cleanup at every keystroke.
  const forget = useEffectEvent(() => {
    // Without a draft there is nothing to drop, and the field is left untouched.
    if (field.text === undefined) return;
    // The text has to be emptied before `leave`, because `leave` is also what saves. In the other
    // order the abandoned discount would be sent.
    field.type('', {});
    field.leave();
  });
  // Only the cleanup does any work. It is set up while changes are allowed, so it runs when
  // `isFixed` turns true and when the card is unmounted: with 50 typed and the invoice then fixed,
  // the 50 is dropped and the field shows the stored percentage. Turning changeable again drops
  // nothing.
  useEffect(() => (isFixed ? undefined : () => forget()), [isFixed]);

  // The caption has three sources. A saved number is told with what the server holds, so 33.33
  // comes with its own 1001; a typed one is reckoned from `base`, so 10 on 3000 comes to 300; text
  // without a number gives null.
  return {
    saved,
    text: typed ?? toPersianDigits(percentText(saved)),
    value,
    isSaved,
    isSaving: field.isBusy,
    isUnsaved: field.isUnsaved,
    problem: field.problem ?? unreadable,
    caption: discountCaption(isSaved ? held : value === null ? null : typedDiscount(value), base),
    type(text: string) {
      // Text without a number is kept as typed but carries no value, so saving an emptied field
      // sends nothing and brings the stored discount back.
      const next = numberIn(text);
      field.type(text, {
        value: next === null ? undefined : typedDiscount(next),
        problem: fractionProblem(text),
      });
    },
    // A fraction that cannot be read stops here, for the button and the keyboard alike. Otherwise
    // leaving the field sends the draft.
    save: () => !unreadable && field.leave(),
    // Goes out at once, without a draft or a press of the save button. Taking the discount away is
    // a write of 0 percent, after which `saved` is 0 and the button disappears.
    remove: () => field.step({ percent: 0 }, 0),
  };
}

/**
 * `decimals` makes the point begin a fraction, so 12.500 gives 12.5. Digits may be Persian or
 * Latin.
 */
const numberIn = (text: string) => amountOfText(readTypedAmount(text, { decimals: true }));

type HeaderDiscountProps = {
  /**
   * Taken from the hook, so a change in what it returns is checked here by the compiler.
   */
  discount: ReturnType<typeof useHeaderDiscount>;
  isFixed: boolean;
  /**
   * False until the first reading has ended; the field cannot be edited before that.
   */
  isKnown: boolean;
  isCampaignOrder: boolean;
};

/**
 * Keeps no state of its own. The button is disabled while saving and when there is nothing new,
 * but submitting from the keyboard calls the same `save` regardless, so the hook has to bear being
 * asked for nothing.
 */
function HeaderDiscount({ discount, isFixed, isKnown, isCampaignOrder }: HeaderDiscountProps) {
  const { space } = useTheme();
  const { text, value, isSaved, isSaving, isUnsaved, problem, caption, type, save } = discount;
  // An unreadable text and a 0 are alike here: both take the label without the percent sign and,
  // outside a campaign, hide the caption.
  const hasValue = value !== null && value > 0;
  return (
    <FieldArea style={{ gap: space[1] }}>
      <View style={[styles.field, { gap: space[2] }]}>
        <View style={styles.fill}>
          <TextField
            testID="input-header-discount"
            label={hasValue && isPercent(value) ? TEXTS.headerPercent : TEXTS.headerDiscount}
            keyboardType="decimal-pad"
            ltr
            editable={!isFixed && isKnown}
            value={text}
            onChangeText={type}
            onSubmitEditing={save}
          />
        </View>
        {!isFixed && (
          <AppButton
            testID="btn-header-discount-save"
            variant="secondary"
            title={TEXTS.save}
            loading={isSaving}
            disabled={isSaving || isSaved}
            onPress={save}
          />
        )}
      </View>
      <UnsavedHint visible={isUnsaved} />
      <FieldError text={problem} />
      {(isCampaignOrder || hasValue) && (
        <AppText variant="caption" tone="muted">
          {isCampaignOrder ? HEADER_DISCOUNT_LOCKED : caption}
        </AppText>
      )}
    </FieldArea>
  );
}

/**
 * The payable row may wrap and its value may shrink, so a long amount moves below its title
 * instead of running out of the card.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  payable: { flexWrap: 'wrap' },
  fill: { flex: 1 },
  value: { flexShrink: 1, flexDirection: 'row', alignItems: 'center' },
  field: { flexDirection: 'row', alignItems: 'flex-end' },
});
