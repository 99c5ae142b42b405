/*
 * Renders the whole invoice screen against scripted server answers, works it through test IDs as a
 * seller would, and checks which changes were sent and in what order. `open` prepares a case and
 * returns a function that reads those changes at the time it is called. Many tests keep the
 * server's state in local variables that the answer functions read on each request, so assigning
 * one between two presses plays a colleague's change or a late reply. Unresolved promises hold a
 * request open, to show what the screen does while it waits.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { ORDER_STATE } from '../../orders/orderState';
import { ORDER_MANDATORY_REASON } from '../campaigns/texts';
import { type SaleKind, SaleKindProvider } from '../kinds';
import { SaleInvoiceScreen } from './InvoiceScreen';

// Jest hoists this call above the imports, so whatever the screen loads gets the stub instead of
// the device's printing.
jest.mock('@/platform/printing', () => ({ printing: { printHtml: jest.fn() } }));

/**
 * Given by default. Tests that pass an empty list show which buttons depend on a role and which do
 * not.
 */
const ALL_ROLES = ['ProductServiceAllocation', 'ProductServiceProformaIssue'];
/**
 * The expected numbers start from here: one press of plus on line `a` turns 2 into 3. Its
 * `msbiId`, `m-a`, is also what the campaign's mandatory condition refers to, so `a` cannot be
 * deleted there while `b` can.
 */
const LINES = [
  {
    orderDetailId: 'a',
    rowNumber: 1,
    itemNumber: 'own-a',
    msbiId: 'm-a',
    partNumber: '11',
    itemDesc: 'لنت',
    qty: 2,
  },
  {
    orderDetailId: 'b',
    rowNumber: 2,
    itemNumber: 'own-b',
    msbiId: 'm-b',
    partNumber: '22',
    itemDesc: 'دیسک',
    qty: 1,
  },
];

/**
 * Whatever is left out falls back to a goods draft with both roles, no campaign and the two lines
 * above.
 */
type Setting = {
  kind?: SaleKind;
  roles?: string[];
  orderState?: string;
  campaign?: object | null;
  /**
   * Spread after the defaults in `open`, so an answer under the same key replaces the default one.
   * A key must match exactly, or both would stand side by side.
   */
  answers?: Parameters<typeof answerRequests>[0];
};

/**
 * Kept apart from `open` so that a test can show the same invoice a second time without replacing
 * the answers and whatever they have gathered.
 */
const showInvoice = (kind: SaleKind) =>
  showInApp(
    <SaleKindProvider kind={kind}>
      <SaleInvoiceScreen />
    </SaleKindProvider>,
  );

/**
 * The answers are in place before the sign-in and the first render, as requests may start with
 * either.
 */
async function open({ kind = 'goods', roles = ALL_ROLES, orderState, campaign, answers }: Setting = {}) {
  const sent = answerRequests({
    'POST check': () => ({ roleList: roles }),
    'GET menus': () => [],
    'GET order/orderHeaderId/o': () => ({
      orderState: orderState ?? ORDER_STATE.draft,
      orderType: 2,
      poNo: 7,
    }),
    [`GET order/orderConfirmdList/${ORDER_STATE.draft}`]: () => ({ list: [{ orderHeaderId: 'o' }] }),
    'GET order/orderHeaderListSummery/o': () => ({ list: LINES, totalRecords: 2 }),
    'GET salesCampaign/order/o': () => campaign ?? null,
    'GET salesCampaign/c': () => ({
      conditions: [{ conditionType: 4, isMandatory: true, refId: 'm-a' }],
    }),
    'GET omsbi': () => ({ list: [] }),
    'PUT order/orderUpdateBySeller': () => ({}),
    'PUT order/orderDetail': () => null,
    'PUT order/orderStateChange': () => null,
    'POST orderPayment/faceToFace/createHeader': () => null,
    ...answers,
  });
  await signInBuyer();
  await standAt({ params: { id: 'o' } });
  await showInvoice(kind);
  // Filters anew on each call, so `waitFor` can poll it. PUTs whose address ends in `Seller` are
  // left out because the screen also uses that one merely to read the sum; an overall discount
  // sent the same way is therefore not counted either. POSTs don't count.
  return () =>
    sent.flatMap(({ method, url, body }) => (method === 'PUT' && !url.endsWith('Seller') ? [body] : []));
}

