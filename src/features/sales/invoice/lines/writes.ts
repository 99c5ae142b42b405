import { ApiError } from '@/core/http/envelope';
import { toPersianDigits } from '@/core/text/digits';
import type { Facts } from '@/core/writes/facts';
import { isLost, skipToast } from '@/core/writes/failures';
import type { FieldKind } from '@/core/writes/field';
import { isOwnValue } from '@/core/writes/fields';
import { change, creation, type Edit, removal } from '@/core/writes/kinds';
import { formatMoney } from '@/design/format/money';
import { addLine, deleteLine, fetchInvoiceLines, fetchLine, updateLine } from '../api';
import type { Discount, InvoiceLine, LineField, LineValues, NewLine } from '../records';
import { discountAmountOf, holdsDiscount, percentText } from '../rules';

type OneLine = { orderHeaderId: string; line: InvoiceLine };
type SomeValues = Partial<LineValues>;
/** Of one value, as each goes out in a call of its own. */
export type LineChange = OneLine & Edit<SomeValues>;

const NAMES = { qty: 'تعداد', price: 'قیمت', discount: 'تخفیف' } as const satisfies Record<LineField, string>;

const recordOf = ({ orderHeaderId, line }: OneLine) => ['invoice', orderHeaderId, 'line', line.orderDetailId];
const readLine = ({ orderHeaderId, line }: OneLine) => fetchLine(orderHeaderId, line);

export const valuesOf = ({ qty, price, discount, assignmentAmt }: InvoiceLine): LineValues => ({
  qty: qty ?? 0,
  price: price ?? 0,
  discount: {
    amount: discount ?? 0,
    percent: assignmentAmt ? (100 * (discount ?? 0)) / assignmentAmt : undefined,
  },
});

function textOf(name: LineField, { qty, price, discount }: SomeValues): string {
  if (name === 'qty') return toPersianDigits(qty ?? 0);
  if (name === 'price') return formatMoney(price);
  const { amount, percent = 0 } = discount ?? {};
  return amount === undefined ? `${toPersianDigits(percentText(percent))}٪` : formatMoney(amount);
}

/** Gives the line as it stands then. */
async function write({ qty, price, discount }: SomeValues, line: InvoiceLine): Promise<InvoiceLine> {
  const amount = discount && discountAmountOf(discount, line.assignmentAmt ?? 0);
  await updateLine({ orderDetailId: line.orderDetailId, orderQty: qty, price, discount: amount });
  return { ...line, qty: qty ?? line.qty, price: price ?? line.price, discount: amount ?? line.discount };
}

/** What its user reads of a value that was refused, in place of the service's own message. */
export function refusalText(name: LineField, line: InvoiceLine, error: unknown): string {
  skipToast(error);
  const reason = error instanceof ApiError && error.serverMessage?.description;
  const old = textOf(name, valuesOf(line));
  return [`ثبت انجام نشد؛ ${NAMES[name]} به مقدار قبلی برگشت: ${old}`, reason].filter(Boolean).join('. ');
}

/** A cell of a line's card, which is written as soon as it is left. */
const cell = <Name extends LineField>(
  name: Name,
  holds?: (line: InvoiceLine, value: LineValues[Name]) => boolean,
): FieldKind<OneLine, LineValues[Name], InvoiceLine> => ({
  record: (input) => [...recordOf(input), name],
  // A percentage is one of what the quantity and the price before it have made of the line.
  turn: recordOf,
  nameOf: ({ line }) => `${NAMES[name]} «${toPersianDigits(line.partNumber ?? '')}»`,
  textOf: (value) => textOf(name, { [name]: value }),
  read: readLine,
  valueOf: (line) => valuesOf(line)[name],
  holds,
  async send(value, _, line) {
    const written = await write({ [name]: value }, line).catch((error) => {
      throw isLost(error) ? error : new ApiError('business', refusalText(name, line, error));
    });
    return valuesOf(written)[name];
  },
});

export const lineCells = {
  qty: cell('qty'),
  price: cell('price'),
  discount: cell('discount', holdsDiscount),
};

/** A discount moves with the quantity and the price by itself: it counts as the one that is typed, or was seen. */
const discountIn = (line: InvoiceLine, { typed, seen }: Edit<SomeValues>): Discount =>
  [typed.discount, seen.discount].find((one) => one && holdsDiscount(line, one)) ?? valuesOf(line).discount;

const factsOf = (line: InvoiceLine, isOwn: (name: 'qty' | 'price') => boolean = () => false): Facts =>
  Object.fromEntries(
    (['qty', 'price'] as const).map((name) => [
      NAMES[name],
      isOwn(name) ? undefined : textOf(name, valuesOf(line)),
    ]),
  );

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
    updateRow: async ({ orderDetailId }, { orderQty }) => {
      await updateLine({ orderDetailId, orderQty });
      return orderDetailId;
    },
  }),

  changeLine: change<LineChange, SomeValues, InvoiceLine, void>({
    record: (input) => [...recordOf(input), ...Object.keys(input.typed)],
    read: readLine,
    valuesOf: (line, edit) => ({ ...valuesOf(line), discount: discountIn(line, edit) }),
    names: NAMES,
    textOf: (name, _, line) => textOf(name, valuesOf(line)),
    send: async (_, { typed }, line) => void (await write(typed, line)),
  }),

  deleteLine: removal<OneLine, InvoiceLine, void>({
    record: recordOf,
    read: readLine,
    seen: ({ line }) => factsOf(line),
    // What was typed here is nobody else's change.
    facts: (line, input) => factsOf(line, (name) => isOwnValue([...recordOf(input), name], line[name])),
    send: ({ orderHeaderId }, { orderDetailId }) => deleteLine(orderHeaderId, orderDetailId),
  }),
};
