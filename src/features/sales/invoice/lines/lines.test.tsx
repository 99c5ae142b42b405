/*
 * Runs the line card, the edit sheet and the item history sheet against a small server in memory,
 * under fake timers. `serveLine` holds one line, stores the patches it accepts and records all
 * that arrive, so a test can compare what was sent with what the fields show. `Card` and `Sheet`
 * take their line from the invoice query, so a stored value comes back on the screen by being read
 * again. `order`, `isCut` and the timers are shared by the module and set anew before each test;
 * the server has to be set up before anything is rendered.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';
import { ApiError } from '@/core/http/envelope';
import { settleFields } from '@/core/writes/fields';
import { LATE_MS } from '@/core/writes/late';
import { useFinishedTyping } from '@/core/writes/useField';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { showInApp } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { SaleKindProvider } from '../../kinds';
import { useInvoiceLines } from '../queries';
import type { InvoiceLine } from '../records';
import { InvoiceLineCard } from './InvoiceLineCard';
import { ItemHistorySheet } from './ItemHistorySheet';
import { LineEditSheet } from './LineEditSheet';

/**
 * One of two pieces is allocated, so `assignmentAmt` is the price of one, and percentages are
 * taken from 1,234,567. The discount of 50 Rial lies below 100 on purpose of the tests that tell a
 * small stored amount from a percentage.
 */
const LINE: InvoiceLine = {
  orderDetailId: 'l',
  rowNumber: 3,
  partNumber: 'K-5',
  itemDesc: 'لنت',
  qty: 2,
  price: 1_234_567,
  discount: 50,
  assignmentQty: 1,
  assignmentAmt: 1_234_567,
};

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);
const leave = (testID: string) => fireEvent(screen.getByTestId(testID), 'blur');
/**
 * Advances the fake clock inside `act`, so that promises and renders set off by the timers are
 * through before the next check.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
/**
 * Gives the text as the field displays it, with Persian digits and separators, not the number
 * behind it.
 */
const shown = (testID: string) => screen.getByTestId(testID).props.value as string;
/**
 * Leaving the field is what sends a typed number at once; `type` alone leaves it waiting.
 */
const enter = async (testID: string, text: string) => {
  await type(testID, text);
  await leave(testID);
};

/** Each test has an order of its own, and with it fields. */
let order = '';
let orders = 0;
/** No answer comes. */
let isCut = false;

// The fake clock has to be in place before a card starts its timers. A toast lives outside the
// rendered tree, so one left by the test before is expired here, or a check for no toast could
// fail.
beforeEach(() => {
  jest.useFakeTimers();
  orders += 1;
  isCut = false;
  order = `order-${orders}`;
  expireToast(currentToast()?.id ?? 0);
});
afterEach(() => jest.useRealTimers());

/**
 * The names of the request body: the quantity travels as `orderQty`, while the line holds it as
 * `qty`.
 */
type Patch = { orderQty?: number; price?: number; discount?: number };
/**
 * Throwing or rejecting refuses the patch, and a promise delays it until it resolves. The value
 * that comes back is not used.
 */
type Accept = (patch: Patch) => unknown;

/** A server with one line, which holds whatever `accept` does not refuse. Gives the patches that it was sent. */
function serveLine(line: InvoiceLine, accept: Accept = () => {}, isLost = false): Patch[] {
  // Replaced as a whole by an accepted patch, so the next read of the list gives the new line.
  let stored = line;
  const patches: Patch[] = [];
  answerRequests({
    [`GET order/orderHeaderListSummery/${order}`]: () => {
      if (isCut) throw new ApiError('network', 'قطع');
      return { list: [stored] };
    },
    'POST check': () => {
      if (isCut) throw new ApiError('network', 'قطع');
    },
    'PUT order/orderDetail': async ({ body }) => {
      const { orderDetailId: _, ...patch } = body as Patch & { orderDetailId: string };
      // Recorded before `accept` is asked, so refused and lost patches are in the list too.
      patches.push(patch);
      // A refusal ends the handler here, with `stored` untouched.
      await accept(patch);
      const qty = patch.orderQty ?? stored.qty ?? 0;
      const price = patch.price ?? stored.price ?? 0;
      // Allocated pieces shrink with the quantity but do not grow with it: 5 allocated and a
      // quantity of 2 leave 2, while 1 allocated and a quantity of 6 stay 1.
      const assignmentQty = Math.min(qty, stored.assignmentQty ?? 0);
      const { discount = patch.discount } = { ...stored, ...patch };
      stored = { ...stored, qty, price, discount, assignmentQty, assignmentAmt: assignmentQty * price };
      // Thrown after storing: the change has arrived and just its answer is lost. `accept` may
      // have set `isCut` during this very request.
      if (isLost || isCut) throw new ApiError('network', 'قطع');
    },
  });
  // The same array keeps filling up, so a test may hold it from the start and compare it later.
  return patches;
}

