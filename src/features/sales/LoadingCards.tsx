import { View } from 'react-native';
import { Skeleton } from '@/design/feedback/Skeleton';
import { useTheme } from '@/design/theme';

/** Stands in place of a list of sales or proformas that is read for the first time. */
export function LoadingCards({ testID }: { testID: string }) {
  const { space } = useTheme();
  return (
    <View testID={testID} style={{ gap: space[3] }}>
      <Skeleton height={96} />
      <Skeleton height={96} />
    </View>
  );
}
