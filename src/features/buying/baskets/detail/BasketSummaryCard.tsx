/*
 * Draws the summary of a basket: title, counts, value and discount in one block, with the send
 * button beneath it. The header gives the stored figures, and a campaign's estimate takes
 * precedence over them where there is one. Until the header is read, the counts and the discount
 * stay out and the value reads as MISSING. Collapsing hides the block without unmounting it, and
 * its height is passed to the parent, which owns the collapsed state. The card keeps no state of
 * its own; edits and sending go out through callbacks.
 */
import { Fragment, type ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Card } from '@/design/layout/Card';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { CampaignPreview } from '../../../orders/campaigns/records';
import { averageDiscountPercentOf, averageDiscountText } from '../../../orders/campaigns/rules';
import type { BasketHeader } from '../records';

const TEXTS = {
  untitled: 'بدون عنوان',
  editTitle: 'ویرایش عنوان سبد',
  addTitle: 'افزودن عنوان سبد',
  value: 'ارزش سبد',
  campaignDiscount: 'تخفیف طرح',
  discount: 'جمع تخفیف',
  send: 'ارسال به فروشنده',
} as const;

type BasketSummaryCardProps = {
  /** Absent until the basket was read. */
  header: BasketHeader | undefined;
  /**
   * Zero disables the send button. The count also appears in the stats once the header is there.
   */
  itemCount: number;
  /**
   * An empty string is shown as the muted placeholder, and the pencil is then announced as adding
   * a title instead of editing one.
   */
  title: string;
  /**
   * Leaves out the whole title row, the pencil included.
   */
  isCampaignBasket: boolean;
  /** What the basket's campaign makes of it; absent for a basket without one. */
  estimate: CampaignPreview | null | undefined;
  /**
   * Kept apart from `estimate`, so that a campaign whose estimate is still absent can be told from
   * a basket without a campaign. Discount depends on that difference.
   */
  hasCampaign: boolean;
  /** Leaves only the button, while the buyer scrolls. */
  collapsed: boolean;
  /** Tells how much higher the card is with its details. */
  onDetailsHeight: (height: number) => void;
  /**
   * Without it the title stands alone, with no pencil.
   */
  onEditTitle?: () => void;
  onSend: () => void;
  /** Stands above the figures. */
  children?: ReactNode;
};

export function BasketSummaryCard(props: BasketSummaryCardProps) {
  const { header, itemCount, title, isCampaignBasket, estimate, hasCampaign, collapsed } = props;
  const { color, space } = useTheme();
  // Takes the first text that is not empty: the campaign's net, then the header's own text, then
  // the header's number formatted. With a campaign but no estimate yet, it is the header's amount
  // that shows. The fallback to 0 does not reach the screen for an absent header, since the row
  // below prints MISSING in that case.
  const value =
    (hasCampaign && estimate?.totalNetStr) || header?.totalAmountStr || formatMoney(header?.totalAmount ?? 0);
  return (
    <Card testID="card-basket-summary" background={collapsed ? undefined : color.accentSubtle}>
      <View
        testID="basket-summary-details"
        style={[{ gap: space[2] }, collapsed && styles.hidden]}
        aria-hidden={collapsed}
        onLayout={({ nativeEvent: { layout } }) => {
          // Hidden details are laid out with a height of 0. Passing that on would overwrite the
          // last real measurement, so it is skipped. A block of 120 is reported as 120 plus
          // space[3].
          if (layout.height) props.onDetailsHeight(layout.height + space[3]);
        }}
      >
        {props.children}
        {!isCampaignBasket && (
          <View style={[styles.row, { gap: space[2] }]}>
            <AppText
              testID="basket-detail-title"
              variant="label"
              tone={title ? 'primary' : 'muted'}
              numberOfLines={1}
              style={styles.shrink}
            >
              {title || TEXTS.untitled}
            </AppText>
            {props.onEditTitle && (
              <Pressable
                testID="btn-basket-detail-title"
                accessibilityRole="button"
                accessibilityLabel={title ? TEXTS.editTitle : TEXTS.addTitle}
                hitSlop={8}
                onPress={props.onEditTitle}
              >
                <MdiIcon name="pencil-outline" size={18} color={color.accentDefault} />
              </Pressable>
            )}
          </View>
        )}
        {header && <Stats header={header} itemCount={itemCount} />}
        <View style={[styles.row, { gap: space[2] }]}>
          <MdiIcon name="database-outline" size={20} color={color.accentDefault} />
          <AppText variant="caption" tone="muted">
            {TEXTS.value}
          </AppText>
          <AppText testID="basket-detail-value" variant="heading4" style={styles.amount}>
            {header ? withRial(toPersianDigits(value)) : MISSING}
          </AppText>
        </View>
        {header && <Discount header={header} estimate={estimate} hasCampaign={hasCampaign} />}
      </View>
      <AppButton
        testID="btn-basket-send"
        title={TEXTS.send}
        disabled={itemCount === 0}
        onPress={props.onSend}
        icon={(iconColor) => (
          <View style={styles.mirrored}>
            <MdiIcon name="send-outline" size={18} color={iconColor} />
          </View>
        )}
      />
    </Card>
  );
}

