/*
 * Draws one debt as a card hung on a timeline rail. The row is first turned into display texts by
 * debtTextsOf and deadlineTextOf, and these are then used twice: joined into one spoken label, and
 * laid out as name, deadline badge, detail lines and amount. A text that comes back empty is left
 * out in both places. The helper components hold no state of their own; they take their colours
 * and spacing from the theme.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { formatJalaliDate } from '@/design/format/dates';
import { Money } from '@/design/format/Money';
import { formatMoney, MISSING } from '@/design/format/money';
import { RevealPlace } from '@/design/format/RevealPlace';
import { Card } from '@/design/layout/Card';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { toneColors, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { deadlineTextOf, deadlineTone, debtTextsOf } from './card';
import type { DebtRow, DebtVariantKey } from './records';

const TEXTS = {
  due: 'سررسید',
  rial: 'ریال',
  penalty: (amount: string) => `جریمه دیرکرد ${amount} ریال`,
} as const;

/**
 * Both the tile's own style and the position of the rail's dot are worked out from this size, so a
 * change here moves the two together.
 */
const TILE_SIZE = 40;
const RAIL_WIDTH = 16;
const DOT_SIZE = 10;

type DebtCardProps = { row: DebtRow; variant?: DebtVariantKey };

// Remembered, as a further page must not draw the rows before it again.
export const DebtCard = memo(function DebtCard({ row, variant = 'payable' }: DebtCardProps) {
  const theme = useTheme();
  const { space } = theme;
  const { display } = useMoneyFormat();
  const { name, code, place, note, aging, reference } = debtTextsOf(row, variant);
  const deadline = deadlineTextOf(row);
  const dueDate = formatJalaliDate(row.paymentDate);
  // False for a missing, zero or negative penalty, otherwise the finished sentence. The false is
  // dropped by the spoken label's filter and also keeps the line at the foot of the card from
  // being drawn.
  const penalty = (row.penalty ?? 0) > 0 && TEXTS.penalty(display(row.penalty));
  // The order here is the order in which the card is read out. Empty and false parts are filtered
  // out before joining, so no stray separators remain. MISSING is a visible dash and would pass
  // that filter, hence the deadline is swapped for an empty text. Amount and due date stay even
  // when unknown: a row without them is read as "— ریال، سررسید —".
  const spoken = [
    name,
    place,
    deadline === MISSING ? '' : deadline,
    `${formatMoney(row.amount)} ${TEXTS.rial}`,
    `${TEXTS.due} ${dueDate}`,
    aging,
    code,
    note,
    reference,
    row.memo,
    penalty,
  ];
  // The accessible View makes the card a single element for screen readers, so they read the
  // joined label instead of stepping through the texts one by one. Whatever is added to the card
  // for the eye must also be added to the spoken list to be heard.
  return (
    <Rail>
      <View accessible role="group" aria-label={spoken.filter(Boolean).join('، ')}>
        <Card>
          <View style={[styles.line, { gap: space[2] }]}>
            <IconTile icon="file-document-outline" />
            <View style={styles.fill}>
              <AppText variant="label" numberOfLines={2}>
                {name}
              </AppText>
              {!!code && (
                <AppText {...DIRECTION.ltr} variant="caption" tone="muted" style={styles.code}>
                  {code}
                </AppText>
              )}
            </View>
            {deadline !== MISSING && <Deadline text={deadline} flag={row.flag} />}
          </View>
          <RevealPlace>
            <View style={[styles.detail, { gap: space[2] }]}>
              <View style={[styles.infos, { gap: space[1] }]}>
                <InfoLine icon="calendar-blank-outline" text={`${TEXTS.due}: ${dueDate}`} />
                <InfoLine icon="clock-outline" text={aging} />
                <InfoLine icon="map-marker-outline" text={place} />
                <InfoLine icon="text-box-outline" text={note} />
                <InfoLine icon="file-document-outline" text={reference} />
                <InfoLine icon="file-document-outline" text={row.memo} />
              </View>
              <View style={styles.amount}>
                <Money testID="debt-amount" amount={row.amount} unit={TEXTS.rial} variant="heading4" />
              </View>
            </View>
          </RevealPlace>
          {penalty && (
            <AppText variant="caption" style={{ color: toneColors(theme, 'danger').fg }}>
              {penalty}
            </AppText>
          )}
        </Card>
      </View>
    </Rail>
  );
});

