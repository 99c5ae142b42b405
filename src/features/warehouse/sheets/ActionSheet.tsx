/*
 * Draws the actions of a row as a bottom sheet, in titled groups of pressable rows. A group
 * without actions is left out, title and all, so a caller may pass empty groups. The sheet keeps
 * no state: the owner decides when it is mounted, and each press goes back to the owner through
 * the callbacks.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import type { MdiName } from '@/design/MdiIcon';
import { ActionRow } from '@/design/sheets/ActionRow';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';

type SheetAction = {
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
                icon={action.icon}
                label={action.label}
                danger={action.danger}
                testID={`${testID}-${action.key}`}
                onPress={() => {
                  // Closing must come first. If both callbacks set the same state of the owner,
                  // the later call wins: the other way round, a sheet opened by the action would
                  // be closed at once.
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
