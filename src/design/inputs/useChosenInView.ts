import { useEffect, useRef } from 'react';
import { type LayoutChangeEvent, Platform, type ScrollViewInstance } from 'react-native';
import { isRightToLeft } from '@/platform/direction';

/** Keeps the chosen one of a sideways scrolling row in view. Spread `row` on the scroll view, `place` on each child. */
export function useChosenInView<Value>(chosen: Value) {
  const scroller = useRef<ScrollViewInstance>(null);
  const measured = useRef({ room: 0, content: 0, centres: new Map<Value, number>() });
  // Brought into view once: a later change of the layout must not take the row from under a finger.
  const shown = useRef<Value | null>(null);

  const show = (animated: boolean) => {
    const { room, content, centres } = measured.current;
    const centre = centres.get(chosen);
    if (shown.current === chosen || centre === undefined || !room || !content) return;
    shown.current = chosen;
    const hidden = Math.max(0, content - room);
    const x = Math.min(hidden, Math.max(0, centre - room / 2));
    // A browser counts from the start edge, backwards where that is the right one.
    scroller.current?.scrollTo({ x: Platform.OS === 'web' && isRightToLeft ? x - hidden : x, animated });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice alone moves the row
  useEffect(() => show(true), [chosen]);

  return {
    row: {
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
    place: (value: Value) => ({
      onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
        measured.current.centres.set(value, layout.x + layout.width / 2);
        show(false);
      },
    }),
  };
}
