import { useState } from 'react';
import { PixelRatio, type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { AppText, type AppTextProps } from '../AppText';
import { fonts, type TextVariant, useTheme } from '../theme';

/** Widths in the bold face of the design font, for a size of 1. The other faces are narrower. */
const DIGIT = 0.63;
const SIGNS: Record<string, number> = { '٬': 0.28, '٫': 0.45, ',': 0.25, '.': 0.3, ' ': 0.27, '-': 0.48 };
const FACE_WIDTH: Record<string, number> = {
  [fonts.light]: 0.91,
  [fonts.regular]: 0.94,
  [fonts.medium]: 0.98,
};

/** A number together with its "≈". */
const NUMBERS = /(?:≈ )?\S*\d\S*/g;

/** The width of the widest number of a text for a size of 1: a line may break beside a number, never in it. */
export function widestNumber(text: string): number {
  const latin = text.replace(/[۰-۹]/g, '0');
  const widths = latin.match(NUMBERS)?.map((number) => {
    let width = 0;
    for (const character of number) width += SIGNS[character] ?? DIGIT;
    return width;
  });
  return Math.max(0, ...(widths ?? []));
}

type FigureTextProps = {
  children: string;
  variant?: TextVariant;
  side?: AppTextProps['side'];
  style?: StyleProp<TextStyle>;
};

/** A figure in fixed-width digits. Where room runs out its type gets smaller: a number is never cut or broken. */
export function FigureText({ children, variant = 'label', side, style }: FigureTextProps) {
  const { fontFamily, fontSize, lineHeight } = useTheme().text[variant];
  const [room, setRoom] = useState<number | null>(null);
  // Android rounds the size of type up to whole pixels: a last digit without room would fall on a line of its own.
  const pixelsOfOne = PixelRatio.get() * PixelRatio.getFontScale();
  const pixels = Math.ceil(fontSize * pixelsOfOne);
  const needed = Math.ceil(
    (widestNumber(children) * (FACE_WIDTH[fontFamily] ?? 1) * pixels) / PixelRatio.get(),
  );
  const scale = room === null || room >= needed ? 1 : room / needed;
  const smaller = (Math.floor(pixels * scale) - 0.1) / pixelsOfOne;
  return (
    <View style={styles.box} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}>
      <AppText
        variant={variant}
        side={side}
        style={[styles.digits, style, scale < 1 && { fontSize: smaller, lineHeight: lineHeight * scale }]}
      >
        {children}
      </AppText>
      {/* Keeps the box as wide as the full type size needs, so that a shrunk text grows again when there is room. */}
      <View style={[styles.room, { width: needed }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { flexShrink: 1, maxWidth: '100%' },
  room: { maxWidth: '100%', height: 0 },
  digits: { fontVariant: ['tabular-nums'] },
});
