/*
 * Lays out headline figures as cards that stay readable at any font scale. `KpiGrid` gives every
 * item a tone, splits the items into blocks and rows, and hands each row to `KpiRow`, which
 * estimates the width its cards need and lets them wrap. Each item then becomes a hero card or a
 * normal one, both built from the same frame, label, figure and icon parts. The amount display
 * mode affects the estimate and the card layout alike, so both go through `shownFigure` and
 * `isStacked`; padding and icon sizes are likewise used in both places and must change together.
 */
import type { ReactNode } from 'react';
import { PixelRatio, View } from 'react-native';
import { AppText } from '../AppText';
import { useAmountDisplayMode } from '../format/amountDisplay';
import { widestNumber } from '../format/FigureText';
import type { AmountDisplayMode } from '../format/money';
import { RevealPlace } from '../format/RevealPlace';
import { Badge } from '../layout/Badge';
import { GradientFill } from '../layout/GradientFill';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { type Tone, type ToneColors, toneColors, useTheme } from '../theme';
import { Figure } from './Figure';
import { blocksOf, rowsOf, trendHeights, withTones } from './kpiRows';
import { spokenLabel } from './spoken';

export type KpiItem = {
  /**
   * Must be unique across the grid: the first item's key also identifies its row and its block,
   * and the card's test ids are made from it.
   */
  key: string;
  label: string;
  /** Ready to show; this widget formats nothing. */
  value: string;
  unit?: string;
  /** The full amount, which a tap on the figure reveals. */
  full?: string;
  /**
   * Drawn as a pill. The tones `success` and `danger` keep their colours; any other is shown as
   * neutral.
   */
  change?: { text: string; tone?: Tone };
  note?: string;
  /**
   * Passed to screen readers as the card's accessibility hint; it isn't drawn.
   */
  hint?: string;
  icon?: MdiName;
  tone?: Tone;
  /**
   * Puts the badge with the text of `NOW` beside the label.
   */
  live?: boolean;
  hero?: boolean;
  wide?: boolean;
  group?: string;
  /** Oldest first; drawn by the hero card alone. */
  trend?: readonly number[];
};

/**
 * An item after `withTones`. The cards need a tone to pick their colours, so that step comes
 * before the split into blocks.
 */
type TonedItem = KpiItem & { tone: Tone };

const NOW = 'اکنون';
const DEFAULT_ICON = 'chart-box-outline';
/**
 * Counted in characters of the shown figure: one of 11 still stands beside the icon, one of 12
 * moves to a line of its own under it.
 */
const LONGEST_BESIDE_ICON = 11;
/**
 * The type size for which a figure's minimum width is reckoned, so a card is never planned
 * narrower than its figure needs at this size.
 */
const SMALLEST_TYPE = 11;
/** The widest letter of a label, for a size of 1. */
const LETTER = 0.55;
/**
 * Used by the frame and by the width estimate in `KpiRow`, which counts it once for each side.
 */
const BORDER = 1;
const ICON_SIZE = 40;
const COMPACT_ICON_SIZE = 32;

/**
 * The text that counts for the layout: the full amount in exact mode where there is one, otherwise
 * the ready value. Measuring `value` alone would make cards too narrow in exact mode.
 */
const shownFigure = ({ full, value }: KpiItem, mode: AmountDisplayMode) =>
  mode === 'exact' && full ? full : value;
const isStacked = (shown: string) => shown.length > LONGEST_BESIDE_ICON;

/** The headline figures of a dashboard or report as a grid of toned cards. */
export function KpiGrid({ items, testID }: { items: readonly KpiItem[]; testID?: string }) {
  const theme = useTheme();
  // Cards are compact just where a titled block has more than one card in the row; a single card,
  // or a block without a title, keeps the roomy form.
  return (
    <View testID={testID} style={{ rowGap: theme.space[4] }}>
      {blocksOf(withTones(items)).map((block) => (
        <View key={block.items[0]?.key} style={{ rowGap: theme.space[3] }}>
          {block.title ? (
            <AppText variant="heading5" role="heading">
              {block.title}
            </AppText>
          ) : null}
          {rowsOf(block).map((row) => (
            <KpiRow key={row[0]?.key} row={row} compact={Boolean(block.title) && row.length > 1} />
          ))}
        </View>
      ))}
    </View>
  );
}

/** The width of the longest word of a label: broken or cut, it may read like that of the card beside it. */
const widestWord = (label: string) => LETTER * Math.max(...label.split(' ').map((word) => word.length));

/**
 * Cards side by side, of equal width; those whose figures would get too small to read, or whose labels would be cut in a
 * word, go on to further lines.
 */
