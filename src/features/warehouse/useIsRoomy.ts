import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

const ROOMY_HEIGHT = 720;

/** On a lower screen, or with larger texts, what is fixed above and below the rows would leave no room for them. */
export function useIsRoomy(): boolean {
  const { height, fontScale } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  return height - top - bottom >= ROOMY_HEIGHT * fontScale;
}
