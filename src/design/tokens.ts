/** The Solvane design tokens: one set for each brand and colour scheme. Only the theme reads this table. */

export type BrandKey = 'tejorix' | 'korvel';
export type ColorScheme = 'light' | 'dark';

/**
 * The order matters: a shade's position here is the position of its colour in each palette string
 * below.
 */
const SHADES = [50, 100, 200, 300, 400, 500, 600, 700, 800, 900, 950] as const;
type Shade = (typeof SHADES)[number];
type PaletteName = 'neutral' | 'danger' | 'info' | 'success' | 'warning' | 'accent' | 'secondary' | 'primary';
/**
 * One key for each palette and shade, such as `danger200`, so a misspelt shade fails to compile.
 */
type Palettes = Record<`${PaletteName}${Shade}`, string>;

/**
 * Each string holds eleven colours from lightest to darkest, parted by single spaces. An extra
 * space or a dropped colour would shift the later shades, and the compiler would not notice. In
 * `info`, the eighth value, #1d4ed8, becomes `info700`.
 */
const PALETTES = {
  neutral: '#f8fafc #f1f5f9 #e2e8f0 #cbd5e1 #94a3b8 #64748b #475569 #334155 #1e293b #0f172a #020617',
  danger: '#fef2f2 #fee2e2 #fecaca #fca5a5 #f87171 #ef4444 #dc2626 #b91c1c #991b1b #7f1d1d #450a0a',
  info: '#eff6ff #dbeafe #bfdbfe #93c5fd #60a5fa #3b82f6 #2563eb #1d4ed8 #1e40af #1e3a8a #172554',
  success: '#f0fdf4 #dcfce7 #bbf7d0 #86efac #4ade80 #22c55e #16a34a #15803d #166534 #14532d #052e16',
  warning: '#fffbeb #fef3c7 #fde68a #fcd34d #fbbf24 #f59e0b #d97706 #b45309 #92400e #78350f #451a03',
  accent: '#fffbeb #fef3c7 #fde68a #fcd34d #fbbf24 #f59e0b #d97706 #b45309 #92400e #78350f #451a03',
  secondary: '#eef2ff #e0e7ff #c7d2fe #a5b4fc #818cf8 #6366f1 #4f46e5 #4338ca #3730a3 #312e81 #1e1b4b',
} as const;

/**
 * The one palette that differs between brands. `satisfies` makes a new `BrandKey` fail to compile
 * until it has a string here, written in the same eleven-step form.
 */
const PRIMARY = {
  tejorix: '#f6f0f7 #ecdeed #dabcdc #c79bca #b57ab8 #824785 #58305a #4a2849 #412343 #2c1830 #201221',
  korvel: '#ecfaff #d9f3fd #b3e7fb #7fd3f6 #4abcf0 #1ea7e1 #1575a3 #0f577c #0b3f5c #062a3d #04202f',
} as const satisfies Record<BrandKey, string>;

/**
 * Flattens the seven shared palettes and the brand's primary one into 88 keys. For `danger`, index
 * 2 pairs '#fecaca' with shade 200 and is stored as `danger200`.
 */
function palettesOf(brand: BrandKey): Palettes {
  const result: Record<string, string> = {};
  for (const [name, values] of Object.entries({ ...PALETTES, primary: PRIMARY[brand] })) {
    values.split(' ').forEach((value, index) => {
      result[`${name}${SHADES[index]}`] = value;
    });
  }
  // The keys are built at run time, so the compiler cannot check them; the cast holds only while
  // the strings match `SHADES` in length and the names match `PaletteName`.
  return result as Palettes;
}

/**
 * Maps palette shades to roles. The `accent…` roles draw on the brand's primary palette, whereas
 * the palette called `accent` feeds `brandTertiary` and `brandTertiarySubtle`. The return type is
 * left to inference, because `SemanticColors` and `TokenSet` are derived from it.
 */
