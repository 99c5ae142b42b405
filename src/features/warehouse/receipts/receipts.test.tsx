/*
 * Runs the receipt screens against a faked server and checks both what is shown and which writes
 * were sent. Handlers close over variables such as waiting, found and qty, and a test changes
 * these midway to play another user or a lost connection. Many cases turn on a write whose outcome
 * is unclear, or on a receipt that changed while a sheet was open. The order of steps matters,
 * since each press works on what the earlier ones left behind.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { setFailureTeller } from '@/core/writes/failures';
import { currentToast, expireToast, showToast } from '@/design/feedback/toastStore';
import { createTestClient, showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { requisitionKeys } from '../requisitions/keys';
import { REQUISITION_KIND, type RequisitionHeader } from '../requisitions/records';
import { PermanentReceiptScreen } from './permanent/PermanentReceiptScreen';
import { ReceiptRegistrationScreen } from './ReceiptRegistrationScreen';
import { searchedBillOf } from './rules';

// Nobody hears by themselves that the network is back.
jest.mock('@/core/writes/reachable', () => ({ whenReachable: () => new Promise(() => {}) }));
// Replaces the printing module with one that has a bare stub, so no real print is started.
jest.mock('@/platform/printing', () => ({ printing: { printHtml: jest.fn() } }));

/**
 * Builds a waiting receipt with one route and bill number '12'. Its reference is the id in
 * capitals, so 'a' appears as 'A'; a test overrides just the fields it is about.
 */
const row = (id: string, fields: Partial<RequisitionHeader> = {}): RequisitionHeader => ({
  requisitionHeaderId: id,
  referenceId: id.toUpperCase(),
  fromWarehouseId: 'from',
  toWarehouseId: 'to',
  warehouseName: 'مرکزی',
  billOfLanding: '12',
  ...fields,
});

/**
 * Waits until the element exists, so a step can directly follow one that loads data.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = async (testID: string, text: string) =>
  fireEvent.changeText(await screen.findByTestId(testID), text);

type Answers = Parameters<typeof answerRequests>[0];
/** Rights are asked for by POST too. */
const isWrite = ({ method, url }: { method: string; url: string }) =>
  method !== 'GET' && /^re(quisition|port)/.test(url);

// Failures are sent to the toast, where the tests read them. The last toast is removed first,
// because the store outlives a single test.
beforeEach(async () => {
  setFailureTeller(({ message }) => showToast(message, 'danger'));
  expireToast(currentToast()?.id ?? 0);
  await signInBuyer();
});

// Covers trimming and Persian digits, and texts that must not be searched: '0', a blank, and 'BOL'
// and 'summery', which are also path segments of the list requests below.
test.each([
  [' ۱۲-۳۴ ', '12-34'],
  ['AB/7', 'AB/7'],
  ['0', null],
  [' ', null],
  ['BOL', null],
  ['summery', null],
])('searches for the bill %s as %s', (typed, bill) => expect(searchedBillOf(typed)).toBe(bill));

