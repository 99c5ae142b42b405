/*
 * Draws a bordered card with two separate press areas: the body, which opens the record for
 * changes, and a bin button beside it, which asks for deletion. The card holds no state; both
 * presses go straight to the callbacks of the caller.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';

const TEXTS = { active: 'فعال', inactive: 'غیرفعال' } as const;

type DefinitionCardProps = {
  title: string;
  /**
   * Null and undefined are shown like false, with the inactive badge.
   */
  isActive: boolean | null | undefined;
  /**
   * Replaces the card's inner text for screen readers, so it should name the record as well as the
   * action.
   */
  editLabel: string;
  onEdit: () => void;
  testID: string;
  deleteLabel: string;
  onDelete: () => void;
  deleteTestID: string;
  /**
   * Drawn inside the editing area, below the title, so a press on plain text here opens the record
   * too.
   */
  children: ReactNode;
};

/** A branch or an account: a press opens it for changes. */
export function DefinitionCard({
  title,
  isActive,
  editLabel,
  onEdit,
  testID,
  deleteLabel,
  onDelete,
  deleteTestID,
  children,
}: DefinitionCardProps) {
  const { color, component, space } = useTheme();
  // The two press areas are siblings, not nested, so a press on the bin doesn't also start an
  // edit.
  return (
    <View
      style={[
        styles.card,
        {
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <Pressable
        testID={testID}
        accessibilityRole="button"
        accessibilityLabel={editLabel}
        onPress={onEdit}
        style={({ pressed }) => [
          styles.body,
          { gap: space[1], padding: space[3] },
          pressed && styles.pressed,
        ]}
      >
        <View style={[styles.head, { gap: space[2] }]}>
          <AppText variant="label" numberOfLines={1} style={styles.title}>
            {title}
          </AppText>
          <Badge label={isActive ? TEXTS.active : TEXTS.inactive} tone={isActive ? 'success' : 'info'} />
        </View>
        {children}
      </Pressable>
      <Pressable
        testID={deleteTestID}
        accessibilityRole="button"
        accessibilityLabel={deleteLabel}
        onPress={onDelete}
        style={({ pressed }) => [styles.remove, pressed && styles.pressed]}
      >
        <MdiIcon name="trash-can-outline" size={20} color={color.statusDangerText} />
      </Pressable>
    </View>
  );
}

/**
 * The body takes the width left over by the 48-wide bin column, and minWidth 0 lets long text
 * shrink there. The title only shrinks, so the badge sits right after a short title.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', borderWidth: 1 },
  body: { flex: 1, minWidth: 0 },
  pressed: { opacity: 0.7 },
  head: { flexDirection: 'row', alignItems: 'center' },
  title: { flexShrink: 1 },
  remove: { width: 48, minHeight: 48, alignItems: 'center', justifyContent: 'center' },
});
