/*
 * Lists the baskets an item can go into as one group of radio rows: the open baskets first, then a
 * new basket, then a new basket for each campaign. It keeps no choice of its own; a press reports
 * a `Target` through `onChoose`, and the row is marked once that comes back as `target`. With
 * neither baskets nor campaigns there is nothing to choose, and a notice takes the place of the
 * group.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { formatJalaliDateTime } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { FieldError } from '@/design/inputs/FieldError';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { CampaignLogo } from '../../../orders/campaigns/CampaignLogo';
import type { SalesCampaign } from '../../../orders/campaigns/records';
import type { BasketRow } from '../../baskets/records';
import type { Target } from './basketAddition';

const TEXTS = {
  target: 'سبد مقصد',
  newBasket: 'ایجاد سبد جدید',
  untitled: 'سبد بی‌عنوان',
  noBasket: 'برای این فروشنده سبد خریدی ندارید؛ یک سبد جدید ساخته و کالا به آن اضافه می‌شود.',
} as const;

type BasketTargetsProps = {
  baskets: readonly BasketRow[];
  /** Each can have another basket. */
  campaigns: readonly SalesCampaign[];
  /**
   * Null while the buyer has still to choose; then no row is marked.
   */
  target: Target | null;
  /**
   * Shown above the rows; null when there is nothing to complain about.
   */
  error: string | null;
  onChoose: (target: Target) => void;
};

/** The baskets that an item can go into, those that would be made for it among them. */
export function BasketTargets({ baskets, campaigns, target, error, onChoose }: BasketTargetsProps) {
  const { space } = useTheme();
  // Both lists have to be empty. With a campaign but no basket there is still a choice between a
  // plain new basket and that of the campaign, so the rows are drawn. The notice needs no press,
  // because `useBasketAddition` takes a new basket as the target when there are no open ones.
  if (!baskets.length && !campaigns.length) {
    return <InlineMessage testID="add-to-basket-new" text={TEXTS.noBasket} />;
  }
  // Rows compare the kind of the target before its id, so a basket and a campaign with equal ids
  // could not both be marked.
  return (
    <View accessibilityRole="radiogroup" accessibilityLabel={TEXTS.target} style={{ gap: space[2] }}>
      <AppText variant="label">{`${TEXTS.target} *`}</AppText>
      <FieldError text={error} />
      {baskets.map((basket) => (
        <TargetRow
          key={basket.orderHeaderId}
          testID={`add-to-basket-option-${basket.orderHeaderId}`}
          title={basketName(basket)}
          detail={createdAt(basket)}
          selected={target?.kind === 'draft' && target.id === basket.orderHeaderId}
          onPress={() => onChoose({ kind: 'draft', id: basket.orderHeaderId })}
        />
      ))}
      <TargetRow
        testID="add-to-basket-option-new"
        title={TEXTS.newBasket}
        selected={target?.kind === 'new'}
        onPress={() => onChoose({ kind: 'new' })}
      />
      {campaigns.map(({ salesCampaignId: id, title, logoPath, benefitSummary }) => (
        <TargetRow
          key={id}
          testID={`add-to-basket-option-campaign-${id}`}
          title={`ایجاد سبد جدید از ${title}`}
          detail={benefitSummary}
          picture={<CampaignLogo path={logoPath} size={36} />}
          selected={target?.kind === 'campaign' && target.id === id}
          onPress={() => onChoose({ kind: 'campaign', id })}
        />
      ))}
    </View>
  );
}

/**
 * A campaign basket titled `A` with 3 items reads `★ A (۳ قلم)`. An empty title gives way to the
 * text for untitled baskets, and a missing count is shown as zero.
 */
const basketName = ({ isCampaignBasket, title, itemCount }: BasketRow) =>
  `${isCampaignBasket ? '★ ' : ''}${title || TEXTS.untitled} (${toPersianDigits(itemCount ?? 0)} قلم)`;

/**
 * Tells baskets with the same title apart by when they were made.
 */
function createdAt({ insertDate }: BasketRow): string {
  if (!insertDate) return MISSING;
  const { date, time } = formatJalaliDateTime(insertDate);
  // Dropping empty parts before joining avoids a stray space when only the date or only the time
  // is there; with neither, the placeholder is shown.
  return [date, time].filter(Boolean).join(' ') || MISSING;
}

type TargetRowProps = {
  title: string;
  /**
   * Null, undefined or empty text leaves out the second line and its part of the spoken label.
   */
  detail?: string | null;
  /**
   * Stands between the radio mark and the texts; only the campaign rows pass one.
   */
  picture?: ReactNode;
  selected: boolean;
  onPress: () => void;
  testID: string;
};

/**
 * The whole row is the radio button, and its label joins title and detail so that a screen reader
 * speaks them as one option. The pressed row takes the background of a selected one at once, while
 * border and icon wait for `selected`.
 */
function TargetRow({ title, detail, picture, selected, onPress, testID }: TargetRowProps) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="radio"
      accessibilityState={{ checked: selected }}
      accessibilityLabel={detail ? `${title}، ${detail}` : title}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        {
          gap: space[3],
          minHeight: controlHeight.lg,
          paddingHorizontal: space[3],
          paddingVertical: space[2],
          borderRadius: radius.md,
          borderColor: selected ? color.accentDefault : color.borderSubtle,
          backgroundColor: selected || pressed ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      <MdiIcon
        name={selected ? 'radiobox-marked' : 'radiobox-blank'}
        size={22}
        color={selected ? color.accentDefault : color.textMuted}
      />
      {picture}
      <View style={styles.texts}>
        <AppText variant="label">{title}</AppText>
        {!!detail && (
          <AppText variant="caption" tone="muted">
            {detail}
          </AppText>
        )}
      </View>
    </Pressable>
  );
}

/**
 * The texts take the width that the icon and the picture leave over.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  texts: { flex: 1, minWidth: 0 },
});
