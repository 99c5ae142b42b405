/*
 * Checks the rules of a group: merging lines, finding what can be put back, completing a batch,
 * confirming one by one and telling of failures. The functions are called directly on small
 * records, and confirmEach gets stub callbacks, so no server or rendering is involved.
 */
import { ApiError } from '@/core/http/envelope';
import { REQUISITION_KIND, type RequisitionDetail, type RequisitionHeader } from '../../requisitions/records';
import {
  batchErrorOf,
  confirmEach,
  isBatchUnavailable,
  isReducedLine,
  membersOf,
  mergeCollectionLines,
  restorableOrigins,
} from './rules';

/**
 * The two kinds matter for editing: origins of a transfer may be reduced and restored, those of a
 * sale may not.
 */
const TRANSFER: RequisitionHeader = {
  requisitionHeaderId: 't',
  factorId: 7,
  requisitionKind: REQUISITION_KIND.warehouseTransfer,
};
const SALE: RequisitionHeader = { requisitionHeaderId: 's', requisitionKind: REQUISITION_KIND.sale };

/**
 * By default an item is fully collected, 5 of 5, and differs from others in its id alone, so two
 * of them merge unless a test changes a field of the key.
 */
const item = (id: string, fields: Partial<RequisitionDetail> = {}): RequisitionDetail => ({
  requisitionDetailId: id,
  partNumber: 'AB1',
  sourceName: 'x',
  omsbiLocation: '1-1-1',
  assignmentQty: 5,
  qty: 5,
  ...fields,
});

/**
 * Reduces each merged line to its detail ids: 'a,b' means that both ended up in one line, 'a' and
 * 'b' that they stayed apart.
 */
const merged = (...items: RequisitionDetail[]) =>
  mergeCollectionLines([{ requisition: TRANSFER, items }]).map(({ origins }) =>
    origins.map((origin) => origin.requisitionDetailId).join(),
  );

test.each([
  ['letter case and blanks', [item('a'), item('b', { partNumber: ' ab1 ' })], ['a,b']],
  ['another supplier', [item('a'), item('b', { sourceName: 'y' })], ['a', 'b']],
  ['another place', [item('a'), item('b', { omsbiLocation: '1-1-2' })], ['a', 'b']],
  ['no supplier', [item('a', { sourceName: null }), item('b', { sourceName: '' })], ['a,b']],
  [
    'no part number',
    ['لنت', 'دیسک', 'لنت '].map((itemName, n) => item(`${n}`, { partNumber: null, itemName })),
    ['0,2', '1'],
  ],
] as const)('the same goods are merged: %s', (_, items, expected) => {
  expect(merged(...items)).toEqual(expected);
});

test('only what a transfer lacks can be put back', () => {
  const lines = mergeCollectionLines([
    { requisition: TRANSFER, items: [item('short', { qty: 3 }), item('unasked', { assignmentQty: null })] },
    { requisition: SALE, items: [item('sold', { qty: 1 }), item('more', { partNumber: 'B', qty: 9 })] },
  ]);
  // The items short, unasked and sold share one key: 5 + 0 + 5 = 10 asked for and 3 + 5 + 1 = 9
  // collected. A null request adds nothing to the sum.
  expect(lines.map(({ assignmentQty, qty }) => [assignmentQty, qty])).toEqual([
    [10, 9],
    [5, 9],
  ]);
  expect(lines.map(isReducedLine)).toEqual([true, false]);
  // The sold item lacks 4 but belongs to a sale, and unasked has no request to fall short of.
  expect(restorableOrigins(lines).map((origin) => origin.requisitionDetailId)).toEqual(['short']);
});

test('a batch is picked whole, however little of it was chosen', () => {
  const rows = ['a', 'b', 'c', 'd'].map((requisitionHeaderId) => ({
    requisitionHeaderId,
    collectionBatchId: requisitionHeaderId === 'd' ? null : 'batch',
  }));
  const idsOf = (...ids: string[]) => membersOf(rows, ids).map((row) => row.requisitionHeaderId);
  // The id that matches no row is dropped, and b follows at the end because it shares the batch of
  // c and a.
  expect(idsOf('c', 'gone', 'a')).toEqual(['c', 'a', 'b']);
  // Since d has no batch, the two share none, and b and c are not drawn in.
  expect(idsOf('d', 'a')).toEqual(['d', 'a']);
  expect(idsOf('d')).toEqual(['d']);
});

test('one that is refused keeps no other from being confirmed', async () => {
  const result = await confirmEach(
    [TRANSFER, SALE],
    async (id) => {
      if (id === 't') throw new Error('نه');
    },
    (error) => ({ message: (error as Error).message }),
  );
  expect(result).toEqual({
    confirmed: ['s'],
    failed: [{ requisitionHeaderId: 't', factorId: 7, message: 'نه' }],
  });
});

// A 404 is enough whatever the message, while a 500 needs the known text. The plain Error fails
// although it says 404, because it is no ApiError.
test.each([
  [new ApiError('notFound', '', { status: 404 }), true],
  [new ApiError('server', 'این بخش هنوز روی این محیط فعال نشده است', { status: 500 }), true],
  [new ApiError('server', 'خراب', { status: 500 }), false],
  [new Error('404'), false],
])('%s: the server knows no batches: %s', (error, expected) => {
  expect(isBatchUnavailable(error)).toBe(expected);
});

// Each failure was recorded while there was no batch. If its outcome was unknown and a batch
// exists now, the write did go through and the text is dropped; a refusal is told regardless.
test.each([
  ['a refusal', false, 'made', 'نشد'],
  ['a lost answer that never arrived', true, null, 'نشد'],
  ['a lost answer of what was done after all', true, 'made', null],
])('tells of a batch: %s', (_, isUnknown, batchId, told) =>
  expect(batchErrorOf({ failures: [], batch: { text: 'نشد', batchId: null, isUnknown } }, batchId)).toBe(
    told,
  ),
);
