import { toPersianDigits } from '@/core/text/digits';
import { change, creation, removal } from '@/core/writes/kinds';
import { formatMoney } from '@/design/format/money';
import { addLine, deleteLine, fetchInvoiceLines, fetchLine, updateLine } from '../api';
import type { InvoiceLine, LineChange, LineUpdate, LineValues, NewLine } from '../records';
import { discountAmountOf } from '../rules';

type OneInvoice = { orderHeaderId: string };
type OneLine = OneInvoice & { line: Pick<InvoiceLine, 'orderDetailId' | 'rowNumber'> };

const readLine = ({ orderHeaderId, line }: OneLine) => fetchLine(orderHeaderId, line);

/** The Rial of a typed discount, a percentage being one of what is allocated by now. */
const lineDiscountOf = (discount: LineValues['discount'], { assignmentAmt }: InvoiceLine): number =>
  typeof discount === 'number' ? discount : discountAmountOf(discount.percent, assignmentAmt ?? 0);

const isSameAmount = (one: number, other: number) => Math.abs(one - other) < 1;

/** Whether a line's discount is still the same share: it moves with the quantity and the price by itself. */
const hasSameShare = (line: InvoiceLine, seen: InvoiceLine): boolean =>
  !!seen.assignmentAmt &&
  isSameAmount(line.discount ?? 0, ((seen.discount ?? 0) * (line.assignmentAmt ?? 0)) / seen.assignmentAmt);

function lineValuesOf(line: InvoiceLine, { seen, typed, line: seenLine }: LineChange): LineValues {
  const values = { qty: line.qty ?? 0, price: line.price ?? 0, discount: line.discount ?? 0 };
  if (typed.discount === undefined) return values;
  if (isSameAmount(lineDiscountOf(typed.discount, line), values.discount)) {
    return { ...values, discount: typed.discount };
  }
  return hasSameShare(line, seenLine) ? { ...values, discount: seen.discount ?? 0 } : values;
}

function lineUpdateOf({ typed }: LineChange, line: InvoiceLine): LineUpdate {
  const { orderDetailId } = line;
  if (typed.qty !== undefined) return { orderDetailId, orderQty: typed.qty };
  if (typed.price !== undefined) return { orderDetailId, price: typed.price };
  return { orderDetailId, discount: lineDiscountOf(typed.discount ?? 0, line) };
}

const lineChange = (isOneField: boolean) =>
  change<OneInvoice & LineChange, Partial<LineValues>, InvoiceLine, void>({
    record: ({ orderHeaderId, line, typed }) => [
      'invoice',
      orderHeaderId,
      'line',
      line.orderDetailId,
      ...Object.keys(typed),
    ],
    read: readLine,
    valuesOf: lineValuesOf,
    names: { qty: 'تعداد', price: 'قیمت', discount: 'تخفیف' },
    textOf: (name, _, line) =>
      name === 'qty' ? toPersianDigits(line.qty ?? 0) : formatMoney(line[name] ?? 0),
    isOneField,
    send: (_, input, line) => updateLine(lineUpdateOf(input, line)),
  });

export const lineWrites = {
  /** Gives the id of the new line, or null where nobody tells it. */
  addLine: creation<NewLine, InvoiceLine, string | null>({
    record: ({ orderHeaderId, marketSourceBaseItemId }) => [
      'invoice',
      orderHeaderId,
      'line',
      'new',
      marketSourceBaseItemId,
    ],
    read: async ({ orderHeaderId, marketSourceBaseItemId, ownerMarketSourceBaseItemId }) =>
      (await fetchInvoiceLines(orderHeaderId)).rows.filter(({ msbiId, itemNumber }) =>
        // A line may name its item by the seller's own id alone.
        msbiId
          ? msbiId === marketSourceBaseItemId
          : !!itemNumber && itemNumber === ownerMarketSourceBaseItemId,
      ),
    idOf: ({ orderDetailId }) => orderDetailId,
    isOf: ({ qty }, { orderQty }) => qty === orderQty,
    send: addLine,
    found: ({ orderDetailId }) => orderDetailId,
    correct: async ({ orderDetailId }, { orderQty }) => {
      await updateLine({ orderDetailId, orderQty });
      return orderDetailId;
    },
  }),

  /** For the fields of a line's card, which are written one by one as they are left. */
  changeLineField: lineChange(true),
  changeLine: lineChange(false),

  deleteLine: removal<OneLine, InvoiceLine, void>({
    record: ({ orderHeaderId, line }) => ['invoice', orderHeaderId, 'line', line.orderDetailId],
    read: readLine,
    send: ({ orderHeaderId }, { orderDetailId }) => deleteLine(orderHeaderId, orderDetailId),
  }),
};
