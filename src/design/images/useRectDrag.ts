import { useRef } from 'react';
import type { GestureResponderEvent, ViewProps, ViewStyle } from 'react-native';
import type { CropBox } from './cropBox';

/** The browser neither scrolls the page nor selects text under a drag. */
export const draggable = { touchAction: 'none', userSelect: 'none' } as ViewStyle;

type Drag = { rect: CropBox; pageX: number; pageY: number };

/**
 * Follows a finger or the mouse. Every move reports the rectangle of the moment the touch began and the whole way
 * since, so a lost event leaves no error behind.
 */
export function useRectDrag(
  rect: CropBox,
  onDrag: (start: CropBox, dx: number, dy: number) => void,
): Partial<ViewProps> {
  const drag = useRef<Drag | null>(null);
  const drop = () => {
    drag.current = null;
  };
  return {
    onStartShouldSetResponder: () => true,
    onMoveShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderGrant: ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
      drag.current = { rect, pageX, pageY };
    },
    onResponderMove: ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
      const start = drag.current;
      if (start) onDrag(start.rect, pageX - start.pageX, pageY - start.pageY);
    },
    onResponderRelease: drop,
    onResponderTerminate: drop,
  };
}
