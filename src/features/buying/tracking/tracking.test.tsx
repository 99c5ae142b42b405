/*
 * Runs the tracking list, and the screen around it, against a scripted server. A test supplies
 * rows and answers, signs a buyer in, presses through the sheets by test ID, and then checks what
 * is shown, sent, toasted or navigated to. Answers are functions that can read variables of the
 * test, so changing a variable between two presses changes what the next request gets. The helpers
 * hand back the log of requests, which keeps growing while the test goes on.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { preferences } from '@/core/preferences';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { ORDER_STATE } from '../../orders/orderState';
import { emptyTrackingFilters, trackingFilterCount } from './filters';
import { PurchaseTrackingScreen } from './PurchaseTrackingScreen';
import type { TrackingRow } from './records';
import { TrackingList } from './TrackingList';

// Keeps the tests off the device's printing; a print job ends in a mock that returns undefined.
jest.mock('@/platform/printing', () => ({ printing: { printHtml: jest.fn() } }));

const today = new Date().toISOString();
/**
 * The base row that the tests spread and override. Its own ID is 'o', while the seller's order has
 * another one, which lets the printing test tell the IDs apart.
 */
const INVOICED: TrackingRow = {
  orderHeaderId: 'o',
  poNoStr: 'PO-1',
  title: 'خرید',
  sellerBusinessName: 'فروشنده یک',
  sentDate: today,
  itemCount: 7,
  orderState: ORDER_STATE.invoice,
  orderType: 0,
  counterpartyOrderHeaderId: 'seller-order',
};

type Answers = Parameters<typeof answerRequests>[0];

/**
 * Scripts the answers that opening the list and a request's detail call for. The answers of a test
 * are spread last, so an entry with the same key replaces the default.
 */
function serve(rows: TrackingRow[], answers: Answers = {}) {
  // The detail paths are built from the first row alone, once, when this is called. With no rows
  // they contain "undefined" and match no real request; a later change of the row's state does not
  // change the paths.
  const [row] = rows;
  return answerRequests({
    'POST check': () => ({ roleList: [] }),
    'POST order/orderStateList': () => ({ list: rows }),
    [`GET order/orderConfirmdListDetail/${row?.orderHeaderId}`]: () => ({ list: [] }),
    [`GET order/stateHistory/${row?.orderHeaderId}`]: () => ({ list: [] }),
    [`GET order/orderConfirmdList/${row?.orderState}`]: () => ({ list: [] }),
    [`GET order/orderHeaderId/${row?.orderHeaderId}`]: () => ({
      needsMirrorWarehouse: false,
      orderState: row?.orderState,
    }),
    ...answers,
  });
}

/**
 * The answers are in place before sign-in and rendering. The returned log is still being filled
 * afterwards, so a test can look at requests that its later presses cause.
 */
async function showList(rows: TrackingRow[], answers?: Answers) {
  const sent = serve(rows, answers);
  await signInBuyer();
  await showInApp(<TrackingList search="" actionCount={0} />);
  return sent;
}

/**
 * Waits, because a sheet may still be mounted for a while after the press that closes it.
 */
const isGone = (testID: string) => waitFor(() => expect(screen.queryByTestId(testID)).toBeNull());
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const openRequest = async (label: string) => fireEvent.press(await screen.findByLabelText(label));
/**
 * Throws instead of returning, so an answer that calls it becomes a failed request. The kind
 * matters: 'notFound' and 'timeout' are handled differently from the default 'server'.
 */
const refuse = (message: string, kind: ApiError['kind'] = 'server') => {
  throw new ApiError(kind, message);
};

// The toast store outlives a single test, and a toast left over could satisfy a later check. The 0
// stands in when there is no toast to expire.
beforeEach(() => expireToast(currentToast()?.id ?? 0));

