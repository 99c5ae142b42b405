/*
 * Draws the bar above the conversation: avatar, name and slogan on one side, the cart button and
 * the button for a new conversation on the other. It keeps no state; the count, the disabled flag
 * and both actions come from its parent. The name block takes whatever width the two buttons
 * leave.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { StepsAside } from '@/design/layout/StepsAside';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { AssistantAvatar } from '../cards/bubble/AssistantAvatar';
import { ASSISTANT_NAME, ASSISTANT_SLOGAN } from '../chat/texts';

const TEXTS = { cart: 'سبد خرید', fresh: 'گفتگوی تازه' } as const;

type ChatHeaderProps = {
  /** Lines of the cart. */
  cartCount: number;
  onCart: () => void;
  onNewConversation: () => void;
  /**
   * Blocks the press, is told to screen readers and fades the button to half. The pressed look is
   * not applied meanwhile.
   */
  newDisabled: boolean;
};

export function ChatHeader({ cartCount, onCart, onNewConversation, newDisabled }: ChatHeaderProps) {
  const { color, controlHeight, fontSize, radius, space } = useTheme();
  // Used by both the badge and the spoken label, but only above zero: with 3 rows the label reads
  // the cart's name followed by the count, and with an empty cart just the name.
  const count = toPersianDigits(cartCount);
  // Shared by both buttons. The cart adds an equal width and height and becomes a circle; the
  // other sets only this least height, so it can grow with its text.
  const outline = { minHeight: controlHeight.md, borderColor: color.borderSubtle };
  // The negative margins cancel a surrounding padding of `space[4]`, and the bar's own horizontal
  // padding of the same size brings its content back in line with what stands below. If the
  // padding around it changes, these values must change with it.
  return (
    <StepsAside
      testID="assistant-header"
      style={[
        styles.row,
        styles.bar,
        {
          gap: space[3],
          // To the edges of the screen.
          marginHorizontal: -space[4],
          marginTop: -space[4],
          paddingHorizontal: space[4],
          paddingVertical: space[3],
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <View style={[styles.row, styles.identity, { gap: space[3] }]}>
        <AssistantAvatar size={44} />
        <View style={styles.names}>
          <AppText variant="label" numberOfLines={2} accessibilityRole="header">
            {ASSISTANT_NAME}
          </AppText>
          <View style={[styles.row, { gap: space[1] }]}>
            <View style={[styles.dot, { backgroundColor: color.statusSuccessText }]} />
            <AppText
              variant="caption"
              tone="muted"
              numberOfLines={1}
              // The room belongs to the answers.
              maxFontSizeMultiplier={1}
              style={styles.slogan}
            >
              {ASSISTANT_SLOGAN}
            </AppText>
          </View>
        </View>
      </View>
      <Pressable
        testID="btn-assistant-cart"
        accessibilityRole="button"
        accessibilityLabel={cartCount ? `${TEXTS.cart}، ${count} ردیف` : TEXTS.cart}
        hitSlop={6}
        onPress={onCart}
        style={({ pressed }) => [
          styles.button,
          outline,
          {
            width: controlHeight.md,
            height: controlHeight.md,
            borderRadius: radius.full,
            backgroundColor: color.bgSurface,
          },
          pressed && styles.pressed,
        ]}
      >
        <MdiIcon name="cart-outline" size={22} color={color.accentDefault} />
        {cartCount > 0 && (
          <View
            testID="assistant-cart-count"
            style={[styles.badge, { borderRadius: radius.full, backgroundColor: color.statusDangerText }]}
          >
            <AppText tone="onAccent" style={styles.count}>
              {count}
            </AppText>
          </View>
        )}
      </Pressable>
      <Pressable
        testID="btn-assistant-new"
        accessibilityRole="button"
        accessibilityLabel={TEXTS.fresh}
        accessibilityState={{ disabled: newDisabled }}
        disabled={newDisabled}
        hitSlop={6}
        onPress={onNewConversation}
        style={({ pressed }) => [
          styles.button,
          styles.row,
          outline,
          { gap: space[1], paddingHorizontal: space[2], borderRadius: radius.lg },
          newDisabled ? styles.disabled : pressed && styles.pressed,
        ]}
      >
        <MdiIcon name="refresh" size={18} color={color.accentDefault} />
        <AppText variant="caption" style={{ color: color.accentDefault, fontSize: fontSize.xs }}>
          {TEXTS.fresh}
        </AppText>
      </Pressable>
    </StepsAside>
  );
}

/**
 * `minWidth: 0` on the name block and its column lets long text shrink or be cut instead of
 * pushing the buttons out. The badge lies outside the row's flow and hangs 4 over the button's
 * corner; `end` makes it follow the writing direction. It is 18 wide for a short count and grows
 * with its padding for a longer one. The dot is round because its radius is half its size.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  bar: { borderBottomWidth: 1 },
  identity: { flex: 1, minWidth: 0 },
  names: { flex: 1, minWidth: 0 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  slogan: { flexShrink: 1 },
  button: { borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
  badge: {
    position: 'absolute',
    top: -4,
    end: -4,
    minWidth: 18,
    height: 18,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
  },
  count: { fontSize: 11, lineHeight: 16 },
  pressed: { opacity: 0.8 },
  disabled: { opacity: 0.5 },
});
