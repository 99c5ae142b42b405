import type { ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTheme } from '@/design/theme';

/** Android draws the app behind its navigation bar. This keeps a screen clear of it that has no bottom bar of its own. */
export function useAboveSystemBar(): ViewStyle {
  const { color } = useTheme();
  const { bottom } = useSafeAreaInsets();
  return { paddingBottom: bottom, backgroundColor: color.bgCanvas };
}