describe('the screen', () => {
  // Menus are passed as paths and decide which lists may be read. One row comes from the buyer's
  // list and one, 'p', from the purchase list.
  const show = async (...menus: string[]) => {
    const sent = serve([{ ...INVOICED, needsBuyerAction: true }], {
      'GET menus': () => menus.map((path) => ({ path })),
      'POST order/orderStateSellerList': () => ({
        list: [{ orderHeaderId: 'p', sellerBusinessName: 'بیرونی', totalItems: 3 }],
      }),
    });
    await signInBuyer();
    await showInApp(<PurchaseTrackingScreen />);
    return sent;
  };

  test('needs one of the two menus', async () => {
    await show('/buyer/basket');
    expect(await screen.findByText('دسترسی ندارید')).toBeTruthy();
  });

  test('merges both lists, and asks the purchase list for the last three months', async () => {
    const sent = await show('/purchase/tracking-request', '/buyer/tracking-request');
    // One row from either list: 1 + 1 = 2.
    expect(await screen.findByText('۲ درخواست')).toBeTruthy();
    expect(screen.getByText('خارج از تجوریکس')).toBeTruthy();
    // The date moves with the day of the run, so the check goes no further than a four-digit year
    // at its start.
    expect(sent.find(({ url }) => url.endsWith('SellerList'))?.body).toEqual(
      expect.objectContaining({ fromDate: expect.stringMatching(/^\d{4}-/) }),
    );
    await press('btn-tracking-filter');
    expect(await screen.findByTestId('tracking-source-filter')).toBeTruthy();
    // The choice of an unlimited period is not offered while the purchase list takes part.
    expect(screen.queryByTestId('tracking-period-all')).toBeNull();
  });
});

describe('the list', () => {
  // The second row has a blank title and an assigned amount of '۰'. The zero must not bring up the
  // assigned figure, which the first test below checks by its label.
  const ROWS: TrackingRow[] = [
    { ...INVOICED, isRejected: true },
    {
      ...INVOICED,
      orderHeaderId: 'b',
      sellerBusinessName: 'فروشنده دو',
      title: ' ',
      totalAssignmentAmtStr: '۰',
    },
  ];

  test('is narrowed by the need of action and by the filters, which start from those in force', async () => {
    await showList(ROWS);
    expect(await screen.findByText('۲ درخواست')).toBeTruthy();
    expect(screen.queryByText('ارزش تخصیص')).toBeNull();
    await press('tracking-action-filter-action');
    expect(screen.getByText('۱ درخواست')).toBeTruthy();
    await press('tracking-action-filter-all');

    await press('btn-tracking-filter');
    await press('tracking-rejected-only');
    // Closing without applying must drop the choice: the count stays at two, and the box is
    // unchecked when the sheet is opened again.
    await press('sheet-tracking-filters-close');
    await isGone('sheet-tracking-filters');
    expect(screen.getByText('۲ درخواست')).toBeTruthy();
    await press('btn-tracking-filter');
    expect(await screen.findByTestId('tracking-rejected-only')).not.toBeChecked();
    await press('tracking-rejected-only');
    await press('btn-tracking-filters-apply');
    await isGone('sheet-tracking-filters');
    // Now the choice is applied, and the one rejected row of the two is left.
    expect(screen.getByText('۱ درخواست')).toBeTruthy();
    await press('btn-tracking-clear-filters');
    expect(screen.getByText('۲ درخواست')).toBeTruthy();
  });

  test('asks the server for the requests with a chosen item', async () => {
    const sent = await showList(ROWS, {
      'GET PurchaseOwnerMarketSourceBaseItem/owner': () => [
        { marketSourceBaseItemId: 'm', baseItemName: 'لنت' },
      ],
    });
    await press('btn-tracking-filter');
    await press('tracking-item-filter');
    await fireEvent.press(await screen.findByText('لنت'));
    await press('btn-tracking-filters-apply');
    await isGone('sheet-tracking-filters');
    // The list is asked for again after the sheet has gone, so the last request is polled until it
    // carries the ID 'm' rather than the item's name.
    await waitFor(() =>
      expect(sent.at(-1)?.body).toEqual(expect.objectContaining({ marketSourceBaseItemIds: ['m'] })),
    );
  });

  test('gives way to an error with a retry', async () => {
    // Read anew at each request: the first load fails, and the retry gets an empty list, which has
    // to replace the error with the empty text.
    let fails = true;
    await showList([], {
      'POST order/orderStateList': () => (fails ? refuse('خراب') : { list: [] }),
    });
    expect(await screen.findByText('خراب')).toBeTruthy();
    fails = false;
    await press('btn-retry');
    expect(await screen.findByText('هنوز درخواستی از سبد برای فروشنده نفرستاده‌اید.')).toBeTruthy();
  });
});

