/*
 * Follows a report from the request that builds it to the printer, the shared file or a toast. The
 * first tests call the functions of the report module directly, with a fake fetch passed in or
 * spied on globally; the later ones mount OrderPrintSheet and press its buttons. Printing and file
 * sharing are mocked at module level, so the tests share those mocks and the session store, and a
 * test that changes a mock's lasting behaviour has to put it back.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { appConfig } from '@/core/config';
import { api } from '@/core/http/services';
import { preferences } from '@/core/preferences';
import { SIGNED_OUT, sessionStore } from '@/core/session/session';
import { currentToast } from '@/design/feedback/toastStore';
import { printing } from '@/platform/printing';
import { showInApp } from '@/testing/render';
import { answerClient } from '@/testing/server';
import { shareFile } from '../tables/shareFile';
import { OrderPrintSheet } from './OrderPrintSheet';
import { createReport, fetchReportHtml, openReport, REPORT_FAILED, reportErrorOf } from './report';

jest.mock('@/platform/printing', () => ({ printing: { printHtml: jest.fn(async () => {}) } }));
jest.mock('../tables/shareFile', () => ({ shareFile: jest.fn(async () => {}) }));

/**
 * Built from the configured API root, so the address counts as the service's own and may receive
 * the token.
 */
const REPORT_URL = new URL('/report/1', appConfig.apiRoot).href;
const tokens = { accessToken: 'secret', refreshToken: 'r', expiresAt: Date.now() + 1e9 };
/**
 * A new Response is made per call, because a response body can be read only once.
 */
const page = (text: string, status = 200) => jest.fn(async () => new Response(text, { status }));
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));

beforeEach(() => {
  // This clears the recorded calls but keeps the implementations, so a lasting rejection set in
  // one test would carry into the next.
  jest.clearAllMocks();
  sessionStore.set({ status: 'signedIn', tokens, profile: null, user: null });
});

test('the token goes with the request for a report only to the service itself', async () => {
  const request = page('');
  // An empty page is a valid result and not a failure.
  expect(await fetchReportHtml(REPORT_URL, request)).toBe('');
  await fetchReportHtml('https://elsewhere.example/report/1', request);
  // Signed out there is no token, so even the service's own address is asked without options.
  sessionStore.set(SIGNED_OUT);
  await fetchReportHtml(REPORT_URL, request);
  expect(request.mock.calls).toEqual([
    [REPORT_URL, { headers: { Authorization: 'Bearer secret' } }],
    ['https://elsewhere.example/report/1', undefined],
    [REPORT_URL, undefined],
  ]);
});

test('a refused report tells the reason that the service gives', async () => {
  // The anchors in the pattern check that the blanks around the server's reason were trimmed.
  await expect(fetchReportHtml(REPORT_URL, page('{"error":" یافت نشد "}', 404))).rejects.toThrow(
    /^یافت نشد$/,
  );
  // A body that is not JSON gives no reason, so the general message is used. The next case, a
  // request that never got through, ends in the same text.
  await expect(fetchReportHtml(REPORT_URL, page('<html>', 500))).rejects.toThrow(REPORT_FAILED);
  await expect(fetchReportHtml(REPORT_URL, jest.fn().mockRejectedValue(new TypeError()))).rejects.toThrow(
    REPORT_FAILED,
  );
  // A blank reason, a number, null and an array all count as no reason, and none of them may
  // throw.
  expect(['{"error":" "}', '{"error":5}', 'null', '[]'].map(reportErrorOf)).toEqual([null, null, null, null]);
});

