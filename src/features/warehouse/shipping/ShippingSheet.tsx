/*
 * Picks the sheet that belongs to the open state and ties it to the printing work of the owner.
 * List and detail screen both use it, so a kind of sheet looks and acts the same in either. It
 * keeps no state: the paper sizes live in `work`, and closing is up to the owner.
 */
import { formatCode } from '@/design/format/money';
import { REPORT_PAGE_SIZE_OPTIONS } from '@/frame/printing/report';
import { PARCEL_LABEL_SIZES } from '../requisitions/documents';
import { BillOfLadingSheet } from './BillOfLadingSheet';
import { InvoicePrintSheet } from './print/InvoicePrintSheet';
import { NoInvoiceSheet } from './print/NoInvoiceSheet';
import { SizeSheet } from './print/SizeSheet';
import { documentLabelOf, type OpenShippingSheet } from './rules';
import type { ShippingWork } from './useShippingWork';

type ShippingSheetProps = { sheet: OpenShippingSheet; work: ShippingWork; onClose: () => void };

/** The sheet that is open over a requisition to be sent. */
export function ShippingSheet({ sheet: { name, row }, work, onClose }: ShippingSheetProps) {
  const number = formatCode(row.factorId);
  // There is no default case, so a kind added to OpenShippingSheet needs its own case here.
  switch (name) {
    case 'transport':
      // The key makes another requisition mount a new sheet. Without it, the form would keep the
      // row and freight it took at its first render.
      return <BillOfLadingSheet key={row.requisitionHeaderId} row={row} work={work} onClose={onClose} />;
    case 'noInvoice':
      return <NoInvoiceSheet onClose={onClose} />;
    case 'invoicePrint':
      return (
        <InvoicePrintSheet
          orderHeaderId={row.orderHeaderId ?? ''}
          title={`${documentLabelOf(row)} ${number}`}
          busy={work.isPrintingOrder}
          onPrint={(print) => void work.printInvoice(row, print)}
          onClose={onClose}
        />
      );
    // Return and invoice share `isPrintingOrder`, apart from the shipping prints, so a waybill
    // under way doesn't make this sheet busy.
    case 'returnPrint':
      return (
        <SizeSheet
          name="return-print"
          printTestID="btn-return-print"
          title={documentLabelOf(row)}
          label="قطع کاغذ"
          options={REPORT_PAGE_SIZE_OPTIONS}
          choice={work.returnSize}
          busy={work.isPrintingOrder}
          onPrint={() => void work.printReturn(row)}
          onClose={onClose}
        />
      );
    // The chosen size is not passed to the print: `choice` and `printParcelLabel` meet in the same
    // work object.
    case 'parcelLabel':
      return (
        <SizeSheet
          name="parcel-label"
          printTestID="btn-parcel-label-print"
          title={`چاپ برچسب بسته ${number}`}
          label="قطع برچسب"
          options={PARCEL_LABEL_SIZES}
          choice={work.labelSize}
          busy={work.isPrintingShipping}
          onPrint={() => void work.printParcelLabel(row)}
          onClose={onClose}
        />
      );
  }
}
