/*
 * Renders the add-line, allocation and bulk allocation sheets over faked server routes, and checks
 * both what they show and which requests go out. The clock is fake, so a typing or pressing pause
 * ends only when a test moves time with `pass`. Both `openSheet` helpers register their routes
 * before they render, and hand back functions that read the recorded requests at the moment they
 * are called. The fakes keep what they were sent where a test needs it, so a later reading shows
 * the outcome of an earlier write.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useSettledSearch } from '@/core/debounced';
import { ApiError } from '@/core/http/envelope';
import { sessionStore } from '@/core/session/session';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { showInApp } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { SaleKindProvider } from '../kinds';
import { AddLineSheet, TYPING_PAUSE_MS } from './AddLineSheet';
import { AllocationSheet, type AllocationTarget } from './AllocationSheet';
import { BulkAllocationSheet } from './BulkAllocationSheet';

/**
 * Waits for the element instead of expecting it at once, so it can follow straight after a step
 * whose answer is still on its way.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = async (testID: string, text: string) =>
  fireEvent.changeText(await screen.findByTestId(testID), text);
/**
 * The async advance also lets promises settle between timers, and `act` applies the renders that
 * follow. `pass(0)` therefore delivers pending answers without ending any pause.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

/**
 * The sheet gets its settled search from its parent, and a hook needs a component to run in. The
 * real pause is used here, so the times in the tests are measured against it.
 */
function NewLine(props: Omit<Parameters<typeof AddLineSheet>[0], 'search' | 'orderHeaderId'>) {
  return <AddLineSheet orderHeaderId="o" search={useSettledSearch(TYPING_PAUSE_MS)} {...props} />;
}

// The timers have to be faked before anything renders, or a pause would be started on the real
// clock. The session store outlives a single test, so it is put in a known state each time.
beforeEach(() => {
  jest.useFakeTimers();
  sessionStore.set({ status: 'signedOut' });
});
afterEach(() => jest.useRealTimers());

describe('a new line', () => {
  // `mrq` is the minimum quantity: below, 3 is turned down while 5 and 6 pass. `own` is what an
  // added line carries as its `itemNumber`, and `m` is what a line of the invoice carries as its
  // `msbiId`.
  const ITEM = {
    ownerMarketSourceBaseItemId: 'own',
    marketSourceBaseItemId: 'm',
    partNumber: 'K-5',
    baseItemName: 'لنت',
    mrq: 5,
    hasDisplayColor: true,
  };

  // `addedLines` is the answer to the adding itself; an empty list is an answer that doesn't tell
  // which line is new. `answers` is spread last, so that a test can replace any of the routes.
  async function openSheet(
    addedLines: unknown[],
    kind: 'goods' | 'service' = 'goods',
    answers: Parameters<typeof answerRequests>[0] = {},
  ) {
    const sent = answerRequests({
      'POST msbiomsbi': () => ({ list: [ITEM], totalPages: 1, currentPage: 1 }),
      'POST order/o': () => ({ list: addedLines }),
      'GET order/orderHeaderListSummery/o': () => ({ list: [] }),
      ...answers,
    });
    const calls = { onAdded: jest.fn(), onClose: jest.fn(), onHistory: jest.fn() };
    await showInApp(
      <SaleKindProvider kind={kind}>
        <NewLine {...calls} />
      </SaleKindProvider>,
    );
    return { ...calls, sent, added: () => sent.filter(({ url }) => url === 'order/o') };
  }

  test('is searched for once the typing rests', async () => {
    const { sent } = await openSheet([]);
    // Blank text starts no search, however long it rests: the hint stays, and the list of requests
    // at the end has no entry for it.
    await type('input-add-line-search', '  ');
    await pass(400);
    expect(screen.getByText('کد یا شرح کالا را بنویسید.')).toBeTruthy();
    await type('input-add-line-search', 'K');
    // 300 ms is too short for the pause, so the next text starts it anew and `K` is never sent.
    // The one request carries `K-5`, without the space typed after it.
    await pass(300);
    await type('input-add-line-search', 'K-5 ');
    await pass(400);
    expect(await screen.findByTestId('add-line-item-m')).toBeTruthy();
    expect(sent.map(({ body }) => (body as { searchString: string }).searchString)).toEqual(['K-5']);
  });

  test('needs its minimum quantity, and is added once by a hasty keyboard', async () => {
    const { added, onAdded } = await openSheet([{ orderDetailId: 'new', itemNumber: 'own' }]);
    await type('input-add-line-search', 'K');
    await pass(400);
    await press('add-line-item-m');
    expect(screen.getByText('این کالا دارای سیاست فروش است.')).toBeTruthy();
    await press('btn-add-line-submit');
    expect(screen.getByText('تعداد درخواست را وارد کنید.')).toBeTruthy();
    // Persian digits are read as numbers: ۳ is 3, which is under the minimum of 5, and ۶ further
    // down is sent as 6.
    await type('input-add-line-qty', '۳');
    expect(screen.getByText('حداقل تعداد خرید برای این کالا ۵ است.')).toBeTruthy();

    await type('input-add-line-qty', '۶');
    // The handler is taken once and called twice within one `act`, so both calls come from the
    // same render. A guard that waits for a new render would let the second one through, and two
    // lines would be added.
    const { onSubmitEditing } = screen.getByTestId('input-add-line-qty').props;
    await act(async () => {
      onSubmitEditing();
      onSubmitEditing();
    });
    await pass(0);
    expect(onAdded).toHaveBeenCalledWith('new', expect.objectContaining({ partNumber: 'K-5' }), 6);
    expect(added().map(({ body }) => body)).toEqual([
      { ownerMarketSourceBaseItemId: 'own', marketSourceBaseItemId: 'm', orderQty: 6 },
    ]);
  });

  test('whose answer was lost is found in the invoice', async () => {
    // This line has the same item and quantity as the one being added. Only its having been there
    // before tells them apart, so a match on those two values alone could report `other`.
    const list = [{ orderDetailId: 'other', msbiId: 'm', qty: 5 }];
    const { added, onAdded } = await openSheet([], 'goods', {
      'POST order/o': () => {
        // The line is stored before the error is thrown: the server did the work and only its
        // answer got lost. Sending again would add a third line, hence the check for a single
        // request.
        list.push({ orderDetailId: 'new', msbiId: 'm', qty: 5 });
        throw new ApiError('timeout', 'دیر شد');
      },
      'GET order/orderHeaderListSummery/o': () => ({ list }),
    });
    await type('input-add-line-search', 'K');
    await pass(400);
    await press('add-line-item-m');
    await type('input-add-line-qty', '5');
    await press('btn-add-line-submit');
    await pass(0);
    expect(onAdded).toHaveBeenCalledWith('new', expect.objectContaining({ partNumber: 'K-5' }), 5);
    expect(added()).toHaveLength(1);
  });

  test('that cannot be found again closes the sheet, so that it is not added twice', async () => {
    // Neither the answer nor the summary names a new line here, so there is no id to give to
    // `onAdded`.
    const { onAdded, onClose } = await openSheet([], 'service');
    await type('input-add-line-search', 'K');
    await pass(400);
    await press('add-line-item-m');
    expect(screen.queryByText('این کالا دارای سیاست فروش است.')).toBeNull();
    await type('input-add-line-qty', '5');
    await press('btn-add-line-submit');
    await pass(0);
    expect(onClose).toHaveBeenCalled();
    expect(onAdded).not.toHaveBeenCalled();
  });
});

