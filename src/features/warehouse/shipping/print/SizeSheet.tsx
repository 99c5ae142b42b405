/*
 * Draws a bottom sheet with one group of size chips and a footer that cancels or prints. It keeps
 * no state of its own: a tap on a chip goes out through `choice.choose` and comes back as
 * `choice.size` on the next render.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { ChipGroup, type ChipOption } from '@/design/inputs/ChipGroup';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';

type SizeSheetProps<Size extends string> = {
  title: string;
  label: string;
  options: readonly ChipOption<Size>[];
  /**
   * `onPrint` is given no size, so its owner must read it from the same source as `choice`; the
   * result of `useSize` in useShippingWork fits here.
   */
  choice: { size: Size; choose: (size: Size) => void };
  /**
   * While true, cancel is disabled and print shows as loading.
   */
  busy: boolean;
  onPrint: () => void;
  onClose: () => void;
  /** The test ids of the parts contain this name. */
  name: string;
  printTestID: string;
};

/** Asks for the size of a print. */
export function SizeSheet<Size extends string>({
  title,
  label,
  options,
  choice,
  busy,
  onPrint,
  onClose,
  name,
  printTestID,
}: SizeSheetProps<Size>) {
  const { space } = useTheme();
  return (
    <BottomSheet
      visible
      testID={`sheet-${name}`}
      title={title}
      busy={busy}
      onClose={onClose}
      footer={
        <SheetActions
          secondary={{ testID: `btn-${name}-cancel`, title: 'انصراف', disabled: busy, onPress: onClose }}
          primary={{ testID: printTestID, title: 'چاپ', loading: busy, onPress: onPrint }}
        />
      }
    >
      <View style={{ gap: space[2] }}>
        <AppText variant="label">{label}</AppText>
        <ChipGroup
          testID={`${name}-size`}
          accessibilityLabel={label}
          options={options}
          value={choice.size}
          onChange={choice.choose}
        />
      </View>
    </BottomSheet>
  );
}
