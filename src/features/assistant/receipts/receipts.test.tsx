import { act, fireEvent, screen } from '@testing-library/react-native';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerStreams, type StreamCall } from '@/testing/stream';
import type { ReceiptPrepareResult, ReceiptReading } from '../protocol/records';
import { formOf, questionOf } from './preparing';
import { ReceiptPrepare } from './ReceiptPrepare';
import { receiptViewOf } from './receiptView';

jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));

const reading = (
  fields: Record<string, string | number>,
  more: Partial<ReceiptReading> = {},
): ReceiptReading => ({
  index: 1,
  kind: 'pos_voucher',
  fields: Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, { value }])),
  ...more,
});

test.each([
  [1250, '۱٬۲۵۰ ریال', '1250'],
  ['1,250.00', '۱٬۲۵۰ ریال', '1250'],
  ['۱۲٬۵۰۰ ریال', '۱۲٬۵۰۰ ریال', '12500'],
  ['1250.6', '۱٬۲۵۰٫۶ ریال', '1250.6'],
  ['1250000.000', '۱٬۲۵۰٬۰۰۰ ریال', '1250000'],
  ['1.250.000', '۱٬۲۵۰٬۰۰۰ ریال', '1250000'],
  ['750.000', '۷۵۰٬۰۰۰ ریال', '750000'],
  ['۱/۲۵۰/۰۰۰', '۱٬۲۵۰٬۰۰۰ ریال', '1250000'],
  ['1250/000', '۱۲۵۰/۰۰۰', ''],
  ['1250000,00', '۱٬۲۵۰٬۰۰۰ ریال', '1250000'],
  ['10,000 000', '۱۰٬۰۰۰٬۰۰۰ ریال', '10000000'],
  ['750.000,00', '۷۵۰٬۰۰۰ ریال', '750000'],
  ['حدود 5 میلیون', 'حدود ۵ میلیون', ''],
  ['', null, ''],
])('the amount %j that was read', (value, shown, typed) => {
  const receipt = reading({ amount_rial: value });
  expect(receiptViewOf(receipt).amount).toBe(shown);
  expect(formOf(receipt).amount).toBe(typed);
});

test('fields stand in their order, and a summary has its own amount', () => {
  const { rows, missing } = receiptViewOf(
    reading({ color: 'آبی', rrn: 12, amount_rial: 5, paid_at: '' }, { missing: ['bank', 'x'] }),
  );
  expect(rows.map(({ label, value }) => `${label}=${value}`)).toEqual([
    'تاریخ و ساعت=—',
    'شماره مرجع/پیگیری=۱۲',
    'color=آبی',
  ]);
  expect(missing).toEqual(['بانک', 'x']);
  expect(
    receiptViewOf({
      index: 1,
      kind: 'batch_summary',
      summary: { total_rial: { value: '1,000' }, count: { value: 2 } },
      transactions: [{ amount_rial: { value: 5 }, rrn: { value: 7, needs_review: true } }],
    }),
  ).toMatchObject({
    title: 'گزارش سرجمع',
    amount: '۱٬۰۰۰ ریال',
    rows: [{ key: 'count' }],
    transactions: [{ title: 'تراکنش ۱', rows: [{ key: 'rrn', review: true }] }],
  });
});

test('a form begins with the first number that was read', () => {
  const receipt = reading({
    reference_number: 3,
    tracking_number: '۲',
    rrn: ' ',
    paid_at: '۱۴۰۳/۰۵/۰۱ 14:22',
  });
  expect(formOf(receipt)).toEqual({ number: '2', date: '1403/05/01', amount: '' });
});

test.each([
  [{ field: 'account' }, 'account'],
  [{ missing: ['the account'] }, 'account'],
  [{ field: 'counterparty', missing: ['account'] }, 'counterparty'],
  [{}, 'counterparty'],
])('the question of %j', (reply, field) => {
  expect(questionOf(reply).field).toBe(field);
});

