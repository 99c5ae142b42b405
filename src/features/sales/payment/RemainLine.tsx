/*
 * Shows the open amount of a share in the colour the caller gives, with a button next to it that
 * copies the amount for as long as something is left to pay.
 */
import { Pressable, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { showToast } from '@/design/feedback/toast';
import { formatMoney } from '@/design/format/money';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { copyText } from '@/platform/copyText';

const TEXTS = {
  remain: (amount: string) => `مبلغ باقی‌مانده: ${amount} ریال`,
  copy: 'کپی مبلغ باقی‌مانده',
  copyFailed: 'کپی انجام نشد.',
} as const;

type RemainLineProps = { remain: number; color: string; testID?: string };

/** What is still to be paid of a share. */
export function RemainLine({ remain, color, testID }: RemainLineProps) {
  const theme = useTheme();
  // Copies the bare number without label or unit, rounded to whole Rial: a remain of 1250.4 gives
  // "1250". The catch turns a failed copy into a toast, so the press leaves no unhandled rejection
  // behind.
  const copy = () => copyText(String(Math.round(remain))).catch(() => showToast(TEXTS.copyFailed, 'danger'));
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: theme.space[2] }}>
      <AppText variant="caption" style={{ color, flexShrink: 1 }}>
        {TEXTS.remain(formatMoney(remain))}
      </AppText>
      {remain > 0 && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={TEXTS.copy}
          testID={testID}
          hitSlop={10}
          onPress={copy}
        >
          <MdiIcon name="content-copy" size={16} color={theme.color.accentDefault} />
        </Pressable>
      )}
    </View>
  );
}
