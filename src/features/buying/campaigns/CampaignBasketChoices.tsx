/*
 * Lists a campaign's open baskets as pressable cards, with a button below for starting a new one.
 * It holds no state and sends nothing: the picked id or the wish for a new basket goes to the
 * caller, and the caller's busy flag comes back to lock the cards and turn the button to loading.
 * An empty list still shows the count and the button.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { formatJalaliDate } from '@/design/format/dates';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { BasketRow } from '../baskets/records';

const NEW_BASKET = 'سبد جدید با این طرح';

type CampaignBasketChoicesProps = {
  /** The campaign's title. */
  title: string;
  /**
   * Shown in the order given, with orderHeaderId as the key, so the ids must be unique.
   */
  rows: readonly BasketRow[];
  /** A new basket is being made. */
  busy: boolean;
  onPick: (orderHeaderId: string) => void;
  onNew: () => void;
  /**
   * Bounds the whole block, not just the list. The list may shrink and scroll, so the caption and
   * the button stay in view; without a value nothing is capped.
   */
  maxHeight?: number;
};

/** The open baskets of a campaign, to go on with one or begin another. */
export function CampaignBasketChoices({
  title,
  rows,
  busy,
  onPick,
  onNew,
  maxHeight,
}: CampaignBasketChoicesProps) {
  const { color, space } = useTheme();
  return (
    <View testID="campaign-baskets" style={{ maxHeight, gap: space[3] }}>
      <AppText variant="caption" tone="muted">
        {`${toPersianDigits(rows.length)} سبد باز از «${title}» دارید؛ یکی را باز کنید.`}
      </AppText>
      <ScrollView nestedScrollEnabled style={styles.list} contentContainerStyle={{ gap: space[2] }}>
        {rows.map((row) => (
          <PressableCard
            key={row.orderHeaderId}
            testID={`campaign-basket-${row.orderHeaderId}`}
            accessibilityRole="button"
            accessibilityLabel={`باز کردن سبد ${row.title ?? ''}`}
            accessibilityState={{ disabled: busy }}
            disabled={busy}
            onPress={() => onPick(row.orderHeaderId)}
            style={[styles.row, { gap: space[3] }]}
          >
            <MdiIcon name="cart-outline" size={22} color={color.accentDefault} />
            <View style={styles.texts}>
              <AppText variant="label" numberOfLines={1}>
                {`★ ${row.title ?? ''}`}
              </AppText>
              <AppText variant="caption" tone="muted">
                {detailOf(row)}
              </AppText>
            </View>
            <MdiIcon name="chevron-left" size={20} color={color.textMuted} />
          </PressableCard>
        ))}
      </ScrollView>
      <AppButton
        testID="btn-campaign-new-basket"
        variant="secondary"
        title={NEW_BASKET}
        loading={busy}
        onPress={onNew}
      />
    </View>
  );
}

/**
 * Joins the parts that exist, so a missing one leaves no stray separator: 3 items with neither sum
 * nor date give the count alone. A missing count is written as zero.
 */
function detailOf({ itemCount, totalStr, total, insertDate }: BasketRow): string {
  // The server's own text wins over the number. The test against null, not for truth, lets a total
  // of 0 be shown as a sum, while null and undefined drop it.
  const sum = totalStr ? toPersianDigits(totalStr) : total == null ? null : formatMoney(total);
  return [
    `${toPersianDigits(itemCount ?? 0)} قلم`,
    sum && withRial(sum),
    insertDate && formatJalaliDate(insertDate),
  ]
    .filter(Boolean)
    .join(' · ');
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1, minWidth: 0 },
});
