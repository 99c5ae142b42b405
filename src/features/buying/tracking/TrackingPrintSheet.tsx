/*
 * Shows the print sheet for the purchase or sales invoice of one request. A purchase, and a sale
 * that does not need the seller's order, prints under the row's own order id. Otherwise the
 * seller's print context is queried first, and its order id, number and VAT preference come before
 * the row's. While that query runs the sale button is disabled, a failure is shown inside the
 * sheet, and a missing context closes the sheet with a toast.
 */
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';
import { ApiError } from '@/core/http/envelope';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { createPaperChoice, PrintSheet, useOrderPrint } from '@/frame/printing/PrintSheet';
import { finalInvoiceReportName } from '@/frame/printing/report';
import { needsSellerPrintContext, SALES_INVOICE_UNAVAILABLE } from './actions';
import { useSellerPrintContext } from './queries';
import type { TrackingRow } from './records';

const TEXTS = {
  purchase: { title: 'چاپ فاکتور خرید', document: 'فاکتور خرید' },
  sale: { title: 'چاپ فاکتور فروش', document: 'فاکتور فروش' },
  failed: 'آماده‌سازی چاپ فاکتور فروش انجام نشد.',
} as const;

/**
 * Created once for the module, so each opening of the sheet works with the same paper choice.
 */
const paper = createPaperChoice('basket.reportPageSize');

type TrackingPrintSheetProps = {
  row: TrackingRow;
  kind: 'purchase' | 'sale';
  onClose: () => void;
  /** The seller's invoice is gone: what the list knows of the request is out of date. */
  onUnavailable: () => void;
};

/** Prints the purchase or sales invoice of a request. */
export function TrackingPrintSheet({ row, kind, onClose, onUnavailable }: TrackingPrintSheetProps) {
  const isSale = kind === 'sale';
  const needsSeller = isSale && needsSellerPrintContext(row);
  // Hooks must run on every render, so the call stays even when no seller is needed; its result is
  // then ignored below.
  const sellerQuery = useSellerPrintContext(row.orderHeaderId, needsSeller);
  const seller = needsSeller ? sellerQuery.data : null;
  // An answer from an earlier opening may be out of date: only a settled one counts.
  const isLoading = needsSeller && !seller && sellerQuery.isFetching;
  // Missing means that the query answered null or failed with a notFound error. Any other error
  // counts as hasFailed, which keeps the sheet open and shows the message.
  const isMissing =
    needsSeller &&
    !isLoading &&
    (sellerQuery.data === null ||
      (sellerQuery.error instanceof ApiError && sellerQuery.error.kind === 'notFound'));
  const hasFailed = needsSeller && !isMissing && sellerQuery.isError;

  // As an effect event it calls the latest callbacks without listing them as dependencies, so a
  // parent that passes new functions on a re-render does not trigger a second toast.
  const giveUp = useEffectEvent(() => {
    showToast(SALES_INVOICE_UNAVAILABLE, 'warning');
    onUnavailable();
    onClose();
  });
  useEffect(() => {
    if (isMissing) giveUp();
  }, [isMissing]);

  const texts = TEXTS[kind];
  // The || also skips empty texts, where ?? would stop at the first one and leave the sheet
  // without a number.
  const number = isSale
    ? seller?.refNo || row.invoiceNoStr || row.poNoStr
    : row.invoiceNoStr || row.poNoStr || row.poNo;
  const prefersVat = seller?.sellerPrintWithVat ?? row.sellerPrintWithVat;
  // Stays undefined until the seller's context has arrived; the row's own id does not stand in for
  // it.
  const orderHeaderId = needsSeller ? seller?.sellerOrderHeaderId : row.orderHeaderId;

  const print = useOrderPrint({
    paper,
    orderHeaderId,
    documentTitle: texts.document,
    reportNameOf: finalInvoiceReportName,
    onClose,
  });

  return (
    <PrintSheet
      testID={`sheet-tracking-print-${kind}`}
      name="tracking-print"
      print={print}
      title={texts.title}
      number={toPersianDigits(number ?? '')}
      prefersVat={prefersVat ?? false}
      action={
        isSale ? (
          <View style={styles.double}>
            <AppButton
              testID="btn-tracking-print-sale"
              title={texts.title}
              loading={print.isPending}
              disabled={isLoading || hasFailed}
              onPress={() => print.start(prefersVat ?? true)}
            />
          </View>
        ) : undefined
      }
      onClose={onClose}
    >
      {isLoading && <Skeleton height={40} />}
      {hasFailed && <InlineMessage tone="danger" text={shownText(sellerQuery.error, TEXTS.failed)} />}
    </PrintSheet>
  );
}

const styles = StyleSheet.create({ double: { flex: 2 } });
