import { Text } from 'react-native';
import { type TextVariant, useTheme } from '@/design/theme';

const RIAL = /\s*ریال\s*$/;
/** Keeps a line from breaking inside a number. */
const WORD_JOINER = '\u2060';

type RialAmountProps = {
  text: string;
  /** The variant of the text around it. */
  variant: TextVariant;
};

/** An amount inside a text, its currency written small. */
export function RialAmount({ text, variant }: RialAmountProps) {
  const theme = useTheme();
  const amount = text.replace(RIAL, '').replaceAll('٬', `٬${WORD_JOINER}`);
  return (
    <>
      {amount}
      {RIAL.test(text) && (
        <Text style={{ fontSize: Math.round(theme.text[variant].fontSize / 2) }}>{' ریال'}</Text>
      )}
    </>
  );
}
