/*
 * Draws the small coloured circle that marks a series or slice beside its label.
 */
import { View } from 'react-native';

const SIZE = 8;

export function ChartDot({ color }: { color: string }) {
  return <View style={{ width: SIZE, height: SIZE, borderRadius: SIZE / 2, backgroundColor: color }} />;
}
