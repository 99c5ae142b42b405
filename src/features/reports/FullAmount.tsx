import { View } from 'react-native';
import { Money } from '@/design/format/Money';
import type { TextVariant } from '@/design/theme';

type FullAmountProps = {
  amount: number | null | undefined;
  unit?: string;
  variant?: TextVariant;
  color?: string;
  testID?: string;
};

/** An amount of a report: always to the last Rial. */
export const FullAmount = ({ testID, ...money }: FullAmountProps) => (
  <View testID={testID} style={{ flexShrink: 1, maxWidth: '100%' }}>
    <Money kind="review" {...money} />
  </View>
);
