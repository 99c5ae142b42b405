/*
 * Turns the token set of a brand and scheme into the theme that components read through context.
 * `ThemeProvider` builds it with `createTheme`, `useTheme` hands it out, and `toneColors` picks
 * the three status colours of a tone from it. Components using `useTheme` must therefore sit below
 * a provider.
 */
import { createContext, type PropsWithChildren, use, useMemo } from 'react';
import { type BrandKey, type ColorScheme, solvaneTokens, type TokenSet } from './tokens';

export type { BrandKey, ColorScheme } from './tokens';

/** The faces of the design font; the face carries the weight, so no style sets `fontWeight`. */
export const fonts = {
  light: 'SolvaneSansFD-Light',
  regular: 'SolvaneSansFD-Regular',
  medium: 'SolvaneSansFD-Medium',
  bold: 'SolvaneSansFD-Bold',
} as const;

export type TextVariant = keyof TokenSet['typography'];
type TextStyleToken = { fontFamily: string; fontSize: number; lineHeight: number };

export type Theme = TokenSet & {
  brand: BrandKey;
  scheme: ColorScheme;
  text: Record<TextVariant, TextStyleToken>;
  fieldFocus: { border: string };
};

export type Tone = 'info' | 'success' | 'warning' | 'danger' | 'accent' | 'neutral';
export type ToneColors = { fg: string; bg: string; border: string };

/**
 * Leaves out `neutral`; `satisfies` checks the names yet keeps the literal order.
 */
export const TONE_CYCLE = ['info', 'success', 'warning', 'accent', 'danger'] as const satisfies Tone[];

/**
 * Accepts numbers and numeric strings: '600' and '700' both give bold, '400' gives regular. A word
 * such as 'bold' becomes NaN, fails each comparison and ends as regular.
 */
export function fontFamilyForWeight(weight: number | string): string {
  const value = Number(weight);
  if (value >= 600) return fonts.bold;
  if (value >= 500) return fonts.medium;
  if (value <= 300) return fonts.light;
  return fonts.regular;
}

/**
 * Typography entries lose their `fontWeight` here and gain the matching face, so label's '500'
 * becomes the medium face with size 14 and line height 21 unchanged.
 */
export function createTheme(brand: BrandKey, scheme: ColorScheme = 'light'): Theme {
  const tokens = solvaneTokens[brand][scheme];
  const text = Object.fromEntries(
    Object.entries(tokens.typography).map(([variant, { fontWeight, fontSize, lineHeight }]) => [
      variant,
      { fontFamily: fontFamilyForWeight(fontWeight), fontSize, lineHeight },
    ]),
  ) as Theme['text'];
  return { ...tokens, brand, scheme, text, fieldFocus: { border: tokens.color.primary300 } };
}

/**
 * The null default is what lets `useTheme` notice a missing provider and throw.
 */
const ThemeContext = createContext<Theme | null>(null);

type ThemeProviderProps = PropsWithChildren<{ brand: BrandKey; scheme?: ColorScheme }>;

export function ThemeProvider({ brand, scheme = 'light', children }: ThemeProviderProps) {
  // Effects depend on the theme: it stays the same object until the brand or the scheme changes.
  const theme = useMemo(() => createTheme(brand, scheme), [brand, scheme]);
  return <ThemeContext value={theme}>{children}</ThemeContext>;
}

export function useTheme(): Theme {
  const theme = use(ThemeContext);
  if (!theme) throw new Error('useTheme must be used inside <ThemeProvider>');
  return theme;
}

/**
 * `neutral` has no case of its own and takes the default colours.
 */
export function toneColors({ color }: Theme, tone: Tone): ToneColors {
  switch (tone) {
    case 'info':
      return { fg: color.statusInfoText, bg: color.statusInfoBg, border: color.statusInfoBorder };
    case 'success':
      return { fg: color.statusSuccessText, bg: color.statusSuccessBg, border: color.statusSuccessBorder };
    case 'warning':
      return { fg: color.statusWarningText, bg: color.statusWarningBg, border: color.statusWarningBorder };
    case 'danger':
      return { fg: color.statusDangerText, bg: color.statusDangerBg, border: color.statusDangerBorder };
    case 'accent':
      return { fg: color.accentDefault, bg: color.accentSubtle, border: color.primary300 };
    default:
      return { fg: color.textSecondary, bg: color.bgSurfaceSunken, border: color.borderDefault };
  }
}
