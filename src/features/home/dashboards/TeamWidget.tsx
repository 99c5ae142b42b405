/*
 * Lists the sellers of a team as ranked rows with sales, share, collection rate and further facts.
 * TeamWidget cuts the list to the first few until its button is pressed, and hands each SellerRow
 * its rank and tone by position. SellerRow formats the figures once and uses them both on screen
 * and in one spoken label.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { arrayOf } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { spokenLabel } from '@/design/figures/spoken';
import { AmountValue } from '@/design/format/AmountValue';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { RevealPlace } from '@/design/format/RevealPlace';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { type Tone, toneColors, useTheme } from '@/design/theme';
import { collectionRate, count, digits, percent, sellerName } from './figures';
import type { SalesDashboardReply, TeamMember } from './records';

/**
 * The button appears above this number: five sellers are shown without it, while with six the
 * sixth waits behind it.
 */
const SHOWN_AT_FIRST = 5;
/**
 * Used in turn by position: places 0, 1, 2 take success, info, accent, and place 3 starts again
 * with success.
 */
const TONES = ['success', 'info', 'accent'] as const satisfies Tone[];
const AVATAR = 44;
/**
 * Sizes both the crown of the first rank and the round badge of the others, so the avatars line up
 * from row to row.
 */
const RANK = 24;

export function TeamWidget({ members }: { members: SalesDashboardReply['sellers'] }) {
  const { space } = useTheme();
  const [showsAll, setShowsAll] = useState(false);
  const team = arrayOf<TeamMember>(members);
  // The rank is the position in the list as received; nothing is sorted here, so the order of
  // members decides who wears the crown. The position is also part of the row key, which keeps
  // keys distinct if an id occurs twice.
  return (
    <Card
      testID="widget-team"
      title="عملکرد فروشنده‌ها"
      subtitle="نرخ وصول فقط برای برنامه‌های بسته‌شده معنا دارد"
      isEmpty={team.length === 0}
    >
      <View style={{ gap: space[4] }}>
        {(showsAll ? team : team.slice(0, SHOWN_AT_FIRST)).map((member, place) => (
          <SellerRow
            key={`${place}-${member.ownerUserInfoId}`}
            member={member}
            rank={place + 1}
            tone={TONES[place % TONES.length] ?? 'accent'}
          />
        ))}
      </View>
      {team.length > SHOWN_AT_FIRST && (
        <AppButton
          testID="btn-team-toggle"
          variant="secondary"
          title={showsAll ? 'نمایش کمتر' : `نمایش همه ${toPersianDigits(team.length)} فروشنده`}
          onPress={() => setShowsAll(!showsAll)}
        />
      )}
    </Card>
  );
}

/**
 * Takes the first character of up to two words: "Sara Rostami" gives "S R". Filtering drops the
 * empty pieces that spaces at either end leave after the split, and Array.from keeps a character
 * made of two UTF-16 units whole. A name with no words yields the question mark.
 */
const initialsOf = (name: string) =>
  name
    .split(/\s+/)
    .filter(Boolean)
    .slice(0, 2)
    .map((word) => Array.from(word)[0])
    .join(' ') || '؟';

function SellerRow({ member, rank, tone }: { member: TeamMember; rank: number; tone: Tone }) {
  const theme = useTheme();
  const { space, radius, color } = theme;
  const { fg, bg, border } = toneColors(theme, tone);
  const money = useMoneyFormat();
  const { ownerUserInfoId, ownerNetworkId, saleAmount, forecastCommission } = member;
  const name = sellerName(member.name, ownerUserInfoId) + (member.isSupervisor ? ' (سرپرست)' : '');
  const rate = collectionRate(member.collected, saleAmount);
  const share = `سهم ${percent(member.sharePercent)}`;
  const collected = `نرخ وصول ${percent(rate)}`;
  // Shared by the caption under the row and the spoken label, so a fact added here reaches both.
  const facts = [
    `${count(member.invoiceCount)} فاکتور`,
    `${count(member.customerCount)} مشتری`,
    `سود ${money.display(member.profitAmount)}`,
    `پورسانت ${money.display(member.commission)}`,
  ];
  // A forecast of 0 is still told; null and undefined leave the fact out.
  if (forecastCommission != null) facts.push(`پیش‌بینی ${money.display(forecastCommission)}`);
  // Shape of both the track and its filling. The filling's width is held between 0 and 100 so that
  // it stays inside the track: a rate of 130 fills it, and a missing rate leaves it empty, while
  // the caption still formats the rate unclamped.
  const bar = { height: 4, borderRadius: radius.full };
  // Being accessible, the row is read as one element by its label, not text by text. A figure
  // added to the children therefore has to be put into spokenLabel too.
  return (
    <View
      testID={`seller-${ownerUserInfoId}`}
      accessible
      role="group"
      aria-label={spokenLabel(name, `فروش ${money.display(saleAmount)}`, collected, share, ...facts)}
      style={{ gap: space[1] }}
    >
      <RevealPlace>
        <View style={[styles.line, { gap: space[2] }]}>
          <RankBadge rank={rank} />
          <View style={[styles.avatar, { backgroundColor: bg, borderColor: border }]}>
            <AppText variant="label" style={{ color: fg }}>
              {initialsOf(name)}
            </AppText>
          </View>
          <AppText variant="label" numberOfLines={2} style={styles.name}>
            {name}
          </AppText>
          <View style={[styles.figures, { rowGap: space[1] }]}>
            <AmountValue
              compact
              value={money.display(saleAmount)}
              full={count(saleAmount)}
              testID={`sales-member-amount-${ownerNetworkId ?? saleAmount}`}
            />
            <AppText variant="caption" tone="muted">
              {share}
            </AppText>
            <AppText variant="caption" tone="muted">
              {collected}
            </AppText>
            <View style={[bar, { backgroundColor: color.bgSurfaceSunken }]}>
              <View
                style={[bar, { width: `${Math.min(100, Math.max(0, rate ?? 0))}%`, backgroundColor: fg }]}
              />
            </View>
          </View>
        </View>
      </RevealPlace>
      <AppText variant="caption" tone="muted">
        {facts.join(' · ')}
      </AppText>
    </View>
  );
}

function RankBadge({ rank }: { rank: number }) {
  const { color } = useTheme();
  return rank === 1 ? (
    <MdiIcon name="crown" size={RANK} color={color.statusWarningText} />
  ) : (
    <View style={[styles.rank, { backgroundColor: color.bgSurfaceSunken }]}>
      <AppText variant="caption">{digits(rank)}</AppText>
    </View>
  );
}

/**
 * The figures column has a fixed share of the line, so the rate bars are equally long and can be
 * compared between rows; the name takes what is left.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  avatar: {
    width: AVATAR,
    height: AVATAR,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: AVATAR / 2,
  },
  rank: {
    width: RANK,
    height: RANK,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: RANK / 2,
  },
  name: { flex: 1 },
  figures: { width: '42%' },
});
