/*
 * Checks the pure rules of the transfers: their texts, the judging of quantities, the reading of
 * replies, the products on offer and the search. The two builders fill in what the types require,
 * so that a test names just the fields it is about.
 */
import type { StockRow, Transfer, TransferItem } from './records';
import {
  acceptedQtyOf,
  cappedNoticeOf,
  filterTransfers,
  itemLabelOf,
  NO_TRANSFER_FILTERS,
  productOptionsOf,
  requisitionTextOf,
  transferTitleOf,
  validateTransferQty,
} from './rules';

const transfer = (id: string, more: Partial<Transfer> = {}): Transfer => ({
  transferBetweenWarehouseId: id,
  senderWarehouseId: 'from',
  ...more,
});
const item = (id: string, partNumber: string | null = null): TransferItem => ({
  senderRequisitionHeaderId: 'r',
  ownerMarketSourceBaseItemId: id,
  partNumber,
  qty: 1,
});

test('names transfers, items and requisitions', () => {
  expect(transferTitleOf(transfer('a', { transferBetweenWarehouseNo: 1042 }))).toBe('حواله ۱۰۴۲');
  expect(transferTitleOf(transfer('a'))).toBe('حواله');
  expect(itemLabelOf(item('a', 'P-1'))).toBe('P-1');
  expect(itemLabelOf(item('a'))).toBe('این کالا');
  // A text without a digit is a bare prefix, so the number decides; a text with digits wins over
  // the number, as RH-7 does over 9.
  expect(requisitionTextOf('RH-', 140500048)).toBe('RH-140500048');
  expect(requisitionTextOf('RH-', null)).toBeNull();
  expect(requisitionTextOf('RH-7', 9)).toBe('RH-7');
});

// Zero on hand is a real limit, while null or undefined sets none: 5 passes with null but not with
// 0. A quantity equal to the stock passes.
test.each([
  [null, undefined, 'مقدار معتبری جهت انتقال وارد کنید.'],
  [0, undefined, 'مقدار معتبری جهت انتقال وارد کنید.'],
  [5, 3, 'تعداد انتقال بیشتر از موجودی در دست است.'],
  [5, 0, 'تعداد انتقال بیشتر از موجودی در دست است.'],
  [3, 3, null],
  [5, null, null],
])('judges the quantity %p with %p on hand', (qty, onHand, problem) =>
  expect(validateTransferQty(qty, onHand)).toBe(problem),
);

// Zero is an answer of its own and isn't replaced by the 10 that was asked for; replies without a
// number, such as true or 'x', fall back to it.
test.each([
  [7, 7],
  [{ data: 7 }, 7],
  [{ data: '7' }, 7],
  [0, 0],
  [true, 10],
  [{ data: 'x' }, 10],
  [null, 10],
])('reads what was accepted from %p', (reply, accepted) => expect(acceptedQtyOf(reply, 10)).toBe(accepted));

test('tells of a lowered quantity', () => {
  expect(cappedNoticeOf(10, 4)).toBe('تعداد به موجودی قابل استفاده انبار کاهش یافت: ۴');
  expect(cappedNoticeOf(4, 4)).toBeNull();
});

test('offers only what is there and not yet added, by its id or part number', () => {
  const stock: StockRow[] = [
    { ownerMarketSourceBaseItemId: 'added', partNumber: 'A', onHandOty: 5 },
    { ownerMarketSourceBaseItemId: 'other-source', partNumber: 'A', onHandOty: 5 },
    { ownerMarketSourceBaseItemId: 'sold-out', partNumber: 'B', onHandOty: 0 },
    { ownerMarketSourceBaseItemId: 'unknown', partNumber: 'C' },
    { ownerMarketSourceBaseItemId: 'free', partNumber: 'D', baseItemName: 'لنت', onHandOty: 1200 },
    { ownerMarketSourceBaseItemId: 'no-part', display: 'روغن', onHandOty: 1 },
  ];
  // 'other-source' has its own id but shares part number A with an added item, so it is left out.
  // The added x has no part number, which must not shut out 'no-part'.
  expect(productOptionsOf(stock, [item('added', 'A'), item('x')])).toEqual([
    { value: 'free', label: 'لنت', detail: 'کد D · موجودی در دست: ۱٬۲۰۰' },
    { value: 'no-part', label: 'روغن', detail: 'موجودی در دست: ۱' },
  ]);
});

test('finds transfers by number, warehouse, requisition or user', () => {
  const rows = [
    transfer('a', { transferBetweenWarehouseNo: 1042, senderWarehouseName: 'انبار کرج' }),
    transfer('b', { receiverRequisitionNoStr: 'RH-', receiverRequisitionNo: 1405, insertUser: 'سارا' }),
  ];
  const find = (text: string, filters = NO_TRANSFER_FILTERS) =>
    filterTransfers(rows, text, filters).map((row) => row.transferBetweenWarehouseId);
  expect(find('')).toEqual(['a', 'b']);
  expect(find(' ۱۰۴ ')).toEqual(['a']);
  // Searched with an Arabic kaf where the row has the Persian one, so both texts must be brought
  // to one form.
  expect(find('كرج')).toEqual(['a']);
  // Found in the text made of the prefix and 1405, as the stored "RH-" alone would not match.
  expect(find('rh-14')).toEqual(['b']);
  expect(find('سارا', { senderWarehouse: 'انبار کرج', receiverWarehouse: null })).toEqual([]);
});
