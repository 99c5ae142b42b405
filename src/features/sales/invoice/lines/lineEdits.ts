import { useEffect, useRef } from 'react';
import { Keyboard } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { useWaitingEdit } from '@/core/writes/debouncedQty';
import { isUnknown, WriteStopped } from '@/core/writes/write';
import { nextTask } from '@/core/writes/writeQueue';
import { showToast } from '@/design/feedback/toast';
import { amountOfText, formatMoney, wholeRialProblem } from '@/design/format/money';
import type { InvoiceLine, LineChange, LineField } from '../records';
import { isPercent, parseNumberText } from '../rules';

const FIELDS = {
  qty: { name: 'تعداد', format: toPersianDigits },
  price: { name: 'قیمت', format: formatMoney },
  discount: { name: 'تخفیف', format: formatMoney },
} as const satisfies Record<LineField, { name: string; format: (value: number) => string }>;

/** A change that was stopped has said more than that already. */
export function warnOfRevert(field: LineField, value: number | null | undefined, error?: unknown) {
  if (error instanceof WriteStopped) return;
  const { name, format } = FIELDS[field];
  showToast(`ثبت انجام نشد؛ ${name} به مقدار قبلی برگشت: ${format(value ?? 0)}`, 'warning');
}

/**
 * What a typed number asks for, in place of what stood there (`seen`). A stored discount of up to 100 Rial that is typed
 * again is no percentage.
 */
export function changeOf(field: LineField, value: number, seen: number, line: InvoiceLine): LineChange {
  const isShare = field === 'discount' && value > 0 && isPercent(value) && value !== line.discount;
  return { line, seen: { [field]: seen }, typed: { [field]: isShare ? { percent: value } : value } };
}

/**
 * What a line's allocated pieces will be worth once its quantity and price are changed. Fewer pieces go back to their
 * warehouse, more wait for an allocation; a service needs none.
 */
export function allocatedValueAt(
  { assignmentAmt, price: oldPrice, qty: oldQty }: InvoiceLine,
  { qty, price }: { qty: number | null; price: number | null },
  service: boolean,
): number {
  const value = assignmentAmt ?? 0;
  if (!oldPrice) return value;
  const pieces = value / oldPrice;
  const wanted = qty ?? oldQty ?? pieces;
  return Math.round((service ? wanted : Math.min(pieces, wanted)) * (price ?? oldPrice));
}

export function readQty(text: string): number | null {
  const qty = parseNumberText(text) ?? 0;
  return qty >= 1 && Number.isSafeInteger(qty) ? qty : null;
}

/** What stands in a field is written before something opens over the card: a tap alone does not leave the field. */
export const leaveFieldThen = (run: () => void) => () => {
  Keyboard.dismiss();
  run();
};

/** Only a typed price must be whole Rial: one that is stored, or comes from the catalog, may not be. */
export const priceProblem = (text: string, known: readonly (number | null | undefined)[]) =>
  known.includes(amountOfText(text)) ? undefined : wholeRialProblem(text);

type SaveLine = (change: LineChange) => Promise<unknown>;

/** Writes a field that has changed. When it ends the line is read again, and shows what is stored. */
function useSaveField(line: InvoiceLine, onSave: SaveLine) {
  const shown = useRef(line);
  /** With the discount before: it moves with the quantity and the price while another one is typed. */
  const earlier = useRef(line);
  const writesUnderway = useRef(0);
  /** Fields of which nobody knows whether their last write arrived. */
  const unsure = useRef(new Set<LineField>());
  useEffect(() => {
    if (shown.current.discount !== line.discount) earlier.current = shown.current;
    shown.current = line;
  });

  return async (field: LineField, value: number | null, seen: number | null) => {
    // Until earlier writes are through, the stored value is not what the server will hold.
    const stored = line[field] ?? 0;
    const isUnsure = unsure.current.has(field);
    if (value === null || (value === stored && !writesUnderway.current && !isUnsure)) return 'unchanged';
    writesUnderway.current += 1;
    try {
      // After a lost write the field still shows what was typed, which nobody has stored for certain.
      const old = isUnsure ? stored : (seen ?? 0);
      const seenLine = field === 'discount' && old !== line.discount ? earlier.current : line;
      await onSave(changeOf(field, value, old, seenLine));
      unsure.current.delete(field);
    } catch (error) {
      if (isUnknown(error)) {
        unsure.current.add(field);
        throw error;
      }
      await nextTask();
      warnOfRevert(field, shown.current[field], error);
    } finally {
      writesUnderway.current -= 1;
    }
    return 'unchanged';
  };
}

/** The texts of a line's fields while they are edited on its card. */
export function useLineEdits(
  line: InvoiceLine,
  {
    orderHeaderId,
    service,
    basePrice,
    onSave,
  }: { orderHeaderId: string; service: boolean; basePrice?: number; onSave: SaveLine },
) {
  const save = useSaveField(line, onSave);
  const storedText = (field: LineField) => String(line[field] ?? 0);
  const writeKey = (field: LineField) => ({
    recordId: orderHeaderId,
    lineId: `${line.orderDetailId}:${field}`,
  });
  const problemOf = (text: string) => priceProblem(text, [line.price, basePrice]);
  const savePrice = (text: string, seen: string) => {
    if (!problemOf(text)) return save('price', amountOfText(text), amountOfText(seen));
    warnOfRevert('price', line.price);
    return 'unchanged';
  };

  const qty = useWaitingEdit(
    storedText('qty'),
    (text, seen) => save('qty', readQty(text), readQty(seen)),
    writeKey('qty'),
  );
  const price = useWaitingEdit(storedText('price'), savePrice, writeKey('price'));
  const discount = useWaitingEdit(
    storedText('discount'),
    (text, seen) => save('discount', amountOfText(text), amountOfText(seen)),
    writeKey('discount'),
  );
  // A new quantity or price may still be on its way when the discount is typed.
  const expected = { qty: readQty(qty.value), price: amountOfText(price.value) };
  return {
    qty,
    price,
    discount,
    priceProblem: problemOf(price.value),
    discountBase: allocatedValueAt(line, expected, service),
  };
}

export type LineEdits = ReturnType<typeof useLineEdits>;
export type LineEdit = LineEdits[LineField];
