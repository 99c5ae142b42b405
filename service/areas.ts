import { banksArea } from './accounting/banks';
import { chequesArea } from './accounting/cheques';
import { receiptsArea } from './accounting/receipts';
import { remindersArea } from './accounting/reminders';
import { accountReviewArea } from './accounting/review';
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

/**
 * The order is that in which they are asked: the first route that answers, answers. An area is a list of routes. What
 * takes more than a few lines to answer has a name, and stands with what it is about; it finds the books with
 * `booksOf(c)`, and other state with `c.get('service').use(create...)`.
 */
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
