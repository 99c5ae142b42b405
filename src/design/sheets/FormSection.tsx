import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AppText } from '../AppText';
import { useTheme } from '../theme';

export function FormSection({ title, children }: { title: string; children?: ReactNode }) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[2] }}>
      <AppText variant="label">{title}</AppText>
      {children}
    </View>
  );
}
