import { type PropsWithChildren, use, useState } from 'react';
import { type StyleProp, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { useKeyboardHeight } from './keyboard';
import { PlaceContext, useTypedField } from './typedField';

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

  return (
    <PlaceContext value={place}>
      <View {...props} style={[style, isAside && { display: 'none' }]} />
    </PlaceContext>
  );
}
