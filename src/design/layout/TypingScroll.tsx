import {
  type Ref,
  type RefObject,
  use,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import {
  Keyboard,
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewInstance,
  type ScrollViewProps,
} from 'react-native';
import { type Area, SurroundingsContext, typedField, useTypedField } from './typedField';

/** Between the field and the edge of the scroll view. */
const MARGIN = 8;

/** Where an area stands in the scrolled content, with a margin above and below; null once the area is gone. */
const boxIn = (scroller: RefObject<ScrollViewInstance | null>, { current: area }: Area) =>
  new Promise<{ top: number; height: number } | null>((answer) => {
    const content = scroller.current?.getInnerViewRef();
    if (!content || !area) return answer(null);
    area.measureLayout(
      content,
      (_x, y, _width, height) => answer({ top: y - MARGIN, height: height + 2 * MARGIN }),
      () => answer(null),
    );
  });

type TypingScrollProps = ScrollViewProps & { ref?: Ref<ScrollViewInstance> };

/** Scrolls content with fields, and keeps the one that is typed in above the keyboard: see `typedField.tsx`. */
export function TypingScroll({
  ref,
  onLayout,
  onContentSizeChange,
  onScroll,
  onScrollBeginDrag,
  keyboardDismissMode,
  contentContainerStyle,
  ...props
}: TypingScrollProps) {
  const view = useRef<ScrollViewInstance>(null);
  useImperativeHandle(ref, () => view.current as ScrollViewInstance, []);
  const around = use(SurroundingsContext);
  const viewport = useRef({ offset: 0, height: 0 });
  /** The minimum height of the content during a search: with few hits, the search field would otherwise move down. */
  const [searchedHeight, setSearchedHeight] = useState(0);

  const [scroller] = useState(() => ({
    async showFirst(areas: readonly Area[]) {
      const boxes = await Promise.all(areas.map((area) => boxIn(view, area)));
      const [first] = boxes.filter((box) => box !== null).sort((a, b) => a.top - b.top);
      // Measured anew: a message that has just appeared below may have made this view shorter.
      const height = await new Promise<number>((answer) => {
        view.current?.measure((_x, _y, _width, now) => answer(now));
      });
      const { offset } = viewport.current;
      if (first && (first.top < offset || first.top + first.height > offset + height)) {
        view.current?.scrollTo({ y: first.top });
      }
    },
  }));
  const [inside] = useState(() => ({ ...around, scroller, area: null }));

  async function keepInView() {
    const field = typedField.get();
    if (!field?.staysInView || field.scroller !== scroller || !Keyboard.isVisible()) return;
    const fieldBox = await boxIn(view, field.input);
    const { offset, height } = viewport.current;
    // A field taller than the view can't be shown whole. Android itself keeps its typed line in view.
    if (!fieldBox || fieldBox.height > height) return;
    const areaBox = !field.isSearch && field.area ? await boxIn(view, field.area) : fieldBox;
    // Shows the area, or as much of it from its top as fits. If that would cut off the field, shows only the field.
    const fieldFits = areaBox && fieldBox.top + fieldBox.height <= areaBox.top + height;
    const box = fieldFits ? { top: areaBox.top, height: Math.min(areaBox.height, height) } : fieldBox;
    if (field.isSearch) setSearchedHeight(box.top + height);
    const next = field.isSearch
      ? box.top
      : Math.min(box.top, Math.max(offset, box.top + box.height - height));
    if (Math.abs(next - offset) >= 1) view.current?.scrollTo({ y: next, animated: false });
  }
  const typed = useTypedField();
  const isSearchedHere = typed?.isSearch && typed.scroller === scroller;
  const showTyped = useEffectEvent(keepInView);
  useEffect(() => {
    if (typed) showTyped();
  }, [typed]);

  return (
    <SurroundingsContext value={inside}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        {...props}
        ref={view}
        // Scrolling through what a search has found doesn't end the search.
        keyboardDismissMode={typed?.isSearch ? 'none' : keyboardDismissMode}
        contentContainerStyle={[contentContainerStyle, isSearchedHere && { minHeight: searchedHeight }]}
        onLayout={(event: LayoutChangeEvent) => {
          viewport.current.height = event.nativeEvent.layout.height;
          onLayout?.(event);
          keepInView();
        }}
        onContentSizeChange={(width, height) => {
          onContentSizeChange?.(width, height);
          keepInView();
        }}
        onScroll={(event: NativeSyntheticEvent<NativeScrollEvent>) => {
          viewport.current.offset = event.nativeEvent.contentOffset.y;
          onScroll?.(event);
          keepInView();
        }}
        onScrollBeginDrag={(event) => {
          const field = typedField.get();
          if (field?.scroller === scroller) typedField.set({ ...field, staysInView: false });
          onScrollBeginDrag?.(event);
        }}
      />
    </SurroundingsContext>
  );
}
