/*
 * Stacks its children in a bordered, rounded box with spacing from the theme. It holds no state,
 * and `testID` is required so that each entry can be found.
 */
import type { PropsWithChildren } from 'react';
import { View } from 'react-native';
import { useTheme } from '@/design/theme';

/** One entry of a section. */
export function Block({ testID, children }: PropsWithChildren<{ testID: string }>) {
  const { color, radius, space } = useTheme();
  return (
    <View
      testID={testID}
      style={{
        gap: space[1],
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.lg,
        borderColor: color.borderSubtle,
      }}
    >
      {children}
    </View>
  );
}
