/*
 * The building blocks for the figures of an invoice line: a labelled column, a read-only box, and
 * fields for amounts and quantities. The fields hold no typed text themselves. They show what
 * their cell holds and report typing, leaving and stepping back to it, and the cell decides about
 * writing. `Entry` is the shared input below both fields and keeps just its measured width, to fit
 * the type to it.
 */
import { type PropsWithChildren, useState } from 'react';
import { type KeyboardTypeOptions, PixelRatio, Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { UnsavedHint } from '@/design/feedback/UnsavedHint';
import { FigureText, widestNumber } from '@/design/format/FigureText';
import { formatMoneyInput } from '@/design/format/money';
import { TypingInput } from '@/design/inputs/TypingInput';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { fonts, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { numberTextOf } from '../rules';
import type { Cells } from './useCells';

const TEXTS = { qty: 'تعداد', more: 'افزایش تعداد', less: 'کاهش تعداد' } as const;

/** Presses of the stepper add up until they pause. */
const PRESS_PAUSE_MS = 600;
/**
 * Used in the style and in the reckoning of `Entry`, which would misjudge the room if the two
 * differed.
 */
const FIELD_PADDING = 4;

type ColumnProps = PropsWithChildren<{
  label: string;
  /**
   * A flex weight against the neighbouring columns: with 1.3, 1.3 and 1 the first takes 1.3 of
   * 3.6, about 36% of the width left after the gaps.
   */
  share: number;
  /** What stands there isn't stored yet, which is said in place of the label. */
  isUnsaved?: boolean;
}>;

export function Column({ label, share, isUnsaved = false, children }: ColumnProps) {
  const { space } = useTheme();
  // The hint stays mounted and is switched by `visible`, while the label is really taken out, so
  // the two never stand there together.
  return (
    <View style={[styles.column, { flex: share, gap: space[1] }]}>
      <UnsavedHint visible={isUnsaved} />
      {!isUnsaved && (
        <AppText variant="caption" tone="muted" numberOfLines={1}>
          {label}
        </AppText>
      )}
      {children}
    </View>
  );
}

/**
 * Takes its height and corner radius from the same theme values as `Entry`, so a row that mixes
 * fixed and open figures stays even.
 */
export function ReadOnlyBox({ value, testID }: { value: string; testID: string }) {
  const { color, component, controlHeight } = useTheme();
  return (
    <View
      testID={testID}
      style={[
        styles.box,
        {
          height: controlHeight.md,
          borderRadius: component.fieldRadius,
          borderColor: color.borderSubtle,
          backgroundColor: component.fieldDisabledBg,
        },
      ]}
    >
      <FigureText style={{ color: color.textSecondary }}>{value}</FigureText>
    </View>
  );
}

type EntryProps = {
  value: string;
  onType: (text: string) => void;
  /**
   * Runs on submitting as well as on leaving. Submitting usually takes the focus away too, so it
   * has to bear a second call for the same typing.
   */
  onLeave: () => void;
  keyboardType: KeyboardTypeOptions;
  label: string;
  testID: string;
};

/** The type gets smaller where a long amount would not fit. */
function Entry({ value, onType, onLeave, keyboardType, label, testID }: EntryProps) {
  const { color, component, controlHeight, fontSize } = useTheme();
  // Zero until the first layout. The width doesn't depend on the type size, as the input grows
  // from a width of 0, so measuring and shrinking can't chase each other.
  const [width, setWidth] = useState(0);
  // The system's font scale belongs in here because it enlarges the drawn text but not the box.
  const needed = widestNumber(value) * fontSize.sm * PixelRatio.getFontScale();
  // The padding and the 1 of border on both sides: a width of 80 leaves 80 - 2 × 5 = 70. If the
  // text needs 100, the type is drawn at 0.7 of its size. Before the first layout this is -10,
  // which is why the style checks for more than 0; the size would turn negative otherwise.
  const room = width - 2 * (FIELD_PADDING + 1);
  return (
    <TypingInput
      testID={testID}
      accessibilityLabel={label}
      value={value}
      onChangeText={onType}
      onLeave={onLeave}
      onSubmitEditing={onLeave}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      keyboardType={keyboardType}
      selectTextOnFocus
      {...DIRECTION.ltr}
      style={[
        styles.entry,
        {
          height: controlHeight.md,
          borderRadius: component.fieldRadius,
          borderColor: component.fieldBorder,
          backgroundColor: component.fieldBg,
          color: color.textPrimary,
          fontSize: fontSize.sm * (room > 0 && needed > room ? room / needed : 1),
        },
      ]}
    />
  );
}

type AmountFieldProps = {
  cell: Cells['price' | 'discount'];
  /** It may be a percentage, in which a point begins a fraction. */
  decimals?: boolean;
  label: string;
  testID: string;
};

/** An amount that is written when the field is left. */
export const AmountField = ({ cell, decimals, ...field }: AmountFieldProps) => (
  <View style={styles.fields}>
    <Entry
      {...field}
      keyboardType={decimals ? 'decimal-pad' : 'number-pad'}
      // Stands as it was typed, so that the caret stays where it is.
      value={cell.text ?? formatMoneyInput(String(cell.value))}
      onType={cell.type}
      onLeave={cell.leave}
    />
  </View>
);

/** A quantity that is written when the field is left, or when the presses pause. */
export function QtyField({ cell, testID }: { cell: Cells['qty']; testID: string }) {
  // Counts from the cell's value and passes on the resulting quantity, not the difference. At 1
  // the minus button gives 0 and nothing happens, so the buttons can't bring a line below one
  // piece.
  const step = (difference: number) => {
    const qty = cell.value + difference;
    if (qty >= 1) cell.step(qty, PRESS_PAUSE_MS);
  };
  // Typed text goes before the value, so an emptied field stays empty while it is being edited.
  // The digits are Persian on screen, and `numberTextOf` treats the text before the cell gets it.
  return (
    <View style={styles.fields}>
      <StepButton testID={`${testID}-plus`} icon="plus" label={TEXTS.more} onPress={() => step(1)} />
      <Entry
        testID={testID}
        label={TEXTS.qty}
        keyboardType="number-pad"
        value={toPersianDigits(cell.text ?? cell.value)}
        onType={(text) => cell.type(numberTextOf(text))}
        onLeave={cell.leave}
      />
      <StepButton testID={`${testID}-minus`} icon="minus" label={TEXTS.less} onPress={() => step(-1)} />
    </View>
  );
}

type StepButtonProps = { icon: MdiName; label: string; onPress: () => void; testID: string };

function StepButton({ icon, label, onPress, testID }: StepButtonProps) {
  const { color, controlHeight, radius } = useTheme();
  // The touch area grows upwards and downwards only. At the sides the input is just 2 away, and a
  // wider area would take presses meant for it.
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={{ top: 4, bottom: 4 }}
      onPress={onPress}
      style={({ pressed }) => [
        styles.step,
        {
          height: controlHeight.md,
          borderRadius: radius.md,
          backgroundColor: color.bgSurfaceSunken,
          opacity: pressed ? 0.7 : 1,
        },
      ]}
    >
      <MdiIcon name={icon} size={18} color={color.accentDefault} />
    </Pressable>
  );
}

/**
 * In `entry`, `width: 0` with `flexGrow` makes the input fill what the step buttons leave. A
 * browser's input has a width of its own, which would push the buttons out of a narrow column.
 */
const styles = StyleSheet.create({
  column: { minWidth: 0 },
  box: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: FIELD_PADDING,
    borderWidth: 1,
  },
  entry: {
    flexGrow: 1,
    minWidth: 0,
    width: 0,
    paddingVertical: 0,
    paddingHorizontal: FIELD_PADDING,
    borderWidth: 1,
    fontFamily: fonts.medium,
    textAlign: 'center',
    textAlignVertical: 'center',
    // The frame shows the field; the browser's own outline ignores the width alone.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  fields: { flexDirection: 'row', gap: 2 },
  step: { width: 32, alignItems: 'center', justifyContent: 'center' },
});
