/*
 * Shows one proforma in a bottom sheet, with its totals on one tab, its items on another, and a
 * footer to pay, print or correct payments. The summary is worked out from the `row` passed in,
 * while the payments in the older form are loaded by order id once the proforma has been returned.
 * Two pieces of local state steer what is drawn: the chosen tab, and whether the print sheet has
 * taken this sheet's place. Paying closes the sheet and moves to the payment route; correcting
 * hands the loaded payments to the parent.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { Skeleton } from '@/design/feedback/Skeleton';
import { formatJalaliDate } from '@/design/format/dates';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { StepsAside } from '@/design/layout/StepsAside';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { OrderPrintSheet } from '@/frame/printing/OrderPrintSheet';
import type { ConfirmedOrderRow } from '../records';
import { ProformaItems } from './ProformaItems';
import { useLegacyPayments } from './queries';
import type { LegacyPaymentRow } from './records';
import { EDIT_PAYMENTS_PROMPT, payableOf, proformaPaymentRoute, sellerNameOf, sellerNoteOf } from './rules';

const TEXTS = {
  sections: 'بخش‌های پیش فاکتور',
  summary: 'خلاصه',
  items: 'اقلام',
  editPayments: 'روش پرداخت',
  print: 'چاپ پیش فاکتور',
  pay: 'پرداخت مبلغ',
} as const;

type ProformaSummarySheetProps = {
  row: ConfirmedOrderRow;
  /** The seller has sent it back. */
  returned: boolean;
  /**
   * Gets the list that was loaded for this sheet, so the caller can begin from the payments the
   * button was shown for.
   */
  onEditPayments: (payments: LegacyPaymentRow[]) => void;
  onClose: () => void;
};

export function ProformaSummarySheet({ row, returned, onEditPayments, onClose }: ProformaSummarySheetProps) {
  const router = useRouter();
  const { space } = useTheme();
  const [section, setSection] = useState<'summary' | 'items'>('summary');
  const [isPrinting, setIsPrinting] = useState(false);
  const { orderHeaderId, poNo } = row;
  // Unless `returned` is set, `payments` stays undefined and the edit button is hidden; the same
  // holds for an order that has a payment plan. A missing grade goes in as '', which the hook
  // takes as having no plan, so the older payments are asked for directly. An empty list still
  // shows the button, since [] is truthy.
  const { payments, isLoading } = useLegacyPayments(orderHeaderId, row.ownerGradeId ?? '', returned);
  const note = sellerNoteOf(row);
  const number = toPersianDigits(poNo ?? '');

  // Takes the place of the bottom sheet, so the two are never drawn together. The hooks have to
  // stay above this return, as React needs the same ones on each render. The component stays
  // mounted, so closing the print sheet leads back to the tab that was open.
  if (isPrinting) {
    return (
      <OrderPrintSheet
        orderHeaderId={orderHeaderId}
        document="proforma"
        number={poNo}
        onClose={() => setIsPrinting(false)}
      />
    );
  }
  return (
    <BottomSheet
      visible
      testID="sheet-proforma-summary"
      title={`پیش فاکتور شماره ${number}`}
      onClose={onClose}
      footer={
        <View style={{ gap: space[3] }}>
          {isLoading && <Skeleton height={56} />}
          {payments && (
            <StepsAside testID="proforma-edit-payments" style={{ gap: space[2] }}>
              <AppText>{EDIT_PAYMENTS_PROMPT}</AppText>
              <AppButton
                testID="btn-proforma-edit-payments"
                variant="secondary"
                title={TEXTS.editPayments}
                accessibilityLabel={`روش پرداخت و دلیل بازگشت پیش فاکتور ${number}`}
                onPress={() => onEditPayments(payments)}
              />
            </StepsAside>
          )}
          <SheetActions
            equal
            primary={{
              testID: 'btn-proforma-payment',
              title: TEXTS.pay,
              accessibilityLabel: `پرداخت مبلغ پیش فاکتور ${number}`,
              onPress: () => {
                // Closed before the route is pushed, so that the sheet isn't still open on this
                // screen when the buyer comes back.
                onClose();
                router.push(proformaPaymentRoute(row));
              },
            }}
            secondary={{
              testID: 'btn-proforma-print',
              title: TEXTS.print,
              accessibilityLabel: `${TEXTS.print} ${number}`,
              onPress: () => setIsPrinting(true),
            }}
          />
        </View>
      }
    >
      <ChipGroup
        testID="proforma-summary-tab"
        accessibilityLabel={TEXTS.sections}
        options={[
          { value: 'summary', label: TEXTS.summary },
          { value: 'items', label: `${TEXTS.items} (${toPersianDigits(row.itemCount ?? 0)})` },
        ]}
        value={section}
        onChange={setSection}
      />
      {section === 'items' ? (
        <ProformaItems orderHeaderId={orderHeaderId} />
      ) : (
        <View style={{ gap: space[2] }}>
          {summaryLinesOf(row).map(([label, value]) => (
            <FactRow key={label} label={label} value={value} />
          ))}
        </View>
      )}
      {!!note && <AppText tone="danger">{note}</AppText>}
    </BottomSheet>
  );
}

/**
 * A missing amount goes in as 0, so money lines read as zero where text lines show `MISSING`.
 */
const rial = (amount: number | null | undefined) => withRial(formatMoney(amount ?? 0));

/**
 * The labels are also the React keys of the lines, so no two may be the same. The amount to pay
 * falls back only on null or undefined: with no payable amount and a net of 900 it is 900, but a
 * payable amount of 0 stays 0. The warehouse joins whichever of city and address is there, without
 * a stray separator.
 */
const summaryLinesOf = (row: ConfirmedOrderRow): [label: string, value: string][] => [
  ['فروشنده', sellerNameOf(row) ?? MISSING],
  ['شهر ارسال کننده', row.warehouseCityNames?.trim() || MISSING],
  ['تاریخ', formatJalaliDate(row.insertDate)],
  ['تعداد اقلام', toPersianDigits(row.itemCount ?? 0)],
  ['جمع ناخالص', rial(row.totalNetAmt)],
  ['تخفیف', rial(row.totalDiscount)],
  ['مالیات', rial(row.vat)],
  ['خالص قابل پرداخت', rial(payableOf(row))],
  ['انبار', [row.warehouseCity, row.warehouseAddress].filter(Boolean).join('، ') || MISSING],
];