test('counts each chosen item and each other filter once', () => {
  const empty = emptyTrackingFilters('all');
  const items = new Map([
    ['a', 'الف'],
    ['b', 'ب'],
  ]);
  expect(trackingFilterCount(empty, empty)).toBe(0);
  // The period counts 1, the two states together 1, and the two items 2, which makes 4.
  expect(trackingFilterCount({ ...empty, period: '3', states: ['x', 'y'], items }, empty)).toBe(4);
});

describe('printing', () => {
  // The digits of the number are Persian in the label, although the row has 'PO-1'.
  const REQUEST = 'درخواست PO-۱، فروشنده یک';

  test('asks for the missing warehouse first', async () => {
    // Both the request's detail and the check before printing read this flag, so it has to turn
    // false once the warehouse is saved, or printing would ask again.
    let needsMirrorWarehouse = true;
    let saves = 0;
    const sent = await showList([INVOICED], {
      'GET order/orderHeaderId/o': () => ({ needsMirrorWarehouse }),
      'GET order/orderHeaderListSummery/o': () => ({ header: { warehouseId: null } }),
      'GET warehouse': () => ['a', 'b'].map((id) => ({ warehouseId: id, warehouseName: `انبار ${id}` })),
      'PUT order/mirror/warehouse': () => {
        // The first save is refused before the flag changes, so the sheet stays open with its
        // choice and the same button can be pressed again.
        saves += 1;
        if (saves === 1) refuse('قفل است');
        needsMirrorWarehouse = false;
      },
    });
    await openRequest(REQUEST);
    expect(await screen.findByTestId('tracking-mirror-warning')).toBeTruthy();
    await press('btn-tracking-print-purchase');
    // No warehouse has been chosen yet, so this press has to end in a message and send no request.
    await press('btn-mirror-warehouse-save');
    expect(screen.getByText('انبار دریافت را انتخاب کنید.')).toBeTruthy();
    await press('mirror-warehouse-select');
    await fireEvent.press(await screen.findByText('انبار b'));
    await press('btn-mirror-warehouse-save');
    expect(await screen.findByText('قفل است')).toBeTruthy();
    await press('btn-mirror-warehouse-save');
    expect(await screen.findByTestId('sheet-tracking-print-purchase')).toBeTruthy();
    // Two PUTs, the refused one and the repeated one, with the same body. A request from the press
    // without a choice would make it three.
    expect(sent.filter(({ method }) => method === 'PUT').map(({ body }) => body)).toEqual(
      Array(2).fill({ orderHeaderId: 'o', warehouseId: 'b' }),
    );
  });

  test('stays with the request when the warehouse cannot be checked', async () => {
    await showList([INVOICED], { 'GET order/orderHeaderId/o': () => refuse('خراب') });
    await openRequest(REQUEST);
    await press('btn-tracking-print-purchase');
    // The button is busy while the check runs; looking at the sheet before it ends would prove
    // nothing.
    await waitFor(() => expect(screen.getByTestId('btn-tracking-print-purchase')).not.toBeBusy());
    expect(screen.getByTestId('sheet-tracking-detail')).toBeTruthy();
  });

  test('opens nothing once the request was closed', async () => {
    // Holds the resolver of the pending answer, so that the test decides when the check ends. The
    // empty function is a placeholder until the request is made.
    let answer = (_: object) => {};
    const sent = await showList([INVOICED], {
      'GET order/orderHeaderId/o': () => new Promise((resolve) => (answer = resolve)),
    });
    await openRequest(REQUEST);
    // The request must have gone out before the sheet is closed, since the resolver is not set
    // until then.
    await waitFor(() => expect(linesOf(sent)).toContain('GET order/orderHeaderId/o'));
    await press('btn-tracking-print-purchase');
    await press('btn-tracking-close');
    await isGone('sheet-tracking-detail');
    // The late answer would allow printing, but the request it belongs to is closed, so no print
    // sheet may open. The act wrapper lets the resulting updates finish before the check.
    await act(async () => answer({ needsMirrorWarehouse: false }));
    expect(screen.queryByTestId('sheet-tracking-print-purchase')).toBeNull();
  });

  test("prints the sales invoice from the seller's order, and remembers the paper", async () => {
    const sent = await showList([INVOICED], {
      'GET invoice/o/seller-print-context': () => ({ sellerOrderHeaderId: 's', refNo: 7 }),
      'POST report': () => null,
    });
    await openRequest(REQUEST);
    await press('btn-tracking-print-sale-open');
    expect(await screen.findByText('چاپ فاکتور فروش ۷')).toBeTruthy();
    await press('tracking-print-size-a5l');
    await press('btn-tracking-print-sale');
    await isGone('sheet-tracking-print-sale');
    // The report is made for 's', which comes from the print context, and not for the buyer's 'o'
    // or the row's 'seller-order'.
    expect(sent.at(-1)?.body).toEqual({
      reportName: 'sal_final_invoice',
      reportParams: { orderHeaderId: 's', pageSize: 'a5l' },
    });
    // The size picked for this print is stored as the preference.
    expect(await preferences.get('basket.reportPageSize')).toBe('a5l');
  });

  // An empty answer and a 'notFound' both mean that there is no invoice to print. Another failure
  // may pass, so there the sheet stays open, shows the message and keeps its button disabled.
  test.each([
    ['gone', () => null, true],
    ['not found', () => refuse('نیست', 'notFound'), true],
    ['failed', () => refuse('خراب'), false],
  ])('says when the sales invoice is %s', async (_, answer, isUnavailable) => {
    const sent = await showList([INVOICED], { 'GET invoice/o/seller-print-context': answer });
    await openRequest(REQUEST);
    await press('btn-tracking-print-sale-open');
    if (isUnavailable) {
      await waitFor(() => expect(currentToast()?.text).toBe('فاکتور فروش در دسترس نیست'));
      await isGone('sheet-tracking-print-sale');
      // The first load and one more: finding the invoice gone makes the list read again.
      expect(linesOf(sent).filter((line) => line.endsWith('orderStateList'))).toHaveLength(2);
    } else {
      expect(await screen.findByText('خراب')).toBeTruthy();
      expect(screen.getByTestId('btn-tracking-print-sale')).toBeDisabled();
    }
  });
});

