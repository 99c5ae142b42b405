import { toPersianDigits } from '@/core/text/digits';
import { change, type Edit, step } from '@/core/writes/kinds';
import { assignLine, bulkAllocate, fetchInvoiceLines, fetchLineWarehouses } from './api';
import { changedRowsOf } from './lines/changedRows';
import type { BulkAllocation, InvoiceLine, LineAssignment, LineWarehouse } from './records';

type Assignment = { orderHeaderId: string } & LineAssignment & Edit<{ qty: number }>;

/** A bulk allocation, with the lines as they stood when its form was opened. */
type BulkInput = {
  allocation: BulkAllocation;
  lines: readonly InvoiceLine[] | undefined;
  warehouseNames: ReadonlyMap<string, string>;
};

const isIn = ({ rowNumber }: InvoiceLine, range: BulkAllocation['assignmentRows'][number]) =>
  rowNumber != null && rowNumber >= range.fromRowNumber && rowNumber <= range.toRowNumber;

const linesIn = (lines: readonly InvoiceLine[], { assignmentRows }: BulkAllocation) =>
  lines.filter((line) => assignmentRows.some((range) => isIn(line, range)));

/** The rows of a bulk allocation that are no more as the user saw them, in words. */
function bulkDifference(
  lines: readonly InvoiceLine[],
  { allocation, lines: seen }: BulkInput,
): string | null {
  const rows =
    seen &&
    changedRowsOf(lines, linesIn(seen, allocation), (line) => [
      line.rowNumber,
      line.qty ?? 0,
      line.assignmentQty ?? 0,
      line.warehouseQty ?? '',
    ]);
  return rows
    ? `در این فاصله ${rows} تغییر کرده است. اگر باز هم همین تخصیص را می‌خواهید، دوباره بزنید.`
    : null;
}

/** Whether all lines hold what they need, and each a part of it where it was to come from. */
const isAllocated = (lines: readonly InvoiceLine[], { allocation, warehouseNames }: BulkInput) =>
  lines.length > 0 &&
  lines.every(
    (line) =>
      (line.assignmentQty ?? 0) >= (line.qty ?? 0) &&
      allocation.assignmentRows
        .filter((range) => isIn(line, range))
        .every(({ warehouseId }) =>
          String(line.warehouseQty ?? '').includes(warehouseNames.get(warehouseId ?? '') ?? ''),
        ),
  );

export const allocationWrites = {
  /** Gives the quantity that the server accepted, when it tells. */
  allocate: change<Assignment, { qty: number }, LineWarehouse, number | null>({
    record: ({ orderHeaderId, orderDetailId, warehouseId }) => [
      'invoice',
      orderHeaderId,
      'line',
      orderDetailId,
      'allocation',
      warehouseId,
    ],
    read: async ({ orderDetailId, warehouseId }) =>
      (await fetchLineWarehouses(orderDetailId)).find((row) => row.warehouseId === warehouseId),
    valuesOf: ({ assignmentQty }) => ({ qty: assignmentQty ?? 0 }),
    names: { qty: 'تخصیص' },
    textOf: (_, { qty }) => toPersianDigits(qty),
    isOneField: true,
    send: ({ qty }, { orderDetailId, warehouseId }) => assignLine({ orderDetailId, warehouseId, qty }),
    found: ({ assignmentQty }) => assignmentQty ?? 0,
  }),

  bulkAllocate: step<BulkInput, readonly InvoiceLine[], void>({
    // Of all lines.
    record: ({ allocation }) => ['invoice', allocation.orderHeaderId, 'line'],
    read: async ({ allocation }) =>
      linesIn((await fetchInvoiceLines(allocation.orderHeaderId)).rows, allocation),
    isDone: isAllocated,
    isSeen: () => true,
    differs: bulkDifference,
    send: ({ allocation }) => bulkAllocate(allocation),
  }),
};