function semanticColors(p: Palettes, scheme: ColorScheme) {
  // The light value comes first. `bgCanvas` is `neutral50` in the light scheme and `neutral950` in
  // the dark one, so swapping the arguments would invert a role without a type error.
  const pick = (light: string, dark: string) => (scheme === 'light' ? light : dark);
  // Roles written without `pick` look the same in both schemes: a barcode stays black on white in
  // the dark one too. Accent states move in opposite directions from `primary700`: hover goes to
  // the darker 800 in light and to the lighter 600 in dark.
  return {
    accentDefault: p.primary700,
    accentSubtle: pick(p.primary100, p.primary950),
    accentHover: pick(p.primary800, p.primary600),
    accentActive: pick(p.primary900, p.primary500),
    accentGradientFrom: p.primary700,
    accentGradientTo: p.primary900,
    accentGradientHoverFrom: pick(p.primary800, p.primary600),
    accentGradientHoverTo: pick(p.primary950, p.primary800),
    accentGradientActiveFrom: pick(p.primary900, p.primary500),
    accentGradientActiveTo: pick(p.primary950, p.primary700),
    actionDisabledBg: pick(p.neutral100, p.neutral800),
    actionDisabledBorder: pick(p.neutral200, p.neutral700),
    actionDisabledFg: pick(p.neutral500, p.neutral400),
    barcodeInk: '#000000',
    barcodePaper: '#ffffff',
    bgBackdrop: pick('rgba(2, 6, 23, 0.4)', 'rgba(2, 6, 23, 0.6)'),
    bgCanvas: pick(p.neutral50, p.neutral950),
    bgGlass: pick('rgba(255, 255, 255, 0.6)', 'rgba(15, 23, 42, 0.6)'),
    bgSurface: pick('#ffffff', p.neutral900),
    bgSurfaceRaised: pick('#ffffff', p.neutral800),
    bgSurfaceSunken: pick(p.neutral100, p.neutral950),
    borderDefault: pick(p.neutral300, p.neutral700),
    borderStrong: pick(p.neutral400, p.neutral600),
    borderSubtle: pick(p.neutral200, p.neutral800),
    brandSecondary: pick(p.secondary700, p.secondary400),
    brandSecondarySubtle: pick(p.secondary100, p.secondary900),
    brandTertiary: pick(p.accent700, p.accent400),
    brandTertiarySubtle: pick(p.accent100, p.accent900),
    focusRing: pick(p.primary500, p.primary400),
    heatHigh: pick(p.primary500, p.primary400),
    heatLow: pick('#ffffff', p.neutral900),
    mediaSurface: '#0b0b0c',
    mediaOnSurface: '#ffffff',
    notificationBar: p.primary600,
    notificationBg: pick('#ffffff', p.neutral900),
    statusInfoText: pick(p.info700, p.info400),
    statusInfoBg: pick(p.info100, p.info950),
    statusInfoBorder: pick(p.info300, p.info800),
    statusSuccessText: pick(p.success700, p.success400),
    statusSuccessBg: pick(p.success100, p.success950),
    statusSuccessBorder: pick(p.success300, p.success800),
    statusWarningText: pick(p.warning700, p.warning400),
    statusWarningBg: pick(p.warning100, p.warning950),
    statusWarningBorder: pick(p.warning300, p.warning800),
    statusDangerText: pick(p.danger700, p.danger400),
    statusDangerBg: pick(p.danger100, p.danger950),
    statusDangerBorder: pick(p.danger300, p.danger800),
    textPrimary: pick(p.neutral900, p.neutral50),
    textSecondary: pick(p.neutral700, p.neutral300),
    textMuted: pick(p.neutral600, p.neutral400),
    textDisabled: pick(p.neutral400, p.neutral600),
    textPlaceholder: pick(p.neutral300, p.neutral600),
    textLink: pick(p.primary700, p.primary400),
    textOnAccent: '#ffffff',
    legacySecondaryDefault: '#E7AF55',
    legacySecondaryHover: '#ECC079',
    legacySecondaryActive: '#865A13',
    legacySecondaryOn: '#593C0D',
  };
}

