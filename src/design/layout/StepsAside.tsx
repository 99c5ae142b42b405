import { type PropsWithChildren, use, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { type StyleProp, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { useKeyboardHeight } from './keyboard';
import { PlaceContext, type TypedField, useTypedField } from './typedField';

type StepsAsideProps = PropsWithChildren<{
  /** For every field, and on every phone. */
  forFields?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}>;

/** Above the keyboard. With less, any field needs all of it, with what stands under it. */
const ROOMY = 400;

/** What stands beside a list or a form: it leaves its room to what is found while one searches in the same window. */
export function StepsAside({ forFields = false, style, ...props }: StepsAsideProps) {
  const around = use(PlaceContext);
  const [own] = useState(() => ({}));
  const [place] = useState(() => ({ ...around, asides: [...around.asides, own] }));
  const field = useTypedField();
  const room = useWindowDimensions().height - useKeyboardHeight();
  const isTypedBeside = !around.scroller || around.scroller !== field?.scroller;
  const [isAside, setIsAside] = useState(false);
  const next =
    // Until the keyboard goes, or a field among the hits would move from under the finger that taps it.
    (isAside ||
      forFields ||
      field?.isSearch ||
      // What scrolls with the field scrolls away by itself.
      (room < ROOMY && isTypedBeside)) &&
    field?.window === around.window &&
    // Not together with the field itself.
    !field.asides.includes(own);
  if (next !== isAside) setIsAside(next);

  const height = useRef(0);
  const madeRoomFor = useRef<TypedField>(null);
  const move = useEffectEvent((toAside: boolean) => {
    const searched = madeRoomFor.current;
    madeRoomFor.current = toAside ? field : null;
    // What was found stays under the eyes of whoever comes back from it.
    if (searched?.text() && searched.scroller !== around.scroller) around.scroller?.makeRoom(height.current);
  });
  useLayoutEffect(() => move(isAside), [isAside]);

  return (
    <PlaceContext value={place}>
      <View
        {...props}
        style={[style, isAside && { display: 'none' }]}
        onLayout={({ nativeEvent: { layout } }) => {
          if (layout.height) height.current = layout.height;
        }}
      />
    </PlaceContext>
  );
}
