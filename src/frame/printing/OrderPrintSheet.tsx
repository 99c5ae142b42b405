import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { createStoredChoice } from '../start/storedChoice';
import {
  createReport,
  DEFAULT_REPORT_PAGE_SIZE,
  type OrderDocument,
  openReport,
  orderReportName,
  REPORT_PAGE_SIZE_OPTIONS,
  type ReportPageSize,
} from './report';

const TEXTS = {
  proforma: { title: 'چاپ پیش فاکتور', document: 'پیش فاکتور' },
  invoice: { title: 'چاپ فاکتور', document: 'فاکتور' },
  pageSize: 'قطع کاغذ',
  withVat: 'با مالیات',
  withoutVat: 'بدون مالیات',
  cancel: 'انصراف',
  cancelPrint: 'انصراف از چاپ',
} as const;

const lastPageSize = createStoredChoice<ReportPageSize>({
  key: 'print.reportPageSize',
  parse: (text) =>
    REPORT_PAGE_SIZE_OPTIONS.find(({ value }) => value === text)?.value ?? DEFAULT_REPORT_PAGE_SIZE,
  format: (value) => value,
});

export type OrderPrintSheetProps = {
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
  primaryWithVat = false,
  onClose,
}: OrderPrintSheetProps) {
  const theme = useTheme();
  const stored = lastPageSize.useChoice().value;
  const [chosen, setChosen] = useState<ReportPageSize>();
  const pageSize = chosen ?? stored;
  const texts = TEXTS[document === 'invoice' ? 'invoice' : 'proforma'];
  const shownNumber = toPersianDigits(number ?? '').trim();

  const print = useMutation({
    mutationFn: (withVat: boolean) =>
      createReport(orderReportName(document, withVat), { orderHeaderId, pageSize }),
    onSuccess: (url) => {
      onClose();
      openReport(url, texts.document);
    },
  });

  return (
    <BottomSheet
      visible
      testID={`sheet-order-print-${document}`}
      title={shownNumber ? `${texts.title} ${shownNumber}` : texts.title}
      onClose={() => {
        if (!print.isPending) onClose();
      }}
      footer={
        <View style={[styles.buttons, { gap: theme.space[2] }]}>
          {[primaryWithVat, !primaryWithVat].map((withVat, index) => {
            const title = withVat ? TEXTS.withVat : TEXTS.withoutVat;
            return (
              <View key={title} style={styles.button}>
                <AppButton
                  testID={withVat ? 'btn-order-print-vat' : 'btn-order-print-novat'}
                  title={title}
                  accessibilityLabel={`${texts.title} ${title}`}
                  variant={index === 0 ? 'primary' : 'secondary'}
                  disabled={print.isPending}
                  loading={print.isPending && print.variables === withVat}
                  onPress={() => {
                    lastPageSize.choose(pageSize);
                    print.mutate(withVat);
                  }}
                />
              </View>
            );
          })}
          <View style={styles.button}>
            <AppButton
              testID="btn-order-print-cancel"
              title={TEXTS.cancel}
              accessibilityLabel={TEXTS.cancelPrint}
              variant="secondary"
              disabled={print.isPending}
              onPress={onClose}
            />
          </View>
        </View>
      }
    >
      <AppText variant="label">{TEXTS.pageSize}</AppText>
      <ChipGroup
        testID="order-print-size"
        accessibilityLabel={TEXTS.pageSize}
        options={REPORT_PAGE_SIZE_OPTIONS}
        value={pageSize}
        onChange={setChosen}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap' },
  button: { flexGrow: 1 },
});
