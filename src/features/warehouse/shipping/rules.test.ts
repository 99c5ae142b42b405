/*
 * Checks which actions and sheets the shipping rules give for each kind of row, and how the
 * address of a return is made fresh.
 */
import type { RequisitionHeader } from '../requisitions/records';
import { documentSheetOf, freshAddressOf, shippingActionsOf, transportSheetOf } from './rules';

/**
 * Without order, return or invoice fields the row counts as a transfer.
 */
const row = (fields: Partial<RequisitionHeader> = {}): RequisitionHeader => ({
  requisitionHeaderId: 'a',
  ...fields,
});

// The last two columns are the sheets expected for transport and for the document; null means that
// no document action is offered. The last case has both an order and a return, and the return must
// win.
test.each([
  ['a transfer', {}, 'transport', null],
  ['a sale without invoice', { orderHeaderId: 'o' }, 'noInvoice', 'noInvoice'],
  ['a sale', { orderHeaderId: 'o', invoiceNo: 7 }, 'transport', 'invoicePrint'],
  ['a return', { orderHeaderReturnId: 'r' }, 'transport', 'returnPrint'],
  [
    'a return of a sale',
    { orderHeaderId: 'o', orderHeaderReturnId: 'r', invoiceNo: 7 },
    'transport',
    'returnPrint',
  ],
])('offers for %s what can be done', (_, fields, transport, document) => {
  const show = jest.fn();
  const nothing = () => {};
  const handlers = { show, onViewItems: nothing, onWaybill: nothing, onPackingList: nothing };
  const actionsIn = (list: 'register' | 'history') =>
    shippingActionsOf(row(fields), list, handlers).flatMap(({ actions }) => actions.map(({ key }) => key));
  const documents = document ? ['document'] : [];
  expect(actionsIn('register')).toEqual(['items', ...documents, 'parcelLabel', 'packingList', 'transport']);
  expect(actionsIn('history')).toEqual(['items', ...documents, 'waybill']);
  expect(transportSheetOf(row(fields)).name).toBe(transport);
  if (document) expect(documentSheetOf(row(fields)).name).toBe(document);
});

// The time is passed in as 5, so the result does not depend on the clock.
test('reads the page of a return anew, whatever its address', () => {
  expect([null, '/r', '/r?id=1'].map((address) => freshAddressOf(address, 5))).toEqual([
    null,
    '/r?_=5',
    '/r?id=1&_=5',
  ]);
});
