/*
 * Draws the bottom strip of an item's information: the quantity with its sum, a stepper, messages
 * and an optional button. The quantity lives in the caller's `input`, which the stepper edits and
 * this bar reads. A sum stored by the service replaces the one worked out from the price, together
 * with its quantity. The bar checks the quantity against the pack but doesn't block the button
 * itself.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { formatMoney } from '@/design/format/money';
import { useUntilPressIsOver } from '@/design/inputs/useUntilPressIsOver';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { type ItemPack, orderQtyError } from '../quantity/orderUnits';
import { QtyStepper } from '../quantity/QtyStepper';
import type { QtyInput } from '../quantity/qtyInput';
import { RialAmount } from './RialAmount';

type OrderBarProps = {
  input: QtyInput;
  pack: ItemPack;
  /** In Rial. */
  total?: number | null;
  /** Takes the place of `total` where the service tells it: for the quantity that it holds. */
  stored?: { qty: number; total: string } | null;
  /** Follows the quantity. */
  note?: string | null;
  error?: string | null;
  /**
   * Without it the bar has no button and the stepper is its only control.
   */
  action?: { title: string; accessibilityLabel?: string; onPress: () => void; loading?: boolean };
};

/** The strip under an item's information that sets how many of it are ordered. */
export function OrderBar({ input, pack, total, stored, note, error, action }: OrderBarProps) {
  const { color, space } = useTheme();
  const insets = useSafeAreaInsets();
  const { qty } = input;
  // Quantity and sum have to come from the same source. If the buyer has stepped to 5 while the
  // service holds 3, the line says 3 beside the stored total, and the stepper says 5. A stored 0
  // counts too, since `??` passes over only null and undefined.
  const summedQty = stored?.qty ?? qty;
  // A stored total is shown as the text it came as, while `total` is formatted and gets its unit
  // here. An unknown total gives an empty string, which hides the sum; so does a quantity of 0.
  const shownTotal = stored?.total ?? (total == null ? '' : `${formatMoney(total)} ریال`);
  // Checks the quantity in the stepper, not the stored one. The message adds a line above the
  // button, so its coming and going moves what lies under the finger.
  const warning = useUntilPressIsOver(orderQtyError(qty, pack));
  return (
    <View
      testID="product-info-order-bar"
      style={{
        gap: space[2],
        paddingHorizontal: space[4],
        paddingTop: space[3],
        paddingBottom: space[3] + insets.bottom,
        borderTopWidth: 1,
        borderTopColor: color.borderSubtle,
        backgroundColor: color.bgSurface,
      }}
    >
      <View style={[styles.row, { gap: space[3] }]}>
        <View style={styles.sum}>
          <AppText variant="caption" tone="muted" numberOfLines={1}>
            {`جمع ${toPersianDigits(summedQty)} عدد${note ? ` · ${note}` : ''}`}
          </AppText>
          {summedQty > 0 && shownTotal !== '' && (
            <AppText testID="product-info-total" variant="heading3">
              <RialAmount text={toPersianDigits(shownTotal)} variant="heading3" />
            </AppText>
          )}
        </View>
        <QtyStepper
          testID="product-info-qty"
          accessibilityLabel="تعداد"
          size="sm"
          input={input}
          pack={pack}
        />
      </View>
      {warning && <InlineMessage tone="warning" text={warning} />}
      {error ? <InlineMessage tone="danger" text={error} /> : null}
      {action && (
        <AppButton
          testID="btn-product-info-add"
          title={action.title}
          accessibilityLabel={action.accessibilityLabel}
          loading={action.loading}
          onPress={action.onPress}
          icon={(iconColor) => <MdiIcon name="cart-outline" size={20} color={iconColor} />}
        />
      )}
    </View>
  );
}

/**
 * The sum takes the width that the stepper leaves, and `minWidth` 0 lets it shrink below the width
 * of its text.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  sum: { flex: 1, minWidth: 0 },
});
