import { Children, type ReactNode } from 'react';
import { PixelRatio, Platform, Text, type TextProps } from 'react-native';
import { DIRECTION } from '@/platform/direction';
import { textSide } from '@/platform/textSide';
import { isolated } from './format/texts';
import { type TextVariant, type Theme, useTheme } from './theme';

export type AppTextTone = 'primary' | 'secondary' | 'muted' | 'accent' | 'danger' | 'onAccent';

const TONE_COLOR = {
  primary: 'textPrimary',
  secondary: 'textSecondary',
  muted: 'textMuted',
  accent: 'textLink',
  danger: 'statusDangerText',
  onAccent: 'textOnAccent',
} as const satisfies Record<AppTextTone, keyof Theme['color']>;

const RIGHT_TO_LEFT_MARK = '\u200f';
const LATIN_BEFORE_PERSIAN = /^[^A-Za-zء-يٱ-ە]*[A-Za-z][\s\S]*[ء-يٱ-ە]/;

const PERSIAN_LETTER = /[ء-يٱ-ە]/;
/** A number, code, address or blood group, with its sign or percentage. */
const CODE =
  /(^|[\s(:«])([-−+]?[A-Za-z\d۰-۹]+(?:[-−/+_.٬٫,@:?=&#%]+[A-Za-z\d۰-۹]+)*(?:[+٪%]|(?<=[ABO])[-−]|(?<=:\/\/\S+)\/)?)(?![A-Za-z\d۰-۹])/g;
const SIGNED = /^[-−+]|[A-Za-z][-−+]$/;
/** Between digits alone, a slash or a point changes no order. */
const DIVIDED = /[-−+٪%]|[A-Za-z].*[/._]|[/._].*[A-Za-z]/;

/** A number would be read as two. */
const SEVERAL_WORDS = /^[^\d۰-۹]+\s[^\d۰-۹]+$/;

const textOf = (children: ReactNode): string =>
  [children]
    .flat()
    .filter((part) => typeof part === 'string')
    .join('');

/**
 * Among Persian words the parts of "1405-12" would change places, and a sign or "٪" would move to the other side of its
 * number. Isolating the code prevents both.
 */
const isolateCodes = (text: string, isAmongWords: boolean) =>
  text.replace(CODE, (all, before: string, code: string) =>
    (isAmongWords ? DIVIDED : SIGNED).test(code) ? before + isolated(code) : all,
  );

export type AppTextProps = TextProps & {
  variant?: TextVariant;
  tone?: AppTextTone;
  /** The side of the layout that the text is aligned to; by default, the side where the text begins. */
  side?: 'start' | 'end';
};

export function AppText({
  variant = 'body',
  tone = 'primary',
  side,
  style,
  textBreakStrategy = 'simple',
  numberOfLines,
  children,
  ...rest
}: AppTextProps) {
  const theme = useTheme();
  const isLeftToRight = 'dir' in rest && rest.dir === 'ltr';
  const text = textOf(children);
  const isAmongWords = PERSIAN_LETTER.test(text);
  const isolate = <Part,>(part: Part) => (typeof part === 'string' ? isolateCodes(part, isAmongWords) : part);
  const drawn = typeof children === 'string' ? isolate(children) : Children.map(children, isolate);
  // The phone takes the direction of a text from its first letter: "LED" before Persian words would reverse them.
  const needsMark = Platform.OS !== 'web' && !isLeftToRight && LATIN_BEFORE_PERSIAN.test(text);
  return (
    <Text
      {...DIRECTION.rtl}
      {...rest}
      // Larger type takes more lines for the same words.
      numberOfLines={
        numberOfLines && (numberOfLines > 1 || SEVERAL_WORDS.test(text))
          ? Math.ceil(
              numberOfLines * Math.min(PixelRatio.getFontScale(), rest.maxFontSizeMultiplier || Infinity),
            )
          : numberOfLines
      }
      textBreakStrategy={textBreakStrategy}
      style={[
        theme.text[variant],
        { color: theme.color[TONE_COLOR[tone]] },
        // The phone knows no `dir`.
        isLeftToRight && { direction: 'ltr' },
        side && textSide(side, isLeftToRight),
        style,
      ]}
    >
      {needsMark ? (
        <>
          {RIGHT_TO_LEFT_MARK}
          {drawn}
        </>
      ) : (
        drawn
      )}
    </Text>
  );
}
