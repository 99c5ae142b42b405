import { useEffect, useEffectEvent, useState } from 'react';
import { Animated, Easing, Platform, StyleSheet, useWindowDimensions } from 'react-native';
import { introLogo, LOGO_ASPECT_RATIO } from './brandLogo';
import { fa } from './texts';

const GROW_MS = 1800;
const OPAQUE_MS = 2500;
const FADE_MS = 500;

const useNativeDriver = Platform.OS !== 'web';

/** The logo over the app at launch; the screens below load meanwhile. */
export function AppIntro({ onDone }: { onDone: () => void }) {
  const { width } = useWindowDimensions();
  const [scale] = useState(() => new Animated.Value(0.6));
  const [opacity] = useState(() => new Animated.Value(1));
  const finish = useEffectEvent(onDone);

  useEffect(() => {
    const growth = Animated.timing(scale, {
      toValue: 1,
      duration: GROW_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver,
    });
    const fade = Animated.timing(opacity, {
      toValue: 0,
      duration: FADE_MS,
      easing: Easing.in(Easing.cubic),
      useNativeDriver,
    });
    growth.start();
    const timer = setTimeout(() => {
      fade.start(({ finished }) => {
        if (finished) finish();
      });
    }, OPAQUE_MS);
    return () => {
      clearTimeout(timer);
      growth.stop();
      fade.stop();
    };
  }, [scale, opacity]);

  return (
    <Animated.View testID="app-intro" style={[StyleSheet.absoluteFill, styles.layer, { opacity }]}>
      <Animated.Image
        source={introLogo}
        resizeMode="contain"
        accessibilityLabel={fa.app.name}
        style={{ width: 0.8 * width, height: (0.8 * width) / LOGO_ASPECT_RATIO, transform: [{ scale }] }}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { alignItems: 'center', justifyContent: 'center', backgroundColor: '#FFFFFF' },
});
