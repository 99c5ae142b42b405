import { type PropsWithChildren, use, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useKeyboard } from './keyboard';
import { SurroundingsContext, useTypedField } from './typedField';

type StepsAsideProps = PropsWithChildren<{ style?: StyleProp<ViewStyle>; testID?: string }>;

/** A phone is small if less height than this is left above its keyboard: any field needs all of it. */
const ROOMY_HEIGHT = 400;

/**
 * Holds what stands beside a list or a form, such as a header. It is hidden while somebody searches in the same window,
 * so that more of the hits are seen, and on a small phone while any field beside it is typed in.
 */
export function StepsAside({ style, ...props }: StepsAsideProps) {
  const around = use(SurroundingsContext);
  const [own] = useState(() => ({}));
  const [inside] = useState(() => ({ ...around, asides: [...around.asides, own] }));
  const field = useTypedField();
  // The bar of the system lies below the keyboard.
  const room = useKeyboard()?.screenY ?? ROOMY_HEIGHT;
  // In the same `TypingScroll` it scrolls out of view by itself, unless it belongs to what is kept in view with the field.
  const takesRoom =
    !around.scroller || around.scroller !== field?.scroller || (!!around.area && around.area === field.area);
  const [isAside, setIsAside] = useState(false);
  const next =
    // Once hidden, it stays so until the keyboard closes: otherwise a tapped field among the hits would move.
    (isAside || field?.isSearch || (room < ROOMY_HEIGHT && takesRoom)) &&
    field?.window === around.window &&
    // It must not hide the field itself.
    !field.asides.includes(own);
  if (next !== isAside) setIsAside(next);

  return (
    <SurroundingsContext value={inside}>
      <View {...props} style={[style, isAside && { display: 'none' }]} />
    </SurroundingsContext>
  );
}
