import { toPersianDigits } from '@/core/text/digits';
import type { FactRow } from '@/core/writes/facts';
import type { InvoiceLine } from '../records';

/** The lines of an invoice as facts that somebody agrees to; by their quantities unless it is about more. */
export const lineFacts = (
  lines: readonly InvoiceLine[],
  shownOf: (line: InvoiceLine) => string | number = ({ qty }) => qty ?? 0,
): FactRow[] =>
  lines.map((line) => ({
    id: line.orderDetailId,
    name: toPersianDigits(line.rowNumber ?? 0),
    value: shownOf(line),
  }));