const ignore = () => {};

function Card(props: Partial<Parameters<typeof InvoiceLineCard>[0]>) {
  // Uses the same key that `settleFields` is given below, so both are about the fields of this
  // order.
  useFinishedTyping(['invoice', order]);
  const line = useInvoiceLines(order).data?.rows[0];
  if (!line) return null;
  return (
    <InvoiceLineCard
      line={line}
      orderHeaderId={order}
      locked={false}
      service={false}
      canAllocate
      onEdit={ignore}
      onAllocate={ignore}
      onDelete={ignore}
      onHistory={ignore}
      onMore={ignore}
      {...props}
    />
  );
}

/**
 * Keeps the sheet's opening in a state of its own, so a test can close it and press `open` to see
 * what a second opening starts from.
 */
function Sheet() {
  const [isOpen, setIsOpen] = useState(true);
  const line = useInvoiceLines(order).data?.rows[0];
  return (
    <>
      <Text testID="open" onPress={() => setIsOpen(true)} />
      <SheetHolder sheet={isOpen && line}>
        {(shownLine) => (
          <LineEditSheet
            line={shownLine}
            orderHeaderId={order}
            canAllocate
            basePrice={900}
            onClose={() => setIsOpen(false)}
            onAllocate={ignore}
            onHistory={ignore}
          />
        )}
      </SheetHolder>
    </>
  );
}

