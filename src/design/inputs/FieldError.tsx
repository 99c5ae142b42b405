import { use, useEffect, useRef } from 'react';
import { type HostInstance, View } from 'react-native';
import { AppText } from '../AppText';
import { type Area, PlaceContext, type TypedField, typedField } from '../layout/typedField';

type Mistake = { text: string; area: Area; scroller: TypedField['scroller'] };

/** All that are shown, those of the window in front last. */
const mistakes = new Set<Mistake>();

/** What is wrong with a field, under it. */
export const FieldError = ({ text }: { text?: string | null }) => (text ? <ShownError text={text} /> : null);

function ShownError({ text }: { text: string }) {
  const own = useRef<HostInstance>(null);
  const { area, scroller } = use(PlaceContext);
  useEffect(() => {
    const mistake = { text, area: area ?? own, scroller };
    mistakes.add(mistake);
    return () => void mistakes.delete(mistake);
  }, [text, area, scroller]);
  return (
    <View ref={own}>
      <AppText variant="caption" tone="danger" accessibilityRole="alert" accessibilityLiveRegion="polite">
        {text}
      </AppText>
    </View>
  );
}

/** For a form that was refused: the field to mend may be out of sight. It is the first, unless another one is named. */
export function showMistake(named?: string): void {
  const before = new Set(mistakes);
  const field = typedField.get();
  if (field) typedField.set({ ...field, staysInView: false });
  // Its fields say so only now. Other forms of the screen may have said so before.
  setTimeout(() => {
    const all = [...mistakes];
    const told = all.filter((mistake) => !before.has(mistake));
    const scroller = all.at(-1)?.scroller;
    const mine = (told.length ? told : all).filter((mistake) => mistake.scroller === scroller);
    const meant = mine.filter(({ text }) => text === named);
    scroller?.showFirst((meant.length ? meant : mine).map(({ area }) => area));
  }, 0);
}