/**
 * Waits for the element to appear, so a press may directly follow a step that opens something.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
/**
 * Looks at this moment only. Before claiming that something is absent, await something that
 * appears with it, or the claim may hold merely because nothing was drawn yet.
 */
const isShown = (testID: string) => screen.queryByTestId(testID) !== null;

test('a goods draft allocates and goes on to its proforma, as far as the seller may', async () => {
  await open();
  await press('sale-invoice-totals');
  expect(await screen.findByTestId('btn-sale-proforma')).toBeEnabled();
  expect(isShown('btn-sale-bulk-allocation')).toBe(true);
  expect(screen.getByText('فروش کالا ۷')).toBeTruthy();

  // Without this the first screen would stay mounted beside the second, and its buttons could
  // answer the queries below.
  await screen.unmount();
  await open({ roles: [] });
  await press('sale-invoice-totals');
  // Once the button for adding a line is there, the draft's actions are drawn, so the absence of
  // the other two comes from the missing roles.
  expect(await screen.findByTestId('btn-sale-add-line')).toBeTruthy();
  expect(isShown('btn-sale-proforma') || isShown('btn-sale-bulk-allocation')).toBe(false);
});

test('a proforma is paid or taken back, and its lines are fixed', async () => {
  // With no roles at all, payment and the way back to draft must still be offered.
  const changes = await open({ orderState: ORDER_STATE.proforma, roles: [] });
  await press('sale-invoice-totals');
  await press('btn-sale-payment');
  // The number 7 travels as the text '7', and what the order lacks travels as empty text instead
  // of being dropped.
  expect(router.push).toHaveBeenCalledWith({
    pathname: '/create-invoice/[id]/payment',
    params: { id: 'o', shopGradeId: '', poNo: '7', origin: '' },
  });
  expect(isShown('btn-sale-add-line') || isShown('btn-line-edit-a')).toBe(false);
  await press('btn-sale-return-to-draft');
  await waitFor(() =>
    expect(changes()).toEqual([
      expect.objectContaining({ stateForward: false, currentState: ORDER_STATE.proforma }),
    ]),
  );
});

test('what was never read here has not changed: neither old payments nor the sum stop a step', async () => {
  const paymentDetailList = [{ paymentId: 'p', paymentType: 'pos', amount: 500 }];
  // The server reports a payment of 500 that this screen had not shown before. That must not count
  // as a change made meanwhile, so the step back to draft is still sent.
  const takenBack = await open({
    orderState: ORDER_STATE.proforma,
    answers: {
      'POST orderPayment/faceToFace/createHeader': () => ({
        cash: { list: [{ orderPaymentId: 'row', paymentDetailList }] },
      }),
      'GET order/customerCreditOffset/o': () => null,
    },
  });
  await press('sale-invoice-totals');
  await press('btn-sale-return-to-draft');
  await waitFor(() => expect(takenBack()).toHaveLength(1));

  await screen.unmount();
  // The first reading of the sum never ends, so no sum is on the screen when the service is
  // confirmed. Only requests made after `totals` is assigned below get '1,000', and with nothing
  // to compare it to, it must not stop the step.
  let totals: object = new Promise(() => {});
  const confirmed = await open({
    kind: 'service',
    answers: { 'PUT order/orderUpdateBySeller': () => totals },
  });
  await press('sale-invoice-totals');
  // The lines have arrived while the sum is still pending, which is the state this case is about.
  await screen.findByText('لنت');
  totals = { totalStr: '1,000' };
  await press('btn-sale-confirm-service');
  await waitFor(() => expect(confirmed()).toHaveLength(1));
});

