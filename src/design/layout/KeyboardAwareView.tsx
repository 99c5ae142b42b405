import { type PropsWithChildren, useEffect, useRef, useState } from 'react';
import {
  type HostInstance,
  Keyboard,
  type KeyboardEvent,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';

type KeyboardAwareViewProps = PropsWithChildren<{ style?: StyleProp<ViewStyle>; testID?: string }>;

/** Shrinks its content by the part of it that the keyboard covers, wherever on the screen it stands. */
export function KeyboardAwareView({ style, children, testID }: KeyboardAwareViewProps) {
  const view = useRef<HostInstance>(null);
  const [overlap, setOverlap] = useState(0);

  useEffect(() => {
    let shown = false;
    const measure = ({ endCoordinates }: KeyboardEvent) => {
      view.current?.measureInWindow((_x, y, _width, height) => {
        // The answer comes later; the keyboard may have gone meanwhile.
        if (shown) setOverlap(Math.max(0, Math.round(y + height - endCoordinates.screenY)));
      });
    };
    const subscriptions = [
      Keyboard.addListener('keyboardDidShow', (event) => {
        shown = true;
        measure(event);
      }),
      Keyboard.addListener('keyboardDidChangeFrame', (event) => {
        if (!Keyboard.isVisible()) return;
        shown = true;
        measure(event);
      }),
      Keyboard.addListener('keyboardDidHide', () => {
        shown = false;
        setOverlap(0);
      }),
    ];
    return () => {
      shown = false;
      for (const subscription of subscriptions) subscription.remove();
    };
  }, []);

  return (
    <View ref={view} testID={testID} style={[style, { paddingBottom: overlap }]}>
      {children}
    </View>
  );
}
