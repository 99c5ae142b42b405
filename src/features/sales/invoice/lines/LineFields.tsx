import { type PropsWithChildren, useState } from 'react';
import { type KeyboardTypeOptions, PixelRatio, Pressable, StyleSheet, TextInput, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { UnsavedHint } from '@/design/feedback/UnsavedHint';
import { FigureText, widestNumber } from '@/design/format/FigureText';
import { formatMoneyInput, readTypedAmount } from '@/design/format/money';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { fonts, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { numberTextOf } from '../rules';
import { type LineEdit, readQty } from './lineEdits';

const TEXTS = { qty: 'تعداد', more: 'افزایش تعداد', less: 'کاهش تعداد' } as const;

/** Presses of the stepper add up until they pause. */
const PRESS_PAUSE_MS = 600;
const FIELD_PADDING = 4;

type ColumnProps = PropsWithChildren<{
  label: string;
  share: number;
  /** What stands there isn't stored yet, which is said in place of the label. */
  isUnsaved?: boolean;
}>;

export function Column({ label, share, isUnsaved = false, children }: ColumnProps) {
  const { space } = useTheme();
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
  edit: LineEdit;
  value: string;
  onChangeText: (text: string) => void;
  onLeave?: () => void;
  keyboardType: KeyboardTypeOptions;
  label: string;
  testID: string;
};

/** The type gets smaller where a long amount would not fit. */
function Entry({ edit, value, onChangeText, onLeave, keyboardType, label, testID }: EntryProps) {
  const { color, component, controlHeight, fontSize } = useTheme();
  const [width, setWidth] = useState(0);
  const needed = widestNumber(value) * fontSize.sm * PixelRatio.getFontScale();
  const room = width - 2 * (FIELD_PADDING + 1);
  const leave = () => {
    onLeave?.();
    void edit.commitWaiting();
  };
  return (
    <TextInput
      testID={testID}
      accessibilityLabel={label}
      value={value}
      onChangeText={onChangeText}
      onBlur={leave}
      onSubmitEditing={leave}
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

type CommitFieldProps = {
  edit: LineEdit;
  /** It may be a percentage, in which a point begins a fraction. */
  decimals?: boolean;
  label: string;
  testID: string;
};

/** An amount that is written when the field is left. */
export function CommitField({ edit, decimals, ...field }: CommitFieldProps) {
  /** Stands as it was typed, so that the caret stays where it is. */
  const [typed, setTyped] = useState<string>();
  const isTyping = typed !== undefined && readTypedAmount(typed, { decimals }) === edit.value;
  return (
    <View style={styles.fields}>
      <Entry
        {...field}
        keyboardType={decimals ? 'decimal-pad' : 'number-pad'}
        edit={edit}
        value={isTyping ? typed : formatMoneyInput(edit.value)}
        onChangeText={(text) => {
          setTyped(text);
          edit.change(readTypedAmount(text, { decimals }));
        }}
        onLeave={() => setTyped(undefined)}
      />
    </View>
  );
}

type QtyFieldProps = { edit: LineEdit; stored: number; testID: string };

/** A quantity that is written when the field is left, or when the presses pause. */
export function QtyField({ edit, stored, testID }: QtyFieldProps) {
  const step = (difference: number) => {
    const qty = (readQty(edit.value) ?? stored) + difference;
    if (qty >= 1) edit.change(String(qty), PRESS_PAUSE_MS);
  };
  return (
    <View style={styles.fields}>
      <StepButton testID={`${testID}-plus`} icon="plus" label={TEXTS.more} onPress={() => step(1)} />
      <Entry
        testID={testID}
        label={TEXTS.qty}
        keyboardType="number-pad"
        edit={edit}
        value={toPersianDigits(edit.value)}
        onChangeText={(text) => edit.change(numberTextOf(text))}
      />
      <StepButton testID={`${testID}-minus`} icon="minus" label={TEXTS.less} onPress={() => step(-1)} />
    </View>
  );
}

type StepButtonProps = { icon: MdiName; label: string; onPress: () => void; testID: string };

function StepButton({ icon, label, onPress, testID }: StepButtonProps) {
  const { color, controlHeight, radius } = useTheme();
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
