/*
 * Lists the extra tools of the composer in a bottom sheet: camera, barcode scan and gallery. The
 * list is built anew on each render from the handlers and flags passed in, and the sheet keeps no
 * state of its own. Pressing a tool first asks the owner to close the sheet and then calls that
 * tool's handler.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';

type ToolsSheetProps = {
  /** A tool without a handler is not offered. */
  onCamera?: () => void;
  onScan?: () => void;
  onAttach?: () => void;
  streaming: boolean;
  /**
   * Disables the two tools that add receipts but not the scan, whereas streaming disables all
   * three.
   */
  waiting: boolean;
  /**
   * At 0 the gallery tool has its plain label and colour; at 2 the label also says that two photos
   * are ready.
   */
  attachedCount: number;
  onClose: () => void;
};

type ComposerTool = {
  /**
   * Also the end of the testID: "scan" becomes btn-assistant-scan.
   */
  id: 'camera' | 'scan' | 'attach';
  label: string;
  icon: MdiName;
  onPress?: () => void;
  disabled: boolean;
  /**
   * Only colours the icon; it has no effect on whether the tool can be pressed.
   */
  active?: boolean;
};

const GALLERY = 'عکس رسید از گالری';

export function ToolsSheet({
  onCamera,
  onScan,
  onAttach,
  streaming,
  waiting,
  attachedCount,
  onClose,
}: ToolsSheetProps) {
  const { color, space } = useTheme();
  const tools: readonly ComposerTool[] = [
    {
      id: 'camera',
      label: 'عکس رسید با دوربین',
      icon: 'camera-outline',
      onPress: onCamera,
      disabled: streaming || waiting,
    },
    { id: 'scan', label: 'خواندن بارکد یا QR', icon: 'barcode-scan', onPress: onScan, disabled: streaming },
    {
      id: 'attach',
      label: attachedCount ? `${GALLERY} (${toPersianDigits(attachedCount)} عکس آماده)` : GALLERY,
      icon: 'paperclip',
      onPress: onAttach,
      disabled: streaming || waiting,
      active: attachedCount > 0,
    },
  ];
  return (
    <BottomSheet visible title="گزینه‌ها" testID="sheet-assistant-tools" onClose={onClose}>
      <View>
        {tools.map(
          ({ id, label, icon, onPress, disabled, active }) =>
            onPress && (
              <Pressable
                key={id}
                testID={`btn-assistant-${id}`}
                accessibilityRole="button"
                accessibilityLabel={label}
                accessibilityState={{ disabled }}
                disabled={disabled}
                onPress={() => {
                  // Closing comes first, so the sheet has been told to go before the tool opens
                  // anything of its own.
                  onClose();
                  onPress();
                }}
                style={[styles.row, { gap: space[3] }, disabled && styles.faint]}
              >
                <MdiIcon name={icon} size={22} color={active ? color.accentDefault : color.textSecondary} />
                <AppText side="start" style={styles.label}>
                  {label}
                </AppText>
              </Pressable>
            ),
        )}
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 48 },
  label: { flex: 1 },
  faint: { opacity: 0.5 },
});