test.each([
  ['on its card', 'line-qty-a', 'btn-line-allocate-a'],
  ['in its sheet', 'input-line-edit-qty', 'btn-line-edit-allocate'],
])('the allocation of a line opens on the quantity that was just typed %s', async (_, field, button) => {
  // The server's quantity. Both readings take it when asked and the write replaces it, so after
  // typing 3 the line and its warehouses agree on 3.
  let qty = 5;
  // Gates the warehouse reading: open for the first visit, then swapped for a promise that
  // `answer` resolves.
  let isRead = Promise.resolve();
  let answer = () => {};
  await open({
    answers: {
      'GET order/orderHeaderListSummery/o': () => ({ list: [{ ...LINES[0], qty, assignmentQty: qty }] }),
      'GET order/orderWarehouseInv/a': () => isRead.then(() => [{ warehouseId: 'w', assignmentQty: qty }]),
      'PUT order/orderDetail': ({ body }) => {
        qty = (body as { orderQty: number }).orderQty;
      },
    },
  });
  // The first visit leaves a reading with 5 behind. The second must not show that old number while
  // the new one is on its way.
  await press('btn-line-allocate-a');
  expect(await screen.findByTestId('stepper-w-input')).toHaveProp('value', '۵');
  await press('btn-allocation-close');
  await waitFor(() => expect(isShown('sheet-allocation')).toBe(false));

  // From here the warehouses stay unread until `answer` is called, which leaves time to look at
  // the sheet in between.
  isRead = new Promise((resolve) => (answer = resolve));
  if (field === 'input-line-edit-qty') await press('btn-line-edit-a');
  await fireEvent.changeText(await screen.findByTestId(field), '3');
  await press(button);
  expect(await screen.findByText('تخصیص‌یافته: ۳')).toBeTruthy();
  // The sheet already tells the new allocated total of 3, but offers no stepper: one filled from
  // the earlier reading would still say 5.
  expect(isShown('stepper-w-input')).toBe(false);
  answer();
  expect(await screen.findByTestId('stepper-w-input')).toHaveProp('value', '۳');
});

test('a service order is confirmed with its last quantity, and not without it', async () => {
  let isRefused = true;
  let list = LINES;
  const changes = await open({
    kind: 'service',
    answers: {
      'GET order/orderHeaderListSummery/o': () => ({ list }),
      'PUT order/orderDetail': () => {
        // Thrown before `list` is touched, so a refused write leaves the server at 2.
        if (isRefused) throw new ApiError('business', 'نه');
        list = LINES.map((line) => ({ ...line, qty: line.orderDetailId === 'a' ? 3 : line.qty }));
      },
    },
  });
  await press('sale-invoice-totals');
  await press('line-qty-a-plus');
  await press('btn-sale-confirm-service');
  // The quantity was tried and refused, and no change of state followed it.
  await waitFor(() => expect(changes()).toEqual([{ orderDetailId: 'a', orderQty: 3 }]));
  expect(await screen.findByText(/^ثبت انجام نشد؛ تعداد/)).toBeTruthy();
  // The field gives up the refused 3 and returns to the stored 2, so the next plus leads to 3
  // again and not to 4.
  await waitFor(() => expect(screen.getByTestId('line-qty-a')).toHaveProp('value', '۲'));

  isRefused = false;
  await press('line-qty-a-plus');
  await press('btn-sale-confirm-service');
  // Three in all: the refused quantity, the same quantity accepted, then the confirmation.
  // `slice(1)` skips the refused one and proves the order of the other two.
  await waitFor(() => expect(changes()).toHaveLength(3));
  expect(changes().slice(1)).toEqual([
    { orderDetailId: 'a', orderQty: 3 },
    expect.objectContaining({ stateForward: true, currentState: ORDER_STATE.draft }),
  ]);
});

