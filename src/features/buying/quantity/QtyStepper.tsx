import { Pressable, StyleSheet, View } from 'react-native';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { UnsavedHint } from '@/design/feedback/UnsavedHint';
import { readTypedPieces } from '@/design/format/money';
import { TypingInput } from '@/design/inputs/TypingInput';
import { MdiIcon } from '@/design/MdiIcon';
import { fonts, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { type ItemPack, orderQtyError, snapOrderQty, stepOrderQty } from './orderUnits';
import type { QtyInput } from './qtyInput';

const TEXTS = { more: 'افزایش تعداد', less: 'کاهش تعداد', remove: 'حذف از سبد' } as const;

const SIZES = {
  md: { button: 40, icon: 18, field: { width: 96, minWidth: 76, height: 46 } },
  sm: { button: 32, icon: 16, field: { width: 64, height: 34 } },
} as const;

type QtyStepperProps = {
  input: QtyInput;
  pack: ItemPack;
  size?: keyof typeof SIZES;
  /** Turns minus into a remove button where one step down would leave nothing. */
  trashAtMin?: boolean;
  testID?: string;
  accessibilityLabel?: string;
};

/** The quantity control of buying. Presses move by the order unit of the item; what is typed stays as it is. */
export function QtyStepper({
  input,
  pack,
  size = 'md',
  trashAtMin = false,
  testID,
  accessibilityLabel,
}: QtyStepperProps) {
  const { color, component, fontSize, radius, space } = useTheme();
  const { button, icon: iconSize, field } = SIZES[size];
  const { qty, text } = input;
  const more = Math.max(0, stepOrderQty(qty, 1, pack));
  const less = Math.max(0, stepOrderQty(qty, -1, pack));
  const removes = trashAtMin && qty > 0 && less === 0;
  const hasError = orderQtyError(qty, pack) !== null;

  /** A number too long to be kept exactly leaves the quantity as it is. */
  const isExact = (next: number) => Number.isSafeInteger(snapOrderQty(next, pack));

  const type = (typed: string) => {
    const next = toLatinDigits(typed).replace(/[^0-9.,٫٬،/]/g, '');
    // So does a fraction, which may still become thousands: "1.2" of "1.200".
    const pieces = readTypedPieces(next) ?? qty;
    if (isExact(pieces)) input.type(next, next ? pieces : null);
  };

  const buttonStyle = ({ pressed }: { pressed: boolean }) => [
    styles.button,
    {
      width: button,
      height: button,
      borderRadius: radius.md,
      backgroundColor: color.bgSurfaceSunken,
      opacity: pressed ? 0.7 : 1,
    },
  ];

  return (
    <View
      testID={testID}
      role="group"
      accessibilityLabel={accessibilityLabel}
      style={[styles.row, { gap: space[1] }]}
    >
      <Pressable
        testID={testID && `${testID}-plus`}
        accessibilityRole="button"
        accessibilityLabel={TEXTS.more}
        hitSlop={4}
        onPress={() => isExact(more) && input.step(more)}
        style={buttonStyle}
      >
        <MdiIcon name="plus" size={iconSize} color={color.textPrimary} />
      </Pressable>
      <TypingInput
        testID={testID && `${testID}-input`}
        accessibilityLabel={accessibilityLabel}
        value={toPersianDigits(text ?? qty)}
        onChangeText={type}
        onLeave={input.leave}
        keyboardType="number-pad"
        selectTextOnFocus
        {...DIRECTION.ltr}
        style={[
          styles.field,
          field,
          {
            borderRadius: component.fieldRadius,
            borderColor: hasError ? color.statusDangerText : component.fieldBorder,
            backgroundColor: component.fieldBg,
            color: color.textPrimary,
            fontSize: size === 'md' ? fontSize.md : fontSize.sm,
          },
        ]}
      />
      <Pressable
        testID={testID && `${testID}-minus`}
        accessibilityRole="button"
        accessibilityLabel={removes ? TEXTS.remove : TEXTS.less}
        hitSlop={4}
        onPress={() => input.step(less)}
        style={buttonStyle}
      >
        <MdiIcon
          // The icon says when the line goes.
          name={removes ? 'trash-can-outline' : 'minus'}
          size={iconSize}
          color={removes ? color.statusDangerText : color.textPrimary}
        />
      </Pressable>
      {input.isUnsaved && (
        // In the room that every card has below it, so that nothing moves under the finger.
        <View style={styles.hint}>
          <UnsavedHint visible />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  hint: {
    position: 'absolute',
    top: '100%',
    marginTop: -3,
    start: 0,
    end: 0,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  button: { alignItems: 'center', justifyContent: 'center' },
  field: {
    flexShrink: 1,
    padding: 0,
    borderWidth: 1,
    fontFamily: fonts.medium,
    textAlign: 'center',
    textAlignVertical: 'center',
    // The browser's own outline would hide the colour of the border, and ignores the width alone.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