describe('an allocation', () => {
  // Of the 5 wanted, 3 are allocated, which agrees with what the fake server holds for warehouse
  // `a` at first.
  const TARGET: AllocationTarget = {
    orderDetailId: 'l',
    partNumber: 'K-5',
    itemDesc: 'لنت',
    qty: 5,
    assignmentQty: 3,
  };
  const shownQty = (warehouseId: string) =>
    screen.getByTestId(`stepper-${warehouseId}-input`).props.value as string;

  /** A server that holds what it accepts. */
  async function openSheet(accept: (qty: number) => unknown = (qty) => qty) {
    // What is free is worked out at each reading as stock less held: 5 - 3 = 2 for `a`, and 0 for
    // `b`. After an accepted 5, `a` reads as 0 free and 5 allocated.
    const held = { a: 3, b: 0 } as Record<string, number>;
    const stock = { a: 5, b: 0 } as Record<string, number>;
    const sent = answerRequests({
      'GET order/orderWarehouseInv/l': () =>
        Object.keys(held).map((warehouseId) => ({
          warehouseId,
          warehouseName: `انبار ${warehouseId}`,
          qty: stock[warehouseId]! - held[warehouseId]!,
          assignmentQty: held[warehouseId],
        })),
      'POST assignment': async ({ body }) => {
        // `accept` decides what is kept: a number replaces the held quantity, even if it differs
        // from the one sent, while a rejection leaves it as it was.
        const { warehouseId, qty } = body as { warehouseId: string; qty: number };
        const accepted = await accept(qty);
        if (typeof accepted === 'number') held[warehouseId] = accepted;
        return accepted;
      },
    });
    await showInApp(<AllocationSheet target={TARGET} orderHeaderId="o" onClose={jest.fn()} />);
    await screen.findByTestId('allocation-warehouse-a');
    return () => sent.flatMap(({ url, body }) => (url === 'assignment' ? (body as { qty: number }).qty : []));
  }

  test('goes out when the presses rest, with the whole quantity of the warehouse', async () => {
    const sentQtys = await openSheet();
    expect(screen.getByText('ناموجود')).toBeTruthy();
    await press('stepper-b-plus');
    // From 3 this goes to 4. The 400 ms after it don't complete the pause, the next press gives 5,
    // and the last one changes nothing as 5 is the most there is. One request then carries 5, not
    // the 2 that were added.
    await press('stepper-a-plus');
    await pass(400);
    await press('stepper-a-plus');
    await press('stepper-a-plus');
    expect(shownQty('a')).toBe('۵');
    expect(sentQtys()).toEqual([]);
    await pass(500);
    expect(sentQtys()).toEqual([5]);
    expect(screen.getByText('تخصیص کامل شد')).toBeTruthy();
  });

  test('never exceeds what the warehouse has', async () => {
    const sentQtys = await openSheet();
    await type('stepper-a-input', '۱۲');
    expect(shownQty('a')).toBe('۵');
    await pass(500);
    expect(sentQtys()).toEqual([5]);
  });

  test('follows the one before it, and is compared with what that one left', async () => {
    // Holds back the answer to the quantity 4, so that the next change is made while that request
    // is still under way.
    let answerFirst = () => {};
    const first = new Promise<void>((resolve) => {
      answerFirst = resolve;
    });
    const sentQtys = await openSheet(async (qty) => {
      if (qty === 4) await first;
      return qty;
    });
    await type('stepper-a-input', '4');
    await pass(500);
    // Back to what the server held at first: it has to be sent all the same.
    await type('stepper-a-input', '3');
    await pass(500);
    expect(sentQtys()).toEqual([4]);
    // Until now the 3 had to wait. Once 4 is accepted, 3 differs from what the server holds and
    // goes out; compared with the 3 of the beginning it would have been dropped.
    await act(async () => answerFirst());
    await pass(100);
    expect(sentQtys()).toEqual([4, 3]);
    expect(shownQty('a')).toBe('۳');
  });

  test.each([
    ['cuts', () => 3, 'تعداد تخصیص مورد قبول سیستم نمی‌باشد.'],
    ['refuses', () => Promise.reject(new ApiError('business', 'نه')), undefined],
  ])('that the server %s shows what stands', async (_, accept, toast) => {
    // The toast store is shared between the cases, so a toast left by an earlier one has to go
    // before the text is compared.
    expireToast(currentToast()?.id ?? 0);
    await openSheet(accept);
    await type('stepper-a-input', '5');
    await pass(600);
    expect(currentToast()?.text).toBe(toast);
    expect(shownQty('a')).toBe('۵');
    // While the field has the focus it keeps the 5 that was typed; leaving it brings back the 3
    // that the server holds.
    await fireEvent(screen.getByTestId('stepper-a-input'), 'blur');
    expect(shownQty('a')).toBe('۳');
    expect(screen.getByText(/باقی‌مانده:/)).toBeTruthy();
  });

  test('that waits goes out when the sheet goes', async () => {
    const sentQtys = await openSheet();
    // The 2 is still waiting when the sheet is unmounted, and `pass(0)` adds no time, so the
    // request can't come from the pause running out.
    await press('stepper-a-minus');
    await screen.unmount();
    await pass(0);
    expect(sentQtys()).toEqual([2]);
  });
});

