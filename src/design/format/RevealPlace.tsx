import { createContext, type PropsWithChildren, use, useEffect, useState } from 'react';
import { View } from 'react-native';
import { toneColors, useTheme } from '../theme';
import { FigureText } from './FigureText';

const SHOWN_FOR = 4000;

type Revealed = { amountId: string; full: string; testID?: string };
type Place = { revealed: Revealed | null; reveal: (amount: Revealed | null) => void };

const RevealContext = createContext<Place | null>(null);

export const useRevealPlace = () => use(RevealContext);

/**
 * Shows the full form of the amounts inside it, one at a time, below its children. Put it around a row of several
 * things: the full amount then has the width of the row, and squeezes nothing.
 */
export function RevealPlace({ children }: PropsWithChildren) {
  const [revealed, reveal] = useState<Revealed | null>(null);
  useEffect(() => {
    if (!revealed) return;
    const timer = setTimeout(() => reveal(null), SHOWN_FOR);
    return () => clearTimeout(timer);
  }, [revealed]);
  return (
    <RevealContext value={{ revealed, reveal }}>
      {children}
      {revealed && <FullAmount {...revealed} />}
    </RevealContext>
  );
}

/** An inline message without its icon: on a narrow card the amount needs that room. */
function FullAmount({ full, testID }: Revealed) {
  const theme = useTheme();
  const { fg, bg, border } = toneColors(theme, 'info');
  return (
    <View
      testID={testID && `${testID}-full`}
      accessibilityLiveRegion="polite"
      style={{
        paddingHorizontal: theme.space[1],
        paddingVertical: theme.space[2],
        borderWidth: 1,
        borderColor: border,
        borderRadius: theme.radius.md,
        backgroundColor: bg,
      }}
    >
      <FigureText style={{ color: fg }}>{`مبلغ کامل: ${full}`}</FigureText>
    </View>
  );
}
