/*
 * Binds the paths of a buyer to their handlers, which work on the books shared by the whole
 * service. Most handlers first look up the order among those the business bought, then either
 * change it or turn it into a row for the screen. A handler that does not find its order calls
 * next(), which lets a later area answer the same path for a seller. This area must therefore be
 * registered before the ones it passes requests on to.
 */
import { basketFixtures } from '../../src/fixtures/buying';
import { booksOf } from '../books';
import { SALES_CAMPAIGN } from '../books/order';
import { planOf } from '../books/payments';
import type { Area } from '../context';
import { ok } from '../replies';
import { about, readBody } from '../requests';
import * as baskets from './baskets';
import * as campaigns from './campaigns';
import { catalogRoutes } from './catalog';
import * as choices from './choices';
import { orderOf, requestsOf } from './ownOrders';
import { basketCampaignOf, needsBuyer, totalsOf, trackedItemsOf } from './rows';
import * as steps from './steps';
import * as tracking from './tracking';

/** The fixtures that need no order. */
const READ_ONLY = /^salesCampaign\/buyer\/(mine|available|voucher\/all|items)$/;

/**
 * Baskets, the catalog and the buyer's requests. Sellers are asked for their orders under the same paths: what is
 * no order of the buyer goes on to the next route.
 */
export const buyingArea: Area = (context) => {
  const { area, control, serveFixtures } = context;
  const sal = area('sal');
  const buz = area('buz');

  catalogRoutes(context);
  // The pattern is anchored at both ends, so a fixture is served only if its whole path matches.
  // One for salesCampaign/buyer/order, for example, is held back, because its answer depends on an
  // order.
  serveFixtures(() => basketFixtures(SALES_CAMPAIGN).filter(({ path }) => READ_ONLY.test(path)));

  sal.get('order/orderHeaderSummery', baskets.listBaskets);
  sal.get('order/orderHeaderListSummery/:id', baskets.listLines);
  sal.post('order', baskets.openBasket);
  sal.put('order', baskets.editBasket);
  sal.delete('order', baskets.removeBaskets);
  sal.put('order/orderDetail', baskets.setLineQty);
  sal.delete('order/orderDetail', baskets.removeLine);
  sal.post('order/selectedItems/add', baskets.addItems);
  control.post('baskets', baskets.openLongBasket);

  sal.put('order/orderStateChange', steps.changeState);
  sal.put('order/mirror/warehouse', steps.chooseWarehouse);
  area('fin').put('receipt/stateChange', steps.confirmPaymentNotice);

  buz.get('ownerNetwork', choices.listSellers);
  // A store that is known has no sources to choose from, hence the empty list. An unknown or
  // missing store id is left to the next route.
  buz.get('ownerSource/buyerSelectable', (c, next) =>
    booksOf(c).goods.storeById(c.req.query('ownerNetworkId')) ? ok([]) : next(),
  );
  sal.get('defaultlistHeaders/list/:id', () =>
    ok({ list: [{ id: 'dev-list-1', listName: 'کالاهای پرمصرف' }] }),
  );
  sal.get('favoriteList', choices.listFavorites);
  sal.post('favoriteList/:id', choices.addFavorite);
  sal.delete('favoriteList/:id', choices.removeFavorite);

  // requestsOf has already left out the drafts, so baskets that were not sent yet do not count.
  sal.get('order/buyerActionCount', (c) => ok(requestsOf(c).filter(needsBuyer).length));
  sal.post('order/orderStateList', tracking.listRequests);
  sal.post('order/orderStateSellerList', tracking.listPurchases);
  // The lookup and the shaping of the answer are passed separately, so the shaping functions
  // receive an order and never deal with the request.
  sal.get('order/orderConfirmdListDetail/:id', about(orderOf, trackedItemsOf));
  // The order is named by the query; the state in the path is not read. The answer is a list
  // although it holds a single row.
  sal.get('order/orderConfirmdList/:state', (c, next) => {
    const order = orderOf(c, c.req.query('orderHeaderId'));
    return order ? ok({ list: [totalsOf(order)] }) : next();
  });
  sal.get(
    'order/stateHistory/:id',
    about(orderOf, ({ history }) => ({ list: history })),
  );
  sal.get('order/orderHeaderId/:id', about(orderOf, tracking.requestHeaderOf));
  sal.get('invoice/:id/seller-print-context', about(orderOf, tracking.sellerPrintOf));
  sal.get('PurchaseOwnerMarketSourceBaseItem/owner', tracking.listPurchasedItems);
  // The order id comes in the body here, so the body has to be read before it is known whether the
  // order is the buyer's.
  area('root').post('orderPayment/v1/list', async (c, next) => {
    const order = orderOf(c, (await readBody(c)).orderHeaderId);
    return order ? ok(planOf(order)) : next();
  });

  sal.get('salesCampaign/buyer/order/:id', about(orderOf, basketCampaignOf));
  sal.get('salesCampaign/buyer/mine', campaigns.listMine);
  sal.post('salesCampaign/buyer/available', campaigns.listOfSeller);
  sal.post('salesCampaign/buyer/voucher/all', campaigns.listOfSeller);
  sal.post('salesCampaign/buyer/order', campaigns.chooseCampaign);
  sal.post('salesCampaign/buyer/voucher/redeem', campaigns.redeemVoucher);
  sal.post('salesCampaign/buyer/preview', campaigns.previewCampaign);
  sal.post('salesCampaign/buyer/report', campaigns.reportOwn);
};