/**
 * Builds the entries as a list first, so that the dividers follow from the position alone: each
 * entry but the first gets one before it. The icon doubles as the React key, so no two entries may
 * share an icon.
 */
function Stats({ header, itemCount }: { header: BasketHeader; itemCount: number }) {
  const { color, space } = useTheme();
  const stats: { icon: MdiName; text: string }[] = [
    { icon: 'layers-outline', text: `${toPersianDigits(itemCount)} ردیف` },
    { icon: 'cube-outline', text: `تعداد ${toPersianDigits(header.totalItems ?? 0)}` },
  ];
  // The loose comparison leaves out null and undefined alike, while a basket number of 0 would
  // still be shown. Being put in front, the number moves the line count to second place, which
  // then gets a divider.
  if (header.basketNumber != null) {
    stats.unshift({ icon: 'file-document-outline', text: toPersianDigits(header.basketNumber) });
  }
  return (
    <View testID="basket-detail-stats" style={[styles.row, { gap: space[2] }]}>
      {stats.map(({ icon, text }, index) => (
        <Fragment key={icon}>
          {index > 0 && <View style={[styles.upright, { backgroundColor: color.borderDefault }]} />}
          <View style={[styles.row, styles.shrink, { gap: space[1] }]}>
            <MdiIcon name={icon} size={16} color={color.textMuted} />
            <AppText variant="caption" numberOfLines={1} style={styles.shrink}>
              {text}
            </AppText>
          </View>
        </Fragment>
      ))}
    </View>
  );
}

type DiscountProps = Pick<BasketSummaryCardProps, 'estimate' | 'hasCampaign'> & { header: BasketHeader };

function Discount({ header, estimate, hasCampaign }: DiscountProps) {
  const { color, space } = useTheme();
  // With a campaign but no estimate, the header's discount would appear under the plain label and
  // then change its meaning once the estimate came. The row stays away until then.
  if (hasCampaign && !estimate) return null;
  // The average comes from an estimate alone. Without one it is empty, and the trim around the
  // joined text below removes the space left behind the amount.
  const average = estimate ? averageDiscountText(averageDiscountPercentOf(estimate)).trim() : '';
  // An empty totalDiscountStr falls through to the formatted number, and an absent number counts
  // as 0. Without an estimate the header's total is used, under the other label.
  const amount = estimate
    ? toPersianDigits(estimate.totalDiscountStr || formatMoney(estimate.totalDiscount ?? 0))
    : formatMoney(header.totalDiscount ?? 0);
  const tint = { color: color.statusSuccessText };
  return (
    <View testID="basket-detail-discount" style={[styles.row, { gap: space[2] }]}>
      <AppText variant="caption" style={tint}>
        {estimate ? TEXTS.campaignDiscount : TEXTS.discount}
      </AppText>
      <AppText variant="caption" style={[styles.amount, tint]}>
        {`${withRial(amount)} ${average}`.trim()}
      </AppText>
    </View>
  );
}

/**
 * `hidden` uses display none, which keeps the children mounted. The automatic start margin of
 * `amount` pushes the figures to the far end of their row, and `mirrored` flips the send icon
 * horizontally.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  shrink: { flexShrink: 1 },
  upright: { width: 1, height: 14 },
  amount: { flexShrink: 1, marginStart: 'auto' },
  mirrored: { transform: [{ scaleX: -1 }] },
  hidden: { display: 'none' },
});
