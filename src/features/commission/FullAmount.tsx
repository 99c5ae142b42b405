import { View } from 'react-native';
import { Money } from '@/design/format/Money';
import { useTheme } from '@/design/theme';

type FullAmountProps = { amount: number | null | undefined; testID?: string };

/** What is earned, always to the last Rial. */
export function FullAmount({ amount, testID }: FullAmountProps) {
  const { color } = useTheme();
  return (
    <View testID={testID} style={{ flexShrink: 1, maxWidth: '100%' }}>
      <Money amount={amount} unit="ریال" kind="review" color={color.textLink} />
    </View>
  );
}
