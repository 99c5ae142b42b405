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
  const isAside =
    (forFields || field?.isSearch || room < ROOMY) &&
    field?.window === around.window &&
    // Not together with the field itself.
    !field.asides.includes(own);
  return (
    <PlaceContext value={place}>
      <View {...props} style={[style, isAside && { display: 'none' }]} />
    </PlaceContext>
  );
}
