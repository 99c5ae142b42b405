import { View, type ViewProps } from 'react-native';
import { useTheme } from '@/design/theme';

/** The frame of what belongs together. */
export function Panel({ style, ...view }: ViewProps) {
  const { color, component, space } = useTheme();
  return (
    <View
      {...view}
      style={[
        {
          gap: space[3],
          padding: space[3],
          borderWidth: 1,
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
        style,
      ]}
    />
  );
}