describe('acting on a request', () => {
  test('a revision opens the draft that the request has become', async () => {
    const row = { ...INVOICED, orderState: ORDER_STATE.proformaReceived, orderStateStr: 'پیش‌فاکتور' };
    const sent = await showList([row], {
      'PUT order/orderStateChange': () => null,
      'GET order/orderHeaderSummery': () => [{ orderHeaderId: 'o', ownerNetworkId: 'store' }],
    });
    await press('tracking-revision-o');
    await press('btn-revision-confirm');
    // An empty reason stops the revision in the sheet, before a request is sent.
    expect(screen.getByText('دلیل اصلاح را وارد کنید.')).toBeTruthy();
    await fireEvent.changeText(screen.getByTestId('input-revision-reason'), ' قیمت ');
    await press('btn-revision-confirm');
    await waitFor(() => expect(router.push).toHaveBeenCalled());
    expect(router.push.mock.calls[0]?.[0].params).toMatchObject({ id: 'o', kind: 'goods' });
    expect(currentToast()?.text).toBe('درخواست اصلاح پیش فاکتور PO-۱ ثبت شد.');
    // The reason was typed with spaces around it and is sent trimmed; stateForward false marks the
    // step back.
    expect(sent.find(({ method }) => method === 'PUT')?.body).toMatchObject({
      stateForward: false,
      editStateBackDesc: 'قیمت',
    });
  });

  test('a revision that fails together with the list keeps its reason, and says so', async () => {
    let isDown = false;
    const row = { ...INVOICED, orderState: ORDER_STATE.proformaReceived };
    await showList([row], {
      'POST order/orderStateList': () => (isDown ? refuse('فهرست نیامد') : { list: [row] }),
    });
    await press('tracking-revision-o');
    await fireEvent.changeText(screen.getByTestId('input-revision-reason'), 'قیمت');
    // Switched after the sheet is open, because the first load has to succeed for the row to be
    // there at all.
    isDown = true;
    await press('btn-revision-confirm');
    // Behind the sheet and in it.
    const shown = () => screen.getAllByText('فهرست نیامد', { includeHiddenElements: true });
    await waitFor(() => expect(shown()).toHaveLength(2));
    expect(screen.getByTestId('input-revision-reason').props.value).toBe('قیمت');
  });

  // Runs the same row twice, first without the role and then with it, since the role list is read
  // when the check is answered.
  test('a payment notice is confirmed only by who has the role', async () => {
    let roleList: string[] = [];
    const row: TrackingRow = {
      ...INVOICED,
      orderState: ORDER_STATE.financialReview,
      noticeReceiptId: 'r',
      needsBuyerAction: true,
    };
    const answers: Answers = {
      'POST check': () => ({ roleList }),
      'GET menus': () => [],
      'POST orderPayment/v1/list': () => ({ cash: { amount: 5, dueDate: '2026-03-21' } }),
      // The notice arrives, but its answer is lost.
      'PUT receipt/stateChange': () => {
        // The list hands out this same object, so the next read shows the notice as carried out.
        // That is how the write can end well in spite of the timeout.
        row.orderState = ORDER_STATE.awaitingSellerFinancialApproval;
        return refuse('دیر', 'timeout');
      },
    };
    await showList([row], answers);
    await press('tracking-pay-o');
    // The due date 2026-03-21 is the first day of the Jalali year 1405.
    expect(await screen.findByText('۱۴۰۵/۰۱/۰۱')).toBeTruthy();
    expect(await screen.findByTestId('payment-notice-no-role')).toBeTruthy();
    expect(screen.getByTestId('btn-payment-notice-confirm')).toBeDisabled();
    // The first list has to go, or the second one would put the same test IDs on the screen twice.
    await screen.unmount();

    roleList = ['AccountingOutgoingReceiptFinalize'];
    const sent = await showList([row], answers);
    await press('tracking-pay-o');
    // The roles arrive after the sheet has opened, so the button may start out disabled.
    await waitFor(() => expect(screen.getByTestId('btn-payment-notice-confirm')).toBeEnabled());
    await press('btn-payment-notice-confirm');
    // The sheet closes although the answer was a timeout, because the request is found in its new
    // state.
    await isGone('sheet-payment-notice');
    expect(sent.find(({ method }) => method === 'PUT')?.body).toEqual({ receiptId: 'r', stateForward: true });
  });
});

