/*
 * Draws the note that follows an addition to the cart: the text on top, then the product beside a
 * button that carries the quantity. Everything comes in through the props, and the card keeps no
 * state, so the count is the one stored in the line and not a live reading of the cart. Pressing
 * the button hands control to onOpenCart; without that handler it is still drawn, but does
 * nothing.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { qtyText } from '../chat/cartLines';
import type { CartNoteLine } from '../chat/records';

type CartAddedCardProps = { text: string; line: CartNoteLine; onOpenCart?: () => void; testID: string };

/** Tells what went into the cart, and how many of it lie there. */
export function CartAddedCard({ text, line, onOpenCart, testID }: CartAddedCardProps) {
  const { color, controlHeight, radius, space } = useTheme();
  // Shared by the visible label and the accessibility label. The latter replaces the button's
  // content for screen readers, so it has to repeat the quantity before it tells what a press
  // does.
  const count = `${qtyText(line.qty)} عدد`;
  return (
    <View
      testID={testID}
      style={[
        styles.box,
        {
          gap: space[2],
          padding: space[3],
          borderRadius: radius.lg,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <View style={[styles.row, { gap: space[2] }]}>
        <MdiIcon name="check-circle" size={20} color={color.statusSuccessText} />
        <AppText variant="caption" style={styles.text}>
          {text}
        </AppText>
      </View>
      <View style={[styles.row, { gap: space[2] }]}>
        <View style={styles.text}>
          <AppText variant="label" numberOfLines={2}>
            {line.name}
          </AppText>
          {line.unit_price_rial !== null && (
            <FigureText>{withRial(formatMoney(line.unit_price_rial))}</FigureText>
          )}
        </View>
        <Pressable
          testID={`${testID}-open-cart`}
          accessibilityRole="button"
          accessibilityLabel={`${count}، باز کردن سبد`}
          onPress={onOpenCart}
          style={({ pressed }) => [
            styles.row,
            {
              gap: space[1],
              minHeight: controlHeight.md,
              paddingHorizontal: space[3],
              borderRadius: radius.full,
              backgroundColor: color.statusSuccessBg,
              opacity: pressed ? 0.8 : 1,
            },
          ]}
        >
          <MdiIcon name="cart-outline" size={18} color={color.statusSuccessText} />
          <AppText variant="label" style={{ color: color.statusSuccessText }}>
            {count}
          </AppText>
          <MdiIcon name="chevron-left" size={18} color={color.statusSuccessText} />
        </Pressable>
      </View>
    </View>
  );
}

/**
 * The flexible text style takes the width that is left, so a long name wraps within its own column
 * instead of pushing the button out of the row.
 */
const styles = StyleSheet.create({
  box: { borderWidth: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  text: { flex: 1 },
});
