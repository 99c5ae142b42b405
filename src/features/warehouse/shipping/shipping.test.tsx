/*
 * Runs the shipping screens against a faked service, from the press of a button to the requests
 * sent and the report opened. `serve` keeps the waiting and sent lists that the fake answers from;
 * a test changes them to play the service or another user. `writes` then shows what was sent, in
 * order, which is how the tests prove that nothing was written twice or needlessly.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { openReport } from '@/frame/printing/report';
import { showInApp, signInBuyer } from '@/testing/render';
import { standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { REQUISITION_KIND, type RequisitionHeader, STATE_SHIPPING } from '../requisitions/records';
import { BillOfLadingScreen } from './BillOfLadingScreen';
import { ShippingDetailScreen } from './ShippingDetailScreen';

// Only `openReport` is replaced. The rest of the module stays real, so the report names in the
// expectations come from the real code.
jest.mock('@/frame/printing/report', () => ({
  ...jest.requireActual('@/frame/printing/report'),
  openReport: jest.fn(),
}));

/**
 * It has an invoice, so its transport and document actions are not stopped by the `noInvoice`
 * sheet.
 */
const sale: RequisitionHeader = {
  requisitionHeaderId: 'a',
  factorId: 'A',
  requisitionKind: REQUISITION_KIND.sale,
  orderHeaderId: 'o',
  invoiceNo: 7,
};

type Answers = Parameters<typeof answerRequests>[0];

