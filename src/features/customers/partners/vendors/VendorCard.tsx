/*
 * Draws one vendor as a pressable card, with the name and state on top and the nickname, a line of
 * figures and the mark for buyers below, as far as the vendor has them.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { useTheme } from '@/design/theme';
import type { KeyedVendor } from './rules';

const TEXTS = {
  active: 'فعال',
  inactive: 'غیرفعال',
  selectable: 'قابل انتخاب توسط مشتری',
  code: (code: string) => `کد تفصیلی ${code}`,
  commission: (percent: string) => `کمیسیون ${percent}٪`,
} as const;

export function VendorCard({ vendor, onOpen }: { vendor: KeyedVendor; onOpen: () => void }) {
  const { space } = useTheme();
  const { ownerSourceName, nickName, detailCode, purchaseCommissionPercent, isActive } = vendor;
  // Compared with null and not by truth, so a commission of 0 is still shown. What is missing
  // becomes false and is filtered out, so the bar stands only between two figures, and with
  // neither the line is not drawn.
  const figures = [
    detailCode != null && TEXTS.code(toPersianDigits(detailCode)),
    purchaseCommissionPercent != null && TEXTS.commission(toPersianDigits(purchaseCommissionPercent)),
  ].filter(Boolean);
  return (
    <PressableCard
      testID={`vendor-card-${vendor.key}`}
      accessibilityRole="button"
      accessibilityLabel={ownerSourceName ?? ''}
      onPress={onOpen}
      style={{ gap: space[1] }}
    >
      <View style={[styles.line, { gap: space[2] }]}>
        <AppText variant="heading5" numberOfLines={2} style={styles.name}>
          {ownerSourceName || MISSING}
        </AppText>
        <Badge label={isActive ? TEXTS.active : TEXTS.inactive} tone={isActive ? 'success' : 'neutral'} />
      </View>
      {!!nickName && (
        <AppText variant="caption" tone="muted">
          {nickName}
        </AppText>
      )}
      {figures.length > 0 && (
        <AppText variant="caption" tone="muted">
          {figures.join(' | ')}
        </AppText>
      )}
      {vendor.isBuyerSelectable && <Badge label={TEXTS.selectable} tone="info" />}
    </PressableCard>
  );
}

/**
 * The name takes the width that the badge leaves and may shrink below its own text, so a long one
 * wraps instead of pushing the badge out.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'flex-start' },
  name: { flex: 1, minWidth: 0 },
});
