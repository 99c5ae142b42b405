import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { toneColors, useTheme } from '@/design/theme';

export type SheetAction = {
  key: string;
  label: string;
  icon: MdiName;
  danger?: boolean;
  onPress: () => void;
};

export type ActionGroup = { title: string; actions: readonly SheetAction[] };

type ActionSheetProps = {
  title: string;
  groups: readonly ActionGroup[];
  /** Also called before an action runs, which may open a sheet of its own. */
  onClose: () => void;
  testID: string;
};

/** What can be done with a row. Mounted while it is open. */
export function ActionSheet({ title, groups, onClose, testID }: ActionSheetProps) {
  const { space } = useTheme();
  return (
    <BottomSheet visible title={title} onClose={onClose} testID={testID}>
      {groups
        .filter(({ actions }) => actions.length > 0)
        .map((group) => (
          <View key={group.title} style={{ gap: space[2] }}>
            <AppText variant="caption" tone="muted">
              {group.title}
            </AppText>
            {group.actions.map((action) => (
              <ActionRow
                key={action.key}
                action={action}
                testID={`${testID}-${action.key}`}
                onPress={() => {
                  onClose();
                  action.onPress();
                }}
              />
            ))}
          </View>
        ))}
    </BottomSheet>
  );
}

type ActionRowProps = { action: SheetAction; onPress: () => void; testID: string };

function ActionRow({ action: { label, icon, danger = false }, onPress, testID }: ActionRowProps) {
  const theme = useTheme();
  const { color, controlHeight, radius, space } = theme;
  const alarm = danger ? toneColors(theme, 'danger') : null;
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        {
          gap: space[3],
          minHeight: controlHeight.lg,
          paddingHorizontal: space[3],
          borderRadius: radius.md,
          borderColor: alarm?.border ?? color.borderSubtle,
          backgroundColor: pressed ? color.accentSubtle : (alarm?.bg ?? color.bgSurface),
        },
      ]}
    >
      <MdiIcon name={icon} size={20} color={alarm?.fg ?? color.accentDefault} />
      <AppText style={[styles.label, alarm && { color: alarm.fg }]}>{label}</AppText>
      <MdiIcon name="chevron-left" size={20} color={color.textMuted} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  label: { flex: 1 },
});
