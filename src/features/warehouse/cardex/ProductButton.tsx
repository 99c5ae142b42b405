/*
 * A card that names the chosen product or prompts for one, and passes a press on to its caller. It
 * keeps no state: whether there is a product decides text, tone, border and spoken label together.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { ProductOption } from './records';

const TEXTS = {
  title: 'کالا',
  prompt: 'انتخاب کد یا نام کالا از فهرست کالاها',
  choose: 'انتخاب کالا از فهرست کالاها',
  change: (label: string) => `کالا: ${label}. برای تغییر بزنید`,
} as const;

type ProductButtonProps = { product: ProductOption | null; onPress: () => void };

export function ProductButton({ product, onPress }: ProductButtonProps) {
  const { color, space } = useTheme();
  // The label is read out instead of the texts inside, so it has to carry both the product and
  // what a press does. Without a product the last style entry is null, which React Native skips,
  // and the card keeps its usual border.
  return (
    <PressableCard
      testID="btn-cardex-product"
      accessibilityRole="button"
      accessibilityLabel={product ? TEXTS.change(product.label) : TEXTS.choose}
      onPress={onPress}
      style={[styles.row, { gap: space[2] }, product && { borderColor: color.accentDefault }]}
    >
      <View style={styles.fill}>
        <AppText variant="caption" tone="muted">
          {TEXTS.title}
        </AppText>
        <AppText variant="label" tone={product ? 'primary' : 'secondary'} numberOfLines={2}>
          {product?.label ?? TEXTS.prompt}
        </AppText>
      </View>
      <MdiIcon name="chevron-down" size={20} color={color.textMuted} />
    </PressableCard>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
});
