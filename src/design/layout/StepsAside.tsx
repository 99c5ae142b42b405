import { type PropsWithChildren, use } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { PlaceContext, useTypedField } from './typedField';

type StepsAsideProps = PropsWithChildren<{
  /** For every field, and not only while one searches. */
  forFields?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}>;

/** What is fixed around a list or a form: it leaves its room to what is found while one searches in the same window. */
export function StepsAside({ forFields = false, style, ...props }: StepsAsideProps) {
  const { window, scroller } = use(PlaceContext);
  const field = useTypedField();
  const isAside =
    (forFields || field?.isSearch) &&
    field?.window === window &&
    // There it can be scrolled away.
    !(scroller && scroller === field.scroller);
  return <View {...props} style={[style, isAside && { display: 'none' }]} />;
}
