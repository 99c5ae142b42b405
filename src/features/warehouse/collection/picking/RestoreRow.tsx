import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { StepsAside } from '@/design/layout/StepsAside';
import { useTheme } from '@/design/theme';

type RestoreRowProps = {
  /** What can be done with the quantities. */
  note: string;
  restoring: boolean;
  disabled: boolean;
  onPress: () => void;
  testID: string;
};

/** Puts the lowered quantities back. */
export function RestoreRow({ note, restoring, ...button }: RestoreRowProps) {
  const { space } = useTheme();
  return (
    <StepsAside style={[styles.row, { gap: space[3] }]}>
      <AppText variant="caption" tone="muted" style={styles.cell}>
        {note}
      </AppText>
      <View style={styles.cell}>
        <AppButton
          {...button}
          variant="secondary"
          title="بازگشت به درخواست"
          accessibilityLabel="بازگرداندن تعداد همه اقلام کم‌شده به تعداد درخواست"
          loading={restoring}
        />
      </View>
    </StepsAside>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  cell: { flex: 1, minWidth: 0 },
});
