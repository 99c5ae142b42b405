/*
 * Shows the head data of a receipt as a card of labelled rows, with a badge for initial stock.
 * Bill number, origin and warehouse come from the shared rules, so that other places can word them
 * the same way.
 */
import { formatJalaliDateTime } from '@/design/format/dates';
import { formatCode, formatMoney } from '@/design/format/money';
import type { RequisitionHeader } from '../../requisitions/records';
import { isInitialStock } from '../../requisitions/rules';
import { SummaryCard } from '../../SummaryCard';
import { billTextOf, originOf, receivingWarehouseOf } from '../rules';

/** What is known of the goods that are counted. */
export function ReceiptSummary({ row }: { row: RequisitionHeader }) {
  // Date and time are joined by two spaces, and an empty part is dropped first. Without an order
  // date the row gets no text, and a cost of 0 or null gives null, not «۰ ریال».
  const { date, time } = formatJalaliDateTime(row.orderDate);
  return (
    <SummaryCard
      testID="permanent-summary"
      title={`مرجع ${formatCode(row.referenceId)}`}
      badges={isInitialStock(row) ? [{ label: 'موجودی اولیه', tone: 'info' }] : undefined}
      rows={[
        { label: 'شماره بارنامه', value: billTextOf(row), ltr: true },
        { label: 'انبار', value: receivingWarehouseOf(row) },
        { label: 'تاریخ', value: row.orderDate && [date, time].filter(Boolean).join('  ') },
        { label: 'مبدا', value: originOf(row) },
        { label: 'باربری', value: row.transporterCompanyName },
        {
          label: 'مبلغ کرایه',
          value: row.transportationCost ? `${formatMoney(row.transportationCost)} ریال` : null,
        },
        { label: 'توضیحات', value: row.description },
      ]}
    />
  );
}