test('a bulk allocation takes the only warehouse and closes once it is done', async () => {
  const onClose = jest.fn();
  // The route reads this at each request, so clearing it later lets the same form through on the
  // second try.
  let isRefused = true;
  const sent = answerRequests({
    'GET warehouse': () => [{ warehouseId: 'w', warehouseName: 'مرکزی' }],
    'GET order/orderHeaderListSummery/o': () => ({ list: [] }),
    'POST assignment/multilist': () => {
      if (isRefused) throw new Error('lost');
    },
  });
  await showInApp(<BulkAllocationSheet orderHeaderId="o" onClose={onClose} />);
  await pass(0);
  await press('btn-bulk-allocate');
  expect(screen.getByText('از ردیف الزامی است.')).toBeTruthy();
  await type('input-bulk-from-0', '۲');
  await type('input-bulk-to-0', '۴');
  await press('btn-bulk-allocate');
  await pass(0);
  expect(onClose).not.toHaveBeenCalled();
  expect(screen.getByTestId('input-bulk-to-0').props.value).toBe('۴');
  // Why it was refused is no longer said of another form.
  expect(screen.getByTestId('sheet-bulk-allocation-error')).toBeTruthy();
  // Any edit clears the error, even though the value is put back right after for the second try.
  await type('input-bulk-to-0', '۵');
  expect(screen.queryByTestId('sheet-bulk-allocation-error')).toBeNull();
  await type('input-bulk-to-0', '۴');

  isRefused = false;
  await press('btn-bulk-allocate');
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
  // The refused try was recorded too, so the last POST is the one to look at. Nobody picked `w`:
  // it was filled in as the only warehouse. The rows ۲ and ۴ arrive as the numbers 2 and 4.
  expect(sent.findLast(({ method }) => method === 'POST')?.body).toEqual({
    orderHeaderId: 'o',
    assignmentRows: [{ warehouseId: 'w', fromRowNumber: 2, toRowNumber: 4 }],
  });
});
