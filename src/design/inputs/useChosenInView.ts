import { useEffect, useRef } from 'react';
import { type LayoutChangeEvent, Platform, type ScrollViewInstance } from 'react-native';
import { isRightToLeft } from '@/platform/direction';

/**
 * Scrolls a sideways row to its chosen item, once for each choice. Spread `rowProps` on the scroll view, `itemProps` on
 * each item.
 */
export function useChosenInView<Value>(chosen: Value) {
  const scroller = useRef<ScrollViewInstance>(null);
  const measured = useRef({ room: 0, content: 0, centres: new Map<Value, number>() });
  // The choice that was scrolled to. A later change of the layout must not move the row under the user's finger.
  const shown = useRef<Value | null>(null);

  const show = (animated: boolean) => {
    const { room, content, centres } = measured.current;
    const centre = centres.get(chosen);
    if (shown.current === chosen || centre === undefined || !room || !content) return;
    shown.current = chosen;
    const maxOffset = Math.max(0, content - room);
    const x = Math.min(maxOffset, Math.max(0, centre - room / 2));
    // In a right-to-left layout a browser counts from the right edge, in negative numbers.
    scroller.current?.scrollTo({ x: Platform.OS === 'web' && isRightToLeft ? x - maxOffset : x, animated });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice alone moves the row
  useEffect(() => show(true), [chosen]);

  return {
    rowProps: {
      ref: scroller,
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => {
        measured.current.room = nativeEvent.layout.width;
        show(false);
      },
      onContentSizeChange: (width: number) => {
        measured.current.content = width;
        show(false);
      },
    },
    itemProps: (value: Value) => ({
      onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
        measured.current.centres.set(value, layout.x + layout.width / 2);
        show(false);
      },
    }),
  };
}