function KpiRow({ row, compact }: { row: readonly TonedItem[]; compact: boolean }) {
  const theme = useTheme();
  const mode = useAmountDisplayMode();
  // Must match the padding in `CardFrame`, or the estimate below is off.
  const padding = theme.space[compact ? 2 : 3];
  const iconWidth = compact ? COMPACT_ICON_SIZE + theme.space[1] : ICON_SIZE + theme.space[2];
  // The width each card needs. The label always shares its line with the icon; the figure does so
  // only when it is neither compact nor stacked. The wider of the two lines counts, plus padding
  // and border on both sides. For instance, a longest word of 10 letters at a caption size of 12
  // and a font scale of 1 takes 0.55 × 10 × 12 = 66 points before the icon's width is added.
  const widths = row.map((item) => {
    const shown = shownFigure(item, mode);
    const figure = widestNumber(shown) * SMALLEST_TYPE * PixelRatio.getFontScale();
    const label = widestWord(item.label) * theme.text.caption.fontSize * PixelRatio.getFontScale();
    const besideFigure = compact || isStacked(shown) ? 0 : iconWidth;
    return Math.max(figure + besideFigure, label + iconWidth) + 2 * (padding + BORDER);
  });
  // The neediest card sets the width for the whole row: needs of 120 and 150 give 150 for both,
  // and where two of those and the gap don't fit, the second card wraps. A lone card has nothing
  // to wrap for, so it gets 0 and simply grows.
  const minWidth = row.length > 1 ? Math.max(...widths) : 0;
  return (
    <RevealPlace>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: theme.space[3] }}>
        {row.map((item) => (
          <View key={item.key} style={{ flexGrow: 1, flexShrink: 1, flexBasis: minWidth, minWidth }}>
            {item.hero ? <HeroCard item={item} /> : <KpiCard item={item} compact={compact} />}
          </View>
        ))}
      </View>
    </RevealPlace>
  );
}

function HeroCard({ item }: { item: TonedItem }) {
  const theme = useTheme();
  const colors = toneColors(theme, item.tone);
  // The empty view in place of a missing trend is needed: with `space-between`, a single child
  // would move to the start of the line, and the change or note belongs at its end.
  return (
    <CardFrame item={item} colors={colors}>
      <View style={{ flexDirection: 'row', columnGap: theme.space[3] }}>
        <View style={{ flex: 1, rowGap: theme.space[1] }}>
          <LabelLine item={item} hero />
          <KpiFigure item={item} variant="heading2" />
        </View>
        <IconTile icon={item.icon} size={56} color={colors.fg} />
      </View>
      <View
        style={{
          flexDirection: 'row',
          alignItems: 'flex-end',
          justifyContent: 'space-between',
          columnGap: theme.space[3],
        }}
      >
        {item.trend?.length ? <TrendBars trend={item.trend} colors={colors} /> : <View />}
        <ChangeOrNote item={item} />
      </View>
    </CardFrame>
  );
}

/**
 * Chooses between three layouts. Compact puts the figure under the head and the unit on its own
 * line; stacked puts a long figure under the head in smaller type; otherwise the figure stands in
 * the head, beside the icon and in the largest type of the three.
 */
function KpiCard({ item, compact }: { item: TonedItem; compact: boolean }) {
  const theme = useTheme();
  const mode = useAmountDisplayMode();
  const colors = toneColors(theme, item.tone);
  const stacked = isStacked(shownFigure(item, mode));
  // The row of label and icon. A figure passed in goes under the label and so shares the width
  // with the icon; without one, the caller draws it below at full width.
  const head = (size: number, figure?: ReactNode) => (
    <View style={{ flexDirection: 'row', columnGap: theme.space[compact ? 1 : 2] }}>
      <View style={{ flex: 1, rowGap: theme.space[1] }}>
        <LabelLine item={item} />
        {figure}
      </View>
      <IconTile icon={item.icon} size={size} color={colors.fg} />
    </View>
  );

  // In the compact form the unit is taken out of the item given to `KpiFigure`, or it would appear
  // twice. The frame still gets the whole item, so the unit is spoken as well.
  return (
    <CardFrame item={item} colors={colors} compact={compact}>
      {compact ? (
        <>
          {head(COMPACT_ICON_SIZE)}
          <KpiFigure item={{ ...item, unit: undefined }} variant="label" />
          {item.unit ? (
            <AppText variant="caption" tone="muted">
              {item.unit}
            </AppText>
          ) : null}
        </>
      ) : stacked ? (
        <>
          {head(ICON_SIZE)}
          <KpiFigure item={item} variant="heading5" />
        </>
      ) : (
        head(ICON_SIZE, <KpiFigure item={item} variant="heading4" />)
      )}
      <ChangeOrNote item={item} />
    </CardFrame>
  );
}

