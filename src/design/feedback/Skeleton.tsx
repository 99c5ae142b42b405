import { useEffect } from 'react';
import { Animated, type DimensionValue, Easing, Platform, useAnimatedValue, View } from 'react-native';
import { useTheme } from '../theme';

type SkeletonProps = { height: number; width?: DimensionValue };

const DIM = 0.5;

/** A pulsing block in the place of what is being loaded. */
export function Skeleton({ height, width = '100%' }: SkeletonProps) {
  const theme = useTheme();
  const opacity = useAnimatedValue(DIM);
  const stepDuration = 2 * theme.duration.slow;

  useEffect(() => {
    const step = (toValue: number) =>
      Animated.timing(opacity, {
        toValue,
        duration: stepDuration,
        easing: Easing.inOut(Easing.ease),
        // The browser has no native driver and would warn of it at every start.
        useNativeDriver: Platform.OS !== 'web',
      });
    const pulse = Animated.loop(Animated.sequence([step(1), step(DIM)]));
    pulse.start();
    return () => pulse.stop();
  }, [opacity, stepDuration]);

  return (
    <View accessible accessibilityRole="progressbar" accessibilityLabel="در حال بارگذاری" style={{ width }}>
      <Animated.View
        style={{
          height,
          opacity,
          borderRadius: theme.radius.lg,
          backgroundColor: theme.color.bgSurfaceSunken,
          // The surface alone can't be told from the screen behind it.
          borderWidth: 1,
          borderColor: theme.color.borderDefault,
        }}
      />
    </View>
  );
}
