/*
 * Binds the HTTP paths of the seller's side to the handlers that answer them. The routes for
 * proformas, customers and payments are added first, then recorded fixtures for a few lists that
 * are only read, then the paths of sales, invoices, lines and campaigns. A reading handler finds
 * its order or line through ownOrders, shapes it with the functions of rows and hands the request
 * on when nothing is found. The order of registration matters, because some paths overlap.
 */
import { listPageOf } from '../../src/fixtures/gridRequest';
import { saleFixtures } from '../../src/fixtures/salePayment';
import { booksOf } from '../books';
import type { Area } from '../context';
import { ok } from '../replies';
import { about } from '../requests';
import * as campaigns from './campaigns';
import { customerRoutes } from './customers';
import * as invoice from './invoice';
import * as lines from './lines';
import { lineOf, orderOf } from './ownOrders';
import { paymentRoutes } from './payment/routes';
import { proformaRoutes } from './proformas';
import { saleCampaignOf, saleHeaderOf, saleLinesOf } from './rows';
import * as sales from './sales';
import { changeState } from './steps';

/** What is merely read, and chosen from. */
const READ_ONLY = /^(report\/itemCustomerSalesAnalytics|(pos|cash|gateway)\/list|bank\/all)$/;

/** The seller's sales: what buyers sent, and what the seller writes face to face. */
export const salesArea: Area = (context) => {
  const { area, control, serveFixtures } = context;
  const sal = area('sal');

  // Must come before the seller's own list: both answer order/orderConfirmdList/:state, and the
  // proforma handler steps aside with next() for requests that are not a buyer's.
  proformaRoutes(context);
  customerRoutes(context);
  paymentRoutes(context);
  // The pattern is anchored at both ends, so pos/list is served from the fixtures but a longer
  // path such as pos/list/1 is not.
  serveFixtures(() => saleFixtures().filter(({ path }) => READ_ONLY.test(path)));

  sal.get('order/orderConfirmdList/:state', sales.listSales);
  sal.post('order', sales.openSale);
  control.post('sales', sales.openManySales);

  sal.get('order/orderHeaderId/:id', about(orderOf, saleHeaderOf));
  sal.get('order/orderHeaderListSummery/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    return order ? ok(listPageOf(saleLinesOf(order), c.req.query())) : next();
  });
  sal.put('order', invoice.describe);
  sal.put('order/orderUpdateBySeller', invoice.setDiscount);
  sal.put('order/changeBuyer', invoice.changeCustomer);
  area('cor').post('auditLog/history', invoice.listCustomerChanges);
  sal.post('order/purchaseOrder', invoice.registerPurchase);

  area('inv').get('omsbi', lines.listPrices);
  sal.put('order/orderDetail', lines.changeLine);
  sal.delete('order/orderDetail', lines.removeLine);
  sal.get('order/orderWarehouseInv/:id', (c, next) => {
    const found = lineOf(c, c.req.param('id'));
    return found ? ok(booksOf(c).orders.warehousesFor(found.line)) : next();
  });
  sal.post('assignment', lines.allocateLine);
  sal.post('assignment/multilist', lines.allocateRows);

  sal.post('salesCampaign/all', campaigns.listCampaigns);
  sal.post('salesCampaign/order', campaigns.chooseCampaign);
  sal.get('salesCampaign/order/:id', about(orderOf, saleCampaignOf));
  sal.get('salesCampaign/:id', campaigns.showCampaign);

  sal.put('order/orderStateChange', changeState);

  // Last, as its path suits many others.
  sal.post('order/:id', lines.addLine);
};
