import { type PropsWithChildren, type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { TextField } from '@/design/inputs/TextField';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { HEADER_DISCOUNT_LOCKED } from '../campaigns/texts';
import { useSaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import { useSaveHeaderDiscount, useSellerTotals } from './queries';
import type { SellerTotals } from './records';
import { discountCaption, numberTextOf, parseNumberText, percentText } from './rules';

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

type Summary = ConfirmedOrderRow | null | undefined;

/** The server's latest totals; until they are read, what the invoice's summary tells. */
const figuresOf = (totals: SellerTotals | undefined, summary: Summary) => ({
  discountBase: totals?.headerDiscountBase ?? summary?.assignmentAmount ?? 0,
  discounts:
    (totals?.totalDiscount ?? summary?.totalDiscount ?? 0) +
    (totals?.headerDiscountAmt ?? summary?.leakage ?? 0),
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
  const totals = useSellerTotals(orderHeaderId).data;
  const discount = useHeaderDiscount(orderHeaderId, totals?.discountPercent ?? 0);
  const { discountBase, discounts, vat, payable } = figuresOf(totals, summary);
  const isFixed = disabled || headerDiscountLocked;

  if (!expanded) {
    return (
      <Pressable
        testID="sale-invoice-totals"
        role="button"
        aria-label={`باز کردن ${TEXTS.title}، ${TEXTS.payable} ${withRial(payable)}`}
        aria-expanded={false}
        onPress={() => setExpanded(true)}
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
        <Row label={`تعداد ${noun}`} value={toPersianDigits(summary?.itemCount ?? 0)} />
        <Row label={`مجموع ${plural}`} value={toPersianDigits(summary?.assignmentQty ?? 0)} />
        <Row label={`مجموع قیمت ${plural}`} value={formatMoney(summary?.totalNetAssignmentAmt ?? 0)} />
        <HeaderDiscount
          discount={discount}
          base={discountBase}
          isFixed={isFixed}
          isCampaignOrder={headerDiscountLocked}
        />
        <Row label={TEXTS.vat} value={vat} />
        <Row label={TEXTS.discounts} value={formatMoney(discounts)}>
          {discount.saved > 0 && !isFixed && (
            <Pressable
              testID="btn-header-discount-remove"
              accessibilityRole="button"
              accessibilityLabel={TEXTS.remove}
              accessibilityState={{ disabled: discount.isSaving }}
              disabled={discount.isSaving}
              hitSlop={8}
              onPress={() => discount.save(0)}
              style={{ opacity: discount.isSaving ? 0.4 : 1 }}
            >
              <MdiIcon name="trash-can-outline" size={20} color={color.statusDangerText} />
            </Pressable>
          )}
        </Row>
        <View style={[styles.row, { gap: space[3] }]}>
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

/** The overall discount as it is typed. The server keeps it as a percentage, which the field shows rounded. */
function useHeaderDiscount(orderHeaderId: string, saved: number) {
  const { mutate, isPending: isSaving } = useSaveHeaderDiscount(orderHeaderId);
  /** Absent until something is typed. */
  const [typed, setTyped] = useState<string>();
  const savedText = percentText(saved);
  const text = typed ?? savedText;
  const value = parseNumberText(text);
  const isSaved = text === savedText || value === saved;

  const save = (leakage: number) => {
    if (!isSaving) mutate(leakage, { onSettled: () => setTyped(undefined) });
  };
  return {
    saved,
    text,
    value,
    isSaved,
    isSaving,
    type: (next: string) => setTyped(numberTextOf(next)),
    save,
    commit: () => {
      if (value === null || isSaved) setTyped(undefined);
      else save(value);
    },
  };
}

type HeaderDiscountProps = {
  discount: ReturnType<typeof useHeaderDiscount>;
  /** What a percentage is taken of. */
  base: number;
  isFixed: boolean;
  isCampaignOrder: boolean;
};

function HeaderDiscount({ discount, base, isFixed, isCampaignOrder }: HeaderDiscountProps) {
  const { space } = useTheme();
  const { text, value, isSaved, isSaving, type, commit } = discount;
  const hasValue = value !== null && value > 0;
  return (
    <View style={{ gap: space[1] }}>
      <View style={[styles.field, { gap: space[2] }]}>
        <View style={styles.fill}>
          <TextField
            testID="input-header-discount"
            label={hasValue && value <= 100 ? TEXTS.headerPercent : TEXTS.headerDiscount}
            keyboardType="decimal-pad"
            ltr
            editable={!isFixed && !isSaving}
            value={toPersianDigits(text)}
            onChangeText={type}
            onSubmitEditing={commit}
          />
        </View>
        {!isFixed && (
          <AppButton
            testID="btn-header-discount-save"
            variant="secondary"
            title={TEXTS.save}
            loading={isSaving}
            disabled={isSaving || isSaved}
            onPress={commit}
          />
        )}
      </View>
      {(isCampaignOrder || hasValue) && (
        <AppText variant="caption" tone="muted">
          {isCampaignOrder ? HEADER_DISCOUNT_LOCKED : discountCaption(value, base)}
        </AppText>
      )}
    </View>
  );
}

type RowProps = { label: string; value: string; children?: ReactNode };

function Row({ label, value, children }: RowProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.row, { gap: space[3] }]}>
      <AppText variant="label" tone="secondary">
        {label}
      </AppText>
      <View style={[styles.value, { gap: space[2] }]}>
        {children}
        <FigureText variant="heading5">{value}</FigureText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  fill: { flex: 1 },
  value: { flexShrink: 1, flexDirection: 'row', alignItems: 'center' },
  field: { flexDirection: 'row', alignItems: 'flex-end' },
});
