/*
 * Checks across the warehouse features that a write is held back when the service holds something
 * other than what the user saw. Each entry of the table pairs a press with answers that differ
 * from the shown values and with the text the user must be told. One parameterised test presses
 * twice with the same form: the first press has to fail without writing, the second has to write
 * once. A separate test checks that the consent survives a refusal by the service.
 */
import { ApiError } from '@/core/http/envelope';
import type { Opening } from '@/core/writes/write';
import { answerRequests, writesOf } from '@/testing/server';
import { collectionWrites } from './collection/writes';
import { discrepancyWrites } from './discrepancy/writes';
import { receiptWrites } from './receipts/writes';
import { transportValuesFromRow } from './requisitions/documents';
import type { RequisitionHeader } from './requisitions/records';
import { billOfLadingOf, shippingWrites } from './shipping/writes';
import { transferWrites } from './transfers/writes';

/**
 * What the user has seen: one line and a total of 8. Several answers below return 9 in its place,
 * and that difference is what the message must name.
 */
const row: RequisitionHeader = { requisitionHeaderId: 'a', rdCountRows: 1, rdSumQty: 8 };
const line = { requisitionDetailId: 'l', partNumber: 'P7', qty: 8 };
/**
 * The transport values and the bill of lading are derived from the same row, so they agree with it
 * and the sole differences are those that an answer brings in.
 */
const values = transportValuesFromRow(row);
const seen = billOfLadingOf(values);

type Answers = Parameters<typeof answerRequests>[0];
/** What the user presses, what the service holds by then, and what they are told of it. */
const STEPS: [name: string, press: (form: Opening) => Promise<unknown>, answers: Answers, told: string][] = [
  [
    'sending a requisition',
    (form) =>
      shippingWrites.billOfLading({ row, isSale: false, seen, typed: { ...seen, billOfLanding: '5' } }, form),
    { 'GET sellerRequisition': () => [{ ...row, rdSumQty: 9 }] },
    '«مجموع تعداد» به «۹»',
  ],
  [
    'correcting a bill of lading',
    (form) =>
      shippingWrites.billOfLading(
        { row: { ...row, billOfLanding: '5' }, isSale: false, seen, typed: { ...seen, billOfLanding: '6' } },
        form,
      ),
    { 'GET sellerRequisition': () => [{ ...row, billOfLanding: '71' }] },
    '«شماره بارنامه» به «۷۱»',
  ],
  [
    'taking up a transfer',
    (form) => transferWrites.collect({ row, round: 0 }, form),
    { 'GET sellerRequisition': () => [{ ...row, rdSumQty: 9 }] },
    '«مجموع تعداد» به «۹»',
  ],
  [
    'receiving goods for the time being',
    (form) => receiptWrites.receive({ row, bill: '5', round: 0, lines: [line], description: '' }, form),
    {
      'GET requisition/bol/5': () => [row],
      'GET requisition/bol/rhid/a': () => [{ ...line, qty: 9 }],
    },
    '«تعداد P۷» به «۹»',
  ],
  [
    'receiving goods for good',
    (form) => receiptWrites.register({ row, round: 0, lines: [line], values }, form),
    {
      'GET requisition/bol/bol': () => [{ ...row, transportationCost: 5000 }],
      'GET requisition/bol/rhid/a': () => [line],
    },
    '«مبلغ کرایه» به «۵٬۰۰۰»',
  ],
  [
    'calling off a receipt',
    (form) => receiptWrites.cancel({ row, round: 0, lines: [line] }, form),
    {
      'GET requisition/bol/bol': () => [row],
      // The user has seen only the first.
      'GET requisition/bol/rhid/a': () => [
        { ...line, qty: 9 },
        { requisitionDetailId: 'm', qty: 3 },
      ],
    },
    'در این فاصله «تعداد دریافتی P۷» به «۹» تغییر',
  ],
  [
    'accepting a collection',
    (form) => collectionWrites.accept({ row, round: 0 }, form),
    { 'GET sellerRequisition': () => [{ ...row, rdSumQty: 9 }] },
    '«مجموع تعداد» به «۹»',
  ],
  [
    'deciding about a discrepancy',
    (form) =>
      discrepancyWrites.decide(
        {
          kind: 'approveDetail',
          masterId: 'd',
          detailId: 'x',
          label: '',
          lines: [{ discrepancyDetailId: 'x', partNumber: 'P7', difference: -2 }],
        },
        form,
      ),
    {
      'GET discrepancy/d': () => ({
        rows: [{ discrepancyDetailId: 'x', partNumber: 'P7', difference: -5 }],
      }),
    },
    '«مغایرت P7» به «-۵»',
  ],
];

test.each(STEPS)('%s is agreed to as it was shown, and else asked about', async (_, press, answers, told) => {
  // Answers for the writes and the history that the steps may need. Those of the step come last
  // and add what the service holds by then.
  const sent = answerRequests({
    'GET requisition/stateHistory/a': () => [],
    'PUT requisition': () => null,
    'PUT requisition/stateChange': () => null,
    'POST requisition/del': () => null,
    'PUT discrepancy/detail/x/approve': () => null,
    ...answers,
  });
  // The same object goes to both presses. The other arguments and the answers stay the same, so
  // the form is what carries the consent from the first press to the second; a new object here
  // would start without it.
  const form = {};
  await expect(press(form)).rejects.toThrow(told);
  // Being told is not enough: nothing may have been written before the user presses again.
  expect(writesOf(sent)).toEqual([]);
  await press(form);
  // Exactly one write shows that the second press neither asks again nor sends twice.
  expect(writesOf(sent)).toHaveLength(1);
});

test('what was agreed to is not asked again when the bill of lading is refused', async () => {
  let isRefused = true;
  answerRequests({
    'GET sellerRequisition': () => [{ ...row, rdSumQty: 9 }],
    'PUT requisition': () => {
      // A refusal by the service itself, which comes after the question about the changed total
      // has been settled.
      if (isRefused) throw new ApiError('business', 'تکراری است');
    },
  });
  const form = {};
  // `row` and `seen` stay as first shown while the typed number varies, so the total still differs
  // (8 shown, 9 held) on each call.
  const save = (billOfLanding: string) =>
    shippingWrites.billOfLading({ row, isSale: false, seen, typed: { ...seen, billOfLanding } }, form);
  // The first save stops at the question about 9. The second gets past it and meets the refusal.
  await expect(save('5')).rejects.toThrow('«۹»');
  await expect(save('5')).rejects.toThrow('تکراری است');
  isRefused = false;
  // Another number on the same form: a renewed question about the total would reject here and fail
  // the test.
  await save('6');
});
