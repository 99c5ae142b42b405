import type { ReactNode } from 'react';
import type { AppButtonProps } from '@/design/feedback/AppButton';
import { BottomSheet, type BottomSheetProps } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';

type Action = Pick<AppButtonProps, 'title' | 'testID' | 'accessibilityLabel' | 'onPress'>;

type ReportFilterSheetProps = Omit<BottomSheetProps, 'footer' | 'busy' | 'visible'> & {
  /** Back to the report as it opens. */
  reset: Action;
  apply: Action;
  children: ReactNode;
};

/** The sheet in which the parameters of a report are chosen. */
export const ReportFilterSheet = ({ reset, apply, ...sheet }: ReportFilterSheetProps) => (
  <BottomSheet visible {...sheet} footer={<SheetActions secondary={reset} primary={apply} />} />
);
