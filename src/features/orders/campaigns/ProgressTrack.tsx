/*
 * Draws a thin bar as two nested views, the outer one as background and the inner one as the
 * filled part.
 */
import { StyleSheet, View } from 'react-native';
import { useTheme } from '@/design/theme';
import type { ProgressBarView } from './rules';

type ProgressTrackProps = { bar: Omit<ProgressBarView, 'text'>; background: string };

/** How far an order has come towards a minimum of its campaign. */
export function ProgressTrack({ bar, background }: ProgressTrackProps) {
  // The width is used unclamped, so `bar.percent` must lie within 0 to 100, as `progressView`
  // delivers it.
  const { color } = useTheme();
  return (
    <View style={[styles.track, { backgroundColor: background }]}>
      <View
        style={[
          styles.track,
          {
            width: `${bar.percent}%`,
            backgroundColor: bar.reached ? color.statusSuccessText : color.accentDefault,
          },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({ track: { height: 6, borderRadius: 3 } });