/** The lists as the service keeps them. */
function serve(answers: Answers = {}, row = sale) {
  // The answers read these properties at each request, so a test that assigns `lists.waiting`
  // changes what the next fetch returns.
  const lists = { waiting: [row], sent: [] as RequisitionHeader[] };
  // Answers of a test are spread last and replace the defaults. A report is answered with its own
  // name as the address, which is why `openReport` is expected to get 'inv_waybill'.
  const sent = answerRequests({
    'GET sellerRequisition': ({ params }) =>
      (params as { rStateId?: string }).rStateId === STATE_SHIPPING ? lists.waiting : lists.sent,
    'GET requisition/a': () => ({ freightPayer: 3 }),
    'GET requisitionDetail/a': () => [{ requisitionDetailId: 'l', partNumber: 'P', qty: 2 }],
    'POST report': ({ body }) => (body as { reportName: string }).reportName,
    ...answers,
  });
  // Leaves out the reads, so an expected list of writes also proves that no other write was sent.
  const writes = () =>
    sent
      .filter(({ method, url }) => method === 'PUT' || url === 'report')
      .map(({ url, body }) => [url, body] as const);
  return { lists, writes };
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = async (testID: string, text: string) =>
  fireEvent.changeText(await screen.findByTestId(testID), text);
/**
 * The route parameter has to stand before the screen renders.
 */
const showDetail = async () => {
  await standAt({ params: { id: 'a' } });
  return showInApp(<ShippingDetailScreen />);
};

// The toast and the calls counted by the mock would otherwise carry over from one test to the
// next.
beforeEach(async () => {
  expireToast(currentToast()?.id ?? 0);
  jest.mocked(openReport).mockClear();
  await signInBuyer();
});

test('a bill is saved and printed once, though the answer is lost; a refusal keeps what was typed', async () => {
  // The first save is refused and changes nothing; the later one is stored, but its answer is
  // lost.
  let isRefused = true;
  const { lists, writes } = serve({
    'PUT requisition': ({ body }) => {
      if (isRefused) throw new ApiError('business', 'نشد');
      // The freight payer is kept out of the list row, because the fake service tells it through
      // `GET requisition/a`.
      const { freightPayer: _, ...transport } = body as Partial<RequisitionHeader> & { freightPayer: number };
      lists.waiting = [{ ...sale, ...transport }];
      // The row was changed just before, so the save did arrive; only a fresh read of the lists
      // can show that.
      throw new ApiError('timeout', 'دیر شد');
    },
  });
  const { queryClient } = await showInApp(<BillOfLadingScreen />);
  await press('shipping-a-more');
  await press('sheet-shipping-actions-transport');
  await press('sheet-transport-submit-print');
  expect(screen.getByText('شماره بارنامه را وارد کنید')).toBeTruthy();
  await type('sheet-transport-bill', '۴۴۱');
  // Nineteen digits are beyond the largest safe integer of JavaScript, 9007199254740991, so the
  // number could not be sent exactly.
  await type('sheet-transport-cost', '1234567890123456789');
  await press('sheet-transport-submit-print');
  expect(screen.getByText('مبلغ باید عدد صحیح و در محدودهٔ امن باشد.')).toBeTruthy();
  await type('sheet-transport-cost', '۱٬۵۰۰');
  await press('sheet-transport-submit-print');
  // Exactly one write: the two presses that the form stopped sent nothing, and this is the one the
  // service refuses.
  await waitFor(() => expect(writes()).toHaveLength(1));
  // Once the button is no longer busy the refusal has been dealt with; before that, a missing
  // print would prove nothing.
  await waitFor(() => expect(screen.getByTestId('sheet-transport-submit')).not.toBeBusy());
  expect(openReport).not.toHaveBeenCalled();

  // Somebody else writes to the row meanwhile.
  lists.waiting = [{ ...sale, description: 'دیگری' }];
  // The refetch brings the row of the other user, while the open form must keep what was typed.
  await act(() => queryClient.invalidateQueries());
  expect(screen.getByTestId('sheet-transport-bill').props.value).toBe('۴۴۱');

  isRefused = false;
  await press('sheet-transport-submit-print');
  await waitFor(() => expect(openReport).toHaveBeenCalledWith('inv_waybill'));
  // Skips the refused write. The other user's description is kept beside the typed bill, '۴۴۱' is
  // sent as '441' and '۱٬۵۰۰' as 1500. A single save before the report proves that the lost answer
  // did not lead to a second one.
  expect(writes().slice(1)).toEqual([
    [
      'requisition',
      {
        requisitionHeaderId: 'a',
        description: 'دیگری',
        billOfLanding: '441',
        transportationCost: 1500,
        freightPayer: 3,
        freightSettlement: null,
        freightCarrierDetailId: null,
      },
    ],
    ['report', { reportName: 'inv_waybill', reportParams: { headerId: 'a' } }],
  ]);
  expect(currentToast()?.text).toBe('اطلاعات باربری درخواست A ثبت شد.');
});

test('a sale is sent though nobody can tell its freight, and with nothing changed as well', async () => {
  const { writes } = serve(
    {
      'GET requisition/a': () => {
        // With the freight unread and untouched, the body expected below has no freight fields at
        // all, rather than empty ones that would overwrite what the service holds.
        throw new ApiError('server', 'نشد', { status: 500 });
      },
      'PUT requisition': () => null,
    },
    { ...sale, billOfLanding: '5' },
  );
  await showDetail();
  await press('btn-shipping-transport');
  // Nothing was typed, yet the save must still go out: the row has its bill number already and
  // leaves the warehouse by this.
  await press('sheet-transport-submit');
  await waitFor(() => expect(writes()).toHaveLength(1));
  expect(writes()[0]).toEqual([
    'requisition',
    { requisitionHeaderId: 'a', description: '', billOfLanding: '5' },
  ]);
});

test('an invoice goes to a real number, and only a changed description is saved before', async () => {
  const { writes } = serve({
    'GET order/orderHeaderId/o': () => ({ tel: '09210001234', factorDescription: 'قدیم' }),
    'PUT order': () => null,
  });
  await showDetail();
  await press('btn-shipping-document');
  await waitFor(() => expect(screen.getByTestId('btn-invoice-print-vat')).toBeEnabled());
  // The `tel` of the order fits the pattern in the message, but it does not spare the user from
  // entering a mobile number.
  await press('btn-invoice-print-vat');
  expect(screen.getByText('شماره همراه گیرنده را درست وارد کنید (۰۹ و ۹ رقم).')).toBeTruthy();
  await type('input-invoice-print-mobile', '۰۹۱۲۳۴۵۶۷۸۹');
  await type('input-invoice-print-description', 'تازه');
  await press('btn-invoice-print-novat');
  await waitFor(() => expect(openReport).toHaveBeenCalledTimes(1));
  // The description is saved before the report that prints it, and the refused press above left no
  // trace.
  expect(writes()).toEqual([
    ['order', { orderHeaderId: 'o', factorDescription: 'تازه' }],
    [
      'report',
      {
        reportName: 'sal_final_invoiceWithoutVat',
        reportParams: expect.objectContaining({ mobile: '09123456789', withVat: false }),
      },
    ],
  ]);
});

test('a description that could not be read is not written over', async () => {
  const { writes } = serve({
    'GET order/orderHeaderId/o': () => {
      throw new ApiError('server', 'نشد');
    },
  });
  await showDetail();
  await press('btn-shipping-document');
  await type('input-invoice-print-mobile', '09123456789');
  // The field is locked, so an unread description cannot be mistaken for an empty one and saved;
  // the print itself still goes on.
  expect(screen.getByTestId('input-invoice-print-description').props.editable).toBe(false);
  await press('btn-invoice-print-vat');
  await waitFor(() => expect(openReport).toHaveBeenCalled());
  expect(writes().map(([url]) => url)).toEqual(['report']);
});

test('what was sent is found in the history, and can only be printed', async () => {
  const { lists } = serve();
  // Moves the row as the service does once it is sent, so the screen has to find it in the second
  // list.
  lists.sent = lists.waiting;
  lists.waiting = [];
  await showDetail();
  expect(await screen.findByTestId('shipping-item-l')).toBeTruthy();
  // Checked after an item has appeared; on a screen still loading, the button would be absent
  // anyway.
  expect(screen.queryByTestId('btn-shipping-transport')).toBeNull();
  await press('btn-shipping-waybill');
  await waitFor(() => expect(openReport).toHaveBeenCalledWith('inv_waybill'));
});
