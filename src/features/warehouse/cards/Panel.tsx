import { View, type ViewProps } from 'react-native';
import { FieldArea } from '@/design/layout/typedField';
import { useTheme } from '@/design/theme';

/** The frame of what belongs together: whoever types a number in it also sees what is counted. */
export function Panel({ style, ...view }: ViewProps) {
  const { color, component, space } = useTheme();
  return (
    <FieldArea>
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
    </FieldArea>
  );
}
