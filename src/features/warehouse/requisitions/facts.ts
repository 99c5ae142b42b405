/*
 * Gathers the labelled facts of one requisition row, with codes, quantities and the date already
 * formatted for display.
 */
import { formatJalaliDateTime } from '@/design/format/dates';
import { formatCode } from '@/design/format/money';
import type { RequisitionHeader } from './records';

/** What the summaries of a requisition tell; each screen chooses of it. */
export function factsOf(row: RequisitionHeader) {
  const { date, time } = formatJalaliDateTime(row.insertDate);
  // A missing reference or mobile becomes null instead of being formatted, and a missing
  // insertDate is passed on as it is. An empty date or time is filtered out before joining, so no
  // stray spaces remain.
  return {
    reference: { label: 'شماره مرجع', value: row.referenceId ? formatCode(row.referenceId) : null },
    customer: { label: 'مشتری', value: row.detailOwnerBusinessName },
    from: { label: 'انبار ارسال کننده', value: row.fromWarehouseName },
    to: { label: 'انبار مقصد', value: row.toWarehouseName },
    date: { label: 'تاریخ', value: row.insertDate && [date, time].filter(Boolean).join('  ') },
    size: {
      label: 'اقلام / مجموع',
      value: `${formatCode(row.rdCountRows)} قلم، ${formatCode(row.rdSumQty)} عدد`,
    },
    mobile: { label: 'موبایل', value: row.buyerMobile ? formatCode(row.buyerMobile) : null, ltr: true },
    registeredBy: { label: 'ثبت‌کننده', value: row.referenceInsertUserName },
  };
}
