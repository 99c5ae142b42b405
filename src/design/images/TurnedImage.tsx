import { useEffect, useEffectEvent, useState } from 'react';
import { Animated, Easing, Platform } from 'react-native';
import { Image, type ImageSource } from '@/platform/images';
import type { CropBox } from './cropBox';
import { turnedSize } from './turns';

const TURN_MS = 220;
const USES_NATIVE_DRIVER = Platform.OS !== 'web';

type TurnedImageProps = {
  source: ImageSource;
  /** Quarter turns, also below 0 and above 3: from 3 to 4 the picture turns on, from 3 to 0 it would turn back. */
  steps: number;
  /** What the turned picture fills. */
  bounds: CropBox;
  /** After a turn has run to its end. */
  onSettled?: () => void;
  onError?: () => void;
};

/** A picture that fills its bounds at any quarter turn, and turns there in sight. */
export function TurnedImage({ source, steps, bounds, onSettled, onError }: TurnedImageProps) {
  // The view keeps the unturned orientation: once turned, it fills the bounds.
  const { width, height } = turnedSize({ width: bounds.w, height: bounds.h }, steps);
  const [turn, setTurn] = useState(() => ({
    steps,
    width,
    fromSteps: steps,
    fromScale: 1,
    progress: new Animated.Value(1),
  }));

  // Each turn has a progress of its own, which stands at its start when the new layout is first drawn.
  if (turn.steps !== steps) {
    setTurn({
      steps,
      width,
      fromSteps: turn.steps,
      fromScale: width ? turn.width / width : 1,
      progress: new Animated.Value(0),
    });
  } else if (turn.width !== width) {
    setTurn({ ...turn, width });
  }

  const settle = useEffectEvent(() => onSettled?.());
  const { progress, fromSteps, fromScale } = turn;
  const isTurn = fromSteps !== turn.steps;
  useEffect(() => {
    if (!isTurn) return;
    const animation = Animated.timing(progress, {
      toValue: 1,
      duration: TURN_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: USES_NATIVE_DRIVER,
    });
    animation.start(({ finished }) => {
      if (finished) settle();
    });
    return () => animation.stop();
  }, [isTurn, progress]);

  const inputRange = [0, 1];
  const rotate = progress.interpolate({
    inputRange,
    outputRange: [`${fromSteps * 90}deg`, `${turn.steps * 90}deg`],
  });
  const scale = progress.interpolate({ inputRange, outputRange: [fromScale, 1] });

  return (
    <Animated.View
      style={{
        position: 'absolute',
        left: bounds.x + (bounds.w - width) / 2,
        top: bounds.y + (bounds.h - height) / 2,
        width,
        height,
        pointerEvents: 'none',
        transform: [{ rotate }, { scale }],
      }}
    >
      <Image source={source} contentFit="fill" onError={onError} style={{ width: '100%', height: '100%' }} />
    </Animated.View>
  );
}
