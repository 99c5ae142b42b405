/*
 * Draws one cardex movement as a card: what it was, with whom and when at the top, the three
 * quantities below. The words of the type choose icon and tone. Title, day, time and quantities
 * are worded once and then used twice, for the eye and for the spoken label, so the two cannot
 * drift apart.
 */
import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { type Tone, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { Panel } from '../cards/Panel';
import { CellRule, QuantityCell, ToneIcon } from '../stock/QuantityCell';
import type { CardexRow } from './records';
import { amountText, timeText } from './rules';

type Look = { icon: MdiName; tone: Tone };

/** Known by a word of its name. */
const LOOKS: readonly (Look & { word: string })[] = [
  { word: 'خرید', icon: 'arrow-down', tone: 'success' },
  { word: 'فروش', icon: 'cart-outline', tone: 'danger' },
  { word: 'انتقال', icon: 'swap-horizontal', tone: 'accent' },
];
/**
 * Taken when the type is missing or holds none of the words above.
 */
const OTHER: Look = { icon: 'package-variant-closed', tone: 'neutral' };

/**
 * The field is the key in the row, the rest goes to the cell as it stands. The order here is the
 * order on the card and in the spoken label.
 */
const QUANTITIES = [
  { field: 'import', label: 'وارده', icon: 'arrow-down', tone: 'success' },
  { field: 'export', label: 'صادره', icon: 'arrow-up', tone: 'danger' },
  { field: 'balance', label: 'مانده', icon: 'cube-outline', tone: 'accent' },
] as const;

export function CardexRowCard({ movement }: { movement: CardexRow }) {
  const { color, space } = useTheme();
  // The action may be null or absent; the empty object then leaves these five undefined instead of
  // throwing.
  const { type, date, timeStr, partyName, factorId } = movement.action ?? {};
  // The word may stand anywhere in the type, and the first entry that fits wins: 'فروش' gives the
  // cart in the danger tone, and a text with both 'خرید' and 'انتقال' gets the look of 'خرید',
  // which is listed earlier. Without a type nothing is found and OTHER steps in.
  const { icon, tone } = LOOKS.find(({ word }) => type?.includes(word)) ?? OTHER;
  // An empty text counts as missing too, which ?? would let through.
  const title = type || MISSING;
  const day = formatJalaliDate(date);
  // Empty for a missing time and for forms such as '8:05'; the clock line is then left out, and
  // the label skips it.
  const time = timeText(timeStr);
  const quantities = QUANTITIES.map(({ field, ...cell }) => ({
    ...cell,
    value: amountText(movement[field]),
  }));
  // As one accessible element the card is read out by its label instead of text by text. Absent
  // parts are filtered out before joining, so no separator is left without words around it.
  return (
    <Panel
      accessible
      accessibilityLabel={[
        title,
        day,
        time,
        partyName,
        ...quantities.map(({ label, value }) => `${label} ${value}`),
      ]
        .filter(Boolean)
        .join('، ')}
    >
      <View style={[styles.row, { gap: space[3] }]}>
        <ToneIcon icon={icon} tone={tone} size={44} />
        <View style={styles.fill}>
          <AppText variant="label" numberOfLines={2}>
            {title}
          </AppText>
          {!!partyName && (
            <AppText variant="caption" tone="secondary" numberOfLines={1}>
              {partyName}
            </AppText>
          )}
          {!!factorId && (
            <AppText
              {...DIRECTION.ltr}
              variant="caption"
              tone="muted"
              numberOfLines={1}
              side="start"
              style={styles.number}
            >
              {factorId}
            </AppText>
          )}
        </View>
        <View style={{ gap: space[1] }}>
          <Moment icon="calendar-blank-outline" text={day} />
          {!!time && <Moment icon="clock-outline" text={time} />}
        </View>
      </View>
      <View
        style={[
          styles.row,
          styles.quantities,
          { gap: space[2], paddingTop: space[3], borderTopColor: color.borderSubtle },
        ]}
      >
        {quantities.map((cell, index) => (
          <Fragment key={cell.label}>
            {index > 0 && <CellRule />}
            <QuantityCell {...cell} />
          </Fragment>
        ))}
      </View>
    </Panel>
  );
}

function Moment({ icon, text }: { icon: MdiName; text: string }) {
  const { color, space } = useTheme();
  return (
    <View style={[styles.moment, { gap: space[1] }]}>
      <MdiIcon name={icon} size={14} color={color.textMuted} />
      <AppText variant="caption" tone="muted" style={styles.digits}>
        {text}
      </AppText>
    </View>
  );
}

/**
 * Digits of equal width keep the dates and times of cards below each other in line.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  fill: { flex: 1, minWidth: 0 },
  // Written left to right, but at the start of its line like all the rest.
  number: { alignSelf: 'flex-start' },
  quantities: { borderTopWidth: 1 },
  moment: { flexDirection: 'row', alignItems: 'center' },
  digits: { fontVariant: ['tabular-nums'] },
});