/**
 * Values that depend on neither brand nor scheme. Numbered `space` keys count steps of 4, so '3'
 * is 12 and '8' is 32. `lineHeight` holds ratios, while `typography` holds absolute heights: body
 * is 16 × 1.5 = 24, and heading3 is 18 × 1.25 = 22.5, written as 23. The weights in `typography`
 * are strings, which the theme turns into font faces.
 */
const SCALES = {
  space: {
    '0': 0,
    '1': 4,
    '2': 8,
    '3': 12,
    '4': 16,
    '5': 20,
    '6': 24,
    '8': 32,
    '10': 40,
    '12': 48,
    '16': 64,
    px: 1,
    controlGap: 8,
  },
  radius: { none: 0, sm: 2, md: 6, lg: 8, xl: 12, full: 9999 },
  fontSize: { xs: 12, sm: 14, md: 16, lg: 18, xl: 20, '2xl': 24, '3xl': 30 },
  lineHeight: { tight: 1.25, normal: 1.5, relaxed: 1.625 },
  fontWeight: { regular: '400', medium: '500', semibold: '600', bold: '700' },
  shadow: {
    sm: '0px 1px 2px 0px rgba(0, 0, 0, 0.06)',
    md: '0px 2px 4px -1px rgba(0, 0, 0, 0.08), 0px 1px 2px -1px rgba(0, 0, 0, 0.06)',
    lg: '0px 8px 16px -4px rgba(0, 0, 0, 0.12), 0px 2px 4px -2px rgba(0, 0, 0, 0.08)',
    xl: '0px 16px 32px -8px rgba(0, 0, 0, 0.16), 0px 4px 8px -4px rgba(0, 0, 0, 0.08)',
  },
  controlHeight: { xs: 24, sm: 32, md: 40, lg: 48 },
  controlPaddingInline: { xs: 4, sm: 8, md: 12, lg: 16 },
  iconSize: { xs: 14, sm: 18, md: 20, lg: 24, xl: 32 },
  duration: { instant: 0, fast: 120, normal: 200, slow: 320 },
  zIndex: {
    base: 0,
    dropdown: 1000,
    sticky: 1100,
    stickyHeader: 1150,
    overlay: 1300,
    modal: 1400,
    popover: 1500,
    toast: 1600,
    tooltip: 1700,
  },
  typography: {
    display: { fontSize: 30, fontWeight: '700', lineHeight: 38 },
    heading1: { fontSize: 24, fontWeight: '700', lineHeight: 30 },
    heading2: { fontSize: 20, fontWeight: '700', lineHeight: 25 },
    heading3: { fontSize: 18, fontWeight: '600', lineHeight: 23 },
    heading4: { fontSize: 16, fontWeight: '600', lineHeight: 24 },
    heading5: { fontSize: 14, fontWeight: '600', lineHeight: 21 },
    heading6: { fontSize: 12, fontWeight: '600', lineHeight: 18 },
    body: { fontSize: 16, fontWeight: '400', lineHeight: 24 },
    label: { fontSize: 14, fontWeight: '500', lineHeight: 21 },
    caption: { fontSize: 12, fontWeight: '400', lineHeight: 18 },
  },
} as const;

/**
 * Derived from the function, so removing or renaming a role shows up as a compile error wherever
 * `componentTokens` uses it.
 */
type SemanticColors = ReturnType<typeof semanticColors>;

/**
 * Takes semantic roles instead of palettes, so component colours follow brand and scheme without a
 * choice of their own. A field's focus border, for example, is `focusRing`: `primary500` in light
 * and `primary400` in dark.
 */
