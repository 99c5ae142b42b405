import { useWindowDimensions } from 'react-native';

const ROOMY_HEIGHT = 720;

/** On a lower screen, or with larger texts, a head of its own would leave no room for the rows. */
export function useIsRoomy(): boolean {
  const { height, fontScale } = useWindowDimensions();
  return height >= ROOMY_HEIGHT * fontScale;
}