test('a bill is received once, though its answer is lost and the search has found another meanwhile', async () => {
  // Two lists play the server's state: found is still on its way, received has arrived. The PUT
  // moves a row from one to the other.
  let found = [row('a', { description: 'شکستنی' }), row('b')];
  let received: RequisitionHeader[] = [];
  const lines = Array.from({ length: 65 }, (_, index) => ({ requisitionDetailId: `l${index}`, qty: 1 }));
  const sent = answerRequests({
    'GET requisition/bol/summery': () => [{ sellerName: 'فروشنده', requisitionCount: 2 }],
    'GET requisition/bol/12': () => found,
    'GET requisition/bol/bol': () => received,
    'GET requisition/a': () => ({ billOfLanding: '12' }),
    'GET requisition/stateHistory/a': () => received.map(() => ({ toState: 'رسید موقت', reason: 'شکستنی' })),
    'GET requisition/bol/rhid/a': () => ({ list: lines, totalRecords: 65 }),
    'GET requisition/bol/rhid/b': () => ({ list: [] }),
    'PUT requisition/stateChange': ({ body }) => {
      // The change is made first and the timeout thrown afterwards, as when the server did the
      // work but its answer was lost. The state history then shows «رسید موقت».
      const { requisitionHeaderId: id } = body as RequisitionHeader;
      received = found.filter((one) => one.requisitionHeaderId === id);
      found = found.filter((one) => one.requisitionHeaderId !== id);
      throw new ApiError('timeout', 'دیر شد');
    },
  });
  const { queryClient } = await showInApp(<ReceiptRegistrationScreen />);
  expect(await screen.findByText('۲ بارنامه ارسالی')).toBeTruthy();
  expect(screen.getByTestId('btn-receipt-bill-search')).toBeDisabled();
  await type('input-receipt-bill', '۱۲');
  await press('btn-receipt-bill-search');
  expect(await screen.findByText('کالاهای بارنامه (۶۵)')).toBeTruthy();
  // The answer already holds all 65 lines. After two presses they are all shown, and the button is
  // gone.
  await press('btn-receipt-items-more');
  await press('btn-receipt-items-more');
  expect(screen.queryByTestId('btn-receipt-items-more')).toBeNull();

  await press('btn-receipt-temporary');
  // While the sheet is open the list becomes b, a. The confirmation must still concern 'a', the
  // row that was asked about.
  found = [row('b'), ...found.slice(0, 1)];
  await act(() => queryClient.invalidateQueries());
  await press('sheet-receipt-temporary-confirm');
  await waitFor(() => expect(screen.getByText('بارنامه‌های در انتظار رسید موقت')).toBeTruthy());
  // Exactly one write, in spite of the timeout. Its description is the one of the row, which the
  // sheet had filled in.
  expect(sent.filter(isWrite).map(({ body }) => body)).toEqual([
    { requisitionHeaderId: 'a', description: 'شکستنی', stateForward: true },
  ]);
  expect(currentToast()?.text).toBe('رسید موقت ثبت شد.');
  // The cleared field shows that the tab was reset, as after an ordinary success.
  expect(screen.getByTestId('input-receipt-bill').props.value).toBe('');
});

test('only receipts of one way are chosen together; a search and a change of tab let go of them', async () => {
  // Only 'b' goes to another warehouse, so it cannot join 'a' and 'c'. A search answers with
  // slice(2), which is 'c' alone.
  const rows = [row('a'), row('b', { toWarehouseId: 'else' }), row('c')];
  const sent = answerRequests({
    'GET requisition/bol/summery': () => [],
    'GET requisition/bol/bol': ({ params }) =>
      (params as { searchText?: string } | undefined)?.searchText ? rows.slice(2) : rows,
    'POST report': () => null,
  });
  await showInApp(<ReceiptRegistrationScreen />);
  await press('receipt-tabs-permanent');
  await press('btn-receipt-select');
  await press('permanent-c');
  await press('permanent-a');
  await press('permanent-b');
  // The refused press leaves 'b' unchecked, and the count stays at 2.
  expect(currentToast()?.text).toBe('فقط بارنامه‌های هم‌مبدا و هم‌مقصد با هم انتخاب می‌شوند.');
  expect(screen.getByTestId('permanent-b')).not.toBeChecked();
  expect(screen.getByText('چاپ تجمیعی (۲)')).toBeTruthy();

  await type('input-permanent-search', 'فیلتر');
  // 'a' is no longer in the list, so the selection falls from 2 to 1 and the report is asked for
  // 'c' alone. The empty answer of the server then ends in the toast about the file.
  expect(await screen.findByText('لغو انتخاب (۱)')).toBeTruthy();
  await press('btn-selection-print');
  await waitFor(() => expect(currentToast()?.text).toBe('فایل چاپ آماده نشد.'));
  expect(sent.find(isWrite)?.body).toEqual({
    reportName: 'inv_multiRequisition',
    reportParams: { headerId: 'c', headerIds: ['c'] },
  });

  // Going to the other tab and back starts a new selection: the button shows no number.
  await press('receipt-tabs-temporary');
  expect(screen.queryByTestId('btn-receipt-select')).toBeNull();
  await press('receipt-tabs-permanent');
  await press('btn-receipt-select');
  expect(screen.getByText('لغو انتخاب')).toBeTruthy();
});

