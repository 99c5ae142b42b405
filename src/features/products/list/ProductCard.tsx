/*
 * Draws one product of the list as a pressable card: cover, name, code, origin and vehicles on
 * top, stock and sale price below, then the price display option and the profit. Status and profit
 * are worked out by the shared product rules, and their parts are left out when the rules give
 * nothing. The kind decides whether a stock figure is drawn, and a press hands the whole row back
 * to the caller.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon } from '@/design/MdiIcon';
import { VehicleBadges } from '@/design/text/VehicleBadges';
import { toneColors, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { vehiclesFrom } from '../../orders/items/uses';
import { kindLabel } from '../../orders/kinds';
import type { PriceViewItem, ProductKind } from '../records';
import { codeOf, type ProfitView, profitView, stockStatus } from '../rules';

/**
 * Both figure captions carry their unit, so the numbers below them are drawn bare; the spoken
 * label, which does not use these captions, adds the currency itself.
 */
const TEXTS = {
  stock: 'موجودی (عدد)',
  salePrice: 'قیمت فروش (ریال)',
  profit: (percent: string) => `سود نسبت به آخرین خرید: ${percent}`,
} as const;

const COVER_SIZE = 64;

/**
 * The handler receives the row, so one function can serve all the cards of a list.
 */
type ProductCardProps = { row: PriceViewItem; kind: ProductKind; onPress: (row: PriceViewItem) => void };

// Remembered, as a further page must not draw the rows before it again.
export const ProductCard = memo(function ProductCard({ row, kind, onPress }: ProductCardProps) {
  const { color, space } = useTheme();
  const { itemNumber, itemDesc, producer, baseItemGroupNames, showPriceStr } = row;
  // Used for the test ids only; a row without an item number falls back to its code there.
  const id = itemNumber || codeOf(row);
  const status = stockStatus(row, kind);
  // Measured against the last purchase, not the average one; the caption of the profit line says
  // so.
  const profit = profitView(row.lastPrice);
  // Missing parts vanish together with their separator: producer A and group B give "A · B",
  // producer A alone gives "A", and with neither the line is not drawn.
  const origin = [producer, baseItemGroupNames].filter(Boolean).join(' · ');
  // The card has one spoken label of name, code, sale price and status. The stock is spoken as
  // part of the status, so without a status neither is mentioned. The code is laid out left to
  // right, yet kept at the start side of the card.
  return (
    <PressableCard
      testID={`product-${id}`}
      accessibilityRole="button"
      accessibilityLabel={[
        itemDesc,
        `کد ${kindLabel(kind)} ${codeOf(row)}`,
        `قیمت فروش ${withRial(formatMoney(row.salePrice))}`,
        status && `${status.label}، موجودی ${formatMoney(row.stock)}`,
      ]
        .filter(Boolean)
        .join('، ')}
      onPress={() => onPress(row)}
      style={{ gap: space[2] }}
    >
      <View style={[styles.head, { gap: space[3] }]}>
        <ServerThumbnail path={row.coverImagePath} size={COVER_SIZE} />
        <View style={[styles.names, { gap: space[1] }]}>
          <AppText variant="label" numberOfLines={2}>
            {itemDesc || MISSING}
          </AppText>
          <AppText {...DIRECTION.ltr} variant="caption" tone="secondary" numberOfLines={1} side="start">
            {codeOf(row)}
          </AppText>
          {!!origin && (
            <AppText variant="caption" tone="muted">
              {origin}
            </AppText>
          )}
          <VehicleBadges testID={`product-vehicles-${id}`} vehicles={vehiclesFrom(row.vehicles)} />
        </View>
        {status && <Badge {...status} />}
      </View>
      <View style={[styles.figures, { gap: space[3] }]}>
        {kind === 'goods' && (
          <View style={styles.stock}>
            <AppText variant="caption" tone="muted">
              {TEXTS.stock}
            </AppText>
            <FigureText variant="heading5">{formatMoney(row.stock)}</FigureText>
          </View>
        )}
        <View style={styles.price}>
          <AppText variant="caption" tone="muted">
            {TEXTS.salePrice}
          </AppText>
          <FigureText variant="heading3" style={{ color: color.accentDefault }}>
            {formatMoney(row.salePrice)}
          </FigureText>
        </View>
      </View>
      {!!showPriceStr && <Badge label={showPriceStr} />}
      {profit && <Profit {...profit} />}
    </PressableCard>
  );
});

/**
 * Draws the profit in two ways: a plain caption when it is zero, and a coloured box with an arrow
 * otherwise.
 */
function Profit({ text, tone, isZero }: ProfitView) {
  const theme = useTheme();
  const { space, radius } = theme;
  // Zero has to leave here, because below the arrow knows two directions only: down for the danger
  // tone and up for any other. A zero with another tone would be drawn as a rise.
  if (isZero) {
    return (
      <AppText variant="caption" tone="secondary">
        {TEXTS.profit(text)}
      </AppText>
    );
  }
  // Text and arrow share the foreground colour and the box takes the background of the same tone,
  // so the three always match.
  const { fg, bg } = toneColors(theme, tone);
  return (
    <View
      style={[
        styles.profit,
        {
          gap: space[1],
          paddingHorizontal: space[2],
          paddingVertical: space[1],
          borderRadius: radius.md,
          backgroundColor: bg,
        },
      ]}
    >
      <MdiIcon name={tone === 'danger' ? 'trending-down' : 'trending-up'} size={16} color={fg} />
      <AppText variant="caption" style={[styles.profitText, { color: fg }]}>
        {TEXTS.profit(text)}
      </AppText>
    </View>
  );
}

/**
 * Stock and price share the lower row 1 to 2, so for goods the price gets two thirds of the width
 * left after the gap; for a service it is the only child and fills the row. The zero minimum width
 * of the names lets long texts shrink beside cover and badge.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start' },
  names: { flex: 1, minWidth: 0 },
  // Its own direction would send it to the far edge.
  figures: { flexDirection: 'row' },
  stock: { flex: 1, alignItems: 'flex-start' },
  price: { flex: 2, alignItems: 'flex-start' },
  profit: { flexDirection: 'row', alignItems: 'center' },
  profitText: { flexShrink: 1 },
});