type CardFrameProps = { item: TonedItem; colors: ToneColors; compact?: boolean; children: ReactNode };

/**
 * Makes the card one accessible group, with a label put together from the item's texts. The
 * gradient is the first child so that the content is painted over it, and `overflow` clips it to
 * the rounded corners.
 */
function CardFrame({ item, colors, compact, children }: CardFrameProps) {
  const theme = useTheme();
  return (
    <View
      testID={`kpi-${item.key}`}
      accessible
      role="group"
      aria-label={spokenLabel(item.label, item.value, item.unit, item.change?.text, item.note)}
      accessibilityHint={item.hint}
      style={{
        flexGrow: 1,
        rowGap: theme.space[2],
        padding: theme.space[compact ? 2 : 3],
        overflow: 'hidden',
        borderWidth: BORDER,
        borderColor: colors.border,
        borderRadius: theme.component.cardRadius,
        backgroundColor: theme.color.bgSurface,
        boxShadow: theme.component.cardShadow,
      }}
    >
      <GradientFill from={colors.bg} to={theme.color.bgSurface} />
      {children}
    </View>
  );
}

/**
 * A hero label stays on one line and is cut if too long. Other labels may take two lines, and
 * their badge may wrap below, since these cards can be narrow.
 */
function LabelLine({ item, hero = false }: { item: KpiItem; hero?: boolean }) {
  const theme = useTheme();
  return (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: hero ? 'nowrap' : 'wrap',
        alignItems: 'center',
        gap: theme.space[1],
      }}
    >
      <AppText
        variant={hero ? 'label' : 'caption'}
        tone="secondary"
        numberOfLines={hero ? 1 : 2}
        style={{ flexShrink: 1 }}
      >
        {item.label}
      </AppText>
      {item.live ? <Badge label={NOW} tone="info" /> : null}
    </View>
  );
}

function KpiFigure({
  item,
  variant,
}: {
  item: KpiItem;
  variant: 'heading2' | 'heading4' | 'heading5' | 'label';
}) {
  return (
    <Figure
      value={item.value}
      full={item.full}
      unit={item.unit}
      variant={variant}
      testID={`kpi-${item.key}-amount`}
    />
  );
}

/**
 * The icon takes half of the tile: 16 in 32, 20 in 40, 28 in 56. The tile doesn't shrink, which is
 * why `KpiRow` reserves its full width.
 */
function IconTile({ icon = DEFAULT_ICON, size, color }: { icon?: MdiName; size: number; color: string }) {
  const theme = useTheme();
  return (
    <View
      style={{
        width: size,
        height: size,
        flexShrink: 0,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: theme.radius.lg,
        backgroundColor: theme.color.bgSurface,
      }}
    >
      <MdiIcon name={icon} size={Math.round(size / 2)} color={color} />
    </View>
  );
}

/**
 * Returns null when there is neither text, so the card's `rowGap` leaves no empty space at its
 * foot.
 */
function ChangeOrNote({ item: { change, note } }: { item: KpiItem }) {
  const theme = useTheme();
  if (!change && !note) return null;
  const tone = change?.tone === 'success' || change?.tone === 'danger' ? change.tone : 'neutral';
  const { fg, bg } = toneColors(theme, tone);
  return (
    <View style={{ flexShrink: 1, alignItems: 'flex-end', rowGap: theme.space[1] }}>
      {change ? (
        <View
          style={{ paddingHorizontal: theme.space[2], borderRadius: theme.radius.full, backgroundColor: bg }}
        >
          <AppText variant="caption" style={{ color: fg, fontVariant: ['tabular-nums'] }}>
            {change.text}
          </AppText>
        </View>
      ) : null}
      {note ? (
        <AppText variant="caption" tone="muted">
          {note}
        </AppText>
      ) : null}
    </View>
  );
}

/**
 * The last bar is the newest value and gets the strong colour; the others take the border colour.
 * Position serves as the key because the bars hold no state and values may repeat.
 */
function TrendBars({ trend, colors }: { trend: readonly number[]; colors: ToneColors }) {
  const heights = trendHeights(trend);
  return (
    <View style={{ flexDirection: 'row', alignItems: 'flex-end', columnGap: 3, height: 40 }}>
      {heights.map((height, place) => (
        <View
          key={place}
          style={{
            width: 6,
            height,
            borderRadius: 3,
            backgroundColor: place === heights.length - 1 ? colors.fg : colors.border,
          }}
        />
      ))}
    </View>
  );
}