test.each([
  ['goods', 'btn-sale-proforma'],
  ['service', 'btn-sale-confirm-service'],
] as const)(
  'a sale of %s goes on with the overall discount that was typed, and not without it',
  async (kind, next) => {
    let discountPercent = 0;
    const changes = await open({
      kind,
      answers: {
        'PUT order/orderUpdateBySeller': ({ body }) => {
          // A null `leakage` only asks for the sum and leaves the stored discount alone; a number
          // sets it. With 10 the sum becomes 1000 - 10 * 10 = 900, while 99 is refused before
          // anything is stored.
          const { leakage } = body as { leakage: number | null };
          if (leakage === 99) throw new ApiError('business', 'این تخفیف زیاد است.');
          discountPercent = leakage ?? discountPercent;
          return { discountPercent, headerDiscountBase: 1000, totalStr: String(1000 - 10 * discountPercent) };
        },
      },
    });
    await press('sale-invoice-totals');
    await fireEvent.changeText(await screen.findByTestId('input-header-discount'), '99');
    await press(next);
    await waitFor(() => expect(screen.getAllByText(/این تخفیف زیاد است/)).not.toHaveLength(0));
    expect(isShown('sheet-proforma')).toBe(false);
    // Says only that the order's state did not move, as the refused discount itself went through
    // the address that `changes` leaves out.
    expect(changes()).toEqual([]);

    await fireEvent.changeText(screen.getByTestId('input-header-discount'), '10');
    await press(next);
    // Goods pass through the proforma sheet, which must already show the sum after the discount,
    // 900. A service is confirmed straight from the invoice.
    if (kind === 'goods') {
      expect(await screen.findByText('۹۰۰ ریال')).toBeTruthy();
      await press('btn-proforma-issue');
    }
    await waitFor(() => expect(changes()).toHaveLength(1));
    expect(discountPercent).toBe(10);
  },
);

test('an overall discount that was only tried out changes nothing when the invoice is left', async () => {
  const discounts: unknown[] = [];
  await open({
    answers: {
      'PUT order/orderUpdateBySeller': ({ body }) => {
        const { leakage } = body as { leakage: number | null };
        // Null means that only the sum was asked for, so just real discounts are gathered.
        if (leakage !== null) discounts.push(leakage);
        return { discountPercent: 0, headerDiscountBase: 1000 };
      },
    },
  });
  await press('sale-invoice-totals');
  // Testing Library ignores text typed into a field that is not editable, so typing too early
  // would make this test pass without trying anything.
  await waitFor(() => expect(screen.getByTestId('input-header-discount').props.editable).toBe(true));
  await fireEvent.changeText(screen.getByTestId('input-header-discount'), '50');
  // Opening the bulk allocation waits for the lines' fields, not for the overall discount, so the
  // typed 50 must stay unsent here as well as on leaving.
  await press('btn-sale-bulk-allocation');
  await screen.findByTestId('sheet-bulk-allocation');
  await screen.unmount();

  // Shown again with the same answers and the same `discounts`, so a 50 sent late or kept from the
  // first visit would come to light.
  await showInvoice('goods');
  await press('sale-invoice-totals');
  expect((await screen.findByTestId('input-header-discount')).props.value).toBe('۰');
  expect(discounts).toEqual([]);
});

test('a service is confirmed at the sum that stood there, or once the new one was read', async () => {
  // Feeds both the recalculated sum and the row in the list of drafts, so the two sources never
  // disagree.
  let totalStr = '1,000';
  const changes = await open({
    kind: 'service',
    answers: {
      'PUT order/orderUpdateBySeller': () => ({ totalStr }),
      [`GET order/orderConfirmdList/${ORDER_STATE.draft}`]: () => ({
        list: [{ orderHeaderId: 'o', totalNetAssignmentPayableAmtStr: totalStr }],
      }),
    },
  });
  await press('sale-invoice-totals');
  await waitFor(() => expect(screen.getByTestId('sale-invoice-payable')).toHaveTextContent('۱,۰۰۰'));
  // The sum changes behind the seller's back. The first press finds 2,000 where 1,000 stood, shows
  // the new sum and sends nothing; the second finds what is shown and goes through.
  totalStr = '2,000';
  await press('btn-sale-confirm-service');
  await waitFor(() => expect(screen.getByTestId('sale-invoice-payable')).toHaveTextContent('۲,۰۰۰'));
  expect(changes()).toEqual([]);
  // A press on a button that is still disabled would do nothing, and the wait below would run out.
  await waitFor(() => expect(screen.getByTestId('btn-sale-confirm-service')).toBeEnabled());
  await press('btn-sale-confirm-service');
  await waitFor(() => expect(changes()).toHaveLength(1));
});

