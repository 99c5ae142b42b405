import { OUTDATED_BY } from '@/core/outdated';
import { useWrite } from '@/core/writes';
import {
  createReport,
  finalInvoiceReportName,
  openReport,
  type ReportPageSize,
} from '@/frame/printing/report';
import { saveDescription } from '../invoice/api';
import { useChangeState } from '../invoice/queries';
import { finalizeBody, finalReportParams, type PrintMode } from '../invoice/rules';

const REPORT_TITLE = 'فاکتور';

export type InvoicePrint = {
  withVat: boolean;
  pageSize: ReportPageSize;
  mode: PrintMode;
  /** Where the SMS goes. */
  mobile: string;
};

export type FinalRegistration = {
  /** Left out, the stored one stays. */
  description?: string;
  /** None for an order that is handed over by a warehouse. */
  print: InvoicePrint | null;
};

/** Closes a sale once it is paid. `currentState` is the state in which the order was paid. */
export function useFinalRegistration(orderHeaderId: string, currentState: string | null | undefined) {
  const changeState = useChangeState(orderHeaderId);

  return useWrite({
    write: async ({ description, print }: FinalRegistration) => {
      if (description !== undefined) await saveDescription(orderHeaderId, description);
      await changeState.mutateAsync(finalizeBody(orderHeaderId, currentState));
      if (!print) return;
      const { withVat, pageSize, mode, mobile } = print;
      // The order is final, whatever becomes of its print.
      const address = await createReport(
        finalInvoiceReportName(withVat),
        finalReportParams(orderHeaderId, pageSize, withVat, mode, mobile),
      ).catch(() => null);
      if (address && mode !== 'sms') void openReport(address, REPORT_TITLE, pageSize);
    },
    // Only now are the payments booked, and the credit used.
    outdates: OUTDATED_BY.payment,
    waitsForScreens: false,
  });
}
