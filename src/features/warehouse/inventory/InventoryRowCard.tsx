/*
 * Draws one row of the stock report as a card: picture, names and part number on top, three stock
 * tiles below, and the incoming and outgoing totals in a strip at the bottom. All five figures
 * come from one list, built in the order of `QUANTITY_FIELDS` and paired with an icon and tone
 * from `LOOKS`. The card splits that list by position, so the order of the fields decides where
 * each figure lands. For a screen reader the card is a single element whose label reads out the
 * names and every figure.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { MISSING } from '@/design/format/money';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { GradientFill } from '@/design/layout/GradientFill';
import type { MdiName } from '@/design/MdiIcon';
import { type Tone, toneColors, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { Panel } from '../cards/Panel';
import { CellRule, QuantityCell, ToneIcon } from '../stock/QuantityCell';
import type { InventoryReportRow } from './records';
import { formatQuantity, QUANTITY_FIELDS, type QuantityField } from './rules';

/**
 * Keyed by field and not by position, so reordering the fields can't give a figure the wrong icon.
 * The type requires an entry for every `QuantityField`.
 */
const LOOKS: Record<QuantityField, { icon: MdiName; tone: Tone }> = {
  invQty: { icon: 'cube-outline', tone: 'accent' },
  onHandOty: { icon: 'cart-outline', tone: 'info' },
  blockQty: { icon: 'tag-outline', tone: 'warning' },
  sumInQty: { icon: 'arrow-down', tone: 'success' },
  sumOutQty: { icon: 'arrow-up', tone: 'danger' },
};

export function InventoryRowCard({ row }: { row: InventoryReportRow }) {
  const { color, radius, space } = useTheme();
  // An empty string counts as missing too, hence `||` and not `??`. The same goes for the part
  // number.
  const name = row.baseItemName || MISSING;
  const partNumber = row.partNumber || MISSING;
  // Formatting happens once here, so the tiles, the strip and the spoken label show the same text.
  // The labels also serve as keys of the tiles and must differ from each other.
  const quantities = QUANTITY_FIELDS.map(({ value: field, label }) => ({
    label,
    value: formatQuantity(row[field]),
    ...LOOKS[field],
  }));
  // The fourth and fifth entries; the first three go to the tiles. Moving a field across that
  // border in `QUANTITY_FIELDS` moves its figure to the other part of the card. Either may be
  // undefined as far as the code knows, so each is checked before it is drawn.
  const [incoming, outgoing] = quantities.slice(3);
  return (
    <Panel
      testID={`inventory-row-${row.rowKey}`}
      accessible
      accessibilityLabel={[
        name,
        `کد ${partNumber}`,
        row.sourceName,
        row.sellerName,
        ...quantities.map(({ label, value }) => `${label} ${value}`),
      ]
        .filter(Boolean)
        .join('، ')}
    >
      <View style={[styles.row, { gap: space[3] }]}>
        <ServerThumbnail path={row.coverImagePath} size={56} />
        <View style={styles.fill}>
          <AppText variant="label">{name}</AppText>
          {/* Where suppliers stand apart, nothing else tells the rows of an item from each other. */}
          {[row.sourceName, row.sellerName].map(
            (text, index) =>
              !!text && (
                <AppText key={index} variant="caption" tone={index ? 'muted' : 'secondary'}>
                  {text}
                </AppText>
              ),
          )}
        </View>
        <AppText
          {...DIRECTION.ltr}
          variant="caption"
          tone="muted"
          numberOfLines={1}
          side="start"
          style={styles.partNumber}
        >
          {partNumber}
        </AppText>
      </View>
      <View style={[styles.row, { gap: space[2] }]}>
        {quantities.slice(0, 3).map((quantity) => (
          <StockTile key={quantity.label} {...quantity} />
        ))}
      </View>
      <View
        style={[
          styles.row,
          {
            gap: space[3],
            padding: space[2],
            borderRadius: radius.md,
            backgroundColor: color.bgSurfaceSunken,
          },
        ]}
      >
        {incoming && <QuantityCell round {...incoming} />}
        <CellRule />
        {outgoing && <QuantityCell round {...outgoing} />}
      </View>
    </Panel>
  );
}

type StockTileProps = { label: string; value: string; icon: MdiName; tone: Tone };

/**
 * Expects a value that is already formatted. The tone sets the border, the icon and the start of
 * the gradient, which fades into the surface colour.
 */
function StockTile({ label, value, icon, tone }: StockTileProps) {
  const theme = useTheme();
  const { bg, border } = toneColors(theme, tone);
  return (
    <View
      style={[
        styles.tile,
        {
          gap: theme.space[1],
          padding: theme.space[2],
          borderRadius: theme.radius.md,
          borderColor: border,
        },
      ]}
    >
      <GradientFill horizontal fromEnd from={bg} to={theme.color.bgSurface} />
      <ToneIcon round icon={icon} tone={tone} size={36} />
      <AppText variant="caption" tone="secondary" numberOfLines={1}>
        {label}
      </AppText>
      <FigureText variant="heading5">{value}</FigureText>
    </View>
  );
}

/**
 * The name column takes the width that is left, and the part number keeps its own. On a tile, the
 * hidden overflow cuts the gradient to the rounded corners.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  fill: { flex: 1, minWidth: 0 },
  partNumber: { flexShrink: 0 },
  tile: { flex: 1, minWidth: 0, overflow: 'hidden', borderWidth: 1 },
});
