/*
 * Draws what a line comes to in money, and the button that tells how many of its pieces are
 * allocated. The total and the sum in brackets come from the line as it was handed in, while the
 * offer of the base price goes by the price cell, so it can change before a write has ended.
 * Pressing that offer steps the cell and does nothing else here. Both buttons share one frame,
 * which sets their look and what a screen reader is told.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney } from '@/design/format/money';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { InvoiceLine } from '../records';
import { canResetToBasePrice } from '../rules';
import type { Cells } from './useCells';

const TEXTS = { total: 'قیمت کل (ریال)', basePrice: 'قیمت پایه:' } as const;

type TotalProps = { line: InvoiceLine; basePrice: number | undefined; cell: Cells['price'] };

export function Total({ line, basePrice, cell }: TotalProps) {
  const { color, radius, space } = useTheme();
  // A non-empty `amountStr` wins over `amount`, and just its digits are turned into Persian ones.
  // A line with neither shows a total of 0, and a missing quantity or price counts as 0 in the
  // brackets.
  const { amount, amountStr, qty, price } = line;
  // Already while a price is typed: later it would push what the finger is on by then.
  const canReset = canResetToBasePrice(basePrice, cell.value);
  return (
    <View
      style={[
        styles.row,
        { gap: space[3], padding: space[3], borderRadius: radius.lg, backgroundColor: color.bgSurfaceSunken },
      ]}
    >
      <View style={{ gap: space[1] }}>
        <AppText variant="caption" tone="muted">
          {TEXTS.total}
        </AppText>
        {canReset && basePrice !== undefined && (
          <Framed
            testID={`btn-line-base-price-${line.orderDetailId}`}
            label={`${TEXTS.basePrice} ${formatMoney(basePrice)}`}
            onPress={() => cell.step(basePrice, 0)}
          >
            <View>
              <AppText variant="caption" tone="muted">
                {TEXTS.basePrice}
              </AppText>
              <AppText variant="label" tone="accent">
                {formatMoney(basePrice)}
              </AppText>
            </View>
          </Framed>
        )}
      </View>
      <View style={styles.end}>
        <FigureText variant="heading4">
          {amountStr ? toPersianDigits(amountStr) : formatMoney(amount ?? 0)}
        </FigureText>
        <AppText variant="caption" tone="muted">
          {`(${toPersianDigits(qty ?? 0)} × ${formatMoney(price ?? 0)})`}
        </AppText>
      </View>
    </View>
  );
}

type AllocationButtonProps = { line: InvoiceLine; disabled: boolean; onPress: () => void };

export function AllocationButton({ line, disabled, onPress }: AllocationButtonProps) {
  const { color } = useTheme();
  // Missing counts read as 0, so a line that has neither is not short: 0 < 0 is false.
  const allocated = line.assignmentQty ?? 0;
  const qty = line.qty ?? 0;
  // With 1 of 2 pieces allocated the button takes the warning colours; with 2 of 2, or more than
  // were ordered, it looks plain. Being short does not block the press, which `disabled` alone
  // decides.
  const isShort = allocated < qty;
  const text = `تخصیص ${toPersianDigits(allocated)} از ${toPersianDigits(qty)}`;
  return (
    <Framed
      testID={`btn-line-allocate-${line.orderDetailId}`}
      label={text}
      disabled={disabled}
      warning={isShort}
      onPress={onPress}
    >
      <MdiIcon name="warehouse" size={18} color={isShort ? color.statusWarningText : color.textSecondary} />
      <AppText variant="label">{text}</AppText>
    </Framed>
  );
}

type FramedProps = {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  warning?: boolean;
  testID: string;
  children: ReactNode;
};

/**
 * The label is what a screen reader reads for the whole button, so callers put into it what the
 * children show. `disabled` goes to the press handling and to the accessibility state alike, and
 * its opacity of 0.6 wins over that of a press.
 */
function Framed({ label, onPress, disabled = false, warning = false, testID, children }: FramedProps) {
  const { color, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.framed,
        {
          gap: space[2],
          paddingHorizontal: space[3],
          paddingVertical: space[1],
          borderRadius: radius.md,
          borderColor: warning ? color.statusWarningBorder : color.borderDefault,
          backgroundColor: warning ? color.statusWarningBg : color.bgSurface,
          opacity: disabled ? 0.6 : pressed ? 0.7 : 1,
        },
      ]}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  end: { flexShrink: 1, alignItems: 'flex-end' },
  framed: { flexDirection: 'row', alignItems: 'center', minHeight: 40, borderWidth: 1 },
});
