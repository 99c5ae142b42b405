import { useMutation } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { ApiError } from '@/core/envelope';
import {
  AppButton,
  AppText,
  BottomSheet,
  ChipGroup,
  InlineMessage,
  Skeleton,
  showToast,
  useTheme,
} from '@/design';
import {
  createReport,
  DEFAULT_REPORT_PAGE_SIZE,
  finalInvoiceReportName,
  openReport,
  REPORT_PAGE_SIZE_OPTIONS,
  type ReportPageSize,
} from '@/frame/printing/report';
import { createStoredChoice } from '@/frame/start/storedChoice';
import { failureText } from '../baskets/failureText';
import { useSellerPrintContext } from '../queries';
import { needsSellerPrintContext, SALES_INVOICE_UNAVAILABLE } from './actions';
import type { TrackingRow } from './rows';

const TEXTS = {
  purchase: { title: 'چاپ فاکتور خرید', document: 'فاکتور خرید' },
  sale: { title: 'چاپ فاکتور فروش', document: 'فاکتور فروش' },
  pageSize: 'قطع کاغذ',
  failed: 'آماده‌سازی چاپ فاکتور فروش انجام نشد.',
  withVat: 'با مالیات',
  withoutVat: 'بدون مالیات',
  cancel: 'انصراف',
} as const;

const lastPageSize = createStoredChoice<ReportPageSize>({
  key: 'basket.reportPageSize',
  parse: (text) =>
    REPORT_PAGE_SIZE_OPTIONS.find(({ value }) => value === text)?.value ?? DEFAULT_REPORT_PAGE_SIZE,
  format: (value) => value,
});

type TrackingPrintSheetProps = {
  row: TrackingRow;
  kind: 'purchase' | 'sale';
  onClose: () => void;
  /** The seller's invoice is gone: what the list knows of the request is out of date. */
  onUnavailable: () => void;
};

/** Prints the purchase or sales invoice of a request. */
export function TrackingPrintSheet({ row, kind, onClose, onUnavailable }: TrackingPrintSheetProps) {
  const { space } = useTheme();
  const stored = lastPageSize.useChoice().value;
  const [chosen, setChosen] = useState<ReportPageSize>();
  const pageSize = chosen ?? stored;

  const isSale = kind === 'sale';
  const needsSeller = isSale && needsSellerPrintContext(row);
  const sellerQuery = useSellerPrintContext(row.orderHeaderId, needsSeller);
  const seller = needsSeller ? sellerQuery.data : null;
  // An answer from an earlier opening may be out of date: only a settled one counts.
  const isLoading = needsSeller && !seller && sellerQuery.isFetching;
  const isMissing =
    needsSeller &&
    !isLoading &&
    (sellerQuery.data === null ||
      (sellerQuery.error instanceof ApiError && sellerQuery.error.kind === 'notFound'));
  const hasFailed = needsSeller && !isMissing && sellerQuery.isError;

  const giveUp = useEffectEvent(() => {
    showToast(SALES_INVOICE_UNAVAILABLE, 'warning');
    onUnavailable();
    onClose();
  });
  useEffect(() => {
    if (isMissing) giveUp();
  }, [isMissing]);

  const texts = TEXTS[kind];
  const number = isSale
    ? seller?.refNo || row.invoiceNoStr || row.poNoStr
    : row.invoiceNoStr || row.poNoStr || row.poNo;
  const prefersVat = seller?.sellerPrintWithVat ?? row.sellerPrintWithVat;
  const orderHeaderId = needsSeller ? seller?.sellerOrderHeaderId : row.orderHeaderId;

  const print = useMutation({
    mutationFn: (withVat: boolean) =>
      createReport(finalInvoiceReportName(withVat), { orderHeaderId, pageSize }),
    onSuccess: (url) => {
      onClose();
      openReport(url, texts.document);
    },
  });
  const start = (withVat: boolean) => {
    if (!orderHeaderId) return;
    lastPageSize.choose(pageSize);
    print.mutate(withVat);
  };

  return (
    <BottomSheet
      visible
      testID={`sheet-tracking-print-${kind}`}
      title={number ? `${texts.title} ${toPersianDigits(number)}` : texts.title}
      onClose={() => {
        if (!print.isPending) onClose();
      }}
      footer={
        <>
          {isSale ? (
            <View style={styles.double}>
              <AppButton
                testID="btn-tracking-print-sale"
                title={texts.title}
                loading={print.isPending}
                disabled={isLoading || hasFailed}
                onPress={() => start(prefersVat ?? true)}
              />
            </View>
          ) : (
            [prefersVat === true, prefersVat !== true].map((withVat, place) => (
              <AppButton
                key={String(withVat)}
                testID={`btn-tracking-print-${withVat ? 'vat' : 'novat'}`}
                variant={place === 0 ? 'primary' : 'secondary'}
                title={withVat ? TEXTS.withVat : TEXTS.withoutVat}
                loading={print.isPending && print.variables === withVat}
                disabled={print.isPending}
                onPress={() => start(withVat)}
              />
            ))
          )}
          <AppButton
            testID="btn-tracking-print-cancel"
            variant="secondary"
            title={TEXTS.cancel}
            disabled={print.isPending}
            onPress={onClose}
          />
        </>
      }
    >
      {isLoading && <Skeleton height={40} />}
      {hasFailed && <InlineMessage tone="danger" text={failureText(sellerQuery.error, TEXTS.failed)} />}
      <View style={{ gap: space[2] }}>
        <AppText variant="label">{TEXTS.pageSize}</AppText>
        <ChipGroup
          testID="tracking-print-size"
          accessibilityLabel={TEXTS.pageSize}
          options={REPORT_PAGE_SIZE_OPTIONS}
          value={pageSize}
          onChange={setChosen}
        />
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ double: { flex: 2 } });
