import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AppButton, type AppButtonProps } from '@/design/feedback/AppButton';
import { BottomSheet, type BottomSheetProps } from '@/design/sheets/BottomSheet';

type Action = Pick<AppButtonProps, 'title' | 'testID' | 'accessibilityLabel' | 'onPress'>;

type ReportFilterSheetProps = Omit<BottomSheetProps, 'footer' | 'busy'> & {
  /** Back to the report as it opens. */
  reset: Action;
  apply: Action;
  children: ReactNode;
};

/** The sheet in which the parameters of a report are chosen. */
export const ReportFilterSheet = ({ reset, apply, ...sheet }: ReportFilterSheetProps) => (
  <BottomSheet
    {...sheet}
    footer={
      <>
        <AppButton variant="secondary" {...reset} />
        <View style={{ flex: 2 }}>
          <AppButton {...apply} />
        </View>
      </>
    }
  />
);
