/** How orders are paid: the seller's payment of a sale and the buyer's of a proforma work on the same plan. */
import { NESIEH_MAX_DAYS } from '../../books/payments';
import type { Area } from '../../context';
import { ok } from '../../replies';
import * as gateway from './gateway';
import * as plan from './plan';
import * as standing from './standing';
import * as ways from './ways';

/**
 * Only binds paths to handlers; the checks of access and state lie in the handlers themselves.
 */
export const paymentRoutes: Area = ({ area, app }) => {
  const root = area('root');
  const fin = area('fin');
  const sal = area('sal');

  root.post('orderPayment/list', plan.listTerms);
  // Both channels share the same handlers, so a change to one of these holds for the other too.
  for (const channel of ['orderPayment', 'orderPayment/faceToFace']) {
    root.post(`${channel}/createHeader`, plan.chooseTerms);
    root.post(`${channel}/nesieh`, plan.defer);
    root.post(`${channel}/upload`, ways.attachPicture);
  }
  root.delete('orderPayment/delete/withDetails/:id', plan.removeAll);
  root.delete('orderPayment/delete/faceToFace/withDetails/:id', plan.removeAll);

  fin.post('posPayment', ways.payByCard);
  fin.post('ownerbank/payable/list', ways.listAccounts);
  fin.post('voucher', ways.payByTransfer);
  fin.post('cheque', ways.payByCheque);
  // The three removals differ only in the body field that carries the payment's id, so each route
  // gets its handler from removePayment.
  fin.post('posPayment/del', ways.removePayment('posPaymentId'));
  fin.post('voucher/del', ways.removePayment('voucherId'));
  fin.post('cheque/del', ways.removePayment('chequeId'));
  // payInCash passes a request without an order on to the next handler, so another handler of this
  // path can still answer it.
  fin.put('receipt', ways.payInCash);

  root.post('gateway', gateway.startPayment);
  // Registered on app with the full path, which must match the one that startPayment builds.
  app.get('/erp/gateway/:id', gateway.showPage);
  app.post('/erp/gateway/:id', gateway.payOnPage);

  fin.post('receipt/list', standing.listReceipts);
  sal.get('order/directInvoiceGate/:id', standing.showInvoiceGate);
  sal.get('order/customerCreditOffset/:id', standing.showCreditOffset);
  // The same constant limits the days in plan.defer, so the number shown and the number enforced
  // agree.
  area('buz').get('ownerNetwork/maxCreditDays', () =>
    ok({ maxCreditDays: NESIEH_MAX_DAYS, source: 'SaleGroup', sourceTitle: 'گروه فروش', maxDueDate: null }),
  );
  fin.post('credit/remain/params', standing.showRemainingCredit);
};
