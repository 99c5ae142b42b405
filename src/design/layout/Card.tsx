/*
 * Draws a bordered box that stacks an optional heading row above either its children or a centred
 * message. `title` decides whether the heading exists and `isEmpty` decides which body is drawn,
 * independently of each other. Colours and spacing come from the theme on each render; what
 * doesn't depend on the theme stands in the static styles.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { useTheme } from '../theme';
import { Badge } from './Badge';

const TEXTS = { live: 'اکنون', empty: 'در این بازه داده‌ای نیست' } as const;

type CardProps = {
  /** Without a title the card has no heading row: no subtitle, live badge or actions either. */
  title?: string;
  subtitle?: string;
  /** The figures are current rather than those of the chosen period. */
  live?: boolean;
  actions?: ReactNode;
  /**
   * Puts the message in place of the children. They are unmounted meanwhile, so any state inside
   * them is lost.
   */
  isEmpty?: boolean;
  emptyMessage?: string;
  /**
   * Wins over the theme's surface colour, which is used only when this is left out.
   */
  background?: string;
  children?: ReactNode;
  testID?: string;
};

export function Card({
  title,
  subtitle,
  live = false,
  actions,
  isEmpty = false,
  emptyMessage = TEXTS.empty,
  background,
  children,
  testID,
}: CardProps) {
  const theme = useTheme();
  return (
    <View
      testID={testID}
      style={[
        styles.card,
        {
          gap: theme.space[3],
          padding: theme.space[4],
          borderRadius: theme.component.cardRadius,
          borderColor: theme.color.borderSubtle,
          backgroundColor: background ?? theme.color.bgSurface,
        },
      ]}
    >
      {!!title && (
        <View style={[styles.heading, { gap: theme.space[2] }]}>
          <View style={styles.titles}>
            <View style={[styles.titleLine, { gap: theme.space[2] }]}>
              <AppText variant="heading5" numberOfLines={1} accessibilityRole="header" style={styles.title}>
                {title}
              </AppText>
              {live && <Badge label={TEXTS.live} tone="info" />}
            </View>
            {!!subtitle && (
              <AppText variant="caption" tone="muted">
                {subtitle}
              </AppText>
            )}
          </View>
          {actions}
        </View>
      )}
      {isEmpty ? (
        <View style={styles.empty}>
          <AppText tone="muted" style={styles.emptyText}>
            {emptyMessage}
          </AppText>
        </View>
      ) : (
        children
      )}
    </View>
  );
}

/**
 * `flexShrink` lets a long title be cut to its one line before it pushes the live badge out, and
 * `flex: 1` on the titles moves the actions to the far end.
 */
const styles = StyleSheet.create({
  card: { borderWidth: 1 },
  heading: { flexDirection: 'row', alignItems: 'flex-start' },
  titles: { flex: 1 },
  titleLine: { flexDirection: 'row', alignItems: 'center' },
  title: { flexShrink: 1 },
  empty: { minHeight: 96, alignItems: 'center', justifyContent: 'center' },
  emptyText: { textAlign: 'center' },
});
