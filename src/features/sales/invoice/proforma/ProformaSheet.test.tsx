/*
 * Presses the buttons of the sheet inside the app and checks the bodies that reach the faked
 * server, the toast, the opened report and `onClose`. Each test begins with `open`, which sets the
 * answers, draws the sheet and waits for the payable sum before anything is pressed. A test's own
 * answers replace the default ones of the same key. Several of them read a `let` of the test at
 * the time of the request, so the server can change its mind between two presses.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
import { ApiError } from '@/core/http/envelope';
import { currentToast } from '@/design/feedback/toastStore';
import { openReport } from '@/frame/printing/report';
import { showInApp } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { ORDER_STATE } from '../../../orders/orderState';
import { useInvoiceHeader, useSellerTotals } from '../queries';
import { DEFAULT_ISSUE, ProformaSheet } from './ProformaSheet';

// Only `openReport` is faked. The rest of the module stays real, so making a report still sends
// `POST report`, whose body the tests read.
jest.mock('@/frame/printing/report', () => ({
  ...jest.requireActual('@/frame/printing/report'),
  openReport: jest.fn(),
}));

const REAL = '09121234567';
/**
 * Counts as no number at all: with it the SMS modes ask for another one.
 */
const PLACEHOLDER = '09210000004';

/**
 * Its sum of 1,000 differs from the 900 that the answers in `open` give, so a 900 on the screen
 * can't have come from here.
 */
const SUMMARY = {
  orderHeaderId: 'o',
  poNo: 12,
  orderStateId: ORDER_STATE.draft,
  totalNetAssignmentPayableAmtStr: '1,000',
};

const headerOf = (tel: string, fullName = 'ناصر') => ({ orderState: ORDER_STATE.draft, fullName, tel });

/**
 * Stands in for the parent that holds the choices: the sheet hands over only what changed, and it
 * is merged here.
 */
function Sheet({ onClose }: { onClose: () => void }) {
  const [choices, setChoices] = useState(DEFAULT_ISSUE);
  const header = useInvoiceHeader('o').data;
  // The invoice behind it has read both.
  const totals = useSellerTotals('o').data;
  // Waits for both, as the sheet keeps the header and the sum of its first render as what the
  // seller has seen.
  if (!header || !totals) return null;
  return (
    <ProformaSheet
      onClose={onClose}
      orderHeaderId="o"
      header={header}
      summary={SUMMARY}
      choices={choices}
      onChoose={(choice) => setChoices({ ...choices, ...choice })}
    />
  );
}

async function open(mobile: string, answers: Parameters<typeof answerRequests>[0] = {}) {
  // The mock is shared by all tests here, so calls left from an earlier opening would spoil the
  // checks on it.
  jest.mocked(openReport).mockClear();
  const sent = answerRequests({
    'GET order/orderHeaderId/o': () => headerOf(mobile),
    [`GET order/orderConfirmdList/${ORDER_STATE.draft}`]: () => ({
      list: [{ ...SUMMARY, totalNetAssignmentPayableAmtStr: '900' }],
    }),
    'PUT order/orderStateChange': () => null,
    'POST report': () => 'https://reports/1',
    'PUT order/orderUpdateBySeller': () => ({ totalStr: '900' }),
    ...answers,
  });
  const onClose = jest.fn();
  await showInApp(<Sheet onClose={onClose} />);
  // What is payable after the last discount, which the summary may not know yet.
  expect(await screen.findByText('۹۰۰ ریال')).toBeTruthy();
  // Picks by address alone, whatever the method, and looks through `sent` anew at each call, so
  // requests made after the opening count too.
  const bodiesTo = (url: string) => sent.flatMap((request) => (request.url === url ? request.body : []));
  return { onClose, bodiesTo };
}
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
/**
 * Doesn't wait, unlike `press`: the field has to be on the screen already.
 */
const type = async (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);

test('issues for the typed hours, and prints without VAT on the chosen paper', async () => {
  const { onClose, bodiesTo } = await open(REAL);
  // A Persian zero is read as the number 0, which is below the least of one hour.
  await type('input-proforma-hours', '۰');
  expect(screen.getByText('مدت اعتبار را به ساعت وارد کنید.')).toBeTruthy();
  expect(screen.getByTestId('btn-proforma-issue')).toBeDisabled();
  // The word after the digits is dropped and the digits are converted, which gives the `validTime`
  // of 48 below.
  await type('input-proforma-hours', '۴۸ ساعت');
  await press('btn-proforma-print-novat');
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
  expect(bodiesTo('order/orderStateChange')).toEqual([
    {
      orderHeaderId: 'o',
      stateForward: true,
      IsPreOrder: true,
      validTime: 48,
      currentState: ORDER_STATE.draft,
      markAsRejected: false,
    },
  ]);
  // Without VAT the report takes just the order and the paper, and the paper is the chosen one.
  expect(bodiesTo('report')).toEqual([
    { reportName: 'sal_draft_invoiceWithoutVat', reportParams: { orderHeaderId: 'o', pageSize: 'a4l' } },
  ]);
  expect(openReport).toHaveBeenCalledWith('https://reports/1', 'پیش فاکتور', 'a4l');
});