const RECEIPT = () => reading({ rrn: '77', paid_at: '1403/05/01', amount_rial: '1,250.00' });
const ask = (field: string): ReceiptPrepareResult => ({
  complete: false,
  field,
  options: [{ id: `${field}-1`, label: field }],
});
const PREVIEW: ReceiptPrepareResult = {
  confirmation_required: true,
  action_id: 'a',
  preview: { kind: 'receipt', title: 'پیش‌نمایش' },
};
const show = (receipt = RECEIPT()) =>
  showInApp(<ReceiptPrepare testID="r" receipt={receipt} attachmentId="photo" getSessionId={() => 's'} />);
const press = async (part: string) => {
  await fireEvent.press(await screen.findByTestId(`r-${part}`));
  await act(async () => {});
};
const has = (part: string) => screen.queryByTestId(`r-${part}`) !== null;

/** Replies of the prepare calls in turn; `decide` answers the rest. */
function answer(replies: ReceiptPrepareResult[], decide: (call: StreamCall) => object = () => ({})) {
  return answerStreams((call) =>
    call.path === 'receipts/prepare' ? { json: { result: replies.shift() } } : decide(call),
  );
}

beforeEach(() => signInBuyer());

test('answers add up, a wrong one can be taken back, and a scrolled card keeps them', async () => {
  const receipt = RECEIPT();
  const sent = answer([ask('counterparty'), ask('account'), PREVIEW, ask('counterparty')]);
  await show(receipt);
  await press('prepare');
  await press('option-counterparty-1');
  await press('option-account-1');
  expect(sent.at(-1)?.body).toEqual({
    sessionId: 's',
    attachmentId: 'photo',
    receiptIndex: 0,
    number: '77',
    date: '1403/05/01',
    amountRial: '1250',
    counterparty: 'counterparty-1',
    account: 'account-1',
  });
  await screen.unmount();
  await show(receipt);
  await press('edit');
  await press('forget-counterparty');
  await press('prepare');
  expect(sent.at(-1)?.body).not.toHaveProperty('counterparty');
  expect(sent.at(-1)?.body).toHaveProperty('account');
});

test.each([
  ['number', ' ', /شماره .* را وارد کنید/],
  ['date', '1403/13/01', /تاریخ را مانند/],
  ['date', '', /تاریخ را مانند/],
  ['amount', '0', /مبلغ را وارد کنید/],
  ['amount', '12.5', /عدد صحیح/],
])('nothing is sent with the %s %j, which is marked', async (field, text, problem) => {
  const sent = answer([]);
  await show();
  await fireEvent.changeText(screen.getByTestId(`r-${field}`), text);
  await press('prepare');
  expect(screen.getByText(problem)).toBeOnTheScreen();
  expect(sent).toEqual([]);
});

test('a registration whose answer was lost is settled before it can be edited', async () => {
  answer([PREVIEW], () => {
    throw new Error('connection lost');
  });
  await show();
  await press('prepare');
  expect(has('edit')).toBe(true);
  await press('card-confirm');
  expect(has('card-settle')).toBe(true);
  expect(has('edit')).toBe(false);
});

test('a refused registration gives its reason over the form; a done one stands', async () => {
  const results = [{ status: 'failed', message: 'شماره تکراری است.' }, { status: 'done' }];
  answer([PREVIEW, { ...PREVIEW, action_id: 'b' }], () => ({ json: results.shift() }));
  await show();
  await press('prepare');
  await press('card-confirm');
  expect(screen.getByText('شماره تکراری است.')).toBeOnTheScreen();
  await press('prepare');
  await press('card-confirm');
  expect([has('card'), has('edit'), has('prepare')]).toEqual([true, false, false]);
});

test.each([
  [404, 'ثبت رسید دریافت روی سرور هنوز فعال نیست.', false],
  [500, 'سرویس آماده نیست.', true],
])('a failure with status %i', async (status, text, isOpen) => {
  answerStreams(() => ({ status, json: { message: 'سرویس آماده نیست.' } }));
  await show();
  await press('prepare');
  expect(screen.getByText(text)).toBeOnTheScreen();
  expect(has('prepare')).toBe(isOpen);
});
