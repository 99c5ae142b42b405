import { Children, type ReactNode } from 'react';
import { Platform, Text, type TextProps } from 'react-native';
import { DIRECTION } from '@/platform/direction';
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
const LATIN_BEFORE_PERSIAN = /^[^A-Za-zآ-ی]*[A-Za-z][\s\S]*[آ-ی]/;

/** The phone takes the direction of a text from its first letter: "LED" before Persian words would turn their order. */
function startsWithLatin(children: ReactNode): boolean {
  const parts = Array.isArray(children) ? children : [children];
  return LATIN_BEFORE_PERSIAN.test(parts.filter((part) => typeof part === 'string').join(''));
}

const SIGNED_NUMBER = /(^|[\s(:«])([-−+][\d۰-۹][\d۰-۹٬٫.,]*[٪%]?)/g;

/** Among Persian words a sign would fall to the right of its number; an isolate keeps it on the left. */
const isolateSigns = <Part,>(part: Part) =>
  typeof part === 'string' ? part.replace(SIGNED_NUMBER, '$1\u2066$2\u2069') : part;

export type AppTextProps = TextProps & { variant?: TextVariant; tone?: AppTextTone };

export function AppText({
  variant = 'body',
  tone = 'primary',
  style,
  textBreakStrategy = 'simple',
  children,
  ...rest
}: AppTextProps) {
  const theme = useTheme();
  const isLeftToRight = 'dir' in rest && rest.dir === 'ltr';
  const drawn = typeof children === 'string' ? isolateSigns(children) : Children.map(children, isolateSigns);
  const needsMark = Platform.OS !== 'web' && !isLeftToRight && startsWithLatin(children);
  return (
    <Text
      {...DIRECTION.rtl}
      {...rest}
      textBreakStrategy={textBreakStrategy}
      style={[
        theme.text[variant],
        { color: theme.color[TONE_COLOR[tone]] },
        // The phone knows no `dir`.
        isLeftToRight && { direction: 'ltr' },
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