describe('a line card', () => {
  async function showCard(
    props: Partial<Parameters<typeof InvoiceLineCard>[0]> = {},
    accept?: Accept,
    line: Partial<InvoiceLine> = {},
    isLost = false,
  ) {
    // The server must answer before the card is shown, as the card renders nothing until its line
    // has been read; the 20 ms after it let that read finish.
    const sent = serveLine({ ...LINE, ...line }, accept, isLost);
    const { unmount } = await showInApp(<Card {...props} />);
    await pass(20);
    return { sent, unmount };
  }

  // Each press starts the wait again: 500 ms after the third nothing is sent, and 120 ms later one
  // patch carries 2 + 3 = 5. Zero and an empty text send nothing and the 5 returns, and a minus at
  // 1 sends nothing either. The dot in "2.000" groups thousands, so the next plus gives 2001.
  test('adds up the presses, and takes no quantity below one', async () => {
    const { sent } = await showCard();
    for (const _ of [1, 2, 3]) {
      await press('line-qty-l-plus');
      await pass(500);
    }
    expect(sent).toEqual([]);
    await pass(120);
    expect(sent).toEqual([{ orderQty: 5 }]);
    for (const text of ['0', '']) {
      await enter('line-qty-l', text);
      await pass(20);
      expect(shown('line-qty-l')).toBe('۵');
    }
    await enter('line-qty-l', '1');
    await press('line-qty-l-minus');
    await pass(600);
    await enter('line-qty-l', '2.000');
    await pass(20);
    await press('line-qty-l-plus');
    await pass(700);
    expect(sent.slice(1)).toEqual([{ orderQty: 1 }, { orderQty: 2000 }, { orderQty: 2001 }]);
  });

  test('writes what still waits before the invoice moves on, and when the card goes', async () => {
    const { sent, unmount } = await showCard();
    await press('line-qty-l-plus');
    await type('line-price-l', '900');
    await act(async () => {
      // Started but not awaited yet: the writes need the fake clock to move, so awaiting it before
      // the timers advance could wait for ever.
      const settled = settleFields(['invoice', order]);
      await jest.advanceTimersByTimeAsync(20);
      await settled;
    });
    expect(sent).toEqual([{ orderQty: 3 }, { price: 900 }]);
    // The card goes before the wait of this press is over, and 3 + 1 = 4 is sent all the same.
    await press('line-qty-l-plus');
    await unmount();
    await pass(20);
    expect(sent.slice(2)).toEqual([{ orderQty: 4 }]);
  });

  test('returns to the stored price when the new one is refused', async () => {
    const { sent } = await showCard({}, () => Promise.reject(new ApiError('business', 'نه')));
    await enter('line-price-l', '۱٬۰۰۰');
    await pass(400);
    expect(sent).toEqual([{ price: 1000 }]);
    expect(screen.getByText('ثبت انجام نشد؛ قیمت به مقدار قبلی برگشت: ۱٬۲۳۴٬۵۶۷')).toBeTruthy();
    expect(shown('line-price-l')).toBe('۱٬۲۳۴٬۵۶۷');
  });

  // The answer to 7 is held back while the old price is typed again. That price still equals the
  // line on the screen, but skipping it as unchanged would leave the server with 7.
  test('sends a value that is stored but about to be replaced', async () => {
    let answer = () => {};
    const first = new Promise<void>((resolve) => {
      answer = resolve;
    });
    const { sent } = await showCard({}, ({ price }) => (price === 7 ? first : null));
    await enter('line-price-l', '7');
    await enter('line-price-l', '1234567');
    await act(async () => answer());
    await pass(20);
    expect(sent).toEqual([{ price: 7 }, { price: 1_234_567 }]);
    expect(shown('line-price-l')).toBe('۱٬۲۳۴٬۵۶۷');
  });

  // Up to 100 is a percentage of the one allocated piece, rounded to whole Rial: 10 gives
  // 123,456.7 and so 123,457, and 12.5 gives 154,321. Above that it is an amount, as with 150. In
  // a discount "12.500" is a decimal, unlike in a quantity or a price. Null stands for no patch at
  // all.
  test.each([
    ['10', 123_457],
    ['۱۲٫۵', 154_321],
    ['12.500', 154_321],
    ['100', 1_234_567],
    ['150', 150],
    // The stored 50 Rial are no 50 percent.
    ['50', null],
    ['', null],
  ])('reads the discount "%s"', async (text, amount) => {
    const { sent } = await showCard();
    // Leaving the field untouched must not send its 50 as if it had been typed.
    await leave('line-discount-l');
    await enter('line-discount-l', text);
    await pass(20);
    expect(sent).toEqual(amount === null ? [] : [{ discount: amount }]);
  });

  // The server takes a second for each patch, so the discount is typed while the price is under
  // way. It counts from the new price: one allocated piece at 2,000 makes 10 percent 200, where
  // the stored price would give 123,457.
  test('takes a percentage of the price that is on its way', async () => {
    const { sent } = await showCard({}, () => new Promise((resolve) => setTimeout(resolve, 1000)));
    await enter('line-price-l', '2000');
    await type('line-discount-l', '10');
    expect(screen.getByText(/^معادل ۲۰۰ ریال/)).toBeTruthy();
    await leave('line-discount-l');
    // What is pressed next must not move from under the finger.
    expect(screen.getByText(/^معادل/)).toBeTruthy();
    await pass(3000);
    expect(sent).toEqual([{ price: 2000 }, { discount: 200 }]);
  });

  // Five pieces at 1,000 are allocated, but a quantity of 2 leaves min(5, 2) = 2 of them, worth
  // 2,000. Ten percent is therefore 200, not the 500 of the stored line.
  test('takes a percentage of the pieces that are left by then', async () => {
    const { sent } = await showCard({}, () => new Promise((resolve) => setTimeout(resolve, 1000)), {
      price: 1000,
      qty: 5,
      assignmentQty: 5,
      assignmentAmt: 5000,
    });
    await enter('line-qty-l', '2');
    await type('line-discount-l', '10');
    expect(screen.getByText(/^معادل ۲۰۰ ریال/)).toBeTruthy();
    await leave('line-discount-l');
    await pass(3000);
    expect(sent).toEqual([{ orderQty: 2 }, { discount: 200 }]);
  });

  // The server stores 12,500 and then fails to answer. Reading the line again shows the new price,
  // so nothing is sent twice and no toast speaks of a return.
  test('counts a change whose answer was lost as done', async () => {
    const { sent } = await showCard({}, undefined, {}, true);
    await enter('line-price-l', '۱۲.۵۰۰');
    await pass(50);
    expect(sent).toEqual([{ price: 12_500 }]);
    expect(shown('line-price-l')).toBe('۱۲٬۵۰۰');
    expect(currentToast()).toBeNull();
  });

  // The cut begins while 900 is handled and also stops the reads, so nobody can tell whether it
  // was stored. The old price must then be sent although it equals the line last read; here the
  // server does hold 900.
  test('keeps what was typed after a cut, and can be set back', async () => {
    const { sent } = await showCard({}, ({ price }) => {
      isCut = price === 900;
    });
    await enter('line-price-l', '900');
    await pass(1000);
    expect(shown('line-price-l')).toBe('۹۰۰');
    expect(screen.getByText('هنوز ثبت نشده')).toBeTruthy();
    isCut = false;
    await enter('line-price-l', '1234567');
    await pass(10_000);
    expect(sent).toEqual([{ price: 900 }, { price: 1_234_567 }]);
  });

  // The 3 is refused before it is stored, but a timeout does not tell the client so. The later
  // numbers are not sent meanwhile, and in the end the 2 typed last is what the server holds
  // anyway, so 5 is never sent.
  test('stores the quantity that was typed last, though an earlier one is lost', async () => {
    const { sent } = await showCard({}, ({ orderQty }) => {
      if (orderQty === 3) throw new ApiError('timeout', 'دیر');
    });
    for (const qty of ['3', '5', '2']) {
      await enter('line-qty-l', qty);
      await pass(1000);
    }
    expect(shown('line-qty-l')).toBe('۲');
    await pass(LATE_MS + 5_000);
    expect([shown('line-qty-l'), sent]).toEqual(['۲', [{ orderQty: 3 }]]);
  });

  test('refuses a typed fraction of a Rial, and no piece is ordered by a minus', async () => {
    const { sent } = await showCard({}, undefined, { qty: 0 });
    await press('line-qty-l-minus');
    await type('line-price-l', '1250.6');
    expect(screen.getByText('فقط عدد صحیح ریال پذیرفته می‌شود.')).toBeTruthy();
    await leave('line-price-l');
    await pass(700);
    expect(sent).toEqual([]);
    expect(shown('line-price-l')).toBe('۱٬۲۳۴٬۵۶۷');
  });

  test('says of a discount with two marks that nobody can read it', async () => {
    const { sent } = await showCard();
    await type('line-discount-l', '25/000/000');
    await leave('line-discount-l');
    await pass(700);
    expect(screen.getByText(/این عدد خوانا نیست/)).toBeTruthy();
    expect(sent).toEqual([]);
  });

  // The offer goes as soon as the cell holds 900, before the write is through. The price is sent
  // within 20 ms, without the wait that a plus has.
  test('offers the base price once', async () => {
    const { sent } = await showCard({ basePrice: 900 });
    await press('btn-line-base-price-l');
    expect(screen.queryByTestId('btn-line-base-price-l')).toBeNull();
    await pass(20);
    expect(sent).toEqual([{ price: 900 }]);
  });

  test.each([
    ['of a campaign', { inCampaign: true }, {}, ['qty']],
    ['without an allocation', { assignmentAmt: 0 }, {}, ['qty', 'price']],
    ['of a locked invoice', {}, { locked: true }, []],
    ['of a service', { inCampaign: true }, { service: true }, ['qty', 'price', 'discount']],
  ])('%s lets only some fields be changed', async (_, line, props, open) => {
    await showCard({ basePrice: 900, ...props }, undefined, line);
    // A field that may not be edited is rendered without a `value`, which is how the open ones are
    // told apart.
    const editable = ['qty', 'price', 'discount'].filter(
      (field) => screen.getByTestId(`line-${field}-l`).props.value !== undefined,
    );
    expect(editable).toEqual(open);
    // The base price is offered just where the price can be changed, and the edit button where at
    // least one field can.
    expect(!!screen.queryByTestId('btn-line-base-price-l')).toBe(editable.includes('price'));
    expect(!!screen.queryByTestId('btn-line-edit-l')).toBe(editable.length > 0);
  });
});

