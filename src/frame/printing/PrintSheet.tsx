/*
 * Lets the user choose a paper size and print a report with or without VAT from a bottom sheet.
 * The hook useOrderPrint holds the state and the request, and PrintSheet only draws what the hook
 * returns, so a caller creates the one and passes it to the other. A press on a print button
 * stores the paper, asks the server for the report, closes the sheet and hands the report's
 * address to openReport. While the request runs, the buttons are disabled and the sheet refuses to
 * close.
 */
import { useMutation } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { createStoredChoice } from '../start/storedChoice';
import {
  createReport,
  DEFAULT_REPORT_PAGE_SIZE,
  openReport,
  REPORT_PAGE_SIZE_OPTIONS,
  type ReportPageSize,
} from './report';

const TEXTS = {
  pageSize: 'قطع کاغذ',
  withVat: 'با مالیات',
  withoutVat: 'بدون مالیات',
  cancel: 'انصراف',
  cancelPrint: 'انصراف از چاپ',
} as const;

/** The paper that was printed on last, remembered under a key. */
export const createPaperChoice = (key: string) =>
  createStoredChoice<ReportPageSize>({
    key,
    // A stored text that is no longer among the options, or never was, falls back to the default:
    // 'letter' gives 'a4l'.
    parse: (text) =>
      REPORT_PAGE_SIZE_OPTIONS.find(({ value }) => value === text)?.value ?? DEFAULT_REPORT_PAGE_SIZE,
    format: (value) => value,
  });

type OrderPrintOptions = {
  paper: ReturnType<typeof createPaperChoice>;
  /**
   * While this is undefined, start does nothing.
   */
  orderHeaderId: string | number | undefined;
  /** What the printed page is called. */
  documentTitle: string;
  /**
   * Called with the VAT choice at the moment of printing, so one sheet serves both reports.
   */
  reportNameOf: (withVat: boolean) => string;
  onClose: () => void;
};

/** Has an order's report made on the chosen paper, then closes the sheet and prints it. */
export function useOrderPrint({
  paper,
  orderHeaderId,
  documentTitle,
  reportNameOf,
  onClose,
}: OrderPrintOptions) {
  const stored = paper.useChoice().value;
  const [chosen, choosePageSize] = useState<ReportPageSize>();
  // A tap in this sheet wins over the remembered paper. Until there is one, the stored choice
  // shows through.
  const pageSize = chosen ?? stored;
  const { isPending, variables, mutate } = useMutation({
    mutationFn: (withVat: boolean) => createReport(reportNameOf(withVat), { orderHeaderId, pageSize }),
    // Runs only when the report was made, so a refusal leaves the sheet open for another try. The
    // printing is not awaited: the mutation ends here, and openReport tells its own failures.
    onSuccess: (url) => {
      onClose();
      openReport(url, documentTitle, pageSize);
    },
  });
  return {
    pageSize,
    choosePageSize,
    isPending,
    // The mutation's variables hold the argument of the latest call, so only the pressed button
    // shows the spinner.
    isPrinting: (withVat: boolean) => isPending && variables === withVat,
    start(withVat: boolean) {
      if (!orderHeaderId) return;
      // The paper is remembered on printing, not on a tap in the chips, so closing the sheet
      // leaves the stored choice as it was.
      paper.choose(pageSize);
      mutate(withVat);
    },
  };
}

type PrintSheetProps = {
  print: ReturnType<typeof useOrderPrint>;
  title: string;
  /** The document's number, as the user knows it. */
  number: string;
  /** Which of the two ways to print comes first. */
  prefersVat?: boolean;
  /** Takes the place of the two buttons. */
  action?: ReactNode;
  onClose: () => void;
  children?: ReactNode;
  testID: string;
  /** Begins the test ids of the controls. */
  name: string;
};

export function PrintSheet({
  print,
  title,
  number,
  prefersVat = false,
  action,
  onClose,
  children,
  testID,
  name,
}: PrintSheetProps) {
  const { space } = useTheme();
  // The preferred way comes first and is drawn as primary. With prefersVat false the list is
  // [false, true], so printing without VAT leads.
  const vatButtons = [prefersVat, !prefersVat].map((withVat, place) => {
    const label = withVat ? TEXTS.withVat : TEXTS.withoutVat;
    return (
      <AppButton
        key={label}
        testID={`btn-${name}-${withVat ? 'vat' : 'novat'}`}
        title={label}
        accessibilityLabel={`${title} ${label}`}
        variant={place === 0 ? 'primary' : 'secondary'}
        disabled={print.isPending}
        loading={print.isPrinting(withVat)}
        onPress={() => print.start(withVat)}
      />
    );
  });
  return (
    <BottomSheet
      visible
      testID={testID}
      title={number ? `${title} ${number}` : title}
      onClose={() => {
        // Swiping or tapping the sheet away is ignored while a report is being made, in line with
        // the disabled cancel button.
        if (!print.isPending) onClose();
      }}
      footer={
        <>
          {action ?? vatButtons}
          <AppButton
            testID={`btn-${name}-cancel`}
            title={TEXTS.cancel}
            accessibilityLabel={TEXTS.cancelPrint}
            variant="secondary"
            disabled={print.isPending}
            onPress={onClose}
          />
        </>
      }
    >
      {children}
      <View style={{ gap: space[2] }}>
        <AppText variant="label">{TEXTS.pageSize}</AppText>
        <ChipGroup
          testID={`${name}-size`}
          accessibilityLabel={TEXTS.pageSize}
          options={REPORT_PAGE_SIZE_OPTIONS}
          value={print.pageSize}
          onChange={print.choosePageSize}
        />
      </View>
    </BottomSheet>
  );
}
