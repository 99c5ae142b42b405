/*
 * Creates the reports of a requisition and opens them, and holds the paper sizes chosen for
 * returns and parcel labels. Each print asks `useReport` for an address and stops if it gets
 * undefined; prints asked from a sheet then call `close` before `openReport`. A failed print
 * therefore leaves its sheet open for another try.
 */
import { useRef, useState } from 'react';
import { newIdempotencyKey } from '@/core/http/idempotencyKey';
import { createPaperChoice } from '@/frame/printing/PrintSheet';
import { finalInvoiceReportName, openReport, type ReportPageSize } from '@/frame/printing/report';
import { createStoredChoice } from '@/frame/start/storedChoice';
import {
  DEFAULT_PARCEL_LABEL_SIZE,
  invoicePrintParams,
  isParcelLabelSize,
  PACKING_LIST_REPORT,
  PARCEL_LABEL_REPORT,
  type ParcelLabelSize,
  pageSizeParamOf,
  RETURN_REPORT,
  shippingReportParams,
  WAYBILL_REPORT,
} from '../requisitions/documents';
import { useCreateReport } from '../requisitions/queries';
import type { RequisitionHeader } from '../requisitions/records';
import type { InvoicePrint } from './print/InvoicePrintSheet';
import { freshAddressOf } from './rules';

const returnPaper = createPaperChoice('warehouse.reportPageSize');
const labelPaper = createStoredChoice<ParcelLabelSize>({
  key: 'report.parcelLabelSize',
  // A stored text that is no known size falls back to the default.
  parse: (text) => (isParcelLabelSize(text) ? text : DEFAULT_PARCEL_LABEL_SIZE),
  format: (size) => size,
});
const UPRIGHT: ReportPageSize = 'a4p';

/** The size that is chosen; the next start begins with the one that was printed on last. */
function useSize<Size extends string>(paper: ReturnType<typeof createStoredChoice<Size>>) {
  // What was chosen on this screen wins over the stored size. A tap changes only the local choice;
  // `keep` stores it, so closing a sheet without printing leaves the stored size as it was.
  const stored = paper.useChoice().value;
  const [chosen, choose] = useState<Size>();
  const size = chosen ?? stored;
  return { size, choose, keep: () => void paper.choose(size) };
}

/** Creates one report after another. Asked anew before the answer, it gives the last one only. */
function useReport() {
  const { isPending, mutateAsync } = useCreateReport();
  // A ref, because the count must be current inside calls that are still waiting, and changing it
  // needs no render.
  const turns = useRef(0);
  return {
    isPending,
    /** Undefined when nothing is to be opened: a failure was told by a toast. */
    async create(reportName: string, reportParams: Readonly<Record<string, unknown>>) {
      turns.current += 1;
      const turn = turns.current;
      // A failure becomes undefined, the same as an overtaken call. If a second call starts before
      // the first is answered, `turns` is 2, the first still holds 1, and its address is dropped.
      const address = await mutateAsync({ reportName, reportParams }).catch(() => undefined);
      return turn === turns.current ? address : undefined;
    },
  };
}

/** What the shipping screens do with a requisition. `close` closes the sheet that has asked for it. */
export function useShippingWork(close: () => void) {
  // Kept apart from the shipping reports, so that neither kind overtakes the other and each has
  // its own busy flag.
  const orderReport = useReport();
  const shippingReport = useReport();
  const returnSize = useSize(returnPaper);
  const labelSize = useSize(labelPaper);

  async function printShipping(reportName: string, { requisitionHeaderId }: RequisitionHeader) {
    const address = await shippingReport.create(reportName, shippingReportParams(requisitionHeaderId));
    // Compares with undefined only, so a null address is still passed on to `openReport`.
    if (address !== undefined) await openReport(address);
  }
  const printWaybill = (row: RequisitionHeader) => printShipping(WAYBILL_REPORT, row);

  return {
    returnSize,
    labelSize,
    isPrintingOrder: orderReport.isPending,
    isPrintingShipping: shippingReport.isPending,
    printWaybill,
    printPackingList: (row: RequisitionHeader) => printShipping(PACKING_LIST_REPORT, row),

    async printParcelLabel({ requisitionHeaderId }: RequisitionHeader) {
      // Stored before the request, so the size is remembered even if the report fails.
      labelSize.keep();
      const params = shippingReportParams(requisitionHeaderId, pageSizeParamOf(labelSize.size));
      const address = await shippingReport.create(PARCEL_LABEL_REPORT, params);
      if (address === undefined) return;
      close();
      await openReport(address, undefined, UPRIGHT);
    },

    async printReturn({ orderHeaderReturnId }: RequisitionHeader) {
      if (!orderHeaderReturnId) return;
      // The same size goes into the report and to `openReport`, so the page that is opened matches
      // the one that was made.
      const pageSize = returnSize.size;
      returnSize.keep();
      const address = await orderReport.create(RETURN_REPORT, { orderHeaderReturnId, pageSize });
      if (address === undefined) return;
      close();
      await openReport(freshAddressOf(address), undefined, pageSize);
    },

    async printInvoice({ orderHeaderId }: RequisitionHeader, { mobile, withVat }: InvoicePrint) {
      if (!orderHeaderId) return;
      // Each call makes a new idempotency key.
      const address = await orderReport.create(
        finalInvoiceReportName(withVat),
        invoicePrintParams(orderHeaderId, mobile, withVat, newIdempotencyKey('invoice-ui')),
      );
      if (address === undefined) return;
      close();
      await openReport(address, undefined, UPRIGHT);
    },
  };
}

export type ShippingWork = ReturnType<typeof useShippingWork>;
