/*
 * Draws a bar that leads back to a basket, with an arrow, a cart icon and the basket's title, and
 * passes a press on to the caller.
 */
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '@/design/AppText';
import { StepsAside } from '@/design/layout/StepsAside';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { quotedBasket } from '../../baskets/rules';

/**
 * The spoken label takes the title as it is and is trimmed, so an empty title leaves no space at
 * its end. The visible text gets its title through quotedBasket.
 */
export function BackToBasketBar({ title, onPress }: { title: string; onPress: () => void }) {
  const { color, space } = useTheme();
  return (
    <StepsAside>
      <Pressable
        testID="btn-catalog-back-to-basket"
        accessibilityRole="button"
        accessibilityLabel={`بازگشت به سبد ${title}`.trim()}
        onPress={onPress}
        style={({ pressed }) => [
          styles.basketBar,
          {
            gap: space[2],
            paddingHorizontal: space[4],
            backgroundColor: color.accentSubtle,
            opacity: pressed ? 0.7 : 1,
          },
        ]}
      >
        <MdiIcon name="arrow-right" size={18} color={color.accentDefault} />
        <MdiIcon name="cart-outline" size={18} color={color.accentDefault} />
        <AppText variant="label" tone="accent" numberOfLines={1} style={styles.shrink}>
          {`بازگشت به ${quotedBasket(title)}`}
        </AppText>
      </Pressable>
    </StepsAside>
  );
}

/**
 * The text may shrink and is cut to one line, so a long title ends early and both icons keep their
 * place.
 */
const styles = StyleSheet.create({
  shrink: { flexShrink: 1 },
  basketBar: { minHeight: 44, flexDirection: 'row', alignItems: 'center' },
});
