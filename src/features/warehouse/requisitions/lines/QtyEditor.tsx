import { useRef } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, TextInput, View } from 'react-native';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { type QueuedLine, useWaitingEdit } from '@/core/writes/debouncedQty';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { fonts, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { clampQtyDraft } from '../quantities';

const STEP_PAUSE_MS = 600;
const SIZE = 36;

export type QtyEditorProps = {
  value: number;
  /** Without it there is no maximum. */
  max?: number | null;
  /** The quantity is being written. */
  busy?: boolean;
  /** Writes a new quantity over the one that was seen, and gives what was accepted of it. */
  onCommit: (qty: number, seen: number) => Promise<number>;
  /** The queue of the screen, and the line in it: so the screen can write what waits here. */
  line: QueuedLine;
  label: string;
  testID?: string;
};

/** Quick steps make one write of the last quantity; what is typed is written when the field is left. */
export function QtyEditor({ value, max, busy = false, onCommit, line, label, testID }: QtyEditorProps) {
  const { color, component, fontSize, radius, space } = useTheme();
  /** The last write may still arrive: then even the quantity that is shown has to be written. */
  const isOpen = useRef(false);
  const draft = useWaitingEdit(
    String(value),
    async (text, seen) => {
      // What is no whole number is handed on too: whoever writes says so, and nothing that waits for it goes on.
      const qty = clampQtyDraft(text, Number.NaN, max);
      // Refused, capped to what was there, or no other quantity at all: the stored one is shown again.
      if (qty === value && !isOpen.current) return 'unchanged';
      isOpen.current = true;
      const accepted = await onCommit(qty, clampQtyDraft(seen, value));
      isOpen.current = false;
      // Not as it was typed: an emptied field means 0, and too much the maximum.
      return accepted === qty ? { written: String(qty) } : 'unchanged';
    },
    line,
  );
  const current = clampQtyDraft(draft.value, value);
  const canAdd = !busy && (max === null || max === undefined || current < max);
  const canTake = !busy && current > 0;

  const step = (by: 1 | -1) =>
    draft.change(String(clampQtyDraft(String(current + by), value, max)), STEP_PAUSE_MS);

  const button = (icon: MdiName, title: string, enabled: boolean, by: 1 | -1, name: string) => (
    <Pressable
      testID={testID && `${testID}-${name}`}
      accessibilityRole="button"
      accessibilityLabel={`${title} ${label}`}
      accessibilityState={{ disabled: !enabled }}
      disabled={!enabled}
      hitSlop={6}
      onPress={() => step(by)}
      style={({ pressed }) => [
        styles.button,
        {
          borderRadius: radius.md,
          borderColor: color.borderDefault,
          backgroundColor: pressed ? color.accentSubtle : color.bgSurface,
          opacity: enabled ? 1 : 0.4,
        },
      ]}
    >
      <MdiIcon name={icon} size={18} color={color.textPrimary} />
    </Pressable>
  );

  return (
    <View style={[styles.row, { gap: space[1] }]}>
      {button('plus', 'افزایش', canAdd, 1, 'plus')}
      <View>
        <TextInput
          testID={testID}
          accessibilityLabel={label}
          value={toPersianDigits(draft.value)}
          // Separators and points stay, so that "12.5" is refused and never becomes 125.
          onChangeText={(text) => draft.change(toLatinDigits(text).replace(/[^0-9\-.,٫٬/]/g, ''))}
          onBlur={() => void draft.commitWaiting()}
          onSubmitEditing={() => void draft.commitWaiting()}
          editable={!busy}
          keyboardType="number-pad"
          returnKeyType="done"
          selectTextOnFocus
          {...DIRECTION.ltr}
          style={[
            styles.field,
            {
              borderRadius: component.fieldRadius,
              borderColor: component.fieldBorder,
              backgroundColor: component.fieldBg,
              color: color.textPrimary,
              fontSize: fontSize.md,
            },
          ]}
        />
        {(busy || draft.isUnsaved) && (
          <ActivityIndicator size="small" color={color.accentDefault} style={styles.spinner} />
        )}
      </View>
      {button('minus', 'کاهش', canTake, -1, 'minus')}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  button: { width: SIZE, height: SIZE, borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
  field: {
    width: 76,
    height: SIZE,
    padding: 0,
    borderWidth: 1,
    fontFamily: fonts.medium,
    textAlign: 'center',
    textAlignVertical: 'center',
    // The browser's own outline would hide the colour of the border, and ignores the width alone.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  spinner: { position: 'absolute', end: 4, top: 0, bottom: 0 },
});
