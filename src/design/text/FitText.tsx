/*
 * Draws one line of text, shrinking its font to the width it is given. The first draw has the full
 * size, because the width is known only after layout.
 */
import { useState } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { AppText } from '../AppText';
import { type TextVariant, useTheme } from '../theme';

const CHARACTER_WIDTH = 0.6;
const SMALLEST = 0.6;

/** The size at which a text of that many characters fits the width, within the readable range. */
export function fittedFontSize(fontSize: number, width: number, length: number): number {
  // At size 20 and width 96, 10 characters give 96 / (10 * 0.6) = 16. With 20 characters the
  // result is 8, which the next line raises to 20 * 0.6 = 12.
  const fitted = width > 0 && length > 0 ? Math.min(fontSize, width / (length * CHARACTER_WIDTH)) : fontSize;
  return Math.max(fontSize * SMALLEST, fitted);
}

type FitTextProps = {
  children: string | number;
  variant?: TextVariant;
  style?: StyleProp<TextStyle>;
  testID?: string;
};

export function FitText({ children, variant = 'label', style, testID }: FitTextProps) {
  const { fontFamily, fontSize, lineHeight } = useTheme().text[variant];
  const [width, setWidth] = useState(0);
  const drawn = fittedFontSize(fontSize, width, String(children).length);
  return (
    <AppText
      testID={testID}
      variant={variant}
      numberOfLines={1}
      onLayout={(event) => setWidth(event.nativeEvent.layout.width)}
      style={[
        { alignSelf: 'stretch' },
        style,
        { fontFamily, fontSize: drawn, lineHeight: (lineHeight * drawn) / fontSize },
      ]}
    >
      {children}
    </AppText>
  );
}
