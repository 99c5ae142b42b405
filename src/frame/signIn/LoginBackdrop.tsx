/*
 * Lays a background picture over the window and puts a scrolling column on it: logo, form, footer.
 * Flexible gaps above and below the form share the height that is left, which centres the form
 * between the two and keeps the footer at the bottom.
 */
import type { ReactNode } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardAwareView } from '@/design/layout/KeyboardAwareView';
import { TypingScroll } from '@/design/layout/TypingScroll';
import { useTheme } from '@/design/theme';
import { BrandLogo } from './BrandLogo';

const background: ImageSourcePropType = require('./images/background.webp');
const LOGO_HEIGHT = 72;
/**
 * The logo takes a tenth of the window height, up to LOGO_HEIGHT: 60 in a window 600 high, 72 from
 * 720 on.
 */
const LOGO_SHARE = 0.1;

type LoginBackdropProps = { children: ReactNode; footer?: ReactNode; testID?: string };

/** The full-window frame of the login screen. It scrolls where the form is taller than what is left of it. */
export function LoginBackdrop({ children, footer, testID }: LoginBackdropProps) {
  const { color, space } = useTheme();
  // Added to the column's padding and not to the outer view, so the picture reaches behind the
  // system bars while the content starts clear of them.
  const insets = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  return (
    <View testID={testID} style={[styles.fill, { backgroundColor: color.bgCanvas }]}>
      <Image source={background} resizeMode="cover" style={styles.background} aria-hidden />
      <KeyboardAwareView style={styles.fill}>
        <TypingScroll
          contentContainerStyle={[
            styles.column,
            {
              paddingTop: insets.top + space[6],
              paddingBottom: insets.bottom + space[4],
              paddingHorizontal: space[5],
            },
          ]}
        >
          <View style={styles.logo}>
            <BrandLogo height={Math.min(LOGO_HEIGHT, height * LOGO_SHARE)} />
          </View>
          <View style={[styles.space, { minHeight: space[4] }]} />
          {children}
          <View style={[styles.space, { minHeight: space[4] }]} />
          {footer}
        </TypingScroll>
      </KeyboardAwareView>
    </View>
  );
}

/**
 * column grows to at least the full height; without that the two gaps would have nothing to share
 * and would shrink to their minHeight.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  background: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
  column: { flexGrow: 1 },
  logo: { alignItems: 'center' },
  space: { flex: 1 },
});