describe('a permanent receipt', () => {
  // Opens receipt 'a' with one line of quantity 8. An empty waiting list means that the receipt
  // was registered, and the default state history says so too. A test can replace the default
  // answers through the second argument.
  const show = async (waiting: RequisitionHeader[], answers: Answers = {}) => {
    await standAt({ params: { id: 'a' } });
    let qty = 8;
    const count = answers['PUT requisitionDetail'];
    const sent = answerRequests({
      'GET requisition/bol/bol': () => waiting,
      'GET requisition/stateHistory/a': () => (waiting.length ? [] : [{ toState: 'رسید دائم' }]),
      'GET requisition/a': () => ({}),
      'GET requisition/bol/rhid/a': () => ({
        list: [{ requisitionDetailId: 'l', partNumber: 'P', qty }],
        totalRecords: 1,
      }),
      ...answers,
      'PUT requisitionDetail': async (request) => {
        // Stands after the spread, so it wraps the test's own handler and keeps the accepted
        // quantity for later readings. A test without such a handler must not get as far as this
        // write.
        const accepted = (await count?.(request)) as { qty: number };
        qty = accepted.qty;
        return accepted;
      },
    });
    const { queryClient, unmount } = await showInApp(<PermanentReceiptScreen />);
    // A function, so that each call reads the writes sent up to then.
    return { queryClient, unmount, writes: () => sent.filter(isWrite).map(({ url, body }) => [url, body]) };
  };

  test('is made once all that was counted is stored, and has a bill number', async () => {
    // '0' counts as no bill number, so the sheet will ask for one.
    const waiting = [row('a', { billOfLanding: '0', transportationCost: null })];
    let isRefused = true;
    const { writes } = await show(waiting, {
      'PUT requisitionDetail': () => {
        // The first attempt is refused: the write is sent, no sheet opens, and the field goes back
        // to «۸».
        if (isRefused) throw new ApiError('business', 'نشد');
        return { qty: 10 };
      },
      'PUT requisition/stateChange': () => {
        // The receipt is registered and then the connection breaks. With waiting empty the history
        // says «رسید دائم», so success is told at the end.
        waiting.pop();
        throw new ApiError('network', 'قطع شد');
      },
    });
    // No blur here: the press on the button must itself get the typed count stored.
    await type('permanent-item-l-qty', '۱۲');
    await press('btn-permanent-receipt');
    await waitFor(() => expect(writes()).toHaveLength(1));
    await waitFor(() => expect(screen.getByTestId('btn-permanent-receipt')).not.toBeBusy());
    expect(screen.queryByTestId('sheet-permanent-receipt')).toBeNull();
    expect(screen.getByTestId('permanent-item-l-qty').props.value).toBe('۸');

    // A fraction is turned down before anything is sent, so the number of writes stays at 1.
    await type('permanent-item-l-qty', '۱۲٫۵');
    await fireEvent(screen.getByTestId('permanent-item-l-qty'), 'blur');
    await press('btn-permanent-receipt');
    await waitFor(() => expect(currentToast()?.text).toMatch('تعداد باید عدد صحیح باشد'));
    expect(screen.queryByTestId('sheet-permanent-receipt')).toBeNull();
    expect(writes()).toHaveLength(1);

    // Now 12 is asked for and 10 accepted. The field shows the accepted count, and a toast tells
    // of the difference.
    isRefused = false;
    await type('permanent-item-l-qty', '۱۲');
    await press('btn-permanent-receipt');
    await press('sheet-permanent-receipt-submit');
    expect(currentToast()?.text).toBe('تعداد دریافتی ۱۰ ثبت شد.');
    expect(screen.getByTestId('permanent-item-l-qty').props.value).toBe('۱۰');
    expect(screen.getByText('شماره بارنامه الزامی است.')).toBeTruthy();

    await type('sheet-permanent-receipt-bill', '۷۷');
    await type('sheet-permanent-receipt-cost', '۱٬۰۰۰');
    await press('sheet-permanent-receipt-submit');
    await waitFor(() => expect(router.replace).toHaveBeenCalledWith('/warehouse/receipt-registration'));
    // The first two writes are the refused and the accepted count, so slice(2) leaves the
    // registration. The typed '۱٬۰۰۰' is sent as the number 1000.
    expect(writes().slice(2)).toEqual([
      [
        'requisition/stateChange',
        {
          requisitionHeaderId: 'a',
          description: '',
          billOfLanding: '77',
          transportationCost: 1000,
          stateForward: true,
        },
      ],
    ]);
    expect(currentToast()?.text).toBe('رسید دائم ثبت شد.');
  });

  // A count typed while the network is down must survive leaving the screen, and be stored before
  // the receipt is made.
  test('is made with the count that is shown, though that was typed without a network', async () => {
    let isDown = false;
    let qty = 4;
    // The comma after Data is needed in a .tsx file, where <Data> alone would be read as a JSX
    // tag.
    const unlessDown = <Data,>(data: Data) => {
      if (isDown) throw new ApiError('network', 'قطع شد');
      return data;
    };
    // Built anew at each request, so a reading gives the quantity stored last.
    const line = () => ({ requisitionDetailId: 'l', partNumber: 'P', qty });
    const { queryClient, unmount, writes } = await show([row('a')], {
      'GET requisition/bol/rhid/a': () => unlessDown({ list: [line()], totalRecords: 1 }),
      'PUT requisitionDetail': ({ body }) => {
        qty = unlessDown(body as { qty: number }).qty;
        return { qty };
      },
      'PUT requisition/stateChange': () => null,
    });
    await type('permanent-item-l-qty', '۱');
    isDown = true;
    await fireEvent(screen.getByTestId('permanent-item-l-qty'), 'blur');
    await press('btn-permanent-receipt');
    await waitFor(() => expect(currentToast()?.text).toMatch('«P»: «۱» هنوز ثبت نشده است'));
    await unmount();
    isDown = false;

    // Mounted again with the same query client. The field still shows «۱», though the server has
    // 4.
    await showInApp(<PermanentReceiptScreen />, queryClient);
    expect((await screen.findByTestId('permanent-item-l-qty')).props.value).toBe('۱');
    await press('btn-permanent-receipt');
    expect(await screen.findByTestId('sheet-permanent-receipt')).toBeTruthy();
    // Refused counts are recorded as writes too, as the test above shows. One entry here means
    // that the attempt without a network ended before its PUT was sent.
    expect([qty, writes()]).toEqual([1, [['requisitionDetail', { requisitionDetailId: 'l', qty: 1 }]]]);
    await press('sheet-permanent-receipt-submit');
    await waitFor(() => expect(writes().at(-1)?.[0]).toBe('requisition/stateChange'));
  });

  // Two ways to find out: by storing a count, or by lines that come back empty.
  test.each(['counted', 'read again'])(
    'that somebody else has registered offers nothing any more once it is %s',
    async (way) => {
      const waiting = [row('a')];
      const { queryClient, writes } = await show(waiting, {
        'GET requisition/bol/rhid/a': () => (waiting.length ? [{ requisitionDetailId: 'l', qty: 8 }] : []),
      });
      await screen.findByTestId('permanent-item-l-qty');
      // Emptying the list plays the other user. From here on the lines are empty and the history
      // says «رسید دائم».
      waiting.pop();
      if (way === 'counted') {
        await type('permanent-item-l-qty', '۱۲');
        await fireEvent(screen.getByTestId('permanent-item-l-qty'), 'blur');
        await waitFor(() => expect(currentToast()?.text).toMatch('اکنون «رسید دائم» است'));
      } else {
        // Only the lines are read again. Their empty answer makes useListOnceEmpty read the
        // waiting lists, and these no longer have the row.
        await act(() =>
          queryClient.invalidateQueries({ queryKey: requisitionKeys.receiptItemsOf('shop', 'a') }),
        );
      }
      expect(await screen.findByTestId('permanent-detail-missing')).toBeTruthy();
      expect(screen.queryByTestId('btn-permanent-receipt')).toBeNull();
      expect(writes()).toEqual([]);
    },
  );

  test('is about the lines of its own warehouse, however they were read before', async () => {
    // Lines are given for warehouse 'to' alone; a reading without that warehouse gets none. The
    // registration goes through only if the lines that were shown are the ones compared.
    const { writes } = await show([row('a')], {
      'GET requisition/bol/rhid/a': ({ params }) =>
        (params as { warehouseId?: string }).warehouseId === 'to'
          ? [{ requisitionDetailId: 'l', qty: 8 }]
          : [],
      'PUT requisition/stateChange': () => null,
    });
    await screen.findByTestId('permanent-item-l-qty');
    await press('btn-permanent-receipt');
    await press('sheet-permanent-receipt-submit');
    await waitFor(() => expect(writes()).toHaveLength(1));
  });

  // The receipt leaves the list as it would after a registration, but the history names another
  // state. So the toast says that nothing was done, and no write is sent.
  test('that somebody else has sent back meanwhile is not said to be made', async () => {
    const waiting = [row('a')];
    const { writes } = await show(waiting, {
      'GET requisition/stateHistory/a': () => [{ fromState: 'رسید موقت', toState: 'برگشت' }],
    });
    await press('btn-permanent-receipt');
    await screen.findByTestId('sheet-permanent-receipt');
    waiting.pop();
    await press('sheet-permanent-receipt-submit');
    await waitFor(() => expect(currentToast()?.text).toMatch('اکنون «برگشت» است؛ کاری انجام نشد'));
    expect(writes()).toEqual([]);
  });

  test('of initial stock can be called off, and asks for no transport', async () => {
    // The kind alone makes the difference: it brings the cancel button and takes the bill field
    // out of the sheet.
    const waiting = [row('a', { requisitionKind: REQUISITION_KIND.initialStock })];
    const { writes } = await show(waiting, { 'POST requisition/del': () => void waiting.pop() });
    await press('btn-permanent-receipt');
    expect(await screen.findByText(/^سند با شماره مرجع \u2066A/)).toBeTruthy();
    expect(screen.queryByTestId('sheet-permanent-receipt-bill')).toBeNull();
    await press('sheet-permanent-receipt-cancel');
    await press('btn-permanent-cancel');
    await press('sheet-permanent-cancel-confirm');
    await waitFor(() => expect(router.replace).toHaveBeenCalled());
    expect(writes()).toEqual([['requisition/del', { requisitionHeaderId: 'a' }]]);
  });

  test('that an old search has found is looked for again before anything can be done with it', async () => {
    // The receipt is found by a search and is missing in the whole list, which answers with
    // nothing in both rounds.
    let isThere = true;
    await standAt({ params: { id: 'a' } });
    answerRequests({
      'GET requisition/bol/bol': ({ params }) =>
        isThere && (params as { searchText?: string } | undefined)?.searchText ? [row('a')] : [],
      'GET requisition/bol/rhid/a': () => [],
    });
    const open = async () => {
      const client = createTestClient();
      // Time 1 makes the cached answer older than the opening of the screen. usePermanentRow then
      // passes it over until the search has been read again, hence no button at first.
      client.setQueryData(requisitionKeys.permanent('shop', 'x'), [row('a')], { updatedAt: 1 });
      const { unmount } = await showInApp(<PermanentReceiptScreen />, client);
      expect(screen.queryByTestId('btn-permanent-receipt')).toBeNull();
      return unmount;
    };
    const leave = await open();
    expect(await screen.findByTestId('btn-permanent-receipt')).toBeTruthy();
    await leave();
    // In the second round the search no longer finds the receipt either. The client is new and
    // again holds the old answer, yet the screen must end at the missing notice.
    isThere = false;
    await open();
    expect(await screen.findByTestId('permanent-detail-missing')).toBeTruthy();
  });
});