test('a service is confirmed with the price typed last, unless a colleague has changed another', async () => {
  let list: (typeof LINES)[number][] = LINES.map((line) => ({ ...line, price: 100 }));
  let totalStr = '300';
  const changes = await open({
    kind: 'service',
    answers: {
      'GET order/orderHeaderListSummery/o': () => ({ list }),
      'PUT order/orderUpdateBySeller': () => ({ totalStr }),
      'PUT order/orderDetail': ({ body }) => {
        const { orderDetailId, price } = body as { orderDetailId: string; price: number };
        list = list.map((line) => (line.orderDetailId === orderDetailId ? { ...line, price } : line));
        // The seller's own price moves the sum as well, so it no longer matches the 300 on
        // display.
        totalStr = 'another';
      },
    },
  });
  await press('sale-invoice-totals');
  await waitFor(() => expect(screen.getByTestId('sale-invoice-payable')).toHaveTextContent('۳۰۰'));
  await fireEvent.changeText(screen.getByTestId('line-price-a'), '900');
  // A colleague sets line `b` to 7 after the screen has read 100.
  list = list.map((line) => (line.orderDetailId === 'b' ? { ...line, price: 7 } : line));
  await press('btn-sale-confirm-service');
  expect(await screen.findByText(/«قیمت ردیف ۲» به «۷»/)).toBeTruthy();
  expect(screen.queryByText(/ردیف ۱»/)).toBeNull();
  await waitFor(() => expect(screen.getByTestId('line-price-b')).toHaveProp('value', '۷'));

  await fireEvent.changeText(screen.getByTestId('line-price-a'), '800');
  await press('btn-sale-confirm-service');
  // The 900 was stored although the confirmation stopped at the colleague's price. After that was
  // shown, the 800 is stored and the state moves on without a second question.
  await waitFor(() =>
    expect(changes()).toEqual([
      { orderDetailId: 'a', price: 900 },
      { orderDetailId: 'a', price: 800 },
      expect.objectContaining({ stateForward: true }),
    ]),
  );
});

test('that a colleague was first is still to be read once the screen shows it', async () => {
  let orderState: string = ORDER_STATE.draft;
  const header = () => ({ orderState, orderType: 2, poNo: 7 });
  const changes = await open({ kind: 'service', answers: { 'GET order/orderHeaderId/o': header } });
  await press('sale-invoice-totals');
  await screen.findByTestId('btn-sale-confirm-service');
  // A colleague issues the proforma between the drawing of the button and its press. The screen
  // then swaps its buttons, and the explanation must outlive the button that caused it.
  orderState = ORDER_STATE.proforma;
  await press('btn-sale-confirm-service');
  expect(await screen.findByTestId('btn-sale-payment')).toBeTruthy();
  expect(screen.getByText(/پیش‌فاکتور این سفارش صادر شده است/)).toBeTruthy();
  expect(changes()).toEqual([]);
});

test('an invoice to which a colleague has added is deleted only when its seller is told', async () => {
  let list = LINES;
  const changes = await open({ answers: { 'GET order/orderHeaderListSummery/o': () => ({ list }) } });
  await screen.findByText('لنت');
  await press('btn-sale-delete-invoice');
  // The confirmation was opened over two lines and now meets three. The first confirm names row 3
  // and deletes nothing, the second agrees to it.
  list = [...LINES, { ...LINES[0]!, orderDetailId: 'c', rowNumber: 3 }];
  await press('sheet-delete-invoice-confirm');
  expect(await screen.findByText(/ردیف ۳/)).toBeTruthy();
  expect(await screen.findByTestId('invoice-line-c')).toBeTruthy();
  expect(changes()).toEqual([]);
  await press('sheet-delete-invoice-confirm');
  await waitFor(() => expect(router.dismissTo).toHaveBeenCalledWith('/create-invoice'));
  // One change in all, so the stopped attempt had sent nothing.
  expect(changes()).toHaveLength(1);
});

test('a quantity is written before the deletion of its invoice is asked about, and needs no question', async () => {
  let list = LINES;
  let store = () => {};
  const answers = {
    'GET order/orderHeaderListSummery/o': () => ({ list }),
    'PUT order/orderDetail': () =>
      new Promise<void>((resolve) => {
        // Stores the 3 before the write resolves, so a reading that follows the write cannot
        // return the old 2.
        store = () => {
          list = LINES.map((line) => ({ ...line, qty: line.orderDetailId === 'a' ? 3 : line.qty }));
          resolve();
        };
      }),
  };
  const changes = await open({ answers });
  await press('line-qty-a-plus');
  await press('btn-sale-delete-invoice');
  await waitFor(() => expect(changes()).toHaveLength(1));
  // The question stays shut while the quantity is on its way, so the seller is asked about the
  // invoice as it will be stored.
  expect(isShown('sheet-delete-invoice')).toBe(false);
  store();
  await press('sheet-delete-invoice-confirm');
  await waitFor(() => expect(router.dismissTo).toHaveBeenCalledWith('/create-invoice'));
  // The quantity and the deletion, after a single confirm: the seller's own 3 is not taken for a
  // colleague's change.
  expect(changes()).toHaveLength(2);
});

