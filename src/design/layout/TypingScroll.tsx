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
import { type Area, PlaceContext, typedField, useTypedField } from './typedField';

/** Between the field and the edge of what is seen. */
const MARGIN = 8;

/** Where it stands in the content that scrolls, with its margins; null once it is gone. */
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
  const around = use(PlaceContext);
  const seen = useRef({ offset: 0, height: 0 });
  /** Below a search so much room is kept that it stays where it is, however little it finds. */
  const [searchedHeight, setSearchedHeight] = useState(0);

  const [scroller] = useState(() => ({
    async showFirst(areas: readonly Area[]) {
      const boxes = await Promise.all(areas.map((area) => boxIn(view, area)));
      const [first] = boxes.filter((box) => box !== null).sort((a, b) => a.top - b.top);
      // A message under the content may just have taken some of its room.
      const height = await new Promise<number>((answer) => {
        view.current?.measure((_x, _y, _width, now) => answer(now));
      });
      const { offset } = seen.current;
      if (first && (first.top < offset || first.top + first.height > offset + height)) {
        view.current?.scrollTo({ y: first.top });
      }
    },
  }));
  const [place] = useState(() => ({ ...around, scroller, area: null }));

  async function keepInView() {
    const field = typedField.get();
    if (!field?.staysInView || field.scroller !== scroller || !Keyboard.isVisible()) return;
    const own = await boxIn(view, field.input);
    const { offset, height } = seen.current;
    // In a field that is higher Android follows the line that is typed.
    if (!own || own.height > height) return;
    const whole = !field.isSearch && field.area ? await boxIn(view, field.area) : own;
    // As much of what stands under it as there is room for.
    const isIn = whole && own.top + own.height <= whole.top + height;
    const box = isIn ? { top: whole.top, height: Math.min(whole.height, height) } : own;
    if (field.isSearch) setSearchedHeight(box.top + height);
    const next = field.isSearch
      ? box.top
      : Math.min(box.top, Math.max(offset, box.top + box.height - height));
    if (Math.abs(next - offset) >= 1) view.current?.scrollTo({ y: next, animated: false });
  }
  const typed = useTypedField();
  const isSearchedHere = typed?.isSearch && typed.scroller === scroller;
  const tap = useEffectEvent(keepInView);
  useEffect(() => {
    if (typed) tap();
  }, [typed]);

  return (
    <PlaceContext value={place}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        {...props}
        ref={view}
        // Whoever scrolls through what a search has found goes on searching.
        keyboardDismissMode={typed?.isSearch ? 'none' : keyboardDismissMode}
        contentContainerStyle={[contentContainerStyle, isSearchedHere && { minHeight: searchedHeight }]}
        onLayout={(event: LayoutChangeEvent) => {
          seen.current.height = event.nativeEvent.layout.height;
          onLayout?.(event);
          keepInView();
        }}
        onContentSizeChange={(width, height) => {
          onContentSizeChange?.(width, height);
          keepInView();
        }}
        onScroll={(event: NativeSyntheticEvent<NativeScrollEvent>) => {
          seen.current.offset = event.nativeEvent.contentOffset.y;
          onScroll?.(event);
          keepInView();
        }}
        onScrollBeginDrag={(event) => {
          const field = typedField.get();
          if (field?.scroller === scroller) typedField.set({ ...field, staysInView: false });
          onScrollBeginDrag?.(event);
        }}
      />
    </PlaceContext>
  );
}
