import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { type ShownField, useField } from '@/core/writes/useField';
import { FieldError } from '@/design/inputs/FieldError';
import { TypingInput } from '@/design/inputs/TypingInput';
import { FieldArea } from '@/design/layout/typedField';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { fonts, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { clampQtyDraft } from '../quantities';

const STEP_PAUSE_MS = 600;
const SIZE = 36;
const FIELD_WIDTH = 76;
const NOT_WHOLE = 'تعداد باید عدد صحیح باشد؛ چیزی ثبت نشد.';

/** What a card needs to let a quantity be edited. */
export type QtyEdit = ShownField<number> & {
  /** Without it there is no maximum. */
  max?: number | null;
  /** Something else is being done with it. */
  isLocked?: boolean;
};
type QtyEditorProps = QtyEdit & { label: string; testID?: string };

/** Quick steps make one write of the last quantity; what is typed is written when the field is left. */
export function QtyEditor({ max, isLocked = false, label, testID, ...shown }: QtyEditorProps) {
  const { color, component, fontSize, radius, space } = useTheme();
  const { value, text, isBusy, isUnsaved, problem, type, step, leave } = useField(shown);
  const isFixed = isLocked || isBusy;
  const canAdd = !isFixed && (max === null || max === undefined || value < max);
  const canTake = !isFixed && value > 0;

  function read(typed: string) {
    const qty = clampQtyDraft(typed, Number.NaN, max);
    return Number.isNaN(qty) ? { problem: NOT_WHOLE } : { value: qty };
  }

  const button = (icon: MdiName, title: string, enabled: boolean, by: 1 | -1, name: string) => (
    <Pressable
      testID={testID && `${testID}-${name}`}
      accessibilityRole="button"
      accessibilityLabel={`${title} ${label}`}
      accessibilityState={{ disabled: !enabled }}
      disabled={!enabled}
      hitSlop={6}
      onPress={() => step(clampQtyDraft(String(value + by), value, max), STEP_PAUSE_MS)}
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
    <FieldArea style={{ gap: space[1] }}>
      <View style={[styles.row, { gap: space[1] }]}>
        {button('plus', 'افزایش', canAdd, 1, 'plus')}
        <View>
          <TypingInput
            testID={testID}
            accessibilityLabel={label}
            value={toPersianDigits(text ?? value)}
            // Separators and points stay, so that "12.5" is refused and never becomes 125.
            onChangeText={(typed) => {
              const next = toLatinDigits(typed).replace(/[^0-9\-.,٫٬/]/g, '');
              type(next, read(next));
            }}
            onLeave={leave}
            onSubmitEditing={leave}
            // Not by its own write: it would lose the keyboard in the middle of the next number.
            editable={!isLocked}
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
          {(isFixed || isUnsaved) && (
            <ActivityIndicator size="small" color={color.accentDefault} style={styles.spinner} />
          )}
        </View>
        {button('minus', 'کاهش', canTake, -1, 'minus')}
      </View>
      {!!problem && (
        <View testID={testID && `${testID}-problem`} style={styles.problem}>
          <FieldError text={problem} />
        </View>
      )}
    </FieldArea>
  );
}

const styles = StyleSheet.create({
  // Any wider it would push the buttons aside, away from the finger.
  problem: { maxWidth: 2 * SIZE + FIELD_WIDTH },
  row: { flexDirection: 'row', alignItems: 'center' },
  button: { width: SIZE, height: SIZE, borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
  field: {
    width: FIELD_WIDTH,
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