/**
 * The colour follows the flag and not the text, so both must come from the same row. The card
 * draws this badge only when the deadline text is known.
 */
function Deadline({ text, flag }: { text: string; flag: DebtRow['flag'] }) {
  const theme = useTheme();
  const { fg, bg } = toneColors(theme, deadlineTone(flag));
  return (
    <View
      style={[
        styles.line,
        styles.deadline,
        {
          gap: theme.space[1],
          paddingHorizontal: theme.space[2],
          borderRadius: theme.component.badgeRadius,
          backgroundColor: bg,
        },
      ]}
    >
      <MdiIcon name="alert-circle-outline" size={14} color={fg} />
      <AppText variant="caption" numberOfLines={1} style={{ color: fg }}>
        {text}
      </AppText>
    </View>
  );
}

/**
 * Gives nothing for an empty text, which lets the card pass in every detail without checking it
 * first. The theme hook stands before that early return because hooks must run in the same order
 * on each render.
 */
function InfoLine({ icon, text }: { icon: MdiName; text: string | null | undefined }) {
  const { color, space } = useTheme();
  if (!text) return null;
  return (
    <View style={[styles.line, { gap: space[1] }]}>
      <MdiIcon name={icon} size={16} color={color.textMuted} />
      <AppText variant="caption" tone="secondary" style={styles.shrink}>
        {text}
      </AppText>
    </View>
  );
}

function IconTile({ icon }: { icon: MdiName }) {
  const theme = useTheme();
  const { fg, bg } = toneColors(theme, 'accent');
  return (
    <View style={[styles.tile, { borderRadius: theme.radius.lg, backgroundColor: bg }]}>
      <MdiIcon name={icon} size={20} color={fg} />
    </View>
  );
}

/** Runs along the cards, so that they read as a timeline; its dot lies level with the card's tile. */
function Rail({ children }: { children: ReactNode }) {
  // The space below the card is padding inside the row, not a margin between rows. The rail
  // stretches to the row's full height, so the tracks of neighbouring cards meet without a gap.
  // The dot's top is the space[4] inset plus (40 - 10) / 2 = 15, which puts its middle at half the
  // tile's height.
  const { color, space } = useTheme();
  return (
    <View style={[styles.row, { columnGap: space[2] }]}>
      <View style={styles.rail}>
        <View style={[styles.track, { backgroundColor: color.borderSubtle }]} />
        <View
          style={[
            styles.dot,
            { top: space[4] + (TILE_SIZE - DOT_SIZE) / 2, backgroundColor: color.accentDefault },
          ]}
        />
      </View>
      <View style={[styles.fill, { paddingBottom: space[3] }]}>{children}</View>
    </View>
  );
}

/**
 * The basis and minimum of 130 in infos decide when the amount wraps. In a row 300 wide with a gap
 * of 8, an amount of 160 fits beside the details (130 + 8 + 160 = 298), while one of 170 needs 308
 * and goes below. The automatic start margin keeps it at the far end in both cases. The minWidth
 * of 0 in fill lets a long name shrink instead of pushing the badge out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  line: { flexDirection: 'row', alignItems: 'center' },
  // An amount that would cut the dates beside it goes below them.
  detail: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end' },
  infos: { flex: 1, flexBasis: 130, minWidth: 130 },
  amount: { marginStart: 'auto', maxWidth: '100%' },
  fill: { flex: 1, minWidth: 0 },
  shrink: { flexShrink: 1 },
  // Written left to right, it still stands under the name.
  code: { alignSelf: 'flex-start' },
  deadline: { flexShrink: 0, paddingVertical: 2 },
  tile: { width: TILE_SIZE, height: TILE_SIZE, alignItems: 'center', justifyContent: 'center' },
  rail: { width: RAIL_WIDTH, alignItems: 'center' },
  track: { width: 2, flex: 1 },
  dot: { position: 'absolute', width: DOT_SIZE, height: DOT_SIZE, borderRadius: DOT_SIZE / 2 },
});
