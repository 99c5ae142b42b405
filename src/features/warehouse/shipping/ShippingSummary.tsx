/*
 * Turns a requisition into the badges and labelled rows of a summary card. Rows shared with other
 * views come from `factsOf`, and those about shipping are made here and put between them, so the
 * order of the array is the order of the facts. A missing value is mostly handed on as null, but a
 * missing bill number is said in words.
 */
import { formatCode, formatMoney } from '@/design/format/money';
import { factsOf } from '../requisitions/facts';
import { CollectionWarehouseChips } from '../requisitions/lines/CollectionWarehouses';
import type { RequisitionHeader } from '../requisitions/records';
import { hasBillNumber, isAwaitingInvoice, isEntered, isWarehouseTransfer } from '../requisitions/rules';
import { SummaryCard } from '../SummaryCard';

/** What is known of a requisition and of its way. */
export function ShippingSummary({ row }: { row: RequisitionHeader }) {
  const facts = factsOf(row);
  // Empty values need care below. A cost of 0 counts as none and gives null, not '0 ریال'. The
  // address uses `||`, not `??`, so an empty target address also gives way to the other one.
  const { billOfLanding, invoiceNo, transporterCompanyName: carrier, transportationCost: cost } = row;
  // Each optional badge is spread from an array of one or none, so the list holds no gaps: a row
  // without a kind that still awaits its invoice gets exactly one badge.
  return (
    <SummaryCard
      testID="shipping-summary"
      title={formatCode(row.factorId)}
      badges={[
        ...(row.requisitionKindDesc
          ? [{ label: row.requisitionKindDesc, tone: isWarehouseTransfer(row) ? 'info' : 'neutral' } as const]
          : []),
        ...(isAwaitingInvoice(row) ? [{ label: 'بی‌فاکتور', tone: 'warning' } as const] : []),
      ]}
      rows={[
        facts.reference,
        { label: 'شماره فاکتور', value: invoiceNo ? formatCode(invoiceNo) : null },
        facts.customer,
        facts.from,
        facts.to,
        { label: 'آدرس مقصد', value: row.toWarehouseAddress || row.warehouseAddress },
        facts.date,
        facts.size,
        facts.mobile,
        hasBillNumber(billOfLanding)
          ? { label: 'شماره بارنامه', value: formatCode(billOfLanding), ltr: true }
          : { label: 'شماره بارنامه', value: 'ثبت نشده' },
        { label: 'باربری', value: isEntered(carrier) ? carrier : null },
        { label: 'مبلغ کرایه', value: cost ? `${formatMoney(cost)} ریال` : null },
        { label: 'توضیحات', value: row.description },
      ]}
    >
      <CollectionWarehouseChips value={row.collectionWarehouses} />
    </SummaryCard>
  );
}
