import type { AppButtonProps } from '../feedback/AppButton';
import { BottomSheet, type BottomSheetProps } from './BottomSheet';
import { SheetActions } from './SheetActions';

const TEXTS = { title: 'فیلترها', reset: 'پاک کردن', apply: 'اعمال' } as const;

type Action = Partial<AppButtonProps> & Pick<AppButtonProps, 'onPress'>;

type FilterSheetProps = Omit<BottomSheetProps, 'footer' | 'busy' | 'visible' | 'title'> & {
  /** False while another sheet takes its place. */
  visible?: boolean;
  title?: string;
  /** Sets the filters back to their defaults. */
  reset: Action;
  apply: Action;
};

/** The sheet in which the user chooses what a list or report shows. Its owner keeps the choice until it is applied. */
export const FilterSheet = ({ title = TEXTS.title, reset, apply, ...sheet }: FilterSheetProps) => (
  <BottomSheet
    visible
    title={title}
    {...sheet}
    footer={
      <SheetActions secondary={{ title: TEXTS.reset, ...reset }} primary={{ title: TEXTS.apply, ...apply }} />
    }
  />
);
