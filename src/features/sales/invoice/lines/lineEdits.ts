import { useEffect, useRef } from 'react';
import { toPersianDigits } from '@/core/digits';
import { showToast } from '@/design/feedback/toast';
import { formatMoney } from '@/design/format/money';
import { useWaitingEdit } from '../../../buying/quantity/debouncedQty';
import { nextTask } from '../../../buying/quantity/lineWrites';
import type { InvoiceLine, LinePatch } from '../records';
import { itemDiscountAmountOf, parseNumberText } from '../rules';

export type LineField = 'qty' | 'price' | 'discount';

const FIELDS = {
  qty: { name: 'تعداد', format: toPersianDigits, patch: (orderQty) => ({ orderQty }) },
  price: { name: 'قیمت', format: formatMoney, patch: (price) => ({ price }) },
  discount: { name: 'تخفیف', format: formatMoney, patch: (discount) => ({ discount }) },
} as const satisfies Record<
  LineField,
  { name: string; format: (value: number) => string; patch: (value: number) => LinePatch }
>;

export const patchOf = (field: LineField, value: number): LinePatch => FIELDS[field].patch(value);

export function warnOfRevert(field: LineField, value: number | null | undefined) {
  const { name, format } = FIELDS[field];
  showToast(`ثبت انجام نشد؛ ${name} به مقدار قبلی برگشت: ${format(value ?? 0)}`, 'warning');
}

/** The amount of a typed discount. A stored one of up to 100 Rial that is typed again is no percentage. */
export function typedDiscountOf(text: string, { discount }: InvoiceLine, base: number): number | null {
  if (base <= 0) return null;
  return parseNumberText(text) === (discount ?? 0) ? (discount ?? 0) : itemDiscountAmountOf(text, base);
}

/** The value of what a line has allocated, at another unit price. */
export function allocatedValueAt({ assignmentAmt, price: oldPrice }: InvoiceLine, price: number): number {
  const value = assignmentAmt ?? 0;
  return oldPrice ? Math.round((value / oldPrice) * price) : value;
}

function readQty(text: string): number | null {
  const qty = parseNumberText(text) ?? 0;
  return qty >= 1 && Number.isSafeInteger(qty) ? qty : null;
}

type SaveLine = (patch: LinePatch) => Promise<unknown>;

/** Writes a field that has changed. When it ends the line is read again, and shows what is stored. */
function useSaveField(line: InvoiceLine, onSave: SaveLine) {
  const shown = useRef(line);
  const writesUnderway = useRef(0);
  useEffect(() => {
    shown.current = line;
  });

  return async (field: LineField, value: number | null) => {
    // Until earlier writes are through, the stored value is not what the server will hold.
    const isStored = value === (line[field] ?? 0) && !writesUnderway.current;
    if (value === null || isStored) return 'unchanged';
    writesUnderway.current += 1;
    try {
      await onSave(patchOf(field, value));
    } catch {
      await nextTask();
      warnOfRevert(field, shown.current[field]);
    }
    writesUnderway.current -= 1;
    return 'unchanged';
  };
}

/** The texts of a line's fields while they are edited on its card. */
export function useLineEdits(line: InvoiceLine, orderHeaderId: string, onSave: SaveLine) {
  const save = useSaveField(line, onSave);
  const storedText = (field: LineField) => String(line[field] ?? 0);
  const writeKey = (field: LineField) => ({ orderHeaderId, itemId: `${line.orderDetailId}:${field}` });
  const qty = useWaitingEdit(storedText('qty'), (text) => save('qty', readQty(text)), writeKey('qty'));
  const price = useWaitingEdit(
    storedText('price'),
    (text) => save('price', parseNumberText(text)),
    writeKey('price'),
  );
  // A new price may still be on its way when the discount is typed.
  const discountBase = allocatedValueAt(line, parseNumberText(price.value) ?? line.price ?? 0);
  const discount = useWaitingEdit(
    storedText('discount'),
    (text) => save('discount', typedDiscountOf(text, line, discountBase)),
    writeKey('discount'),
  );
  return { qty, price, discount, discountBase };
}

export type LineEdits = ReturnType<typeof useLineEdits>;
export type LineEdit = LineEdits[LineField];
