import { useCallback, useEffect, useRef, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, Pressable } from 'react-native';
import { FaIcon } from '../figures/FaIcon';
import { useTheme } from '../theme';

const SHOWN_BELOW = 400;
const REST_MS = 500;
const SIZE = 44;
const LABEL = 'برگشت به ابتدای فهرست';

/** Tells a long list when to offer the way back to its top: once it rests, well below the top. */
export function useScrollToTop() {
  const [visible, setVisible] = useState(false);
  const offset = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => () => clearTimeout(timer.current), []);

  // A list that gets a new handler redraws its rows, so this stays the same function.
  const onScroll = useCallback((event: NativeSyntheticEvent<NativeScrollEvent>) => {
    offset.current = event.nativeEvent.contentOffset.y;
    setVisible(false);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setVisible(offset.current > SHOWN_BELOW), REST_MS);
  }, []);

  return { visible, onScroll };
}

/** The height that a list leaves free at its end, so that the button covers nothing that can be pressed. */
export function useScrollToTopSpace(): number {
  const { space } = useTheme();
  return SIZE + 2 * space[4];
}

type ScrollToTopButtonProps = { visible: boolean; onPress: () => void; testID?: string };

export function ScrollToTopButton({ visible, onPress, testID }: ScrollToTopButtonProps) {
  const theme = useTheme();
  if (!visible) return null;
  return (
    <Pressable
      testID={testID}
      role="button"
      aria-label={LABEL}
      hitSlop={8}
      onPress={onPress}
      style={{
        position: 'absolute',
        zIndex: 10,
        bottom: theme.space[4],
        start: theme.space[4],
        width: SIZE,
        height: SIZE,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: theme.radius.full,
        backgroundColor: theme.color.accentDefault,
        boxShadow: theme.component.cardShadow,
        opacity: 0.4,
      }}
    >
      <FaIcon name="arrowUp" size={20} color={theme.color.textOnAccent} />
    </Pressable>
  );
}