function componentTokens(c: SemanticColors) {
  const { radius, shadow } = SCALES;
  return {
    badgeRadius: radius.md,
    badgeFontWeight: 500,
    buttonRadius: radius.md,
    buttonFontWeight: 500,
    buttonPrimaryBg: c.accentDefault,
    buttonPrimaryHoverBg: c.accentHover,
    buttonPrimaryActiveBg: c.accentActive,
    buttonPrimaryFg: c.textOnAccent,
    buttonSecondaryBg: c.bgSurface,
    buttonSecondaryHoverBg: c.bgSurfaceSunken,
    buttonSecondaryBorder: c.borderDefault,
    buttonSecondaryFg: c.textPrimary,
    buttonDangerBg: c.statusDangerBg,
    buttonDangerBorder: c.statusDangerBorder,
    buttonDangerFg: c.statusDangerText,
    buttonDangerHoverBorder: c.statusDangerText,
    buttonDisabledBg: c.actionDisabledBg,
    buttonDisabledBorder: c.actionDisabledBorder,
    buttonDisabledFg: c.actionDisabledFg,
    buttonFocusRing: c.focusRing,
    cardRadius: radius.lg,
    cardShadow: shadow.sm,
    checkboxRadius: radius.sm,
    datagridRadius: radius.md,
    datagridHeaderFontWeight: 600,
    datagridRowHoverBg: c.bgSurfaceSunken,
    datagridRowSelectedBg: c.accentSubtle,
    dialogRadius: radius.lg,
    dialogShadow: shadow.xl,
    fieldRadius: radius.md,
    fieldBg: c.bgSurface,
    fieldBorder: c.borderDefault,
    fieldHoverBorder: c.borderStrong,
    fieldFocusBorder: c.focusRing,
    fieldErrorBorder: c.statusDangerBorder,
    fieldDisabledBg: c.bgSurfaceSunken,
    listboxRadius: radius.lg,
    listboxShadow: shadow.lg,
    menuRadius: radius.md,
    menuItemRadius: radius.sm,
    menuShadow: shadow.lg,
    navigationItemHoverBg: c.bgSurfaceSunken,
    navigationItemSelectedBg: c.accentSubtle,
    navigationItemSelectedColor: c.textPrimary,
    popoverRadius: radius.md,
    popoverShadow: shadow.lg,
    tabRadius: radius.md,
    tabFontWeight: 500,
    tabHoverBg: c.bgSurfaceSunken,
    tabHoverFg: c.textPrimary,
    tabSelectedFg: c.textPrimary,
    tabSelectedAccent: c.accentDefault,
    toastRadius: radius.lg,
    toastShadow: shadow.lg,
    tooltipRadius: radius.sm,
    tooltipShadow: shadow.md,
  };
}

/**
 * The steps build on each other: palettes, then roles, then component tokens. For tejorix,
 * `primary700` (#4a2849) becomes `accentDefault` and then `buttonPrimaryBg`.
 */
function buildTokenSet(brand: BrandKey, scheme: ColorScheme) {
  const palettes = palettesOf(brand);
  const semantic = semanticColors(palettes, scheme);
  // Palette keys end in a shade number and role keys do not, so neither spread overwrites the
  // other. Spreading `SCALES` copies references only: its nested objects are shared by the sets
  // and must not be changed.
  return { color: { ...palettes, ...semantic }, ...SCALES, component: componentTokens(semantic) };
}

/**
 * Inferred from the builder, so a token added above reaches the theme's types without a second
 * declaration.
 */
export type TokenSet = Readonly<ReturnType<typeof buildTokenSet>>;

const schemesOf = (brand: BrandKey) => ({
  light: buildTokenSet(brand, 'light'),
  dark: buildTokenSet(brand, 'dark'),
});

/**
 * The four sets are built once, when the module loads; making a theme only looks one up. The
 * `Record` type demands an entry for each brand and scheme, so a new brand must be added here as
 * well.
 */
export const solvaneTokens: Readonly<Record<BrandKey, Readonly<Record<ColorScheme, TokenSet>>>> = {
  tejorix: schemesOf('tejorix'),
  korvel: schemesOf('korvel'),
};
