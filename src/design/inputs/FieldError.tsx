import { type RefObject, use, useEffect, useRef } from 'react';
import { type HostInstance, View } from 'react-native';
import { AppText } from '../AppText';
import { PlaceContext, type TypedField } from '../layout/typedField';

type Mistake = { area: RefObject<HostInstance | null>; scroller: TypedField['scroller'] };

/** All that are shown, those of the window in front last. */
const mistakes = new Set<Mistake>();

/** What is wrong with a field, under it. */
export const FieldError = ({ text }: { text?: string | null }) => (text ? <ShownError text={text} /> : null);

function ShownError({ text }: { text: string }) {
  const own = useRef<HostInstance>(null);
  const { area, scroller } = use(PlaceContext);
  useEffect(() => {
    const mistake = { area: area ?? own, scroller };
    mistakes.add(mistake);
    return () => void mistakes.delete(mistake);
  }, [area, scroller]);
  return (
    <View ref={own}>
      <AppText variant="caption" tone="danger" accessibilityRole="alert" accessibilityLiveRegion="polite">
        {text}
      </AppText>
    </View>
  );
}

/** For a form that was refused: the first field to mend may be out of sight. */
export function showMistake(): void {
  // Its fields say so only now.
  setTimeout(() => {
    const all = [...mistakes];
    const scroller = all.at(-1)?.scroller;
    scroller?.showFirst(all.filter((mistake) => mistake.scroller === scroller).map(({ area }) => area));
  }, 0);
}
