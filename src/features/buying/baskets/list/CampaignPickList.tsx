/*
 * Lets the buyer choose one sales campaign, or none, from a radio group of cards. The choice
 * belongs to the owner: a press only reports an id or null through `onChange`, and the marked card
 * changes when a new `value` comes back. The list decides what a press means, the card draws one
 * campaign with its state, and the chips at its foot carry the short facts.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { MdiIcon } from '@/design/MdiIcon';
import { RadioRow } from '@/design/sheets/RadioRow';
import { useTheme } from '@/design/theme';
import { CampaignLogo } from '../../../orders/campaigns/CampaignLogo';
import type { SalesCampaign } from '../../../orders/campaigns/records';
import { campaignItemsSummaryText, ITEMS_RESTRICTED_NOTE } from '../../../orders/campaigns/rules';

const TEXTS = { title: 'طرح فروش', none: 'بدون طرح', active: 'فعال', benefit: 'مزیت: ' } as const;
const LOGO_SIZE = 64;

type CampaignPickListProps = {
  /**
   * Drawn in the order given. The ids must be unique, since they serve as React keys.
   */
  campaigns: readonly SalesCampaign[];
  /** The chosen `salesCampaignId`. */
  value: string | null;
  /**
   * Null stands for no campaign. It comes from the last row and also from pressing the selected
   * card again.
   */
  onChange: (salesCampaignId: string | null) => void;
  disabled?: boolean;
  /**
   * A prefix: 'x' gives 'x-c' for campaign 'c' and 'x-none' for the last row. Without it those
   * parts get no test id.
   */
  testID?: string;
};

export function CampaignPickList({
  campaigns,
  value,
  onChange,
  disabled = false,
  testID,
}: CampaignPickListProps) {
  const { space } = useTheme();
  // The guard is needed here because the "none" row is not told about `disabled`; without it that
  // row could still clear the choice.
  const pick = (id: string | null) => {
    if (!disabled) onChange(id);
  };
  // With `value` 'c', pressing card 'c' reports null and pressing card 'd' reports 'd'. The "none"
  // row is marked only for null, so an id that matches no campaign in the list leaves everything
  // unmarked.
  return (
    <View
      testID={testID}
      accessibilityRole="radiogroup"
      accessibilityLabel={TEXTS.title}
      style={{ gap: space[2] }}
    >
      <AppText variant="label">{TEXTS.title}</AppText>
      {campaigns.map((campaign) => {
        const { salesCampaignId: id } = campaign;
        return (
          <CampaignCard
            key={id}
            testID={testID && `${testID}-${id}`}
            campaign={campaign}
            selected={id === value}
            disabled={disabled}
            onPress={() => pick(id === value ? null : id)}
          />
        );
      })}
      <RadioRow
        testID={testID && `${testID}-none`}
        label={TEXTS.none}
        selected={value === null}
        onPress={() => pick(null)}
      />
    </View>
  );
}

type CampaignCardProps = {
  campaign: SalesCampaign;
  selected: boolean;
  disabled: boolean;
  /**
   * Takes no id: the list has already worked out what the press should report.
   */
  onPress: () => void;
  testID?: string;
};

/**
 * Selection shows in the border, the background and the tick, and is given to screen readers as
 * `checked`. The background is also used while the card is pressed, so it alone does not mean
 * selected. The "active" chip is fixed text, not worked out from the two dates.
 */
function CampaignCard({ campaign, selected, disabled, onPress, testID }: CampaignCardProps) {
  const { color, radius, space } = useTheme();
  const { title, benefitSummary, itemsRestricted, logoPath, fromDate, toDate } = campaign;
  // Built once for both the visible line and the spoken label. Without a summary it is empty,
  // which hides the line and leaves the title alone as the label.
  const benefit = benefitSummary ? `${TEXTS.benefit}${benefitSummary}` : '';
  return (
    <Pressable
      testID={testID}
      disabled={disabled}
      onPress={onPress}
      accessibilityRole="radio"
      accessibilityState={{ checked: selected, disabled }}
      accessibilityLabel={benefit ? `${title}، ${benefit}` : title}
      style={({ pressed }) => ({
        gap: space[2],
        padding: space[3],
        borderWidth: selected ? 2 : 1,
        borderRadius: radius.lg,
        borderColor: selected ? color.accentDefault : color.borderSubtle,
        backgroundColor: selected || pressed ? color.accentSubtle : color.bgSurface,
      })}
    >
      <View style={[styles.row, { gap: space[3] }]}>
        <CampaignLogo path={logoPath} size={LOGO_SIZE} />
        <View style={styles.texts}>
          <AppText variant="label" numberOfLines={2}>
            {title}
          </AppText>
          {!!benefit && (
            <AppText variant="caption" tone="secondary" numberOfLines={2}>
              {benefit}
            </AppText>
          )}
          {itemsRestricted && (
            <AppText variant="caption" style={{ color: color.statusWarningText }}>
              {ITEMS_RESTRICTED_NOTE}
            </AppText>
          )}
        </View>
        {selected && <MdiIcon name="check-circle" size={22} color={color.accentDefault} />}
      </View>
      <View style={[styles.chips, { gap: space[1] }]}>
        <Chip mark={<MdiIcon name="cube-outline" size={14} color={color.textMuted} />}>
          {campaignItemsSummaryText(campaign)}
        </Chip>
        <Chip mark={<MdiIcon name="calendar-blank-outline" size={14} color={color.textMuted} />}>
          {`${formatJalaliDate(fromDate)} تا ${formatJalaliDate(toDate)}`}
        </Chip>
        <Chip positive mark={<View style={[styles.dot, { backgroundColor: color.statusSuccessText }]} />}>
          {TEXTS.active}
        </Chip>
      </View>
    </Pressable>
  );
}

/**
 * The text must be a plain string because it goes into a single `AppText`; the mark is a sibling
 * in front of it, so it may be an icon or a bare view. `positive` switches border, background and
 * text colour together.
 */
function Chip({ mark, positive, children }: { mark: ReactNode; positive?: boolean; children: string }) {
  const { color, radius, space } = useTheme();
  return (
    <View
      style={[
        styles.chip,
        {
          gap: space[1],
          paddingHorizontal: space[2],
          borderRadius: radius.md,
          borderColor: positive ? color.statusSuccessBorder : color.borderSubtle,
          backgroundColor: positive ? color.statusSuccessBg : color.bgSurface,
        },
      ]}
    >
      {mark}
      <AppText
        variant="caption"
        style={[styles.chipText, { color: positive ? color.statusSuccessText : color.textSecondary }]}
      >
        {children}
      </AppText>
    </View>
  );
}

/**
 * `maxWidth` on the chip and `flexShrink` on its text work together: a long summary wraps inside
 * the card and does not run past its edge.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1, minWidth: 0 },
  chips: { flexDirection: 'row', flexWrap: 'wrap' },
  chip: { flexDirection: 'row', alignItems: 'center', borderWidth: 1, maxWidth: '100%' },
  chipText: { flexShrink: 1 },
  dot: { width: 6, height: 6, borderRadius: 3 },
});
