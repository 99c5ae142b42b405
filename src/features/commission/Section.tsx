import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';

type SectionProps = {
  title: string;
  testID: string;
  /** A list draws the content of its sections in rows of their own. */
  children?: ReactNode;
};

export function Section({ title, testID, children }: SectionProps) {
  const { space } = useTheme();
  return (
    <View testID={testID} accessibilityLabel={title} style={{ gap: space[3], paddingTop: space[4] }}>
      <AppText variant="heading5" accessibilityRole="header">
        {title}
      </AppText>
      {children}
    </View>
  );
}
