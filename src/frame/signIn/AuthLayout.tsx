/*
 * Frames a small form: the logo on top, then a bordered card with a title, an optional subtitle
 * and whatever children the caller passes. Spacing, colours, radius and shadow come from the theme
 * at render time.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Screen } from '@/design/layout/Screen';
import { useTheme } from '@/design/theme';
import { BrandLogo } from './BrandLogo';

/**
 * An empty subtitle counts as none: it is turned into a boolean first, so that no bare string is
 * placed inside a View.
 */
type AuthLayoutProps = { title: string; subtitle?: string; children: ReactNode; testID?: string };

/** The frame of the sign-in cards: the logo over one card. */
export function AuthLayout({ title, subtitle, children, testID }: AuthLayoutProps) {
  const { color, component, space } = useTheme();
  return (
    <Screen testID={testID}>
      <View style={[styles.logo, { paddingVertical: space[4] }]}>
        <BrandLogo height={56} />
      </View>
      <View
        style={[
          styles.card,
          {
            gap: space[4],
            padding: space[4],
            borderRadius: component.cardRadius,
            borderColor: color.borderSubtle,
            backgroundColor: color.bgSurface,
            boxShadow: component.cardShadow,
          },
        ]}
      >
        <View style={{ gap: space[1] }}>
          <AppText variant="heading3" accessibilityRole="header">
            {title}
          </AppText>
          {!!subtitle && (
            <AppText variant="label" tone="muted">
              {subtitle}
            </AppText>
          )}
        </View>
        {children}
      </View>
    </Screen>
  );
}

/**
 * Just the values that do not depend on the theme; the rest is added inline.
 */
const styles = StyleSheet.create({ logo: { alignItems: 'center' }, card: { borderWidth: 1 } });
