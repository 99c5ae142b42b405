/*
 * Centres an accent-coloured icon in a fixed 36 by 36 tile with rounded corners, taking both
 * colours and the radius from the theme; callers choose the icon alone.
 */
import { View } from 'react-native';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';

const SIZE = 36;

export function IconTile({ icon }: { icon: MdiName }) {
  const { color, radius } = useTheme();
  return (
    <View
      style={{
        width: SIZE,
        height: SIZE,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: radius.lg,
        backgroundColor: color.accentSubtle,
      }}
    >
      <MdiIcon name={icon} size={20} color={color.accentDefault} />
    </View>
  );
}
