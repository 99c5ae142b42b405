/*
 * Checks the rules of a purchase on plain values with a fixed day, then the whole sheet against a
 * faked server. The last test turns on one flag, `isRegistered`, which the list of orders reports
 * and the registering sets.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { showInApp } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { ORDER_STATE } from '../../orders/orderState';
import { SaleKindProvider } from '../kinds';
import { PurchaseSheet } from './PurchaseSheet';
import {
  canRegisterPurchase,
  defaultPurchaseValues,
  purchaseErrors,
  purchaseOrderBody,
  purchasePresetOf,
  sourceOptionsOf,
} from './purchase';

/**
 * Late in the evening of 5 January, as months count from 0. In a time zone behind UTC, a date
 * taken in UTC would already be the 6th.
 */
const TODAY = new Date(2026, 0, 5, 23, 30);

// Each row is laid over a bare order: a purchase number, a purchase flag or a later state is
// enough to rule it out.
test.each([
  [{}, true],
  [{ purchaseNo: 'P-1' }, false],
  [{ hasPurchaseOrder: true }, false],
  [{ orderState: ORDER_STATE.proforma }, false],
])('a purchase can be registered for %j: %s', (row, expected) => {
  expect(canRegisterPurchase({ orderHeaderId: 'o', ...row })).toBe(expected);
});

test('a pull order settles source and warehouse', () => {
  const row = { orderHeaderId: 'o', pullOwnerSourceId: '', requestedOwnerSourceId: 's', warehouseId: 'w' };
  // The source and the warehouse alone make no preset; the order must also be a `Pull`.
  expect(purchasePresetOf(row)).toBeNull();
  const preset = purchasePresetOf({ ...row, orderOriginType: 'Pull', requestedOwnerSourceName: 'پخش' });
  expect(defaultPurchaseValues(preset, TODAY)).toMatchObject({
    ownerSourceId: 's',
    warehouseId: 'w',
    issueDate: '2026-01-05',
  });
  const other = { ownerSourceId: 'x', detailCode: 5, ownerSourceName: 'دیگر' };
  // The preset's source comes first, though the list doesn't hold it, and bears its name without a
  // code.
  expect(sourceOptionsOf([other], preset).map(({ label }) => label)).toEqual(['پخش', '5 - دیگر']);
});

test('a purchase needs its number and no later date than today', () => {
  const values = { ...defaultPurchaseValues(null, TODAY), ownerSourceId: 's', refNo: ' 7 ' };
  // A number of spaces counts as missing. With `false` the warehouse is demanded too, while the
  // same values pass with `true` below.
  expect(Object.keys(purchaseErrors({ ...values, refNo: ' ' }, false, TODAY))).toEqual([
    'refNo',
    'warehouseId',
  ]);
  expect(purchaseErrors(values, true, TODAY)).toEqual({});
  expect(purchaseErrors({ ...values, issueDate: '2026-01-06' }, true, TODAY)).toHaveProperty('issueDate');
  // The last `true` keeps the warehouse out of the body although one is set, and an empty date
  // isn't sent either.
  expect(purchaseOrderBody('o', { ...values, warehouseId: 'w', issueDate: '' }, 'c', true)).toEqual({
    orderHeaderId: 'o',
    ownerSourceId: 's',
    refNo: ' 7 ',
    factorDescription: '',
    category: 'c',
  });
});

test('the only source and warehouse need no choice, and a lost answer no second purchase', async () => {
  // Begins as if someone else had registered the purchase already, so the first complete try is
  // refused before anything is posted.
  let isRegistered = true;
  const sent = answerRequests({
    'GET ownerSource': () => [{ ownerSourceId: 's', nickName: 'پخش' }],
    'GET warehouse': () => [{ warehouseId: 'w', warehouseName: 'مرکزی' }],
    'GET order/orderHeaderListSummery/o': () => ({ list: [] }),
    'POST order/purchaseOrder': () => {
      // Set before the throw: the purchase is made, only its answer is lost.
      isRegistered = true;
      throw new ApiError('network', '');
    },
    'GET order/orderConfirmdList/8ecc3937-670b-4506-9583-34ffe6d70f3e': () => ({
      list: [{ orderHeaderId: 'o', hasPurchaseOrder: isRegistered }],
    }),
  });
  const onClose = jest.fn();
  await showInApp(
    <SaleKindProvider kind="goods">
      <PurchaseSheet orderHeaderId="o" preset={null} onClose={onClose} />
    </SaleKindProvider>,
  );
  // The label names the only warehouse before anything was pressed, so it was filled in by itself.
  await screen.findByLabelText('نام انبار: مرکزی');
  await fireEvent.press(screen.getByTestId('btn-purchase-submit'));
  expect(await screen.findByText('شماره فاکتور الزامی است.')).toBeTruthy();
  await fireEvent.changeText(screen.getByTestId('input-purchase-ref-no'), 'F-1');
  await waitFor(() => expect(screen.queryByText('شماره فاکتور الزامی است.')).toBeNull());
  await fireEvent.press(screen.getByTestId('btn-purchase-submit'));
  // It stays to be read.
  expect(await screen.findByTestId('sheet-purchase-error')).toHaveTextContent(/پیش از این ثبت شده است/);
  isRegistered = false;
  await fireEvent.press(screen.getByTestId('btn-purchase-submit'));
  // The lost answer still ends in a closed sheet, as the list now says that the purchase exists.
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // Three presses, one request: the first lacked a number, the second met an existing purchase.
  expect(sent.filter(({ method }) => method === 'POST').map(({ body }) => body)).toEqual([
    expect.objectContaining({ ownerSourceId: 's', warehouseId: 'w', refNo: 'F-1' }),
  ]);
});
