/**
 * The areas of the service. To add one, add a line below:
 *
 *     fromFixtures(stockFixtures),   // its replies are those of src/fixtures/stock.ts; no further code
 *     stockArea,                     // from service/stock/routes.ts, where somebody writes
 *
 *     export const stockArea: Area = ({ area, use, control, serveFixtures }) => {
 *       serveFixtures(stockFixtures);                         // what is merely read
 *       const stock = use(createStock);                       // state.ts; other areas may use it too
 *       area('inv').post('count/:id', async (c) => {
 *         const { quantity } = await readBody<{ quantity: number }>(c);
 *         if (!quantity) return refuse(400, 'تعداد را وارد کنید');
 *         return ok(stock.keep(requireSession(c).business, c.req.param('id'), quantity));
 *       });
 *       control.post('stock', ...);                           // POST /control/stock
 *     };
 *
 * Goods, stock, customers, orders and payments are not an area's own: they stand in `service/books`.
 *
 * Routes come before all fixtures. Of two routes for one path the first answers, unless it calls `next()` because
 * the record is not its own; of two fixtures for one path the last does, as in the app's own registry. A path
 * wants a bearer token unless `OPEN_PATHS` in app.ts names it.
 */
import type { Fixture } from '../src/fixtures/register';
import { banksArea } from './accounting/banks';
import { chequesArea } from './accounting/cheques';
import { receiptsArea } from './accounting/receipts';
import { remindersArea } from './accounting/reminders';
import { accountReviewArea } from './accounting/review';
import type { Business } from './accounts';
import { assistantArea } from './assistant/routes';
import { businessArea } from './business/routes';
import { buyingArea } from './buying/routes';
import { commissionArea } from './commission/routes';
import type { Area } from './context';
import { creditsArea } from './credits/routes';
import { customerCardsArea } from './customerCards/routes';
import { homeArea } from './home/routes';
import { hrArea } from './hr/routes';
import { onboardingArea } from './onboarding/routes';
import { ordersArea } from './orders/routes';
import { partnersArea } from './partners/routes';
import { printsArea } from './prints/routes';
import { productsArea } from './products/routes';
import { publicArea } from './public/routes';
import { cashFlowArea } from './reports/cashFlow';
import { debtsArea } from './reports/debts';
import { receivablesArea } from './reports/receivables';
import { statementsArea } from './reports/statements';
import { salesArea } from './sales/routes';
import { securityArea } from './security/routes';
import { supportArea } from './support/routes';
import { userArea } from './user/routes';
import { warehouseArea } from './warehouse/routes';

export const fromFixtures =
  (make: (business: Business) => readonly Fixture[]): Area =>
  ({ serveFixtures }) =>
    void serveFixtures(make);

export const AREAS: readonly Area[] = [
  // Refuses a business whose setup is unfinished, so it comes first.
  onboardingArea,
  securityArea,
  userArea,
  // Its pictures lie among those that the public area draws, its documents among those of the review.
  receiptsArea,
  publicArea,
  printsArea,
  // It answers for some lists that others have too, and knows which are its own.
  warehouseArea,
  businessArea,
  ordersArea,
  buyingArea,
  salesArea,
  // It knows some people by their codes, the partners others.
  hrArea,
  partnersArea,
  customerCardsArea,
  receivablesArea,
  statementsArea,
  cashFlowArea,
  debtsArea,
  creditsArea,
  homeArea,
  commissionArea,
  productsArea,
  chequesArea,
  remindersArea,
  accountReviewArea,
  banksArea,
  supportArea,
  assistantArea,
];
