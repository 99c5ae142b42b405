/*
 * Runs the order screen in the rendered app against a fake server. `show` sets the answers, the
 * route and the signed-in buyer in that order, renders, and returns the log of requests, which the
 * tests compare with what the screen should have asked for. From there the tests press by testID
 * and read the texts or accessibility labels. Printing is mocked, so opening the print sheet does
 * not reach the device.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { orderRowRequest } from '../list/request';
import { ORDER_STATE } from '../orderState';
import type { OrderStateRow } from '../records';
import { OrderDetailScreen } from './OrderDetailScreen';

jest.mock('@/platform/printing', () => ({ printing: { printHtml: jest.fn() } }));

const INVOICED: OrderStateRow = {
  orderHeaderId: 'a1',
  poNoStr: 'SO-1',
  invoiceNoStr: 'IN-9',
  orderState: ORDER_STATE.invoice,
  isOpen: false,
  daysInCurrentStateStr: '3 روز',
  progressStr: '',
};

type Answers = Parameters<typeof answerRequests>[0];

/**
 * A null row makes the server answer with an empty list, the case of an unknown request. The
 * test's own answers are spread last, so they can replace that default, as the failure test does.
 */
async function show(
  row: OrderStateRow | null,
  { kind = 'sale', ...answers }: Answers | { kind?: string } = {},
) {
  const sent = answerRequests({
    'POST order/orderStateSellerList': () => ({ list: row ? [row] : [] }),
    ...(answers as Answers),
  });
  // The route has the id in capitals, while the requests are expected with 'a1': the case of a
  // link must not matter.
  await standAt({ params: { id: 'A1', kind: String(kind) } });
  await signInBuyer();
  await showInApp(<OrderDetailScreen />);
  return sent;
}
/**
 * Waits for the element first, so a press can directly follow a step that still loads.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));

test('a sale shows what is known of it, and prints its invoice', async () => {
  const sent = await show(INVOICED);
  expect(await screen.findByText('درخواست \u2066SO-1\u2069')).toBeTruthy();
  expect(sent[0]?.body).toEqual(orderRowRequest('sale', 'a1'));
  expect(screen.getByLabelText('شماره طرف مقابل، — ندارد —')).toBeTruthy();
  expect(screen.getByLabelText('مدت در وضعیت فعلی، —')).toBeTruthy();
  expect(screen.queryByText('مراحل طی‌شده')).toBeNull();
  await press('btn-order-print-invoice');
  expect(await screen.findByText('چاپ فاکتور \u2066IN-۹\u2069')).toBeTruthy();
});

// The row is the invoiced one from the sale test, so the kind alone accounts for the two absences.
// Waiting for the summary first ensures that they are checked on a loaded screen.
test('a purchase has neither a print nor an attribution', async () => {
  await show(INVOICED, { kind: 'purchase' });
  expect(await screen.findByTestId('card-order-summary')).toBeTruthy();
  expect(screen.queryByTestId('btn-order-print-invoice')).toBeNull();
  expect(screen.queryByTestId('order-tabs-attribution')).toBeNull();
});

test('the parts fail and are asked for again one by one', async () => {
  // Read at each request, so setting it to false lets the next retry succeed without new answers.
  let fails = true;
  const sent = await show(INVOICED, {
    'GET order/orderConfirmdListDetail/a1': () => ({
      list: [{ orderDetailId: 'd', rowNumber: 1, itemName: 'روغن' }],
      meta: [{ field: 'rowNumber' }, { field: 'itemName', headerName: 'شرح' }],
    }),
    'GET salesAttribution/order/a1': () => {
      if (fails) throw new Error('lost');
      return { list: [] };
    },
    'GET order/stateHistory/a1': () => ({ list: [] }),
  });
  await press('order-tabs-attribution');
  expect(await screen.findByText('دریافت انتساب فروش با خطا مواجه شد.')).toBeTruthy();
  fails = false;
  await press('btn-retry');
  expect(await screen.findByTestId('attribution-row-d')).toBeTruthy();
  expect(screen.getByLabelText('مالک فاکتور، نامشخص')).toBeTruthy();

  // The one item is named 'روغن', so this search matches nothing, while the list itself is not
  // empty.
  await press('order-tabs-items');
  await fireEvent.changeText(await screen.findByTestId('order-items-search'), 'لنت');
  expect(await screen.findByText('قلمی با این جستجو پیدا نشد.')).toBeTruthy();
  await press('order-tabs-history');
  expect(await screen.findByText('تغییر وضعیتی ثبت نشده است.')).toBeTruthy();
  expect(linesOf(sent)).toContain('GET order/stateHistory/a1');
});

// The same screen has to tell an empty list, which gives the not-found text, from a thrown error,
// which gives a retry button.
test('an unknown request is told from a failure, and the way back leads to the list', async () => {
  await show(null);
  expect(await screen.findByText('درخواست پیدا نشد')).toBeTruthy();
  await press('btn-back');
  await waitFor(() => expect(router.replace).toHaveBeenCalledWith('/orders'));
  // The first screen must be gone before the second is shown, or the queries below could find
  // elements of the old one.
  await screen.unmount();
  await show(null, {
    'POST order/orderStateSellerList': () => {
      throw new Error('lost');
    },
  });
  expect(await screen.findByTestId('btn-retry')).toBeTruthy();
});
