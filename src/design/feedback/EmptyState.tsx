/*
 * Shows a centred card with an icon in a circle, a title and, if given, a muted description.
 */
import { StyleSheet } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { useTheme } from '../theme';
import { IconCircle, StateCard } from './StateCard';

/**
 * An empty description counts as absent. The `!!` in the render matters: a bare empty string would
 * be left as a child outside a text element, which React Native does not allow.
 */
type EmptyStateProps = { title: string; description?: string; icon?: MdiName; testID?: string };

/** A load that succeeded with nothing to show. */
export function EmptyState({ title, description, icon = 'tray-remove', testID }: EmptyStateProps) {
  const theme = useTheme();
  return (
    <StateCard
      testID={testID}
      style={{ gap: theme.space[2], paddingVertical: theme.space[8], paddingHorizontal: theme.space[6] }}
    >
      <IconCircle size={56} color={theme.color.bgSurfaceSunken} marginBottom={theme.space[1]}>
        <MdiIcon name={icon} size={28} color={theme.color.textMuted} />
      </IconCircle>
      <AppText variant="heading5" style={styles.text}>
        {title}
      </AppText>
      {!!description && (
        <AppText tone="muted" style={styles.text}>
          {description}
        </AppText>
      )}
    </StateCard>
  );
}

/**
 * Centres each line when a text wraps.
 */
const styles = StyleSheet.create({ text: { textAlign: 'center' } });
