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
import { type Recipient, recipientOf } from '../invoice/proforma/recipient';
import { finalizeBody, finalReportParams, type PrintMode } from '../invoice/rules';
import type { SeenSale } from '../invoice/stateChange';
import { invoiceWrites } from '../invoice/writes';

const REPORT_TITLE = 'فاکتور';

export type InvoicePrint = {
  withVat: boolean;
  pageSize: ReportPageSize;
  mode: PrintMode;
  /** Where the SMS goes. */
  recipient: Recipient;
};

type FinalRegistration = {
  orderHeaderId: string;
  /** The state in which the order was paid. */
  currentState: string | null;
  seen: SeenSale;
  description: Edit<{ factorDescription: string }>;
  /** None for an order that is handed over by a warehouse. */
  print: InvoicePrint | null;
};

/** Closes a sale once it is paid. Tried again, it goes on where it stopped. */
export const registerSale: Write<FinalRegistration> = async (
  { orderHeaderId, currentState, seen, description, print },
  form,
) => {
  if ('factorDescription' in description.typed) {
    await invoiceWrites.saveDescription({ orderHeaderId, ...description }, form);
  }
  const { tel } = await invoiceWrites.registerSale(
    { body: finalizeBody(orderHeaderId, currentState), seen },
    form,
  );
  if (!print) return;
  const { withVat, pageSize, mode, recipient } = print;
  // The order is final, whatever becomes of its print.
  const address = await createReport(
    finalInvoiceReportName(withVat),
    finalReportParams(orderHeaderId, pageSize, withVat, mode, recipientOf(recipient, tel ?? '')),
  ).catch(() => null);
  if (address && mode !== 'sms') void openReport(address, REPORT_TITLE, pageSize);
};

export const useFinalRegistration = () =>
  useWrite(registerSale, {
    // Only now are the payments booked, and the credit used.
    outdates: [...new Set([...OUTDATED_BY.saleState, ...OUTDATED_BY.payment])],
    waitsForScreens: false,
  });