test('says that the items of a request could not be read, and reads them again', async () => {
  let isBroken = true;
  await showList([INVOICED], {
    'GET order/orderConfirmdListDetail/o': () => (isBroken ? refuse('خراب') : { list: [] }),
  });
  await openRequest('درخواست PO-۱، فروشنده یک');
  expect(await screen.findByText('دریافت اقلام با خطا مواجه شد.')).toBeTruthy();
  // The failure is lifted before the retry, which then gets an empty list: that has a text
  // different from the failed one.
  isBroken = false;
  await fireEvent.press(screen.getByText('تلاش دوباره'));
  expect(await screen.findByText('قلمی ثبت نشده است.')).toBeTruthy();
});

test('the items of a request are narrowed by city and search together', async () => {
  await showList([{ ...INVOICED, isRejected: true, editStateBackDesc: 'گران است' }], {
    'GET order/orderConfirmdListDetail/o': () => ({
      list: [
        { name: 'لنت', qty: 0, shipCities: [{ city: 'یزد' }] },
        { name: 'روغن', shipCities: [] },
      ],
      meta: [
        { field: 'name', headerName: 'شرح' },
        { field: 'qty', headerName: 'تعداد' },
      ],
      header: { cities: [{ city: 'یزد', itemCount: 1 }], unassignedCount: 1 },
    }),
  });
  await openRequest('درخواست PO-۱، فروشنده یک');
  expect(await screen.findByText('گران است')).toBeTruthy();
  // A quantity of 0 is a value and has to be shown, not left blank like a missing one.
  expect(await screen.findByText('۰')).toBeTruthy();
  await press('tracking-ship-city-یزد');
  // The second item has no city, so choosing a city hides it.
  await waitFor(() => expect(screen.queryByText('روغن')).toBeNull());
  await fireEvent.changeText(screen.getByTestId('tracking-items-search'), 'روغن');
  // The search matches the second item, but the city still excludes it, so both conditions
  // together leave none. Going back to all cities brings it back with the search text unchanged.
  expect(await screen.findByText('قلمی با این جستجو پیدا نشد.')).toBeTruthy();
  await press('tracking-ship-city-all');
  await waitFor(() => expect(screen.queryByText('قلمی با این جستجو پیدا نشد.')).toBeNull());
});
