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
  type HostInstance,
  Keyboard,
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewInstance,
  type ScrollViewProps,
} from 'react-native';
import { PlaceContext, typedField, useTypedField } from './typedField';

/** Between the field and the edge of what is seen. */
const MARGIN = 8;

type TypingScrollProps = ScrollViewProps & { ref?: Ref<ScrollViewInstance> };

/** Scrolls content with fields, and keeps the one that is typed in above the keyboard: see `typedField.ts`. */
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
  const { window } = use(PlaceContext);
  const seen = useRef({ offset: 0, height: 0 });
  /** Below a search so much room is kept that it stays where it is, however little it finds. */
  const [searchedHeight, setSearchedHeight] = useState(0);

  const [scroller] = useState(() => ({
    showFirst(areas: readonly RefObject<HostInstance | null>[]) {
      const content = view.current?.getInnerViewRef();
      if (!content) return;
      const tops: number[] = [];
      for (const area of areas) area.current?.measureLayout(content, (_x, y) => tops.push(y));
      const top = Math.min(...tops) - MARGIN;
      const { offset, height } = seen.current;
      if (tops.length && (top < offset || top > offset + height / 2)) view.current?.scrollTo({ y: top });
    },
  }));
  const [place] = useState(() => ({ window, scroller, area: null }));

  function keepInView() {
    const field = typedField.get();
    const content = view.current?.getInnerViewRef();
    if (!field?.staysInView || field.scroller !== scroller || !content || !Keyboard.isVisible()) return;
    (field.area ?? field.input).current?.measureLayout(content, (_x, y, _width, areaHeight) => {
      const { offset, height } = seen.current;
      const top = y - MARGIN;
      const bottom = y + areaHeight + MARGIN;
      if (field.isSearch) setSearchedHeight(top + height);
      const next = field.isSearch ? top : Math.min(top, Math.max(offset, bottom - height));
      if (Math.abs(next - offset) >= 1) view.current?.scrollTo({ y: next, animated: false });
    });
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
