/*
 * Draws the summary and the amounts of a row that is already loaded, with no query of its own.
 * Values that are missing mostly go on as null or empty and Rows drops their line; the
 * counterparty number and the time in state get a placeholder instead, so their lines stay.
 */
import { toPersianDigits } from '@/core/text/digits';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Card } from '@/design/layout/Card';
import { daysInStateView } from '../orderState';
import type { OrderStateRow } from '../records';
import { joined } from '../texts';
import type { Fact } from './blocks';
import { Rows } from './Rows';

const TEXTS = {
  summary: 'خلاصه',
  amounts: 'مبالغ',
  none: '— ندارد —',
  since: (since: string) => ` — از ${since}`,
} as const;

/**
 * False is an answer and unknown is not: isRejected false gives 'ندارد', while null or undefined
 * gives null and the line disappears.
 */
const choice = (value: boolean | null | undefined, yes: string, no: string) =>
  value == null ? null : value ? yes : no;

/**
 * The start date is added just when there is a duration to attach it to; without one the result is
 * MISSING, whatever currentStateSinceStr holds.
 */
function timeInState(row: OrderStateRow): string {
  const days = daysInStateView(row);
  if (!days) return MISSING;
  const since = row.currentStateSinceStr;
  return since ? days.text + TEXTS.since(toPersianDigits(since)) : days.text;
}

/**
 * The `||` on the counterparty number also catches an empty string. An empty progressStr passes
 * through unchanged and is dropped by Rows.
 */
const summaryOf = (row: OrderStateRow): Fact[] => [
  ['شماره فاکتور', row.invoiceNoStr],
  ['شماره فاکتور مرجع', row.refNo],
  ['شماره طرف مقابل', row.counterpartyRefNo || TEXTS.none],
  ['نوع درخواست', row.orderTypeDesc],
  ['کاربر ایجادکننده', row.userName],
  ['مدت در وضعیت فعلی', timeInState(row)],
  ['برگشتی', choice(row.isRejected, 'دارد', 'ندارد')],
  ['تحویل حضوری', choice(row.isInPersonDelivery, 'بله', 'خیر')],
  ['استان / شهر', joined(row.prev, row.city)],
  ['مراحل طی‌شده', row.progressStr && toPersianDigits(row.progressStr)],
];

/**
 * Compares with null instead of testing for truth, so an amount of 0 is still shown, for instance
 * a discount of zero.
 */
const amountFact = (label: string, amount: number | null | undefined): Fact => [
  label,
  amount == null ? null : withRial(formatMoney(amount)),
];

export function SummaryTab({ row }: { row: OrderStateRow }) {
  return (
    <>
      <Card testID="card-order-summary" title={TEXTS.summary}>
        <Rows rows={summaryOf(row)} />
      </Card>
      <Card testID="card-order-amounts" title={TEXTS.amounts}>
        <Rows
          rows={[
            amountFact('ارزش ناخالص', row.sumGrossAmount),
            amountFact('تخفیف', row.sumDiscount),
            amountFact('ارزش خالص', row.netAmount),
            amountFact('ارزش تخصیص‌یافته', row.netAssignmentAmount),
          ]}
        />
      </Card>
    </>
  );
}
