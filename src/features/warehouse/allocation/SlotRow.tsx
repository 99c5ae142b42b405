/*
 * Edits one slot of an address: a named panel with a remove button and a text field for each part.
 * It holds no state of its own; typed text goes up through onChange and comes back in slot. The
 * checks run on each render, so an error shows and goes as the user types.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { IconButton } from '@/design/feedback/IconButton';
import { FieldError } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { useTheme } from '@/design/theme';
import { Panel } from '../cards/Panel';
import { partError, SLOT_PARTS, type SlotPart, slotError } from './location';
import type { StorageSlot } from './records';

type SlotRowProps = {
  slot: StorageSlot;
  /** Counted from 1. */
  ordinal: number;
  /**
   * Locks the fields and the remove button together, so the slot can't change through this row
   * meanwhile.
   */
  busy: boolean;
  /**
   * Decided by the parent, since a single row can't know how many slots there are.
   */
  removable: boolean;
  /**
   * Gets the raw text, neither trimmed nor refused. A forbidden character therefore stays visible
   * in its field, marked as an error, until the user takes it out.
   */
  onChange: (part: SlotPart, text: string) => void;
  onRemove: () => void;
};

export function SlotRow({ slot, ordinal, busy, removable, onChange, onRemove }: SlotRowProps) {
  const { color, space } = useTheme();
  const name = `جایگاه ${toPersianDigits(ordinal)}`;
  // The first problem among the parts, or undefined. It colours the border and is written once
  // under the fields, however many of them are wrong.
  const error = slotError(slot);
  return (
    <Panel
      accessibilityLabel={name}
      style={{ gap: space[2], borderColor: error ? color.statusDangerText : color.borderSubtle }}
    >
      <View style={styles.head}>
        <AppText variant="caption" tone="muted">
          {name}
        </AppText>
        <IconButton
          testID={`btn-allocate-remove-slot-${slot.key}`}
          icon="trash-can-outline"
          danger
          label={`حذف ${name}`}
          disabled={busy || !removable}
          onPress={onRemove}
        />
      </View>
      <View style={[styles.row, { gap: space[2] }]}>
        {SLOT_PARTS.map(({ part, label }) => {
          // Marks the single field that is wrong. Its text is hidden there to avoid repeating the
          // line below, so it is joined to the accessibility label instead; filter(Boolean) leaves
          // no stray comma when there is no problem.
          const problem = partError(slot[part]);
          return (
            <View key={part} style={styles.fill}>
              <TextField
                testID={`input-allocate-${part}-${slot.key}`}
                label={label}
                accessibilityLabel={[`${label} ${name}`, problem].filter(Boolean).join('، ')}
                value={slot[part]}
                onChangeText={(text) => onChange(part, text)}
                editable={!busy}
                error={problem}
                hideErrorText
              />
            </View>
          );
        })}
      </View>
      <FieldError text={error} />
    </Panel>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  row: { flexDirection: 'row' },
  fill: { flex: 1, minWidth: 0 },
});
