/*
 * Measures where its box ends in the window whenever the keyboard's value changes, and pads the
 * bottom by the overlap.
 */
import { type PropsWithChildren, useLayoutEffect, useRef, useState } from 'react';
import { type HostInstance, type StyleProp, View, type ViewStyle } from 'react-native';
import { useKeyboard } from './keyboard';

type KeyboardAwareViewProps = PropsWithChildren<{ style?: StyleProp<ViewStyle>; testID?: string }>;

/** Shrinks its content by the part of it that the keyboard covers, wherever on the screen it stands. */
export function KeyboardAwareView({ style, children, testID }: KeyboardAwareViewProps) {
  const view = useRef<HostInstance>(null);
  const keyboard = useKeyboard();
  const [overlap, setOverlap] = useState(0);

  useLayoutEffect(() => {
    // The last overlap stays in the state, but the render ignores it while the keyboard is closed.
    if (!keyboard) return;
    let isCancelled = false;
    // A box at y 100 with height 600 ends at 700; a keyboard from 500 down gives 200.
    view.current?.measureInWindow((_x, y, _width, height) => {
      if (!isCancelled) setOverlap(Math.max(0, Math.round(y + height - keyboard.screenY)));
    });
    return () => {
      isCancelled = true;
    };
  }, [keyboard]);

  return (
    <View ref={view} testID={testID} style={[style, { paddingBottom: keyboard ? overlap : 0 }]}>
      {children}
    </View>
  );
}
