import { fieldOf } from '@/core/writes/fields';
import { useField } from '@/core/writes/useField';
import { amountOfText, fractionProblem, readTypedAmount, wholeRialProblem } from '@/design/format/money';
import { useUntilPressIsOver } from '@/design/inputs/useUntilPressIsOver';
import { useShownInLines } from '../queries';
import type { InvoiceLine } from '../records';
import { discountAmountOf, discountCaption, parseNumberText, typedDiscount } from '../rules';
import { lineCells, valuesOf } from './writes';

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

/** Only a typed price must be whole Rial: one that is stored, or comes from the catalog, may not be. */
export const priceProblem = (text: string, known: readonly (number | null | undefined)[]) =>
  known.includes(amountOfText(text)) ? undefined : wholeRialProblem(text);

function readQty(text: string) {
  const qty = parseNumberText(text) ?? 0;
  return qty >= 1 && Number.isSafeInteger(qty) ? { value: qty } : {};
}

type Terms = { orderHeaderId: string; service: boolean; basePrice: number | undefined };

/** The cells of a line's card. What is typed is read as it is shown; nothing comes of what is no number. */
export function useCells(line: InvoiceLine, { orderHeaderId, service, basePrice }: Terms) {
  const shown = useShownInLines(orderHeaderId);
  const input = { orderHeaderId, line };
  const stored = valuesOf(line);
  const qty = useField({ ...shown, field: fieldOf(lineCells.qty, input), stored: stored.qty });
  const price = useField({ ...shown, field: fieldOf(lineCells.price, input), stored: stored.price });
  const discount = useField({ ...shown, field: fieldOf(lineCells.discount, input), stored: stored.discount });

  function readPrice(text: string) {
    const amount = readTypedAmount(text);
    const problem = priceProblem(amount, [line.price, basePrice]);
    return problem ? { problem } : { value: amountOfText(amount) ?? undefined };
  }
  function readDiscount(text = '') {
    const value = amountOfText(readTypedAmount(text, { decimals: true }));
    return value === null ? undefined : typedDiscount(value, line.discount ?? 0);
  }

  const wrongPrice = useUntilPressIsOver(readPrice(price.text ?? '').problem);
  // A new quantity or price may still be on its way.
  const discountBase = allocatedValueAt(line, { qty: qty.value, price: price.value }, service);
  const discountAmount = discountAmountOf(discount.value, discountBase);
  const shownDiscount = readDiscount(discount.text) ?? { amount: discountAmount };
  return {
    qty: { ...qty, type: (text: string) => qty.type(text, readQty(text)) },
    price: {
      ...price,
      type: (text: string) => price.type(text, readPrice(text)),
      problem: price.problem ?? wrongPrice,
    },
    discount: {
      ...discount,
      value: discountAmount,
      type: (text: string) =>
        discount.type(text, { value: readDiscount(text), problem: fractionProblem(text) }),
      /** Stays when the field is left, so that nothing below moves from under the finger. */
      caption:
        (shownDiscount.percent ?? shownDiscount.amount) ? discountCaption(shownDiscount, discountBase) : null,
    },
  };
}

export type Cells = ReturnType<typeof useCells>;