test('sends an SMS only to a real number, which stands fixed where the customer has one', async () => {
  const { onClose, bodiesTo } = await open(PLACEHOLDER);
  await press('proforma-send-mode-sms');
  expect(await screen.findByText('شماره همراه معتبر وارد کنید.')).toBeTruthy();
  expect(screen.getByTestId('btn-proforma-print-vat')).toBeDisabled();
  // Issuing alone sends nothing to the customer, so it doesn't wait for a number.
  expect(screen.getByTestId('btn-proforma-issue')).toBeEnabled();
  // The country code, spaces and Persian digits all go: this becomes 09121234567, the same as
  // `REAL`.
  await type('proforma-send-mobile', '+۹۸ ۹۱۲ ۱۲۳ ۴۵۶۷');
  await press('btn-proforma-print-vat');
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(bodiesTo('report')).toEqual([
    {
      reportName: 'sal_draft_invoice',
      reportParams: expect.objectContaining({
        printMode: 'sms',
        mobile: REAL,
        pageSize: 'a4p',
        withVat: true,
      }),
    },
  ]);
  // By SMS alone there is nothing to open; the toast is the only sign of success.
  expect(openReport).not.toHaveBeenCalled();
  expect(currentToast()?.text).toBe('درخواست ارسال پیامک ثبت شد.');
  await screen.unmount();

  await open(REAL);
  await press('proforma-send-mode-sms');
  expect(await screen.findByTestId('proforma-send-mobile')).toHaveProp('editable', false);
});

test('stays open when the order does not move; a lost print changes nothing', async () => {
  let isRefused = true;
  const { onClose, bodiesTo } = await open(REAL, {
    'PUT order/orderStateChange': () => {
      if (isRefused) throw new Error('refused');
    },
    'POST report': () => {
      throw new Error('lost');
    },
  });
  await press('btn-proforma-print-vat');
  await waitFor(() => expect(bodiesTo('order/orderStateChange')).toHaveLength(1));
  // The button is enabled again only when the whole try is over. Checked earlier, the two
  // expectations below would hold even for a sheet that closes a moment later.
  await waitFor(() => expect(screen.getByTestId('btn-proforma-print-vat')).toBeEnabled());
  expect(onClose).not.toHaveBeenCalled();
  expect(bodiesTo('report')).toEqual([]);
  isRefused = false;
  // Now the order moves and the report fails, and the sheet closes all the same, since the
  // proforma exists.
  await press('btn-proforma-print-vat');
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
});

test('is issued once when the connection is cut, and printed on the next try', async () => {
  let isCut = false;
  let orderState: string = ORDER_STATE.draft;
  const { onClose, bodiesTo } = await open(REAL, {
    'GET order/orderHeaderId/o': () => {
      if (isCut) throw new ApiError('network', 'قطع');
      return { ...headerOf(REAL), orderState };
    },
    'PUT order/orderStateChange': () => {
      // The server has made the change, but its answer is lost, and the next reading of the header
      // fails as well. The sheet can't tell yet whether the proforma was issued.
      orderState = ORDER_STATE.proforma;
      isCut = true;
      throw new ApiError('network', 'قطع');
    },
  });
  await press('proforma-send-mode-printAndSms');
  await press('btn-proforma-print-vat');
  await waitFor(() => expect(isCut).toBe(true));
  await waitFor(() => expect(screen.getByTestId('btn-proforma-print-vat')).toBeEnabled());
  expect(onClose).not.toHaveBeenCalled();
  expect(bodiesTo('report')).toEqual([]);
  isCut = false;
  await press('btn-proforma-print-vat');
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
  // The second press finds the order already a proforma, so it goes straight to the print without
  // a second change of state.
  expect(bodiesTo('order/orderStateChange')).toHaveLength(1);
  expect(bodiesTo('report')).toHaveLength(1);
  // It is asked for upright, whatever paper was chosen.
  expect(openReport).toHaveBeenCalledWith('https://reports/1', 'پیش فاکتور', 'a4p');
});

test('goes to the customer whom the seller has read of, and to their own number', async () => {
  let header = headerOf(REAL);
  let readings = 0;
  const { onClose, bodiesTo } = await open(REAL, {
    'GET order/orderHeaderId/o': () => {
      // A promise that never settles keeps the old customer on the screen, while the sheet has
      // already learned of the new one by another reading.
      readings += 1;
      // The screen is slow to show whose the order is by now.
      return readings === 3 ? new Promise(() => {}) : header;
    },
  });
  await press('proforma-send-mode-sms');
  header = headerOf('09351112233', 'حسن');
  await press('btn-proforma-print-vat');
  expect(await screen.findByTestId('proforma-problem')).toHaveTextContent(/«مشتری» به «حسن»/);
  // The first press only reports the change of customer. Nothing is issued until the seller
  // presses again.
  expect(bodiesTo('order/orderStateChange')).toEqual([]);
  expect(screen.getByTestId('proforma-send-mobile')).toHaveProp('value', '۰۹۱۲۱۲۳۴۵۶۷');
  await waitFor(() => expect(screen.getByTestId('btn-proforma-print-vat')).toBeEnabled());
  await press('btn-proforma-print-vat');
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // Nothing was typed for the new customer, so the number comes from the header that the issuing
  // gave back, not from the field, which still shows the old one.
  expect(bodiesTo('report')).toMatchObject([{ reportParams: { mobile: '09351112233' } }]);
});
