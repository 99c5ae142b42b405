import { toPersianDigits } from '@/core/text/digits';
import { createPaperChoice, PrintSheet, useOrderPrint } from './PrintSheet';
import { type OrderDocument, orderReportName } from './report';

const TEXTS = {
  proforma: { title: 'چاپ پیش فاکتور', document: 'پیش فاکتور' },
  invoice: { title: 'چاپ فاکتور', document: 'فاکتور' },
} as const;

const paper = createPaperChoice('print.reportPageSize');

type OrderPrintSheetProps = {
  orderHeaderId: string | number;
  document: OrderDocument;
  /** The document's number, as the user knows it. */
  number?: string | number | null;
  /** Which of the two ways to print comes first. */
  primaryWithVat?: boolean;
  onClose: () => void;
};

/** Prints an order's proforma or invoice. It shows from the moment it is mounted. */
export function OrderPrintSheet({
  orderHeaderId,
  document,
  number,
  primaryWithVat,
  onClose,
}: OrderPrintSheetProps) {
  const texts = TEXTS[document];
  const print = useOrderPrint({
    paper,
    orderHeaderId,
    documentTitle: texts.document,
    reportNameOf: (withVat) => orderReportName(document, withVat),
    onClose,
  });
  return (
    <PrintSheet
      testID={`sheet-order-print-${document}`}
      name="order-print"
      print={print}
      title={texts.title}
      number={toPersianDigits(number ?? '').trim()}
      prefersVat={primaryWithVat}
      onClose={onClose}
    />
  );
}
