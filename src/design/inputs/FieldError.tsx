import { use, useEffect, useRef } from 'react';
import { type HostInstance, View } from 'react-native';
import { AppText } from '../AppText';
import { type Area, SurroundingsContext, type TypedField, typedField } from '../layout/typedField';

type Mistake = { text: string; area: Area; scroller: TypedField['scroller'] };

/** All mistakes on the screen, in the order in which they appeared: those of the window in front come last. */
const mistakes = new Set<Mistake>();

/** Says under a field what is wrong with it. */
export const FieldError = ({ text }: { text?: string | null }) => (text ? <ShownError text={text} /> : null);

function ShownError({ text }: { text: string }) {
  const own = useRef<HostInstance>(null);
  const { area, scroller } = use(SurroundingsContext);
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

/**
 * For a form that was refused: scrolls to its first field with a mistake, which may be out of sight, or to the field
 * whose mistake has the text `named`.
 */
export function showMistake(named?: string): void {
  const before = new Set(mistakes);
  const field = typedField.get();
  if (field) typedField.set({ ...field, staysInView: false });
  // The form shows its mistakes only after this call. Those from before may belong to other forms on the screen.
  setTimeout(() => {
    const all = [...mistakes];
    const added = all.filter((mistake) => !before.has(mistake));
    const scroller = all.at(-1)?.scroller;
    const ofForm = (added.length ? added : all).filter((mistake) => mistake.scroller === scroller);
    const meant = ofForm.filter(({ text }) => text === named);
    scroller?.showFirst((meant.length ? meant : ofForm).map(({ area }) => area));
  }, 0);
}
