/*
 * Describes two server writes that allocate invoice lines to warehouses: one quantity for one line
 * and warehouse, and a bulk order over ranges of row numbers. Each pairs its `send` with a `read`
 * that fetches the same data from the server, so what was sent can be set against what is stored.
 * The bulk record key is the leading part of the single one, so it covers all lines of the
 * invoice. In the bulk write, `linesIn` picks the affected lines both from the form's snapshot and
 * from the fresh read, and `isAllocated` judges the result.
 */
import { toPersianDigits } from '@/core/text/digits';
import type { FieldKind } from '@/core/writes/field';
import { step } from '@/core/writes/kinds';
import { isAlike } from '@/core/writes/same';
import { assignLine, bulkAllocate, fetchInvoiceLines, fetchLineWarehouses } from './api';
import { lineFacts } from './lines/facts';
import type { BulkAllocation, InvoiceLine, LineWarehouse } from './records';

type OneWarehouse = {
  orderHeaderId: string;
  line: Pick<InvoiceLine, 'orderDetailId' | 'partNumber'>;
  warehouse: Pick<LineWarehouse, 'warehouseId' | 'warehouseName'>;
};

/** What a line is to hold in a warehouse. */
export const allocation: FieldKind<OneWarehouse, number, LineWarehouse> = {
  record: ({ orderHeaderId, line, warehouse }) => [
    'invoice',
    orderHeaderId,
    'line',
    line.orderDetailId,
    'allocation',
    warehouse.warehouseId,
  ],
  nameOf: ({ line, warehouse }) =>
    `تخصیص «${toPersianDigits(line.partNumber ?? '')}» از «${warehouse.warehouseName ?? ''}»`,
  // Searches the warehouses fetched for the line; the result is undefined when this warehouse is
  // not among them.
  read: async ({ line, warehouse }) =>
    (await fetchLineWarehouses(line.orderDetailId)).find((row) => row.warehouseId === warehouse.warehouseId),
  // A warehouse with no quantity counts as 0, so it equals a wish for 0.
  valueOf: ({ assignmentQty }) => assignmentQty ?? 0,
  send: (qty, { line, warehouse }) =>
    assignLine({ orderDetailId: line.orderDetailId, warehouseId: warehouse.warehouseId, qty }),
};

/** A bulk allocation, with the lines as they stood when its form was opened. */
type BulkInput = {
  allocation: BulkAllocation;
  lines: readonly InvoiceLine[];
  warehouseNames: ReadonlyMap<string, string>;
};

/**
 * Both ends belong to the range: 3 to 5 takes rows 3, 4 and 5. A line without a row number is in
 * no range.
 */
const isIn = ({ rowNumber }: InvoiceLine, range: BulkAllocation['assignmentRows'][number]) =>
  rowNumber != null && rowNumber >= range.fromRowNumber && rowNumber <= range.toRowNumber;

/**
 * Filters the lines rather than the ranges, so a line in two overlapping ranges appears once and
 * the order of the lines is kept.
 */
const linesIn = (lines: readonly InvoiceLine[], { assignmentRows }: BulkAllocation) =>
  lines.filter((line) => assignmentRows.some((range) => isIn(line, range)));

/** The warehouses that a line is allocated from: "انبار مرکزی: ۴، انبار فروشگاه: ۲". */
const sourcesOf = ({ warehouseQty }: InvoiceLine) =>
  String(warehouseQty ?? '')
    .split('،')
    .map((source) => source.replace(/:[^:]*$/, ''));

/**
 * Whether all lines hold what they need, and each a part of it where it was to come from: the rest was there before.
 */
const isAllocated = (
  lines: readonly InvoiceLine[],
  { allocation: { assignmentRows }, warehouseNames }: BulkInput,
) =>
  lines.length > 0 &&
  lines.every(
    (line) =>
      (line.assignmentQty ?? 0) >= (line.qty ?? 0) &&
      assignmentRows
        .filter((range) => isIn(line, range))
        .every(({ warehouseId }) =>
          sourcesOf(line).some((source) => isAlike(source, warehouseNames.get(warehouseId ?? ''))),
        ),
  );

/**
 * Prefers the text that names the warehouses, because it also changes when the same total moves
 * from one warehouse to another. An empty or missing text falls back to the quantity, and that to
 * 0.
 */
const allocationOf = ({ assignmentQty, warehouseQty }: InvoiceLine) => warehouseQty || (assignmentQty ?? 0);

export const allocationWrites = {
  bulkAllocate: step<BulkInput, readonly InvoiceLine[], void>({
    // Of all lines.
    record: ({ allocation: { orderHeaderId } }) => ['invoice', orderHeaderId, 'line'],
    read: async (input) =>
      linesIn((await fetchInvoiceLines(input.allocation.orderHeaderId)).rows, input.allocation),
    // Builds its facts from the lines as the form held them, under the same two labels as `facts`,
    // so that the two results can be compared label by label.
    seen({ lines, allocation: body }) {
      const rows = linesIn(lines, body);
      return { 'تعداد ردیف': lineFacts(rows), 'تخصیص ردیف': lineFacts(rows, allocationOf) };
    },
    // The allocation entry becomes undefined once `isAllocated` holds; until then it carries what
    // the lines hold now.
    facts: (rows, input) => ({
      'تعداد ردیف': lineFacts(rows),
      'تخصیص ردیف': isAllocated(rows, input) ? undefined : lineFacts(rows, allocationOf),
    }),
    isDone: isAllocated,
    canStart: () => true,
    send: ({ allocation: body }) => bulkAllocate(body),
  }),
};