test('the sheet of a line waits for what was typed to that line, and to no other', async () => {
  // The write never ends, so the sheet of `a` can never open, while `b`, with nothing typed, opens
  // at once.
  const changes = await open({ answers: { 'PUT order/orderDetail': () => new Promise(() => {}) } });
  await press('line-qty-a-plus');
  await press('btn-line-edit-a');
  await waitFor(() => expect(changes()).toHaveLength(1));
  expect(isShown('sheet-line-edit')).toBe(false);
  await press('btn-line-edit-b');
  expect(await screen.findByTestId('input-line-edit-qty')).toHaveProp('value', '۱');
});

test('a campaign keeps its items, refuses others and holds the proforma until its minimum', async () => {
  await open({
    campaign: { salesCampaignId: 'c', itemsRestricted: true, progress: { reasons: ['حداقل خرید کم است'] } },
  });
  await press('sale-invoice-totals');
  expect(await screen.findByText('پیش‌فاکتور صادر نمی‌شود: حداقل خرید کم است')).toBeTruthy();
  expect(screen.getByTestId('btn-sale-proforma')).toBeDisabled();
  expect(isShown('btn-sale-add-line')).toBe(false);

  // The mandatory items come with a second request, for the campaign itself. The label shows that
  // it has been read before the delete buttons are tried.
  await screen.findByLabelText(/کالای اجباری طرح/);
  await press('btn-line-delete-a');
  expect(currentToast()?.text).toBe(ORDER_MANDATORY_REASON);
  expect(isShown('sheet-delete-line')).toBe(false);
  await press('btn-line-delete-b');
  expect(isShown('sheet-delete-line')).toBe(true);
});

test('a search keeps the count of all lines', async () => {
  await open();
  // Typed in Persian digits, it must still find the part number stored as '22'.
  await fireEvent.changeText(await screen.findByTestId('sale-lines-search'), '۲۲');
  await waitFor(() => expect(screen.queryByText('لنت')).toBeNull());
  expect(screen.getByText('دیسک')).toBeTruthy();
  await fireEvent.changeText(screen.getByTestId('sale-lines-search'), 'هیچ');
  expect(await screen.findByTestId('sale-lines-no-match')).toBeTruthy();
  // The heading counts the invoice's lines, not the matches: still 2 when nothing is found.
  expect(screen.getByText('اقلام (۲)')).toBeTruthy();
});

test('a deleted invoice is left for the list, once the seller looks at it', async () => {
  let answer = () => {};
  const changes = await open({
    answers: { 'PUT order/orderStateChange': () => new Promise<void>((resolve) => (answer = resolve)) },
  });
  await press('btn-sale-delete-invoice');
  await press('sheet-delete-invoice-confirm');
  await waitFor(() => expect(changes()).toEqual([expect.objectContaining({ doCancel: true })]));
  // The seller has moved to another screen before the deletion is answered. The sheet closes then,
  // but the way to the list waits until this screen has focus again.
  await standAt({ params: { id: 'o' }, isFocused: false });
  answer();
  await waitFor(() => expect(screen.queryByTestId('sheet-delete-invoice')).toBeNull());
  expect(router.dismissTo).not.toHaveBeenCalled();
  await standAt({ params: { id: 'o' } });
  expect(router.dismissTo).toHaveBeenCalledWith('/create-invoice');
});

test('an invoice that cannot be read leads back to the list', async () => {
  await open({
    answers: {
      'GET order/orderHeaderId/o': () => {
        throw new Error('lost');
      },
    },
  });
  await press('btn-sale-invoice-to-list');
  expect(router.dismissTo).toHaveBeenCalledWith('/create-invoice');
});