test('a page that cannot be printed is shared as a file, and a failure of that is told', async () => {
  const fetchPage = jest.spyOn(globalThis, 'fetch').mockImplementation(page('<p>'));
  jest.mocked(printing.printHtml).mockRejectedValue(new Error('no printer'));
  // 'a4p' is one of the portrait sizes. Printing fails, so the same page goes to shareFile under
  // the title with .html added.
  await openReport(REPORT_URL, 'فاکتور', 'a4p');
  expect(printing.printHtml).toHaveBeenCalledWith('<p>', 'portrait');
  expect(shareFile).toHaveBeenCalledWith('<p>', 'فاکتور.html', 'text/html', expect.anything());
  // With printing still failing, sharing fails once as well, so its message has to reach the
  // toast.
  jest.mocked(shareFile).mockRejectedValueOnce(new Error('بدون اشتراک'));
  await openReport(REPORT_URL);
  expect(currentToast()).toMatchObject({ text: 'بدون اشتراک', tone: 'danger' });
  // Without an address nothing is fetched, and the user gets a warning in place of an error.
  await openReport(null);
  expect(currentToast()).toMatchObject({ text: 'فایل چاپ آماده نشد.', tone: 'warning' });
  fetchPage.mockRestore();
  // Takes back the lasting rejection from above, since the tests below print through the same
  // mock.
  jest.mocked(printing.printHtml).mockResolvedValue();
});

test('an order is printed on the chosen paper, which is remembered', async () => {
  const fetchPage = jest.spyOn(globalThis, 'fetch').mockImplementation(page('<h1>'));
  // 'letter' is not an offered size, so the sheet has to start on the default 'a4l'.
  await preferences.set('print.reportPageSize', 'letter');
  // Holds back the server's answer, so that the sheet can be examined while the report is pending.
  let release = (_url: string | null) => {};
  const sent = answerClient(api.user, { report: () => new Promise((resolve) => (release = resolve)) });
  const onClose = jest.fn();
  await showInApp(
    <OrderPrintSheet
      orderHeaderId={7}
      document="proforma"
      number=" 1024 "
      primaryWithVat
      onClose={onClose}
    />,
  );
  expect(screen.getByText('چاپ پیش فاکتور ۱۰۲۴')).toBeTruthy();
  expect(screen.getByTestId('order-print-size-a4l')).toBeChecked();
  await press('order-print-size-a5l');
  // Tapping a size does not store it yet; the old text stays until printing starts.
  expect(await preferences.get('print.reportPageSize')).toBe('letter');

  await press('btn-order-print-novat');
  await waitFor(() => expect(screen.getByTestId('btn-order-print-vat')).toBeDisabled());
  // Closing is refused while the request runs. The single onClose call counted below comes from
  // the success.
  await press('sheet-order-print-proforma-close');
  expect(onClose).not.toHaveBeenCalled();
  expect(await preferences.get('print.reportPageSize')).toBe('a5l');
  await act(async () => release(REPORT_URL));
  // 'a5l' is not a portrait size, so the page is printed in landscape.
  await waitFor(() => expect(printing.printHtml).toHaveBeenCalledWith('<h1>', 'landscape'));
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(sent.report).toEqual([
    { reportName: 'sal_draft_invoiceWithoutVat', reportParams: { orderHeaderId: 7, pageSize: 'a5l' } },
  ]);
  fetchPage.mockRestore();
});

test('a refused report leaves the sheet open', async () => {
  const sent = answerClient(api.user, {
    report: () => {
      throw new Error('no');
    },
  });
  const onClose = jest.fn();
  // A number of blanks only is trimmed to nothing, so the title stands alone.
  await showInApp(<OrderPrintSheet orderHeaderId={7} document="invoice" number="  " onClose={onClose} />);
  expect(screen.getByText('چاپ فاکتور')).toBeTruthy();
  await press('btn-order-print-vat');
  await waitFor(() => expect(sent.report).toMatchObject([{ reportName: 'sal_final_invoice' }]));
  // The buttons become usable again once the request has failed, which lets the user try once
  // more.
  await waitFor(() => expect(screen.getByTestId('btn-order-print-vat')).toBeEnabled());
  expect(onClose).not.toHaveBeenCalled();
});

test('a report that comes after its session has ended is not opened', async () => {
  answerClient(api.user, {
    report: () => {
      // Signing in anew during the request changes the session id. createReport compares the ids
      // from before and after, and rejects with 'canceled' although an address came back.
      sessionStore.set({ status: 'signedIn', tokens });
      return REPORT_URL;
    },
  });
  await expect(createReport('x', {})).rejects.toMatchObject({ kind: 'canceled' });
});
