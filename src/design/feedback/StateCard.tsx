/*
 * Gives two plain containers for empty and message screens: a bordered card in the theme's surface
 * colours and a coloured disc that centres its children. Both are stateless.
 */
import type { PropsWithChildren } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { useTheme } from '../theme';

/** The card in which a screen says that it has nothing to show. */
export function StateCard({ style, ...rest }: PropsWithChildren<ViewProps>) {
  // Children arrive inside `rest`. The caller's `style` comes last in the array, so it wins over
  // the card's own values.
  const theme = useTheme();
  return (
    <View
      {...rest}
      style={[
        styles.card,
        {
          borderRadius: theme.component.cardRadius,
          borderColor: theme.color.borderSubtle,
          backgroundColor: theme.color.bgSurface,
          boxShadow: theme.component.cardShadow,
        },
        style,
      ]}
    />
  );
}

type IconCircleProps = PropsWithChildren<{ size: number; color: string; marginBottom?: number }>;

/**
 * Half the size as radius makes a full circle: 56 gives a radius of 28. The caller chooses the
 * colour; the theme isn't read here.
 */
export function IconCircle({ size, color, marginBottom, children }: IconCircleProps) {
  return (
    <View
      style={[
        styles.circle,
        { width: size, height: size, borderRadius: size / 2, backgroundColor: color, marginBottom },
      ]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, alignItems: 'center' },
  circle: { alignItems: 'center', justifyContent: 'center' },
});