describe('the edit of a line', () => {
  async function openSheet(accept?: Accept) {
    const sent = serveLine(LINE, accept);
    await showInApp(<Sheet />);
    await screen.findByTestId('input-line-edit-qty');
    return sent;
  }
  const isDisabled = () => screen.getByTestId('btn-line-edit-save').props.accessibilityState.disabled;

  // Save is disabled until something differs. Ten percent is 200 although the quantity becomes 6,
  // because one piece is allocated and it costs 2,000 by then. Opened again, the field shows the
  // stored amount and not the 10 that was typed.
  test('sends what was changed, one after another, and a percentage of the new price', async () => {
    const sent = await openSheet();
    expect(isDisabled()).toBe(true);
    await type('input-line-edit-qty', '۶');
    await type('input-line-edit-price', '۲٬۰۰۰');
    await type('input-line-edit-discount', '10');
    expect(screen.getByText(/^معادل ۲۰۰ ریال/)).toBeTruthy();
    await press('btn-line-edit-save');
    await pass(1000);
    expect(sent).toEqual([{ orderQty: 6 }, { price: 2000 }, { discount: 200 }]);
    expect(screen.queryByTestId('sheet-line-edit')).toBeNull();
    await press('open');
    expect(shown('input-line-edit-discount')).toBe('۲۰۰');
  });

  // The quantity is stored before the price fails, so the second save must leave it out and repeat
  // the price alone.
  test('stays open when a call fails, and sends only the rest again', async () => {
    let isRefused = true;
    const sent = await openSheet(({ price }) => {
      if (isRefused && price) throw new Error('lost');
    });
    await type('input-line-edit-qty', '6');
    await type('input-line-edit-price', '2000');
    await press('btn-line-edit-save');
    await pass(1000);
    isRefused = false;
    await press('btn-line-edit-save');
    await pass(1000);
    // The small stored discount, which nobody touched, is no percentage.
    expect(sent).toEqual([{ orderQty: 6 }, { price: 2000 }, { price: 2000 }]);
  });

  // After the first save the server holds 40 pieces and the old price. Going back to 2 is thus a
  // change that has to be sent, while the old price, whose replacement was refused, needs no
  // patch.
  test('takes a quantity back that was stored before the price was refused', async () => {
    const sent = await openSheet(({ price }) => {
      if (price) throw new ApiError('business', 'نه');
    });
    await type('input-line-edit-qty', '40');
    await type('input-line-edit-price', '2000');
    await press('btn-line-edit-save');
    await pass(1000);
    await type('input-line-edit-qty', '2');
    await type('input-line-edit-price', '1234567');
    await press('btn-line-edit-save');
    await pass(1000);
    expect(sent).toEqual([{ orderQty: 40 }, { price: 2000 }, { orderQty: 2 }]);
    expect(screen.queryByTestId('sheet-line-edit')).toBeNull();
  });

  // The reads fail as well, so the sheet still knows the line with 2 pieces while the server holds
  // 6. Comparing with that line alone would disable save and leave the 6 in place.
  test('can be set back after a cut, as the lost change may have arrived', async () => {
    const sent = await openSheet(({ orderQty }) => {
      isCut = orderQty === 6;
    });
    await type('input-line-edit-qty', '6');
    await press('btn-line-edit-save');
    await pass(1000);
    isCut = false;
    await type('input-line-edit-qty', '2');
    expect(isDisabled()).toBe(false);
    await press('btn-line-edit-save');
    await pass(1000);
    expect(sent).toEqual([{ orderQty: 6 }, { orderQty: 2 }]);
  });

  // The 77 is dropped when the sheet closes unsaved. The base price button needs no press of save:
  // the field shows 900 and save stays disabled.
  test('starts from the stored values at every opening', async () => {
    await openSheet();
    await type('input-line-edit-price', '77');
    await press('sheet-line-edit-close');
    await pass(1000);
    await press('open');
    expect(shown('input-line-edit-price')).toBe('۱٬۲۳۴٬۵۶۷');
    await press('btn-line-edit-base-price');
    await pass(20);
    expect(shown('input-line-edit-price')).toBe('۹۰۰');
    expect(isDisabled()).toBe(true);
  });
});

// Goods ask with no category, a service with some text. The single empty sale is too little for a
// price chart but still keeps the empty state away, and an empty customer name leaves out its row.
test.each([
  ['goods', null],
  ['service', expect.any(String)],
] as const)('the sales history of %s tells what there is', async (kind, category) => {
  const sent = answerRequests({ 'POST report/itemCustomerSalesAnalytics': () => ({ lastSales: [{}] }) });
  await showInApp(
    <SaleKindProvider kind={kind}>
      <ItemHistorySheet target={{ partId: 'p' }} customerName="" onClose={() => {}} />
    </SaleKindProvider>,
  );
  await pass(20);
  expect(sent[0]?.body).toEqual({ partId: 'p', ownerNetworkId: null, category, agGridRequest: null });
  expect(screen.getByText('تعداد فروش در شهر مشتری نامشخص است')).toBeTruthy();
  expect(screen.queryByText(/مشتری:/)).toBeNull();
  expect(screen.queryByTestId('chart-item-price-trend')).toBeNull();
  expect(screen.queryByTestId('item-history-empty')).toBeNull();
});
