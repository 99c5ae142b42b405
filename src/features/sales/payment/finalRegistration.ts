import type { Edit } from '@/core/writes/kinds';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import {
  createReport,
  finalInvoiceReportName,
  openReport,
  type ReportPageSize,
} from '@/frame/printing/report';
import type { PaymentPlan } from '../../orders/payments';
import { finalizeBody, finalReportParams, type PrintMode } from '../invoice/rules';
import { invoiceWrites } from '../invoice/writes';

const REPORT_TITLE = 'فاکتور';

export type InvoicePrint = {
  withVat: boolean;
  pageSize: ReportPageSize;
  mode: PrintMode;
  /** Where the SMS goes. */
  mobile: string;
};

export type Description = { factorDescription: string };

type FinalRegistration = {
  orderHeaderId: string;
  /** The state in which the order was paid. */
  currentState: string | null;
  /** The plan that the seller has seen and agrees to. */
  seen: PaymentPlan | null;
  shopGradeId: string | null;
  /** Left out, the stored one stays. */
  description?: Edit<Description>;
  /** None for an order that is handed over by a warehouse. */
  print: InvoicePrint | null;
};

/** Closes a sale once it is paid. Tried again, it goes on where it stopped. */
export const registerSale: Write<FinalRegistration> = async (
  { orderHeaderId, currentState, seen, shopGradeId, description, print },
  form,
) => {
  if (description) await invoiceWrites.saveDescription({ orderHeaderId, ...description }, form);
  const body = finalizeBody(orderHeaderId, currentState);
  await invoiceWrites.changeState({ body, payment: { plan: seen, shopGradeId } }, form);
  if (!print) return;
  const { withVat, pageSize, mode, mobile } = print;
  // The order is final, whatever becomes of its print.
  const address = await createReport(
    finalInvoiceReportName(withVat),
    finalReportParams(orderHeaderId, pageSize, withVat, mode, mobile),
  ).catch(() => null);
  if (address && mode !== 'sms') void openReport(address, REPORT_TITLE, pageSize);
};

export const useFinalRegistration = () =>
  useWrite(registerSale, {
    // Only now are the payments booked, and the credit used.
    outdates: [...new Set([...OUTDATED_BY.saleState, ...OUTDATED_BY.payment])],
    waitsForScreens: false,
  });
